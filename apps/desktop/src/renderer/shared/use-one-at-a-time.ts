import { useRef, useState } from 'react'

type OneAtATime<Name> = {
  /** The name of the work under way. */
  readonly running: Name | undefined
  /** Resolves to `undefined`, without starting the work, while other work runs. */
  readonly run: <Result>(name: Name, work: () => Promise<Result>) => Promise<Result | undefined>
}

/** Keeps a second press from starting anything, also before the first has been drawn. */
export function useOneAtATime<Name extends string>(): OneAtATime<Name> {
  const [running, setRunning] = useState<Name>()
  const isRunning = useRef(false)
  return {
    running,
    async run(name, work) {
      if (isRunning.current) return undefined
      isRunning.current = true
      setRunning(name)
      try {
        return await work()
      } finally {
        isRunning.current = false
        setRunning(undefined)
      }
    },
  }
}

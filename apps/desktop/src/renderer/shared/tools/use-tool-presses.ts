import { t } from '@vellora/records/core/words.ts'
import { useRef, useState } from 'react'
import { answered } from '../../kit/state/reader.ts'

/** Resolves to a sentence when it did not work. */
type Press = () => Promise<string | null | undefined>

type ToolPresses = {
  /** The name given to the press that is under way. */
  readonly busy: string | undefined
  readonly problem: string | undefined
  readonly save: (name: string, press: Press) => Promise<void>
  readonly install: (press: Press) => Promise<void>
}

/** The presses on a step's tools, one at a time: saving another tool, or beginning an install. */
export function useToolPresses(): ToolPresses {
  const [busy, setBusy] = useState<string>()
  const [problem, setProblem] = useState<string>()
  const isRunning = useRef(false)

  async function run(name: string, press: Press, threw: (value: string) => string) {
    if (isRunning.current) return
    isRunning.current = true
    setBusy(name)
    setProblem(undefined)
    const { message } = await answered(async () => ({ message: await press() }), threw)
    isRunning.current = false
    setBusy(undefined)
    setProblem(message ?? undefined)
  }

  return {
    busy,
    problem,
    save: (name, press) =>
      run(name, press, value => t('Vellora could not save the change: {problem}', { problem: value })),
    install: press =>
      run('install', press, () =>
        t(
          'Vellora could not reach the part of itself that installs Add-ons. Close Vellora and open it again, then try again. Nothing was changed.',
        ),
      ),
  }
}

/** Resolves to the installer's words when the install did not begin. */
export async function beginInstall(addonId: string): Promise<string | undefined> {
  const answer = await window.vellora.addons.installs.install(addonId)
  return answer.began ? undefined : answer.words
}

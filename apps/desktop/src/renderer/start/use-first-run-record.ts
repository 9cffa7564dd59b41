import type { FirstRun } from '@vellora/records/people/first-run.ts'
import { useEffect, useMemo, useRef, useState } from 'react'
import { rememberedAnswer } from '../kit/state/reader.ts'
import { FIRST_RUN } from '../shared/frame/first-reads.ts'

export type FirstRunRecord = {
  readonly phase: 'reading' | 'ready'
  readonly run: FirstRun | undefined
  /** False after a failed read, when a missing `run` says nothing. */
  readonly isRead: boolean
  /** Shows a record at once and keeps it on this Computer. */
  readonly keep: (run: FirstRun) => void
  readonly reload: () => void
}

/** How far the signed-in person got in the first run, as this Computer keeps it. */
export function useFirstRunRecord(): FirstRunRecord {
  const [ahead] = useState(() => rememberedAnswer(FIRST_RUN))
  const [state, setState] = useState<Pick<FirstRunRecord, 'phase' | 'run' | 'isRead'>>({
    phase: ahead ? 'ready' : 'reading',
    run: ahead?.run,
    isRead: ahead !== undefined,
  })
  const hasRead = useRef(ahead !== undefined)

  const operations = useMemo(() => {
    async function reload() {
      try {
        const run = await window.vellora.firstRun.read()
        hasRead.current = true
        setState({ phase: 'ready', run, isRead: true })
      } catch {
        setState(before => ({ ...before, phase: 'ready' }))
      }
    }
    async function keep(run: FirstRun) {
      // What was never read must not be written over.
      if (!hasRead.current) return reload()
      setState({ phase: 'ready', run, isRead: true })
      await window.vellora.firstRun.keep(run).catch(() => {})
    }
    return { reload, keep }
  }, [])

  useEffect(() => {
    if (!ahead) void operations.reload()
  }, [ahead, operations])

  return useMemo(() => ({ ...state, ...operations }), [state, operations])
}

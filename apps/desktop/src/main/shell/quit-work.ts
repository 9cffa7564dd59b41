import type { ApplicationCalls } from '../../runtime/runtime.ts'

/** Registers work to run when the application quits. */
export type AtQuit = (work: () => void | Promise<void>) => void

/** Delays the first accepted quit until all registered work has ended, then quits again. */
export function createQuitWork(application: Pick<ApplicationCalls, 'onWillQuit' | 'quit'>): AtQuit {
  const works: (() => void | Promise<void>)[] = []
  let phase: 'running' | 'stopping' | 'stopped' = 'running'

  application.onWillQuit(quit => {
    if (phase === 'stopped') return
    quit.cancel()
    if (phase === 'stopping') return
    phase = 'stopping'
    void Promise.allSettled(works.map(async work => work())).then(() => {
      phase = 'stopped'
      application.quit()
    })
  })

  return work => works.push(work)
}

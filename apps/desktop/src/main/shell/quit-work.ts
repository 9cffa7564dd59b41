import type { ApplicationCalls } from '../../runtime/runtime.ts'

/** Has a piece of work done when the application ends. */
export type AtQuit = (work: () => void | Promise<void>) => void

/** Holds the first quit that nobody refused until all work for it has ended, then quits again. */
export function createQuitWork(application: Pick<ApplicationCalls, 'onWillQuit' | 'quit'>): AtQuit {
  const works: (() => void | Promise<void>)[] = []
  let phase: 'running' | 'stopping' | 'stopped' = 'running'

  application.onWillQuit(quit => {
    if (phase === 'stopped') return
    quit.hold()
    if (phase === 'stopping') return
    phase = 'stopping'
    void Promise.allSettled(works.map(async work => work())).then(() => {
      phase = 'stopped'
      application.quit()
    })
  })

  return work => works.push(work)
}

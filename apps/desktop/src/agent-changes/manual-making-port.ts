import type { OpenManualPost } from '@vellora/records/agent/changes/agent-open-manual-post.ts'

type Pressed = Promise<{ readonly ok: true } | { readonly ok: false; readonly message: string }>

/** What the agent's cards use of the manual making keeper. */
export type ManualMakingPort = {
  /** Opens a Post for the agent's cards, without showing it on screen. */
  readonly hold: (pageId: string, postId: string) => Pressed
  /** The Post that `hold` opened. */
  readonly held: () => OpenManualPost | undefined
  /** What the Manual making screen shows. */
  readonly state: () => { readonly phase: string; readonly session?: OpenManualPost }
  readonly looksGood: (step: string) => Pressed
  readonly change: (step: string, note: string) => Pressed
  readonly tryAgain: () => Pressed
  readonly runChecks: (step: string) => Pressed
  readonly makePaid: (step: string, amount: number) => Pressed
  readonly finish: (saw: string) => Pressed
  readonly recheck: (wait: boolean) => Promise<unknown>
  readonly whenIdle: () => Promise<void>
  readonly whenIdleOrQueued: () => Promise<void>
  readonly stop: () => unknown
}

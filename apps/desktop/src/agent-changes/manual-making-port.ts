import type { HeldPost } from '@vellora/records/agent/changes/agent-manual-held.ts'

type Pressed = Promise<{ readonly ok: true } | { readonly ok: false; readonly message: string }>

/** What the agent's cards use of the manual making keeper. */
export type ManualMakingPort = {
  /** Opens a Post without showing it on screen. */
  readonly hold: (pageId: string, postId: string) => Pressed
  readonly held: () => HeldPost | undefined
  /** What the Manual making screen shows. */
  readonly state: () => { readonly phase: string; readonly session?: HeldPost }
  readonly looksGood: (step: string) => Pressed
  readonly change: (step: string, note: string) => Pressed
  readonly tryAgain: () => Pressed
  readonly runChecks: (step: string) => Pressed
  readonly makePaid: (step: string, amount: number) => Pressed
  readonly finish: () => Pressed
  readonly recheck: (wait: boolean) => Promise<unknown>
  readonly whenIdle: () => Promise<void>
  readonly stop: () => unknown
}

import type {
  ManualEdits,
  ManualMakingState,
  ManualRefusal,
  ManualResult,
  ManualSession,
} from '@vellora/records/making/manual/manual-making-state.ts'
import { call, push } from '@vellora/records/window/window-call.ts'

/** `chosen` is false when the dialog was closed. */
export type VideoChoice = { readonly ok: true; readonly chosen: boolean } | ManualRefusal

export type TypedChoice = { readonly model?: string; readonly effort?: string }

/** The calls of the Manual making screen. */
export const MANUAL_MAKING_CHANNELS = {
  state: call<[], ManualMakingState>('manual-making:state'),
  /** The Post that is open for the agent, whose cards show what they ask an OK for. */
  held: call<[], ManualSession | null>('manual-making:held'),
  /** A refusal to open comes as a pushed state, not as this answer. */
  open: call<[pageId: string, postId: string, pickUp: boolean], ManualResult>('manual-making:open'),
  close: call<[], ManualResult>('manual-making:close'),
  looksGood: call<[stepId: string], ManualResult>('manual-making:looks-good'),
  edit: call<[stepId: string, edits: ManualEdits], ManualResult>('manual-making:edit'),
  change: call<[stepId: string, note: string], ManualResult>('manual-making:change'),
  tryAgain: call<[], ManualResult>('manual-making:try-again'),
  stop: call<[], ManualResult>('manual-making:stop'),
  pick: call<[choice: TypedChoice], ManualResult>('manual-making:pick'),
  /** `amount` is the price that the button showed. */
  makePaid: call<[stepId: string, amount: number], ManualResult>('manual-making:make-paid'),
  runChecks: call<[stepId: string], ManualResult>('manual-making:run-checks'),
  /** `saw` is the stamp of the last card, as the person saw it. */
  finish: call<[saw: string | undefined], ManualResult>('manual-making:finish'),
  recheck: call<[], ManualResult>('manual-making:recheck'),
  labelAiMade: call<[on: boolean], ManualResult>('manual-making:label-ai-made'),
  chooseVideo: call<[], VideoChoice>('manual-making:choose-video'),
  uploadVideo: call<[], ManualResult>('manual-making:upload-video'),
  makeStepsInstead: call<[], ManualResult>('manual-making:make-steps-instead'),
  changed: push<ManualMakingState>('manual-making:changed'),
}

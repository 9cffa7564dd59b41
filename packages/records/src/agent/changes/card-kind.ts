import type { ChangeEnd, ChangeInputs, ReadAsked } from './agent-change-frame.ts'
import type { OpenManualPost } from './agent-open-manual-post.ts'
import type { ChangePutBack, ChangeStanding } from './change-put-back.ts'

/** All that is made of one kind of change card. Each area has its own. */
export type CardKind<Card, Asked = unknown> = {
  readonly readAsked: (name: string, given: ChangeInputs) => ReadAsked<Asked>
  readonly readShown: (value: unknown) => Card | undefined
  /** What the agent is told once the card has ended. `opened` is the Post that is open to be made by hand. */
  readonly answer: (card: Card, end: ChangeEnd, opened?: OpenManualPost) => string
  /** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
  readonly line: (card: Card, standing: ChangeStanding, undoneAt?: string) => string
  /** Null for a card that nothing puts back; `undefined` when what is stored does not fit the card. */
  readonly readPutBack: (value: unknown, card: Card, stepsDone: number) => ChangePutBack | null | undefined
}

import type { CostOkReceipt } from '@vellora/records/costs/cost-ok.ts'
import { type PhoneStart, readComputerPhoneStarts } from '@vellora/records/making/phone-starts.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'

/** What picking the Post up costs here, or a sentence that says why it does not go on. */
export type PhoneAnswer =
  { readonly receipt: CostOkReceipt; readonly hebrew?: CostOkReceipt } | { readonly refused: string }

export type PhoneStartSource = {
  readonly asks: () => Promise<readonly PhoneStart[]>
  /** False when the ask is over. */
  readonly answer: (ask: PhoneStart, reply: PhoneAnswer) => Promise<boolean>
}

const FORBIDDEN = 'This sign-in may not make Posts'

export function onlinePhoneStarts(deps: SourceDependencies): PhoneStartSource {
  const online = onlineCalls(deps)
  return {
    asks: () =>
      online.parse(
        {
          method: 'GET',
          path: '/computer/phone-starts',
          what: 'read what the phone asked to pick up',
          forbidden: FORBIDDEN,
          refusals: {
            409: "This sign-in is not a computer's, so Vellora cannot pick up what the phone asked for. Sign in again.",
          },
        },
        readComputerPhoneStarts,
        "a list of the phone's pick ups",
      ),

    async answer({ pageId, postId, askedAt }, reply) {
      const { status } = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/posts/${postId}/phone-start`,
        json: { askedAt, ...reply },
        what: 'tell the phone what the Post costs',
        forbidden: FORBIDDEN,
        success: [204],
        reads: [409],
      })
      return status === 204
    },
  }
}

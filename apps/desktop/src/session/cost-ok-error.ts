import type { CostTool } from '@vellora/records/costs/cost-tools.ts'

/** A failure whose message is a whole sentence for the person. */
export class CostOkError extends Error {
  override name = 'CostOkError'
  /** Trying again can help. */
  readonly retryable: boolean
  /** The paid tool whose sign-in or key is missing. */
  readonly signIn: CostTool | undefined

  constructor(sentence: string, retryable: boolean, signIn?: CostTool) {
    super(sentence)
    this.retryable = retryable
    this.signIn = signIn
  }
}

import type { Wording } from '@vellora/records/core/sentence.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import { WordedError } from '../base/worded-error.ts'

export class CostOkError extends WordedError {
  override name = 'CostOkError'
  /** Trying again can help. */
  readonly retryable: boolean
  /** The paid tool whose sign-in or key is missing. */
  readonly signIn: CostTool | undefined

  constructor(wording: Wording, retryable: boolean, signIn?: CostTool) {
    super(wording)
    this.retryable = retryable
    this.signIn = signIn
  }
}

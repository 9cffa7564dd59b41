/** The paid tool whose sign-in or key is missing. */
export type CostOkSignIn = 'higgsfield' | 'heygen'

/** A failure whose message is a whole sentence for the person. */
export class CostOkError extends Error {
  override name = 'CostOkError'
  /** Trying again can help. */
  readonly retryable: boolean
  readonly signIn: CostOkSignIn | undefined

  constructor(sentence: string, retryable: boolean, signIn?: CostOkSignIn) {
    super(sentence)
    this.retryable = retryable
    this.signIn = signIn
  }
}

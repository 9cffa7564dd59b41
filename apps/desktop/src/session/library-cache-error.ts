export type LibraryCacheErrorExtras = {
  readonly cause?: unknown
  /** What happened, for the log. */
  readonly detail?: string
  /** Whether a person may be offered another try; as `retryable` unless it is given. */
  readonly tryAgainHelps?: boolean
}

/** Any operation that was refused or failed, not only the Library's. Its message is a whole sentence, in English. */
export class LibraryCacheError extends Error {
  override name = 'LibraryCacheError'
  /** The same call may work later, so those who try again by themselves may do so. */
  readonly retryable: boolean
  readonly tryAgainHelps: boolean
  readonly detail: string | undefined

  constructor(message: string, retryable: boolean, extras: LibraryCacheErrorExtras = {}) {
    super(message, 'cause' in extras ? { cause: extras.cause } : undefined)
    this.retryable = retryable
    this.tryAgainHelps = extras.tryAgainHelps ?? retryable
    this.detail = extras.detail
  }
}

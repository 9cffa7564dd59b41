/** What the main process answers to most requests of the window. */
export type WindowCallAnswer<Value> = { readonly ok: true; readonly value: Value } | WindowCallFailure

/** A failure as the window shows it: a whole sentence, and whether "Try again" can help. */
export type WindowCallFailure = {
  readonly ok: false
  readonly message: string
  readonly retryable: boolean
  /** The Tool Account whose sign-in or key is missing. */
  readonly signIn?: string
}

/** How main-process code asks a request's handler, as if the window had asked. */
export type WindowCall = (channel: string, ...args: readonly unknown[]) => Promise<unknown>

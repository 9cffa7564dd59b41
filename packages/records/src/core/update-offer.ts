/** What the window shows of updates. */
export type UpdateOffer = {
  readonly version: string
  readonly phase: 'idle' | 'downloading' | 'ready'
  /** The version on its way or ready. */
  readonly newVersion?: string
  /** The person is to be asked, or has said yes. */
  readonly asking: boolean
  /** The person said yes while Posts are being made. */
  readonly waitingForPosts: boolean
}

export type UpdateAnswer = 'not-ready' | 'kept-editing' | 'restarting' | 'after-posts'

/** What a look for a newer version found. */
export type LookAnswer = 'found' | 'none' | 'failed'

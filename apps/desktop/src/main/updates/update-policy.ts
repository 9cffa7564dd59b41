/*
 * Holds the rules of updating as functions without state or effects, so the caller keeps the
 * status and the person's choice and passes them in. Updater events move the status between idle,
 * downloading and ready. From that status come the card's offer, the menu item, and whether a
 * restart may happen now.
 */
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import type { UpdateOffer } from '@vellora/records/core/update-offer.ts'
import type { UpdateEvent } from '../../runtime/runtime.ts'

export type UpdateStatus =
  { readonly phase: 'idle' } | { readonly phase: 'downloading' | 'ready'; readonly version: string }

/** What the person said on the update's card. */
export type UpdateChoice = {
  readonly accepted: boolean
  /** The version that was put off. */
  readonly declined?: string
}

/**
 * The wait before the next look, by how the last one ended; `start` is for the first look of a
 * run.
 */
const CHECK_DELAYS_MS = { start: 30_000, failed: 15 * 60_000, found: 4 * HOUR_MS, none: 4 * HOUR_MS }

export function nextUpdateStatus(status: UpdateStatus, event: UpdateEvent): UpdateStatus {
  switch (event.kind) {
    case 'available':
      // The same version announced again must not send a finished download back to "downloading".
      // With 2.0.0 ready, 2.0.0 changes nothing, but 2.0.1 starts a new download.
      if (status.phase === 'ready' && status.version === event.version) return status
      return { phase: 'downloading', version: event.version }
    case 'downloaded':
      return { phase: 'ready', version: event.version }
    case 'none':
    case 'failed':
      // A later look that fails or finds nothing does not undo an update that is ready.
      return status.phase === 'ready' ? status : { phase: 'idle' }
  }
}

export function updateOffer(
  version: string,
  status: UpdateStatus,
  { accepted, declined }: UpdateChoice,
  postsBeingMade: number,
): UpdateOffer {
  const isReady = status.phase === 'ready'
  // Putting off covers one version: with 2.0.0 declined, a ready 2.0.0 does not ask but a ready
  // 2.0.1 does. An accepted update keeps asking, so its card can show the wait for Posts.
  return {
    version,
    phase: status.phase,
    ...(status.phase !== 'idle' && { newVersion: status.version }),
    asking: isReady && (accepted || declined !== status.version),
    waitingForPosts: isReady && accepted && postsBeingMade > 0,
  }
}

export function updateMenuItem(version: string, status: UpdateStatus) {
  switch (status.phase) {
    case 'idle':
      return { label: `Version ${version}`, enabled: false }
    case 'downloading':
      return { label: `Downloading update ${status.version}…`, enabled: false }
    case 'ready':
      return { label: `Restart to update to ${status.version}`, enabled: true }
  }
}

export function mayRestartForUpdate(now: {
  readonly status: UpdateStatus
  readonly accepted: boolean
  readonly isWindowShown: boolean
  readonly longWorkGoing: boolean
  readonly postsBeingMade: number
}): boolean {
  // Without a yes, a restart needs a hidden window and no long work. A yes overrides both, but
  // Posts being made hold back either case.
  const isUnnoticed = !now.isWindowShown && !now.longWorkGoing
  return now.status.phase === 'ready' && (now.accepted || isUnnoticed) && now.postsBeingMade === 0
}

export function nextCheckDelayMs(after: keyof typeof CHECK_DELAYS_MS): number {
  return CHECK_DELAYS_MS[after]
}

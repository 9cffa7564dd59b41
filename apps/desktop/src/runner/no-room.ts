export const NO_ROOM =
  "There is no room left on this computer's disk for the Post's files. Free some space, then try again."

/** The system's own words, as Node and FFmpeg pass them on. A sentence of ours that only names the code stands. */
const FULL_DISK = /no space left on device|disk quota exceeded/i

/** Why a step failed, as people read it. */
export function withoutDiskError(failure: string): string {
  return isDiskFull(failure) ? NO_ROOM : failure
}

export function isDiskFull(failure: string): boolean {
  return FULL_DISK.test(failure)
}

export const NO_ROOM =
  "There is no room left on this computer's disk for the Post's files. Free some space, then try again."

/** Node names the code; FFmpeg and the other programs only pass the system's words on. */
const FULL_DISK = /\bENOSPC\b|\bEDQUOT\b|No space left on device|Disk quota exceeded/i

export function tellsOfFullDisk(failure: string): boolean {
  return FULL_DISK.test(failure)
}

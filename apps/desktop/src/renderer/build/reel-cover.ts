import { DRAWING_COVER } from '@vellora/records/drawing/drawing-files.ts'

/**
 * What a phone shows before its video first plays, since the first frame may be empty. Most steps that draw a video
 * leave its cover beside it; without one the first frame stays.
 */
export function reelCover(reel: string | undefined): string | undefined {
  return reel?.replace(/[^/]+$/, DRAWING_COVER)
}

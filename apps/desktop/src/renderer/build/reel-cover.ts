import { DRAWING_COVER } from '@vellora/records/drawing/drawing-files.ts'
import { TALKING_FILES } from '@vellora/records/footage/talking/talking.ts'

/** What a phone shows before its video first plays, since the first frame may be empty. */
export function reelCover(reel: string | undefined): string | undefined {
  if (reel?.endsWith(`/${TALKING_FILES.video}`)) return reel.replace(TALKING_FILES.video, TALKING_FILES.cover)
  // All other steps that draw a video leave its cover beside it.
  return reel?.replace(/[^/]+$/, DRAWING_COVER)
}

import { oneOf } from '../core/shape.ts'
import { t } from '../core/words.ts'

/** What becomes of a Post that is being made, where it does not simply come back for approval. */
const MAKING_OUTLOOKS = ['goes_out', 'waits_for_resume'] as const
export type MakingOutlook = (typeof MAKING_OUTLOOKS)[number]
export const isMakingOutlook = oneOf(MAKING_OUTLOOKS)

const LINES: Readonly<Record<MakingOutlook, string>> = {
  goes_out: 'It goes out by itself if it passes its Checks.',
  waits_for_resume: 'Its Pipeline is paused. It is made once somebody resumes it.',
}

export function makingOutlookLine(outlook: MakingOutlook): string {
  return t(LINES[outlook])
}

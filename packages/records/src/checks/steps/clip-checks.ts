import { CLIP_STEPS } from '../../footage/clip/clip-recipe.ts'
import {
  type CheckNotRun,
  type ChecksReport,
  checkOutcome,
  checksReport,
  type Finding,
  type FixIn,
} from '../checks.ts'

export const CLIP_CHECKS_ACTION = 'clip_checks'

/** Words are written again, the picture is framed again. */
const FIX_IN: FixIn = {
  narration: CLIP_STEPS.words,
  script: CLIP_STEPS.words,
  director: CLIP_STEPS.framing,
  layout: CLIP_STEPS.framing,
  plates: CLIP_STEPS.framing,
}

const NOT_RUN: readonly CheckNotRun[] = [
  {
    check: 1,
    why: 'A Clip is footage Snipwell cut out of a stream, so there is no plan or sources for Vellora to check.',
  },
  {
    check: 3,
    why: 'The subtitles are burned in from what was said, so Vellora does not hold them to a script. The loudness of the sound is checked with the video.',
  },
  { check: 5, why: 'A Clip has no brief for the agent to review its frames against.' },
]

/** The report on a Clip Post: its video is held to Check 2, its words to Check 4. */
export function clipChecksReport(video: readonly Finding[], words: readonly Finding[]): ChecksReport {
  return checksReport([checkOutcome(2, video, FIX_IN), checkOutcome(4, words, FIX_IN)], NOT_RUN)
}

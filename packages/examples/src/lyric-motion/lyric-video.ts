import { LYRIC_CHECKS } from '@vellora/records/checks/steps/lyric-checks.ts'
import type { LyricRenderSettings } from '@vellora/records/footage/lyric/lyric-render.ts'

const { width, height, fps, loudness, maxTruePeak } = LYRIC_CHECKS.rules

export const LYRIC_VIDEO = { width, height, fps }
export const LYRIC_SOUND = { loudness, maxTruePeak }
/** The longest footage that is made ready for a Post. */
export const MAX_FOOTAGE_SECONDS = 96

/** How the type is set; the sizes are pixels. */
export const LYRIC_RENDER_LOOK: LyricRenderSettings['look'] = {
  size: 112,
  minSize: 64,
  lineHeight: 1.08,
  maxLines: 2,
  zones: { upper: 0.27, middle: 0.5, lower: 0.66 },
  safeX: 90,
}

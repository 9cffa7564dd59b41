import type { Platform } from '../channels/channel.ts'
import { t } from '../core/words.ts'

/** The longest Story. */
export const STORY_CUT_SECONDS = 60
/** A Reel that is cut for its Story ends here, a little before the limit. */
export const STORY_CUT_END_SECONDS = 59.5

const CUT_TOLERANCE_SECONDS = 0.05
const STORY_PLATFORMS: readonly Platform[] = ['instagram', 'facebook']

export function storyNeedsCut(seconds: number): boolean {
  return Number.isFinite(seconds) && seconds > STORY_CUT_SECONDS + CUT_TOLERANCE_SECONDS
}

/** Whether a Reel can also go out as a Story there. */
export function takesSharedStory(platform: Platform): boolean {
  return STORY_PLATFORMS.includes(platform)
}

export function storyRowLabel(label: string): string {
  return t('{label} Story', { label })
}

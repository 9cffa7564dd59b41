import type { FixCap } from '@vellora/records/checks/fixes/fix-cap.ts'
import { t } from '@vellora/records/core/words.ts'
import type { CapTool } from '@vellora/records/costs/cost-tools.ts'
import { costQuantity } from '@vellora/records/costs/cost-words.ts'
import {
  FORMAT_NAMES,
  type FormatSettings,
  picturesRangeWords,
} from '@vellora/records/posts/pipeline-format.ts'

export const FIX_CAP_SUMMARIES: Readonly<Record<FixCap, string>> = {
  free: 'Vellora only makes the fixes that cost nothing.',
  small: 'Vellora also makes small paid fixes, such as a picture or a line made again.',
  one_post: 'Fixes may cost as much as making the Post once more.',
}

export function creditCapWords(tool: CapTool, cap: number): string {
  return costQuantity(tool, cap)
}

export function formatChangeWords(before: FormatSettings, after: FormatSettings): string | null {
  const { format, picturesFrom, picturesTo, storyKind, alsoStory } = after
  const isNewFormat = format !== before.format
  const isNewRange = picturesFrom !== before.picturesFrom || picturesTo !== before.picturesTo
  const sentences = [
    isNewFormat && t('The Format is now {format}.', { format: t(FORMAT_NAMES[format]) }),
    format === 'picture' &&
      (isNewFormat || isNewRange) &&
      t('Each Post has {picturesRangeWords}.', {
        picturesRangeWords: picturesRangeWords(picturesFrom, picturesTo),
      }),
    format === 'story' &&
      (isNewFormat || storyKind !== before.storyKind) &&
      t('Each Story is {kind}.', { kind: storyKind === 'video' ? t('a video') : t('a picture') }),
    format === 'reel' &&
      alsoStory !== before.alsoStory &&
      (alsoStory ? t('Each Reel is also shared as a Story.') : t('Reels are no longer shared as Stories.')),
  ]
  return sentences.filter(Boolean).join(' ') || null
}

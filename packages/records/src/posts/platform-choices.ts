import { isBoolean, valueRead } from '../core/parsed.ts'
import { by, optional, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { readTiktokChoices, TIKTOK_PRIVACY_NAMES, type TiktokChoices } from './tiktok-choices.ts'
import { isYoutubePrivacy, YOUTUBE_PRIVACY_NAMES } from './youtube-privacy.ts'

/** What a platform is told of a Post beside its words. What it has no such choice for is absent. */
export const readPlatformChoices = readerOf({
  tiktok: optional(by(value => valueRead(readTiktokChoices(value)))),
  youtubePrivacy: optional(isYoutubePrivacy),
  madeForKids: optional(isBoolean),
  trialReel: optional(isBoolean),
  aiMadeLabel: optional(isBoolean),
})
export type PlatformChoices = Read<typeof readPlatformChoices>

/** `ofVideos`: pictures have no such thing. */
const TIKTOK_SWITCHES = [
  { key: 'allowComment', label: 'Comment' },
  { key: 'allowDuet', label: 'Duet', ofVideos: true },
  { key: 'allowStitch', label: 'Stitch', ofVideos: true },
  { key: 'yourBrand', label: 'Your brand' },
  { key: 'brandedContent', label: 'Branded content' },
] as const satisfies readonly {
  readonly key: keyof TiktokChoices
  readonly label: string
  readonly ofVideos?: true
}[]

/** For each Channel, such as TikTok, its choices, such as "Only me · Comment"; last, where the AI-made label goes. */
export function platformChoiceLines(
  places: readonly { readonly label: string; readonly choices: PlatformChoices }[],
  isPictures: boolean,
): readonly { readonly name: string; readonly text: string }[] {
  const labelled = places.filter(({ choices }) => choices.aiMadeLabel).map(({ label }) => label)
  const rows = [
    ...places.map(({ label, choices }) => ({ name: label, words: wordsOf(choices, isPictures) })),
    { name: t('AI-made label'), words: labelled },
  ]
  return rows.flatMap(({ name, words }) => (words.length > 0 ? { name, text: words.join(' · ') } : []))
}

function wordsOf(choices: PlatformChoices, isPictures: boolean): readonly string[] {
  const { tiktok, youtubePrivacy, madeForKids, trialReel } = choices
  const switchedOn = TIKTOK_SWITCHES.filter(
    ({ key, ...more }) => tiktok?.[key] && !(isPictures && 'ofVideos' in more),
  )
  return [
    ...(tiktok?.privacy ? [t(TIKTOK_PRIVACY_NAMES[tiktok.privacy])] : []),
    ...switchedOn.map(({ label }) => t(label)),
    ...(youtubePrivacy ? [t(YOUTUBE_PRIVACY_NAMES[youtubePrivacy])] : []),
    ...(madeForKids ? [t('Made for kids')] : []),
    ...(trialReel ? [t('Trial reel')] : []),
  ]
}

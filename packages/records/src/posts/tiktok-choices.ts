import { isBoolean, isPositive, isString, valueRead } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import {
  by,
  needs,
  oneOf,
  onlyIf,
  orNull,
  type Read,
  readerOf,
  resultReaderOf,
  wholeList,
  wholeListOf,
} from '../core/shape.ts'
import { t } from '../core/words.ts'

/** Who can see a TikTok post, in TikTok's own words. */
export const TIKTOK_PRIVACY_LEVELS = [
  'PUBLIC_TO_EVERYONE',
  'FOLLOWER_OF_CREATOR',
  'MUTUAL_FOLLOW_FRIENDS',
  'SELF_ONLY',
] as const
export type TiktokPrivacyLevel = (typeof TIKTOK_PRIVACY_LEVELS)[number]
export const isTiktokPrivacyLevel = oneOf(TIKTOK_PRIVACY_LEVELS)

export const TIKTOK_PRIVACY_NAMES: Readonly<Record<TiktokPrivacyLevel, string>> = {
  PUBLIC_TO_EVERYONE: 'Everyone',
  FOLLOWER_OF_CREATOR: 'Followers',
  MUTUAL_FOLLOW_FRIENDS: 'Friends',
  SELF_ONLY: 'Only me',
}

export const DEFAULT_TIKTOK_PRIVACY: TiktokPrivacyLevel = 'PUBLIC_TO_EVERYONE'

/** Whether a Pipeline's own level holds, or each Post's is asked for. */
export const TIKTOK_PRIVACY_RULES = ['preset', 'ask'] as const

/** What a TikTok account allows. */
export const readSheetCreatorInfo = readerOf({
  username: isString,
  nickname: isString,
  privacyOptions: by(readPrivacyOptions),
  commentDisabled: isBoolean,
  duetDisabled: isBoolean,
  stitchDisabled: isBoolean,
  maxVideoSeconds: isPositive,
})
export type TiktokCreatorInfo = Read<typeof readSheetCreatorInfo>

/** How a Post goes out on one TikTok Channel. */
export const readTiktokChoices = resultReaderOf(
  {
    /** Null until somebody picks it. */
    privacy: needs(orNull(isTiktokPrivacyLevel), () => t("Who can see it is not one of TikTok's levels.")),
    allowComment: onOrOff('Comment'),
    allowDuet: onOrOff('Duet'),
    allowStitch: onOrOff('Stitch'),
    yourBrand: onOrOff('Your brand'),
    brandedContent: onOrOff('Branded content'),
  },
  () => t('Say the TikTok choices.'),
)
export type TiktokChoices = Read<typeof readTiktokChoices>

const readChannelChoices = readerOf({
  channelId: isRecordId,
  choices: by(value => valueRead(readTiktokChoices(value))),
  /** Whether they were picked for this Post. */
  picked: isBoolean,
})
export type TiktokChannelChoices = Read<typeof readChannelChoices>

export const readSheetTiktok = readerOf({
  posting: oneOf(['direct_post', 'inbox_draft']),
  rule: oneOf(TIKTOK_PRIVACY_RULES),
  aiMadeLabel: isBoolean,
  channels: wholeListOf(readChannelChoices),
})
export type SheetTiktok = Read<typeof readSheetTiktok>

function readPrivacyOptions(value: unknown): readonly TiktokPrivacyLevel[] | undefined {
  const levels = wholeList(value, onlyIf(isTiktokPrivacyLevel))
  return levels?.length ? [...new Set(levels)] : undefined
}

function onOrOff(name: string) {
  return needs(isBoolean, () => t('{words} is neither on nor off.', { words: t(name) }))
}

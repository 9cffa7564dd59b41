import { isOneOf, isPositive, isRecord, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'

/** Who can see a TikTok post, in TikTok's own words. */
export const TIKTOK_PRIVACY_LEVELS = [
  'PUBLIC_TO_EVERYONE',
  'FOLLOWER_OF_CREATOR',
  'MUTUAL_FOLLOW_FRIENDS',
  'SELF_ONLY',
] as const
export type TiktokPrivacyLevel = (typeof TIKTOK_PRIVACY_LEVELS)[number]

export const DEFAULT_TIKTOK_PRIVACY: TiktokPrivacyLevel = 'PUBLIC_TO_EVERYONE'

/** Whether a Pipeline's own level holds, or each Post's is asked for. */
export const TIKTOK_PRIVACY_RULES = ['preset', 'ask'] as const
export type TiktokPrivacyRule = (typeof TIKTOK_PRIVACY_RULES)[number]

const POSTING_WAYS = ['direct_post', 'inbox_draft'] as const

/** The choices that are on or off, with their names for `t`. */
const SWITCHES = [
  ['allowComment', 'Comment'],
  ['allowDuet', 'Duet'],
  ['allowStitch', 'Stitch'],
  ['yourBrand', 'Your brand'],
  ['brandedContent', 'Branded content'],
] as const

/** What a TikTok account allows. */
export type TiktokCreatorInfo = {
  readonly username: string
  readonly nickname: string
  readonly privacyOptions: readonly TiktokPrivacyLevel[]
  readonly commentDisabled: boolean
  readonly duetDisabled: boolean
  readonly stitchDisabled: boolean
  readonly maxVideoSeconds: number
}

/** How a Post goes out on one TikTok Channel. */
export type TiktokChoices = {
  /** Null until somebody picks it. */
  readonly privacy: TiktokPrivacyLevel | null
  readonly allowComment: boolean
  readonly allowDuet: boolean
  readonly allowStitch: boolean
  readonly yourBrand: boolean
  readonly brandedContent: boolean
}

export type TiktokChannelChoices = {
  readonly channelId: string
  readonly choices: TiktokChoices
  /** Whether they were picked for this Post. */
  readonly picked: boolean
}

export type SheetTiktok = {
  readonly posting: (typeof POSTING_WAYS)[number]
  readonly rule: TiktokPrivacyRule
  readonly aiMadeLabel: boolean
  readonly channels: readonly TiktokChannelChoices[]
}

export function isTiktokPrivacyLevel(value: unknown): value is TiktokPrivacyLevel {
  return isOneOf(TIKTOK_PRIVACY_LEVELS, value)
}

export function readSheetCreatorInfo(value: unknown): TiktokCreatorInfo | null {
  if (!isRecord(value) || !Array.isArray(value.privacyOptions)) return null
  const { username, nickname, commentDisabled, duetDisabled, stitchDisabled, maxVideoSeconds } = value
  const privacyOptions = new Set(value.privacyOptions)
  if (privacyOptions.size === 0 || ![...privacyOptions].every(isTiktokPrivacyLevel)) return null
  if (typeof username !== 'string' || typeof nickname !== 'string' || !isPositive(maxVideoSeconds))
    return null
  if (typeof commentDisabled !== 'boolean' || typeof duetDisabled !== 'boolean') return null
  if (typeof stitchDisabled !== 'boolean') return null
  return {
    username,
    nickname,
    privacyOptions: [...privacyOptions],
    commentDisabled,
    duetDisabled,
    stitchDisabled,
    maxVideoSeconds,
  }
}

export function readTiktokChoices(value: unknown): ReadResult<TiktokChoices> {
  if (!isRecord(value)) return unreadable(t('Say the TikTok choices.'))
  const { privacy, allowComment, allowDuet, allowStitch, yourBrand, brandedContent } = value
  const isLevel = privacy === null || isTiktokPrivacyLevel(privacy)
  if (
    isLevel &&
    typeof allowComment === 'boolean' &&
    typeof allowDuet === 'boolean' &&
    typeof allowStitch === 'boolean' &&
    typeof yourBrand === 'boolean' &&
    typeof brandedContent === 'boolean'
  ) {
    return { ok: true, value: { privacy, allowComment, allowDuet, allowStitch, yourBrand, brandedContent } }
  }
  const unset = SWITCHES.filter(([field]) => typeof value[field] !== 'boolean')
  return {
    ok: false,
    problems: [
      ...(isLevel ? [] : [t("Who can see it is not one of TikTok's levels.")]),
      ...unset.map(([, name]) => t('{words} is neither on nor off.', { words: t(name) })),
    ],
  }
}

export function readSheetTiktok(value: unknown): SheetTiktok | null {
  if (!isRecord(value) || !Array.isArray(value.channels)) return null
  const { posting, rule, aiMadeLabel } = value
  if (!isOneOf(POSTING_WAYS, posting) || !isOneOf(TIKTOK_PRIVACY_RULES, rule)) return null
  const channels = Array.from(value.channels, readChannelChoices).filter(channel => channel !== undefined)
  if (typeof aiMadeLabel !== 'boolean' || channels.length !== value.channels.length) return null
  return { posting, rule, aiMadeLabel, channels }
}

function readChannelChoices(value: unknown): TiktokChannelChoices | undefined {
  if (!isRecord(value)) return undefined
  const { channelId, picked } = value
  const choices = readTiktokChoices(value.choices)
  if (!isRecordId(channelId) || typeof picked !== 'boolean' || !choices.ok) return undefined
  return { channelId, choices: choices.value, picked }
}

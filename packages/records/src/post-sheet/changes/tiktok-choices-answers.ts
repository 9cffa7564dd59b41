import { fieldsOf, isOneOf, isText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import {
  readSheetCreatorInfo,
  readTiktokChoices,
  type TiktokChoices,
  type TiktokCreatorInfo,
} from '../../posts/tiktok-choices.ts'

const ANSWERED_REFUSALS = ['viewer', 'state', 'channel'] as const

/** What a TikTok account allows, or why it can't post. */
export type TiktokCreatorAnswer =
  | { readonly ok: true; readonly creator: TiktokCreatorInfo }
  /** `problem` is in TikTok's own words; a blocked account can't post at all. */
  | { readonly ok: false; readonly problem: string; readonly blocked: boolean }

export type TiktokChoicesSave = { readonly channelId: string; readonly choices: TiktokChoices }

export type TiktokChoicesRefusal = (typeof ANSWERED_REFUSALS)[number] | 'unknown_channel' | 'not_tiktok'

export type TiktokChoicesRefused = {
  readonly refusal: (typeof ANSWERED_REFUSALS)[number]
  readonly state?: string
}

export function readTiktokCreatorAnswer(body: unknown): TiktokCreatorAnswer | undefined {
  const { creator, problem, blocked } = fieldsOf(body)
  if (creator !== undefined) {
    const info = readSheetCreatorInfo(creator)
    return info && { ok: true, creator: info }
  }
  return isText(problem) && typeof blocked === 'boolean' ? { ok: false, problem, blocked } : undefined
}

export function readTiktokChoicesSave(body: unknown): ReadResult<TiktokChoicesSave> {
  const { channelId, choices } = fieldsOf(body)
  if (!isText(channelId)) return unreadable(t("Say which Channel's TikTok choices to save."))
  const read = readTiktokChoices(choices)
  return read.ok ? { ok: true, value: { channelId, choices: read.value } } : read
}

export function readTiktokChoicesRefused(body: unknown): TiktokChoicesRefused | null {
  const { error, state } = fieldsOf(body)
  if (!isOneOf(ANSWERED_REFUSALS, error)) return null
  return { refusal: error, ...(typeof state === 'string' && { state }) }
}

export function tiktokChoicesRefusalText(refusal: TiktokChoicesRefusal, state?: string): string {
  switch (refusal) {
    case 'viewer':
      return t("Only an Editor or a Manager of the Page can change a Post's TikTok choices.")
    case 'state':
      return t('The Post is {state} now, so its TikTok choices cannot be changed. Look at the Post again.', {
        state: state === 'expired' ? t('Expired') : t('Published'),
      })
    case 'channel':
      return t(
        'The Post is going out on TikTok, has gone out, or TikTok was skipped for it, so its TikTok choices cannot be changed. Look at the Post again.',
      )
    case 'unknown_channel':
    case 'not_tiktok':
      return t('That is not a TikTok Channel this Post goes to.')
  }
}

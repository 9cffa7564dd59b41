import { entryAccess } from '../../actions/action-list.ts'
import { type Platform, platformName } from '../../channels/channel.ts'
import {
  fieldsOf,
  isRecord,
  isText,
  isWholePositive,
  type ReadResult,
  type RuleResult,
  unreadable,
} from '../../core/parsed.ts'
import { by, needs, resultReaderFor } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { accessAtLeast, type MemberAccess } from '../../people/page.ts'
import { captionPlatform, captionRule } from '../../posts/captions/caption-rules.ts'
import { hashtagCount, platformHashtagsMax } from '../../posts/captions/hashtags.ts'
import {
  CAPTION_KEYS,
  type CaptionKey,
  isCaptionKey,
  type PlatformTexts,
  readPlatformTexts,
} from '../../posts/captions/platform-texts.ts'
import {
  type CaptionSave,
  changedCaptions,
  type VersionCaptions,
} from '../../posts/captions/published-captions.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import { postHasSlot } from '../../posts/post-slot.ts'
import type { PostState } from '../../posts/post-states.ts'
import { answeredPost } from './answered-post.ts'
import {
  checkSendBackPost,
  isApprovedPostState,
  SEND_BACK_REFUSALS,
  type SendBackRefusal,
} from './approval-rules.ts'

export const EDIT_CAPTIONS_ACCESS = entryAccess('edit_caption')

export const readSavedCaptions = resultReaderFor(
  (postId: string) => ({
    id: answeredPost(postId),
    version: needs(isWholePositive, () => t('The answer does not say which Version the captions are on.')),
    editedCaptions: needs(by(readPlatformTexts), () =>
      t("The answer's captions are not a caption for each platform."),
    ),
  }),
  () => t("The online service's answer is not a caption save."),
)

/** `edited`: somebody else wrote other captions than the person saw. */
const CAPTION_SAVE_REFUSALS = [...SEND_BACK_REFUSALS, 'edited'] as const
type CaptionSaveRefusal = (typeof CAPTION_SAVE_REFUSALS)[number]
export type CaptionSaveRefused = Refusal<CaptionSaveRefusal> | { readonly text: string }

export function captionsEditable(
  post: { readonly state: PostState; readonly slotAt: string },
  access: MemberAccess,
): boolean {
  return (
    post.state === 'needs_approval' && postHasSlot(post.slotAt) && accessAtLeast(access, EDIT_CAPTIONS_ACCESS)
  )
}

/** Holds typed captions to what their platforms take, and to the platforms that the Post goes to. */
export function readCaptionEdits(typed: unknown, platforms?: readonly Platform[]): ReadResult<PlatformTexts> {
  if (!isRecord(typed)) return unreadable(notCaptions())
  const edits: { [Key in CaptionKey]?: string } = {}
  const problems: string[] = []
  for (const [key, value] of Object.entries(typed)) {
    if (!isCaptionKey(key)) {
      problems.push(unknownPlatform(key))
      continue
    }
    const platform = captionPlatform(key)
    if (typeof value !== 'string') {
      problems.push(t('The {label} is not text.', { label: captionRule(key).label }))
    } else if (platforms && !platforms.includes(platform)) {
      problems.push(t("This Post doesn't go to {platformName}.", { platformName: platformName(platform) }))
    } else {
      edits[key] = value.trim()
      problems.push(...captionProblems(key, value.trim()))
    }
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: edits }
}

export function readCaptionSave(typed: unknown, platforms?: readonly Platform[]): ReadResult<CaptionSave> {
  const entries = isRecord(typed) ? Object.entries(typed) : []
  if (entries.length === 0) return unreadable(notCaptions())
  const cleared = entries.filter(([, value]) => value === null).map(([key]) => key)
  const unknown = cleared.filter(key => !isCaptionKey(key)).map(unknownPlatform)
  const written = readCaptionEdits(
    Object.fromEntries(entries.filter(([, value]) => value !== null)),
    platforms,
  )
  if (!written.ok) return { ok: false, problems: [...unknown, ...written.problems] }
  if (unknown.length > 0) return { ok: false, problems: unknown }
  return { ok: true, value: { ...written.value, ...Object.fromEntries(cleared.map(key => [key, null])) } }
}

/** Whether captions can be saved on a Post without approving it. */
export function checkCaptionSave(post: {
  readonly state: PostState
  readonly trial: boolean
  readonly latestVersion: number | null
  readonly saving: number
}): RuleResult<undefined, SendBackRefusal> {
  const { state, trial, latestVersion, saving } = post
  if (trial) return { ok: false, rule: 'not_waiting' }
  return checkSendBackPost({ state, latestVersion, approving: saving })
}

/** A Version's edited captions after a save; null when it would change nothing. */
export function captionsAfterSave(version: VersionCaptions, save: CaptionSave): PlatformTexts | null {
  const { editedCaptions } = version
  const changed = changedCaptions(version, save)
  const cleared = CAPTION_KEYS.filter(key => save[key] === null && editedCaptions[key] !== undefined)
  if (Object.keys(changed).length === 0 && cleared.length === 0) return null
  const after: { [Key in CaptionKey]?: string } = { ...editedCaptions, ...changed }
  for (const key of cleared) delete after[key]
  return after
}

/** Why captions were not saved: a known reason, or the online service's own text about a missing Credit. */
export function readCaptionSaveRefused(body: unknown): CaptionSaveRefused | null {
  const { error, text } = fieldsOf(body)
  return error === 'credit_missing' && isText(text) ? { text } : readRefusal(body, CAPTION_SAVE_REFUSALS)
}

export function captionSaveRefusalText(refusal: CaptionSaveRefusal, state: PostState | null): string {
  switch (refusal) {
    case 'not_waiting':
      return state !== null && isApprovedPostState(state)
        ? t("This Post is already approved, so its captions can't be changed any more.")
        : t('Captions can be changed only while a Post waits for approval.')
    case 'nothing_made':
      return t("This Post isn't made yet, so it has no captions to change.")
    case 'version_changed':
      return t(
        'A newer Version of this Post was made while you were looking. Look at it before you change its captions.',
      )
    case 'edited':
      return t(
        'Someone changed the captions of this Post while you were looking. Look at them again before you change them.',
      )
  }
}

/** What a person reads when captions lost the name of the Clip's Creator. */
export function creditMissingSaveText(platformNames: readonly string[], creator: string): string {
  const last = platformNames.at(-1) ?? ''
  const platforms = platformNames.length < 2 ? last : `${platformNames.slice(0, -1).join(', ')} & ${last}`
  return t(
    'The Credit is missing: the {platforms} caption does not name {creator}. Put the name back, then save it.',
    { platforms, creator },
  )
}

function captionProblems(key: CaptionKey, caption: string): readonly string[] {
  const { label, limit, unit, count: countOf } = captionRule(key)
  const platform = platformName(captionPlatform(key))
  const count = countOf(caption)
  const problems: string[] = []
  if (key === 'youtube' && count === 0) {
    problems.push(t("The {label} can't be empty.", { label }))
  } else if (count > limit) {
    problems.push(
      t('The {label} has {count} {unit}; {platform} allows {limit}.', {
        label,
        count,
        unit: t(unit),
        platform,
        limit,
      }),
    )
  }
  const tags = hashtagCount(caption)
  const tagsMax = platformHashtagsMax(captionPlatform(key))
  if (tagsMax !== undefined && tags > tagsMax) {
    problems.push(
      t('The {label} has {tags} hashtags; {platform} allows {tagsMax}.', { label, tags, platform, tagsMax }),
    )
  }
  return problems
}

function notCaptions(): string {
  return t('The captions to save are not a caption for each platform.')
}

function unknownPlatform(key: string): string {
  return t('{given} is not a platform Vellora posts to.', { given: JSON.stringify(key) })
}

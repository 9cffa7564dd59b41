/*
 * Decides how a Post's TikTok Channels are shown, what keeps the Post from being approved or
 * saved, and what is sent when it is saved. Stored choices pass through `savedInHand` to take the
 * form's shape, and a draft from `TiktokState` takes their place once there is one.
 * `tiktokProblem` judges that shape against the account's answer, for approving and for saving
 * alike. `tiktokEdits` turns the changed drafts into saves, and `withTiktokChoices` writes such a
 * save into a sheet. `commercialOn` belongs to the form alone: it is worked out on the way in and
 * dropped on the way out.
 */
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { fieldsOf, isBoolean, valueRead } from '@vellora/records/core/parsed.ts'
import { by, type Read, readerOf } from '@vellora/records/core/shape.ts'
import { t } from '@vellora/records/core/words.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import type { TiktokChoicesSave } from '@vellora/records/post-sheet/changes/tiktok-choices-answers.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import {
  readTiktokChoices,
  type SheetTiktok,
  TIKTOK_PRIVACY_LEVELS,
  type TiktokChannelChoices,
  type TiktokChoices,
  type TiktokCreatorInfo,
  type TiktokPrivacyLevel,
} from '@vellora/records/posts/tiktok-choices.ts'
import { channelCanChange, readByChannel } from './post-approval.ts'
import { lengthLabel } from './post-sheet.ts'

/**
 * The switch can be on while both kinds of commercial content are off. The stored choices can't
 * express that, and `tiktokProblem` reports it as `commercial`.
 */
export type TiktokInHand = TiktokChoices & { readonly commercialOn: boolean }

/** What the form holds, and the stored choices that it was last changed on. */
const readEdit = readerOf({ basedOn: by(readInHand), value: by(readInHand) })
export type TiktokEdit = Read<typeof readEdit>

/**
 * `blocked` stops the Post. `unavailable` does not: `tiktokProblem` goes on to the choices,
 * without the checks that need the account's details.
 */
export type TiktokCreator =
  | { readonly kind: 'loading' }
  | { readonly kind: 'blocked' | 'unavailable'; readonly text: string }
  | { readonly kind: 'ready'; readonly info: TiktokCreatorInfo }

export type TiktokProblem = {
  readonly kind: 'loading' | 'blocked' | 'too_long' | 'pick' | 'commercial' | 'branded_private'
  readonly text: string
  /** No choice helps: the Post can't go to TikTok as it is. */
  readonly hard: boolean
}

/** What the sheet holds for its TikTok Channels, by Channel id. */
export type TiktokState = {
  /**
   * Being in the map is itself a sign: `tiktokApproveProblem` takes a Channel with a draft as one
   * whose form is open.
   */
  readonly drafts: ReadonlyMap<string, TiktokInHand>
  /**
   * A Channel missing here is treated as still loading.
   */
  readonly creators: ReadonlyMap<string, TiktokCreator>
}

export type TiktokPlan = {
  readonly edits: readonly TiktokChoicesSave[]
  readonly changed: boolean
  /**
   * The first problem among the edits. The edits are listed even when there is one, so look here
   * before sending them.
   */
  readonly problem: string | null
}

export type TiktokShown = {
  readonly entry: TiktokChannelChoices
  readonly channel: PostChannel
  readonly kind: 'form' | 'draft' | 'summary' | 'summary_readonly'
  /**
   * Can be true beside `summary_readonly`, for a person who may not make the pick.
   */
  readonly needsPick: boolean
}

type TiktokPost = Pick<PostSheet, 'tiktok' | 'slotAt' | 'state' | 'access' | 'channels'>

export const ASKING_TIKTOK: TiktokCreator = { kind: 'loading' }

/**
 * The keys that decide whether a draft differs from what is stored. `commercialOn` is not among
 * them, so turning on that switch alone makes no edit.
 */
const CHOICE_KEYS = [
  'privacy',
  'allowComment',
  'allowDuet',
  'allowStitch',
  'yourBrand',
  'brandedContent',
] as const

/** Edits as they were kept outside the window, by Channel id. */
export function readTiktokEdits(kept: unknown): ReadonlyMap<string, TiktokEdit> {
  return readByChannel(kept, readEdit)
}

/** The TikTok Channels that the sheet shows, and how. */
export function tiktokEntries(
  post: TiktokPost,
  isChanging: (channelId: string) => boolean,
): readonly TiktokShown[] {
  const { tiktok, state, access } = post
  // Choices matter only while the Post can still go out: it needs a slot, and must be waiting for
  // approval or Scheduled.
  if (!tiktok || !postHasSlot(post.slotAt) || (state !== 'needs_approval' && state !== 'scheduled')) return []
  return tiktok.channels.flatMap((entry): TiktokShown[] => {
    const channel = post.channels.find(({ channelId }) => channelId === entry.channelId)
    if (!channel?.included || !channelCanChange(channel)) return []
    // Comes before the look at the level, so an inbox draft never asks for a pick.
    if (tiktok.posting === 'inbox_draft') return [{ entry, channel, needsPick: false, kind: 'draft' }]
    const needsPick = savedInHand(tiktok, entry).privacy === null
    const kind = needsPick || isChanging(entry.channelId) ? 'form' : 'summary'
    // Access is weighed last and overrides the form: below editor it is a read-only summary, even
    // where a level is still to be picked.
    return [{ entry, channel, needsPick, kind: accessAtLeast(access, 'editor') ? kind : 'summary_readonly' }]
  })
}

/** Where the Pipeline asks for each Post, a level that nobody picked does not count. */
export function savedInHand(
  { rule }: Pick<SheetTiktok, 'rule'>,
  { choices, picked }: TiktokChannelChoices,
): TiktokInHand {
  // The switch is on when either kind of commercial content is stored, so a form opened on such
  // choices starts with it on.
  return {
    ...choices,
    privacy: rule === 'ask' && !picked ? null : choices.privacy,
    commercialOn: choices.yourBrand || choices.brandedContent,
  }
}

/** A level that the account does not offer becomes the narrowest one that it does. */
export function appliedPrivacy(
  privacy: TiktokPrivacyLevel | null,
  creator: TiktokCreator,
): TiktokPrivacyLevel | null {
  // Without the account's answer there is nothing to compare with, so the level is left alone.
  if (privacy === null || creator.kind !== 'ready') return privacy
  const { privacyOptions } = creator.info
  if (privacyOptions.includes(privacy)) return privacy
  // Relies on `TIKTOK_PRIVACY_LEVELS` running from widest to narrowest. For an account with just
  // `PUBLIC_TO_EVERYONE` and `SELF_ONLY`, `FOLLOWER_OF_CREATOR` becomes `SELF_ONLY`: the audience
  // must not grow unasked. If no known level is offered, the level stays as it was.
  return TIKTOK_PRIVACY_LEVELS.findLast(level => privacyOptions.includes(level)) ?? privacy
}

export function tiktokTooLong(seconds: number | null, { maxVideoSeconds }: TiktokCreatorInfo): string | null {
  // Rounds as `lengthLabel` does, so with a limit of 61 seconds a video of 61.4 is not refused as
  // 1:01 against 1:01. An unknown length passes.
  if (seconds === null || !Number.isFinite(seconds) || Math.round(seconds) <= maxVideoSeconds) return null
  return t('This video is {length} long, and TikTok lets this account post videos of up to {most}.', {
    length: lengthLabel(seconds),
    most: lengthLabel(maxVideoSeconds),
  })
}

/**
 * Returns one problem, the first in a fixed order. What no choice can mend comes before what the
 * form can, so nobody is asked to pick an audience for a video that is too long anyway.
 * `approving` changes only the wording of the request to pick.
 */
export function tiktokProblem(
  { privacy, commercialOn, yourBrand, brandedContent }: TiktokInHand,
  creator: TiktokCreator,
  seconds: number | null,
  approving: boolean,
  /** For the Phone page, where no Channel can be unticked. */
  onPage = false,
): TiktokProblem | null {
  const soft = (kind: TiktokProblem['kind'], text: string) => ({ kind, text, hard: false })
  const untick = onPage
    ? t(
        'To post without TikTok, open the Post in Vellora on your Computer and untick it in Channels and times.',
      )
    : t('To post without TikTok, untick it in Channels and times.')
  if (creator.kind === 'loading') return soft('loading', t('Asking TikTok about this account.'))
  if (creator.kind === 'blocked') return { kind: 'blocked', text: `${t(creator.text)} ${untick}`, hard: true }
  // False without the account's details, null for a length that fits; both go on to the choices.
  const text = creator.kind === 'ready' && tiktokTooLong(seconds, creator.info)
  if (text)
    return { kind: 'too_long', text: t('{text} Redo it shorter. {untick}', { text, untick }), hard: true }
  if (!privacy) {
    return soft(
      'pick',
      approving
        ? t('Pick who can see it on TikTok to approve.')
        : t('Pick who can see it on TikTok to save.'),
    )
  }
  if (!commercialOn) return null
  if (!yourBrand && !brandedContent) return soft('commercial', t('Choose Your brand or Branded content.'))
  // Looks at the level after narrowing. A public pick on an account that offers only `SELF_ONLY`
  // would end up private, which branded content can't be.
  if (!brandedContent || appliedPrivacy(privacy, creator) !== 'SELF_ONLY') return null
  return soft(
    'branded_private',
    t('{problem} Pick another audience first.', {
      problem: t("Branded content can't be private."),
    }),
  )
}

export function tiktokApproveProblem(
  post: TiktokPost,
  { drafts, creators }: TiktokState,
  seconds: number | null,
): string | null {
  const { tiktok } = post
  if (post.state !== 'needs_approval' || !tiktok) return null
  const problems = tiktokEntries(post, id => drafts.has(id)).flatMap(({ entry, kind }) => {
    // Only an open form can hold up approval; summaries and inbox drafts do not.
    if (kind !== 'form') return []
    const inHand = drafts.get(entry.channelId) ?? savedInHand(tiktok, entry)
    // `?? []` makes `flatMap` drop the Channels without a problem.
    return tiktokProblem(inHand, creators.get(entry.channelId) ?? ASKING_TIKTOK, seconds, true) ?? []
  })
  return problems[0]?.text ?? null
}

/** `channels` are the Post's as they would be saved: an unticked one needs no choices. */
export function tiktokEdits(
  tiktok: SheetTiktok | undefined,
  { drafts, creators }: TiktokState,
  seconds: number | null,
  approving: boolean,
  channels?: readonly PostChannel[],
): TiktokPlan {
  const edits: TiktokChoicesSave[] = []
  let problem: string | null = null
  for (const entry of tiktok?.channels ?? []) {
    const { channelId } = entry
    const draft = drafts.get(channelId)
    if (!tiktok || !draft) continue
    const saved = savedInHand(tiktok, entry)
    // Compared with the stored choices as `savedInHand` gives them. Where each Post is asked for
    // and nobody has picked, the stored level is null there, so picking the very level that was
    // preset still counts as a change.
    if (CHOICE_KEYS.every(key => draft[key] === saved[key])) continue
    // Without `channels` no draft is left out on this ground.
    if (channels && !channels.some(channel => channel.channelId === channelId && channel.included)) continue
    const creator = creators.get(channelId) ?? ASKING_TIKTOK
    // A level that was not touched is sent as stored, even if the account no longer offers it.
    // Changing only `allowDuet` must not quietly change the audience as well.
    const privacy = draft.privacy === saved.privacy ? draft.privacy : appliedPrivacy(draft.privacy, creator)
    // `??=` keeps the first problem found; later drafts are not judged once there is one, but
    // their edits are still collected.
    problem ??= tiktokProblem({ ...draft, privacy }, creator, seconds, approving)?.text ?? null
    // The save has no place for the form's switch, so it is taken out here.
    const { commercialOn: _, ...choices } = draft
    edits.push({ channelId, choices: { ...choices, privacy } })
  }
  return { edits, changed: edits.length > 0, problem }
}

export function withTiktokChoices(post: PostSheet, { channelId, choices }: TiktokChoicesSave): PostSheet {
  if (!post.tiktok) return post
  // `picked` becomes true, or `savedInHand` would go on reading the level as null where each Post
  // is asked for.
  const channels = post.tiktok.channels.map(entry =>
    entry.channelId === channelId ? { channelId, choices, picked: true } : entry,
  )
  return { ...post, tiktok: { ...post.tiktok, channels } }
}

/** After a save that failed, perhaps part of the way. */
export function tiktokNotSavedText(
  message: string,
  saved: readonly string[],
  unsaved: readonly string[],
): string {
  // With nothing saved, the lists would add nothing to the message.
  if (saved.length === 0) return message
  return t('{message} Saved: {saved}. Not saved: {unsaved}.', {
    message,
    saved: joinedWithAnd(saved),
    unsaved: joinedWithAnd(unsaved),
  })
}

/**
 * Undefined if the choices can't be read or the switch is not a boolean, so a half-readable edit
 * is not used. It has to stay a function declaration: `readEdit` uses it while the module loads,
 * before this line is reached.
 */
function readInHand(value: unknown): TiktokInHand | undefined {
  const choices = valueRead(readTiktokChoices(value))
  const { commercialOn } = fieldsOf(value)
  return choices && isBoolean(commercialOn) ? { ...choices, commercialOn } : undefined
}

/*
 * Turns the agent's requests to move a Post, to move one platform's Channels or to pull a Post
 * from the schedule into cards that a Member can press. A request arrives as loose inputs, is read
 * into a typed ask, and is then checked against the Post's sheet, which ends in a card or in a
 * refusal worded for the agent. A move also carries the step for its press and the times from
 * before it, which Undo needs. Cards and undo steps come back later as unknown values, so they are
 * read again before they are worded or put back.
 */
import {
  MOVE_INTO_THE_PAST,
  type PostTiming,
  postMoveRefusal,
  postMoveRefusalText,
  readPostTiming,
} from '../../calendar/calendar-drag.ts'
import { PLATFORMS, type Platform, platformName } from '../../channels/channel.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { clockInZone, isCalendarDay } from '../../core/calendar-days.ts'
import { fieldsOf, isOneOf, isTime, type ReadResult, trimmedText, unreadable } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { by, oneOf, optional, orNull, type Read, readerOf } from '../../core/shape.ts'
import { normalizeTimeZone } from '../../people/page.ts'
import { instantOnClock } from '../../pipelines/cadence/slots.ts'
import { checkPullBack, pullBackRefusalText } from '../../post-sheet/changes/post-pull-back.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'
import { postForAgent, postNamedOnSheet, type SheetToName } from '../../posts/post-own-name.ts'
import { postHasSlot } from '../../posts/post-slot.ts'
import { isPostState } from '../../posts/post-states.ts'
import { channelPublishingTime, publishingTime } from '../../posts/publishing-time.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  type ChangeRefusal,
  cardReaderOf,
  failedAnswer,
  leftAnswer,
  notShown,
  type PreparedCard,
  pressedAnswer,
  type ReadAsked,
  type RecordedPhase,
  readShownPost,
  stoppedAnswer,
  undoableLine,
} from './agent-change-frame.ts'
import type { CardKind } from './card-kind.ts'
import { type ChangePutBack, readNoPutBack, readPutBack } from './change-put-back.ts'

const MOVES = ['move_post', 'move_channel_time'] as const
export const POST_CHANGE_ACTIONS = [...MOVES, 'pull_back_post'] as const

/**
 * The hour may have one digit but the minutes need two: 9:05 and 23:59 match, while 24:00 and 16:5
 * do not. The anchors turn away seconds or words around the time.
 */
const CLOCK_TIME = /^([01]?\d|2[0-3]):([0-5]\d)$/

const POST = { post: by(readShownPost), state: isPostState }
/**
 * Whatever form of time isTime lets through, `at` comes out in the single UTC form of toISOString;
 * anything else comes out as undefined.
 */
const readMovedTo = readerOf({
  at: by(at => (isTime(at) ? new Date(at).toISOString() : undefined)),
  /** The platform whose Channels move; null for the whole Post. */
  platform: orNull(oneOf(PLATFORMS)),
  timeZone: optional(by(normalizeTimeZone)),
})
const readPostMoveShown = cardReaderOf(MOVES, { ...POST, to: by(readMovedTo) })
const readPullBackShown = cardReaderOf(['pull_back_post'], POST)

/**
 * The card types are derived from the readers, so a field added to a reader reaches the type
 * without a second edit.
 */
export type PostMoveShown = Read<typeof readPostMoveShown>
export type PullBackShown = Read<typeof readPullBackShown>
export type PostChangeShown = PostMoveShown | PullBackShown

/** A day and a time on the Page's clock. */
type AskedTime = { readonly post: string; readonly day: string; readonly time: string }
export type PostMoveAsked =
  | ({ readonly action: 'move_post' } & AskedTime)
  | ({ readonly action: 'move_channel_time'; readonly platform: Platform } & AskedTime)
export type PullBackAsked = { readonly action: 'pull_back_post'; readonly post: string }

/** What a move's press does, and the times that the Post has before it. */
export type PostMoveStep = {
  readonly move: { readonly at: string; readonly platform: Platform | null }
  readonly before: PostTiming
}
export type PostTimesUndo = { readonly postId: string; readonly before: PostTiming }

/**
 * These three are just the parts of a sheet that each job reads. Moving needs `access` and `clip`
 * on top of what pulling back needs, because the move rules depend on them.
 */
type SheetTimes = Pick<PostSheet, 'slotAt' | 'publishAt' | 'channels'>
type SheetToPullBack = SheetToName & Pick<PostSheet, 'pageId' | 'deleted' | 'state' | 'manual'> & SheetTimes
type SheetToMove = SheetToPullBack & Pick<PostSheet, 'access' | 'clip'>

/**
 * The functions named here are declared further down; that works because function declarations are
 * hoisted, and it would break if one became a const arrow function.
 */
export const POST_CHANGE_CARDS: CardKind<PostChangeShown, PostMoveAsked | PullBackAsked> = {
  readAsked: readPostChangeAsked,
  readShown: readPostChangeShown,
  answer: postChangeAgentAnswer,
  line: (card, { phase, pageName }, undoneAt) => postChangeRecordLine(card, phase, pageName, undoneAt),
  readPutBack: readPostTimesPutBack,
}

/**
 * Has three results: undefined when the name is not one of these changes, an unreadable answer
 * that tells the agent what to give, or the typed ask.
 */
export function readPostChangeAsked(
  name: string,
  given: ChangeInputs,
): ReadAsked<PostMoveAsked | PullBackAsked> {
  if (!isOneOf(POST_CHANGE_ACTIONS, name)) return undefined
  const post = trimmedText(given.post)
  if (!isRecordId(post)) {
    return unreadable(
      `The change ${name} takes post: the Post's id, as read_calendar says it. One Post a call, each with its own card.`,
    )
  }
  // A pull-back needs nothing but the Post's id, so a day, time or platform given with it is
  // ignored.
  return name === 'pull_back_post'
    ? { ok: true, value: { action: name, post } }
    : readMoveAsked(name, post, given)
}

/**
 * Checks go from the Post to the time: that it is on this Page, that its state and access allow a
 * move, that its present time is still ahead, and last that the asked time is ahead and different.
 * The first one that fails gives the refusal.
 */
export function preparePostMove(
  asked: PostMoveAsked,
  sheet: SheetToMove,
  page: { readonly pageId: string; readonly timeZone: string; readonly now: number },
): PreparedCard<PostMoveShown, PostMoveStep> {
  const why = notOnPage(asked.post, sheet, page.pageId) ?? moveRefusal(asked, sheet)
  if (why !== undefined) return notMoved(why)
  // Moving the one platform a Post goes out on counts as moving the whole Post. With Instagram and
  // YouTube ticked, an ask for YouTube stays a Channel move; with two Instagram Channels and
  // nothing else ticked, there is one platform, so the card becomes move_post with platform null.
  const isSplit = asked.action === 'move_channel_time' && platformsOf(sheet).length > 1
  const platform = isSplit ? asked.platform : null
  // The time that would change: the platform's for a Channel move, otherwise the Post's. Both the
  // check for a passed time and the check for an unchanged one measure against it.
  const current = Date.parse(timeOf(sheet, platform))
  if (current < page.now) {
    return notMoved('Vellora cannot move this Post: its time has passed already, so it stays where it is.')
  }
  // The asked day and time are read on the Page's clock: 2026-11-25 16:30 is 14:30 UTC for a Page
  // in Asia/Jerusalem and 16:30 UTC for one in Europe/London.
  const at = instantOnClock(page.timeZone, asked.day, asked.time)
  // The comparison is strict, so a time equal to `now` passes. The refusal gives the present time
  // on the same clock as the asked one, so the agent can compare the two.
  if (Date.parse(at) < page.now) {
    const now = clockInZone(page.now, page.timeZone)
    return notMoved(
      `${MOVE_INTO_THE_PAST} ${asked.day} ${asked.time} on the Page's clock (${page.timeZone}) is behind: it is ${now.day} ${now.time} there.`,
    )
  }
  if (Date.parse(at) === current) {
    return notShown('The Post is at that time already: there is nothing to move.', 'shown')
  }
  // `action` and `platform` both follow from isSplit and must keep agreeing, since
  // readPostChangeShown rejects a card on which they do not. `before` is taken from the sheet as
  // it stands ahead of the press.
  return {
    ok: true,
    card: {
      action: isSplit ? 'move_channel_time' : 'move_post',
      pageId: page.pageId,
      post: postNamedOnSheet(sheet),
      state: sheet.state,
      to: { at, platform, timeZone: page.timeZone },
    },
    move: { at, platform },
    before: timingOf(sheet),
  }
}

export function preparePullBack(
  { action, post }: PullBackAsked,
  sheet: SheetToPullBack,
  pageId: string,
): PreparedCard<PullBackShown> {
  const why = notOnPage(post, sheet, pageId)
  if (why !== undefined) return notShown(why)
  const { state, channels } = sheet
  // A Post without a slot counts as a trial for the pull-back rules.
  const trial = !postHasSlot(sheet.slotAt)
  const check = checkPullBack('pull_back', { state, trial, manual: sheet.manual !== undefined, channels })
  if (!check.ok) {
    const sentence = pullBackRefusalText('pull_back', check.rule, state)
    return notShown(`Vellora cannot pull this Post from the schedule: ${sentence}`)
  }
  return { ok: true, card: { action, pageId, post: postNamedOnSheet(sheet), state } }
}

/**
 * Whether a Post still goes out as a move left it, since Undo puts back the times of all its Channels. `kept` are the
 * Channels that have a time of their own after it.
 */
export function postTimesStillAsLeft(
  to: PostMoveStep['move'] & { readonly kept?: PostTiming['channels'] | undefined },
  { before }: Pick<PostTimesUndo, 'before'>,
  sheet: SheetTimes,
): boolean {
  // Compares instants rather than text, so two spellings of the same moment are equal. A time that
  // cannot be parsed gives NaN and equals nothing.
  const isSame = (time: string, other: string) => Date.parse(time) === Date.parse(other)
  if (to.platform === null && !isSame(publishingTime(sheet), to.at)) return false
  // Combines the slot on the sheet now with the Post's own time from before the move. Channels
  // that did not move and have no time of their own are held to this.
  const postTimeBefore = publishingTime({ slotAt: sheet.slotAt, publishAt: before.publishAt })
  const kept = new Map(to.kept?.map(({ channelId, publishAt }) => [channelId, publishAt]))
  const own = new Map(before.channels.map(({ channelId, publishAt }) => [channelId, publishAt]))
  const ticked = sheet.channels.filter(({ included }) => included)
  // Say Instagram alone moved from 12:00 to 16:00. A ticked Instagram Channel must go out at
  // 16:00, or at its own time if `kept` has one for it. A YouTube Channel without its own time
  // must still go out at the Post's 12:00, and one that had 13:00 at 13:00. A single difference
  // gives false; with nothing ticked, `every` gives true.
  return ticked.every(({ channelId, platform, publishAt }) => {
    const isMoved = to.platform === null || to.platform === platform
    const left = isMoved ? (kept.get(channelId) ?? to.at) : (own.get(channelId) ?? postTimeBefore)
    return isSame(channelPublishingTime({ publishAt }, publishingTime(sheet)), left)
  })
}

export function readPostChangeShown(value: unknown): PostChangeShown | undefined {
  const move = readPostMoveShown(value)
  if (!move) return readPullBackShown(value)
  // A null platform must go with move_post and a named one with move_channel_time. A card that
  // breaks this is dropped, not tried as a pull-back.
  return (move.to.platform === null) === (move.action === 'move_post') ? move : undefined
}

export function readPostTimesPutBack(
  value: unknown,
  card: PostChangeShown,
  stepsDone: number,
): ChangePutBack<PostTimesUndo> | null | undefined {
  if (card.action === 'pull_back_post') return readNoPutBack(value)
  // A step counts only if it names the card's own Post and its timing reads well. One Channel id
  // that is not a record id rejects the whole step, so no partial set of times is put back.
  return readPutBack(value, card, stepsDone, step => {
    const { postId, before } = fieldsOf(step)
    const timing = readPostTiming(before)
    if (postId !== card.post.id || !timing.ok) return undefined
    const isSound = timing.value.channels.every(({ channelId }) => isRecordId(channelId))
    return isSound ? { postId: card.post.id, before: timing.value } : undefined
  })
}

export function postChangeAgentAnswer(
  card: PostChangeShown,
  { outcome, problem }: Omit<ChangeEnd, 'done'>,
): string {
  const isPullBack = card.action === 'pull_back_post'
  const nothing = isPullBack ? 'nothing was changed' : 'nothing was moved'
  if (outcome === 'done') return pressedAnswer(doneForAgent(card))
  if (outcome === 'stopped') return stoppedAnswer(nothing)
  // Any outcome besides done, stopped and failed is answered as a card that was left.
  if (outcome !== 'failed') return leftAnswer(nothing)
  return failedAnswer(
    `Vellora could not ${isPullBack ? 'pull' : 'move'} ${postForAgent(card.post)}`,
    problem,
    `${isPullBack ? 'Nothing was changed' : 'Nothing was moved'}, and the card says so.`,
  )
}

/** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
export function postChangeRecordLine(
  card: PostChangeShown,
  phase: RecordedPhase,
  pageName: string,
  undoneAt?: string,
): string {
  const post = `${postForAgent(card.post)} on the Page ${quoted(pageName)}`
  // The phase is not looked at here: a pull-back has no Undo, so it has one wording.
  if (card.action === 'pull_back_post') {
    return `pulled ${post} from the schedule. Undo cannot put it back: approving it again does.`
  }
  return phase === 'failed'
    ? `tried to move ${post}, and it could not be moved.`
    : undoableLine(`moved ${post} ${whereTo(card)}`, phase, undoneAt)
}

function readMoveAsked(
  name: (typeof MOVES)[number],
  post: string,
  given: ChangeInputs,
): ReadResult<PostMoveAsked> {
  const day = trimmedText(given.day)
  const clock = CLOCK_TIME.exec(trimmedText(given.time))
  if (!isCalendarDay(day) || !clock) {
    return unreadable(
      `The change ${name} takes day (such as 2026-11-25) and time (such as 16:30), on the Page's clock as read_calendar says them.`,
    )
  }
  // Pads a one-digit hour, so 9:05 becomes 09:05 and 16:30 stays as it is.
  const asked = { post, day, time: clock[0].padStart(5, '0') }
  if (name === 'move_post') return { ok: true, value: { action: name, ...asked } }
  const platform = trimmedText(given.platform).toLowerCase()
  return isOneOf(PLATFORMS, platform)
    ? { ok: true, value: { action: name, platform, ...asked } }
    : unreadable(`The change move_channel_time takes platform: one of ${PLATFORMS.join(', ')}.`)
}

function notOnPage(
  post: string,
  { id, pageId, deleted }: Pick<PostSheet, 'id' | 'pageId' | 'deleted'>,
  askedPage: string,
): string | undefined {
  // A wrong id and a wrong Page get the same sentence, and this comes before the check for
  // deletion, so a Post of another Page is not reported as deleted.
  if (id !== post || pageId !== askedPage) return 'That Post is not on this Page.'
  return deleted ? 'That Post was deleted.' : undefined
}

function moveRefusal(asked: PostMoveAsked, sheet: SheetToMove): string | undefined {
  const refusal = postMoveRefusal({ state: sheet.state, isClip: sheet.clip !== undefined }, sheet.access)
  if (refusal) return `Vellora cannot move this Post: ${postMoveRefusalText(refusal, sheet.state)}`
  if (!postHasSlot(sheet.slotAt)) {
    return "That is a Pipeline's test Post, which is on no Calendar and has no time to move."
  }
  const platforms = platformsOf(sheet)
  // A move of the whole Post names no platform, so the check for ticked platforms applies to
  // Channel moves alone.
  if (asked.action === 'move_post' || platforms.includes(asked.platform)) return undefined
  const names = platforms.map(platformName).join(', ') || 'no Channel'
  return `This Post does not go out on ${platformName(asked.platform)}: it goes out on ${names}.`
}

function notMoved(why: string): ChangeRefusal {
  return notShown(why, 'shown or moved')
}

function channelsOn({ channels }: SheetTimes, platform: Platform): PostSheet['channels'] {
  return channels.filter(channel => channel.included && channel.platform === platform)
}

/**
 * Unticked Channels do not count, and a platform with several Channels appears once, in the order
 * first met.
 */
function platformsOf({ channels }: SheetTimes): readonly Platform[] {
  return [...new Set(channels.filter(({ included }) => included).map(({ platform }) => platform))]
}

function timeOf(sheet: SheetTimes, platform: Platform | null): string {
  // The first ticked Channel of the platform gives the time. A null platform, no such Channel or a
  // Channel without its own time falls through to the Post's publishing time.
  const own = platform && channelsOn(sheet, platform)[0]?.publishAt
  return own ?? publishingTime(sheet)
}

/**
 * Unticked Channels are included too, each with its own time or null, so the record covers the
 * sheet's full list.
 */
function timingOf({ publishAt, channels }: SheetTimes): PostTiming {
  return {
    publishAt,
    channels: channels.map(each => ({ channelId: each.channelId, publishAt: each.publishAt })),
  }
}

function doneForAgent(card: PostChangeShown): string {
  const post = postForAgent(card.post)
  return card.action === 'pull_back_post'
    ? `Vellora pulled ${post} from the schedule. It needs approval again and goes out only if someone approves it; Undo cannot put it back (approving it again on its sheet does). The card says so: say it in one short line at most.`
    : `Vellora moved ${post} ${whereTo(card)}. Vellora's card shows it in the chat with Undo: say it in one short line at most, without the time again.`
}

function whereTo({ to }: PostMoveShown): string {
  return `${to.platform ? `its ${platformName(to.platform)} Channels ` : ''}to ${to.at} (UTC)`
}

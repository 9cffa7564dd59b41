/*
 * Reads a refused switch into or out of Manual from a response body and turns it into sentences
 * for the reader. readSwitchRefused checks the body and yields the refusal with its Posts;
 * switchRefusedText then picks the wording for leaving or joining Manual. A single Post is named
 * by its slot and, when made by hand, told by its state and Maker; several are only counted. The
 * closing words are translated on their own and passed along as {tail}, so each sentence can place
 * them where its grammar needs them.
 */
import { fieldsOf, isOneOf, isText, isTime, recordsIn } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { oneOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { isPostState, type PostState, WAITING_STATES } from '../../posts/post-states.ts'
import { homeSlotParts } from '../../posts/slot-label.ts'

/**
 * Also narrows a state to PausedState, which is what allows the lookup in PAUSES.
 */
const isPaused = oneOf(WAITING_STATES)

/** A Pipeline cannot leave Manual while Posts are made by hand, nor become Manual while the app makes some. */
export const MANUAL_POST_IN_MAKING = 'manual_post_in_making'
export const AGENT_POST_IN_MAKING = 'agent_post_in_making'
/**
 * The type of a refusal is derived from this list, so a code added here is accepted by
 * readSwitchRefused too. switchRefusedText would word it as joining Manual until it gets a branch
 * of its own.
 */
const REFUSALS = [MANUAL_POST_IN_MAKING, AGENT_POST_IN_MAKING] as const

/** A Post that stands in the way of a switch. */
export type PostInMaking = {
  readonly id: string
  readonly goesOutAt: string
  readonly state: PostState
  /** The Maker's user name. */
  readonly maker: string | null
}

/** Why the online service did not switch a Pipeline into or out of Manual. */
export type SwitchRefused = {
  readonly refusal: (typeof REFUSALS)[number]
  /**
   * May be empty, as damaged Posts are left out on reading; the texts then speak of one unnamed
   * Post.
   */
  readonly posts: readonly PostInMaking[]
}

/**
 * Derived from WAITING_STATES, so a new waiting state does not compile until PAUSES has words for
 * it.
 */
type PausedState = (typeof WAITING_STATES)[number]

/** Whom a sentence is written for, and their clock. */
type Reader = { readonly now: number; readonly timeZone: string; readonly viewer: string | null }

/** What a paused Post waits for, and what its Maker or somebody else can do about it. */
const PAUSES: Readonly<
  Record<PausedState, { readonly waits: string; readonly you: string; readonly other: string }>
> = {
  waiting_for_ai_usage: {
    waits: 'waits for AI usage',
    you: 'It carries on by itself when the usage resets; then finish it or let it go {tail}',
    other: 'It carries on by itself when the usage resets; then ask {who} to finish it or let it go {tail}',
  },
  waiting_for_tool_credits: {
    waits: "waits for a tool's credits",
    you: 'Top the tool up and press Retry on the Post, then finish it or let it go {tail}',
    other:
      'Only its Maker can carry it on, on their computer: ask {who} to top the tool up and retry, then to finish it or let it go {tail}',
  },
  waiting_for_tool_sign_in: {
    waits: 'waits for a tool sign-in',
    you: 'Sign in to the tool on Connections, then finish it or let it go {tail}',
    other:
      'Only its Maker can carry it on, on their computer: ask {who} to sign in to the tool, then to finish it or let it go {tail}',
  },
  waiting_for_cost_approval: {
    waits: 'waits for an OK to an extra cost',
    you: 'Open the Post to OK it, or to stop making it, {tail}',
    other: 'Only its Maker can OK it: ask {who} to OK it, or to stop making it, {tail}',
  },
  waiting_for_grok_plates: {
    waits: "waits for Grok's plates",
    you: "It carries on by itself when Grok's plates are ready; then finish it or let it go {tail}",
    other:
      "It carries on by itself when Grok's plates are ready; then ask {who} to finish it or let it go {tail}",
  },
}

/**
 * Gives null when the error is not one of the two refusals, so a caller can tell other failures
 * apart. A Post with a bad id, time or state is dropped, but one without a readable maker is kept
 * with null, since it still stands in the way.
 */
export function readSwitchRefused(body: unknown): SwitchRefused | null {
  const { error, posts } = fieldsOf(body)
  if (!isOneOf(REFUSALS, error)) return null
  return {
    refusal: error,
    posts: recordsIn(posts).flatMap(({ id, goesOutAt, state, maker }) =>
      isRecordId(id) && isTime(goesOutAt) && isPostState(state)
        ? [{ id, goesOutAt, state, maker: isText(maker) ? maker : null }]
        : [],
    ),
  }
}

/** Without a viewer, every Post is spoken of as the reader's own. */
export function switchRefusedText({ refusal, posts }: SwitchRefused, reader: Reader): string {
  return refusal === MANUAL_POST_IN_MAKING
    ? leavingManualRefusedText(posts, reader)
    : joiningManualRefusedText(posts, reader)
}

export function leavingManualRefusedText(posts: readonly PostInMaking[], reader: Reader): string {
  const tail = t('before switching away from Manual.')
  // Taking the first two is enough to tell none, one and several apart.
  const [post, another] = posts
  if (!post) return t('A Post is being made by hand. Finish it or let it go {tail}', { tail })
  if (!another) return onePostByHand(post, reader, tail)
  // Between none and all of the Posts, this count selects the mixed sentence: 1 of 3 asks the
  // reader to finish their own and to ask the other Makers.
  const own = posts.filter(each => isOwn(each, reader)).length
  return [
    t('{length} Posts are being made by hand.', { length: posts.length }),
    t(whatToDo(own, posts.length), { tail }),
    ...(posts.some(({ state }) => isPaused(state))
      ? [t('Open a paused Post to see what it waits for.')]
      : []),
  ].join(' ')
}

/**
 * Makers and pauses play no part here, as the advice is to wait whoever the Post belongs to.
 */
export function joiningManualRefusedText(posts: readonly PostInMaking[], reader: Reader): string {
  const tail = t('before switching to Manual.')
  const [post, another] = posts
  if (!post) return t('A Post is being made by the app. Wait until it is made {tail}', { tail })
  if (another) {
    return t('{length} Posts are being made by the app. Wait until they are made {tail}', {
      length: posts.length,
      tail,
    })
  }
  return t('{postByHandName} is being made by the app. Wait until it is made {tail}', {
    postByHandName: postByHandName(post, reader),
    tail,
  })
}

export function postByHandName(
  { goesOutAt }: Pick<PostInMaking, 'goesOutAt'>,
  { now, timeZone }: Pick<Reader, 'now' | 'timeZone'>,
): string {
  // The day and time are worked out from the reader's clock and time zone, so the same Post can be
  // called Tomorrow for one reader and something else for another.
  return t('The Post for {day} at {time}', homeSlotParts(goesOutAt, now, timeZone))
}

function onePostByHand(post: PostInMaking, reader: Reader, tail: string): string {
  const name = postByHandName(post, reader)
  const who = post.maker === null ? t('its Maker') : `@${post.maker}`
  // Doubles as the key into the pause's words, so it has to match their field names.
  const ending = isOwn(post, reader) ? 'you' : 'other'
  // A paused Post takes the whole second sentence from PAUSES, with {tail} already inside it. The
  // unpaused sentence below adds the tail itself.
  if (isPaused(post.state)) {
    const pause = PAUSES[post.state]
    return t('{name} is being made by hand, and {waits}. {whatThen}', {
      name,
      waits: t(pause.waits),
      whatThen: t(pause[ending], { who, tail }),
    })
  }
  return t('{name} is being made by hand. {whatThen} {tail}', {
    name,
    whatThen:
      ending === 'you' ? t('Finish it or let it go') : t('Ask {who} to finish it or let it go', { who }),
    tail,
  })
}

/**
 * Returns the untranslated template; the caller translates it and fills in {tail}. The check for
 * all comes first, and own is never above all.
 */
function whatToDo(own: number, all: number): string {
  if (own === all) return 'Finish them or let them go {tail}'
  return own === 0
    ? 'Ask their Makers to finish them or let them go {tail}'
    : 'Finish or let go the ones you make, and ask the other Makers to finish theirs or let them go {tail}'
}

function isOwn({ maker }: PostInMaking, { viewer }: Reader): boolean {
  // A null maker matches no named viewer, so such a Post is spoken of as somebody else's.
  return viewer === null || viewer === maker
}

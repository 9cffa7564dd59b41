/*
 * Reads the online service's answers about a Pipeline's test Post, decides whether the Pipeline
 * may be turned on, and words the refusals. An answer is held to the ids that were asked for
 * before its Post is read; why the Post stopped is then worked out from its state together with
 * the raw failure and pause. Turning on is judged from plain facts by an ordered row of rules, of
 * which the first broken one is told. Sentences are kept with a gap for the test Post's name,
 * which depends on the Pipeline's format.
 */
import type { ChannelState } from '../channels/channel.ts'
import { loginWorks } from '../channels/channel-login.ts'
import {
  type Fields,
  fieldsOf,
  isOneOf,
  isPositive,
  isRecord,
  isText,
  isTextUpTo,
  isTime,
  isWholePositive,
  type ReadResult,
  type RuleResult,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, needs, oneOf, optional, orNull, type Read, readable, resultReaderOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { type CostTool, isCostTool } from '../costs/cost-tools.ts'
import { isSpentByTool } from '../costs/spent-by-tool.ts'
import {
  isStepText,
  TOOL_PAUSE_KINDS,
  TOOL_PAUSE_STATES,
  type ToolPauseKind,
} from '../making/paid/tool-pause.ts'
import { readMakingStepNow } from '../making/step-boundary.ts'
import { readTrialMadeFiles, type TrialMadeFile } from '../post-sheet/trial-made-files.ts'
import { POST_SHEET_CHECKS, readCheck, type VersionCheck } from '../post-sheet/version-checks.ts'
import { type PipelineFormat, testPostName } from '../posts/pipeline-format.ts'
import { FAILURE_WHY_MAX, isPostState, type PostState, WAITING_STATES } from '../posts/post-states.ts'
import { readPostCoverRef, readPostPicturesRef } from '../posts/post-thumbnail.ts'
import type { PipelineState } from './pipeline.ts'

/** The states in which a test Post can be stuck. */
export const TRIAL_STUCK_STATES: readonly PostState[] = ['creating', ...WAITING_STATES]

/** Why the online service makes no test Post. */
export const MAKE_TRIAL_RULES = [
  'clips',
  'not_draft',
  'needs',
  'no_recipe',
  'being_made',
  'made',
  'no_computer',
  'making_off',
] as const
/**
 * 'changed' is a refusal too but is kept out of the rules above.
 */
export const MAKE_TRIAL_REFUSALS = [...MAKE_TRIAL_RULES, 'changed'] as const
export type MakeTrialRefusal = (typeof MAKE_TRIAL_REFUSALS)[number]

/** Why a Pipeline can't be turned on. */
export const GO_LIVE_RULES = ['not_trial', 'trial_not_made', 'needs', 'no_cadence', 'end_date_gone'] as const
export type GoLiveRule = (typeof GO_LIVE_RULES)[number]

/**
 * Used in both tables below. It has no gap for a name, so it fits either, though their gaps are
 * named differently.
 */
const NEEDS_TEXT = 'Its Needs list is not clear yet. Reconnect what it lists first.'

/**
 * Still has its {test} gap, so whoever shows it must fill that in, as makeTrialProblemText does.
 */
export const CLIP_NO_TEST_LINE =
  "This Pipeline's Posts are made from Clips, so it has no {test}. Each Clip waits for you in Needs you."

/**
 * The gap here is {test}, and in GO_LIVE_TEXTS it is {testPostName}. Each must match the name that
 * its own text function passes to t.
 */
const MAKE_TRIAL_TEXTS: Readonly<Record<MakeTrialRefusal, string>> = {
  clips: CLIP_NO_TEST_LINE,
  changed: 'Someone changed this Pipeline a moment ago. Look at it again, then make the {test}.',
  not_draft: 'Only a draft makes a {test}. This Pipeline has been tested already.',
  needs: NEEDS_TEXT,
  no_recipe:
    'This Pipeline has no Recipe yet, so there is nothing to make a {test} with. Start its Recipe first.',
  being_made: 'The {test} is being made already.',
  made: 'The {test} is made already. Turn the Pipeline on, or look at it again.',
  no_computer: 'Only the Vellora app on a computer can make the {test}.',
  making_off:
    'Making is off on this computer for this Page, so it cannot make the {test}. Turn it on in Members.',
}

const GO_LIVE_TEXTS: Readonly<Record<GoLiveRule, string>> = {
  not_trial: 'Only a Pipeline whose {testPostName} is made can be turned on.',
  trial_not_made: 'The {testPostName} is not made yet. Turn the Pipeline on when it is ready.',
  needs: NEEDS_TEXT,
  no_cadence: 'This Pipeline has no Cadence, so it would make no Posts. Set its Cadence first.',
  end_date_gone: 'Its end date has gone, so it would end at once. Change the end date first.',
}

/** What was made of a test Post. It has files in place of Checks when its Recipe uploads nothing. */
export type TrialVersion = {
  readonly number: number
  /**
   * Null when there are files, and also allowed beside Checks.
   */
  readonly lengthSeconds: number | null
  /**
   * Empty when there are files; otherwise exactly as many as POST_SHEET_CHECKS.
   */
  readonly checks: readonly VersionCheck[]
  readonly files?: readonly TrialMadeFile[]
}

/** Why a test Post stopped. */
export type TrialStop =
  | { readonly kind: 'failed'; readonly step: string; readonly why: string; readonly whyHe?: string }
  | {
      readonly kind: 'paused'
      readonly pause: ToolPauseKind
      readonly tool: CostTool
      /**
       * Null when the answer names no step that can be read; the pause is still shown.
       */
      readonly step: string | null
      /**
       * Kept for a pause of the kind 'sign_in' alone.
       */
      readonly notConnected?: true
    }

/** The Post that a Pipeline makes to be looked at before it goes live. It is never published. */
const readPostFacts = resultReaderOf({
  id: needs(isRecordId, () => t('The test Post has no id.')),
  state: needs(isPostState, () => t('The test Post is in a state this app does not know.')),
  made: needs(orNull(by(readTrialVersion)), () => t("The test Post's Version cannot be read.")),
  /** What it has cost so far. */
  spent: optional(isSpentByTool),
  cover: optional(by(readPostCoverRef)),
  pictures: optional(by(readPostPicturesRef)),
  stuck: optional(oneOf([true])),
  /** The user name of whoever makes it, when that is on another Computer than this one. */
  maker: optional(isText),
  /** The step that it is at, while it is being made. */
  progress: optional(by(readMakingStepNow)),
  /** The Pipeline is turned on as soon as it is made. */
  thenLive: optional(oneOf([true])),
})
/** The Post that a Pipeline makes to be looked at before it goes live. It is never published. */
export type TrialPost = Read<typeof readPostFacts> & { readonly stopped?: TrialStop }

export type TrialPostAnswer = {
  readonly pageId: string
  readonly pipelineId: string
  /**
   * Null when the Pipeline has no test Post, which is a sound answer.
   */
  readonly trialPost: TrialPost | null
}

export type TrialStarted = {
  readonly postId: string
  /**
   * Comes from the caller of readTrialStarted, not from the answer.
   */
  readonly restarted: boolean
  readonly pickedUpAt?: string
  /** Whether this Computer's working files of the Post are of no use any more. */
  readonly startOver?: true
}

export type GoLiveFacts = {
  readonly state: PipelineState
  readonly channels: readonly { readonly state: ChannelState }[]
  readonly cadenceRows: number
  readonly endDateGone: boolean
  /**
   * Null when there is no test Post. It is not looked at for a Pipeline made from Clips.
   */
  readonly trialPost: PostState | null
  readonly clips: boolean
}

export function readTrialPost(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<TrialPostAnswer> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a test Post."))
  // Stops here, so nothing is said about a Post that belongs to another Pipeline.
  if (body.pageId !== pageId || body.pipelineId !== pipelineId) {
    return unreadable(t('The online service answered with another Pipeline than the one asked for.'))
  }
  // Must come before the test for a record, which null would fail. A missing trialPost goes on to
  // that test and is refused.
  if (body.trialPost === null) return { ok: true, value: { pageId, pipelineId, trialPost: null } }
  if (!isRecord(body.trialPost)) return unreadable(t('The test Post is not a Post.'))
  const read = readPost(body.trialPost)
  return read.ok ? { ok: true, value: { pageId, pipelineId, trialPost: read.value } } : read
}

/**
 * The answer must name the Post and say that it is being made. The time and startOver are extras:
 * one that does not fit is left off, and the rest still stands.
 */
export function readTrialStarted(body: unknown, restarted: boolean): ReadResult<TrialStarted> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a test Post."))
  const { postId, state, pickedUpAt, startOver } = body
  if (!isRecordId(postId)) return unreadable(t('The online service did not name the test Post.'))
  if (state !== 'creating') {
    return unreadable(t('The online service did not say the test Post was being made.'))
  }
  // startOver needs both the caller's restarted and a true in the answer, so a test Post that is
  // made for the first time does not get it.
  return {
    ok: true,
    value: {
      postId,
      restarted,
      ...(isTime(pickedUpAt) && { pickedUpAt }),
      ...(restarted && startOver === true && { startOver }),
    },
  }
}

export function readTrialStopped(body: unknown): ReadResult<{ readonly postId: string }> {
  const { postId, state } = fieldsOf(body)
  if (!isRecordId(postId)) return unreadable(t('The online service did not name the test Post.'))
  // 'unclaimed' is the one state taken as proof of the stop; any other refuses the answer, even
  // with a sound id.
  return state === 'unclaimed'
    ? { ok: true, value: { postId } }
    : unreadable(t('The online service did not say the test Post was stopped.'))
}

/** Whether a Pipeline may be turned on. One made from Clips has no test Post. */
export function checkGoLive(facts: GoLiveFacts): RuleResult<undefined, GoLiveRule> {
  const rule = goLiveRule(facts)
  return rule === undefined ? { ok: true, value: undefined } : { ok: false, rule }
}

export function goLiveProblemText(rule: GoLiveRule, format?: PipelineFormat | null): string {
  return t(GO_LIVE_TEXTS[rule], { testPostName: testPostName(format) })
}

export function makeTrialProblemText(refusal: MakeTrialRefusal, format?: PipelineFormat | null): string {
  return t(MAKE_TRIAL_TEXTS[refusal], { test: testPostName(format) })
}

/**
 * The reason for a stop is read last because it depends on the state. One that cannot be read does
 * not refuse the Post, which then has no stopped at all.
 */
function readPost(post: Fields): ReadResult<TrialPost> {
  const read = readPostFacts(post)
  if (!read.ok) return read
  const stopped = readStop(read.value.state, post.failure, post.pause)
  return { ok: true, value: { ...read.value, ...(stopped && { stopped }) } }
}

/**
 * Has to be a function declaration: readPostFacts above uses it while the module loads, when a
 * const down here would not be set yet.
 */
function readTrialVersion(value: unknown): TrialVersion | undefined {
  if (!isRecord(value) || !isWholePositive(value.number)) return undefined
  const { number, lengthSeconds } = value
  // Files decide the shape, even an empty list of them. Length and Checks are then not read, and
  // null counts as no files.
  if (value.files !== undefined && value.files !== null) {
    const files = readTrialMadeFiles(value.files)
    return files ? { number, lengthSeconds: null, checks: [], files } : undefined
  }
  // Null is allowed, but 0 or a missing length makes the Version unreadable.
  if (lengthSeconds !== null && !isPositive(lengthSeconds)) return undefined
  // Counted before and after reading, as readable leaves out what it cannot read. With five
  // needed, six Checks of which one is bad would pass the second count, and five of which one is
  // bad would pass the first.
  if (!Array.isArray(value.checks) || value.checks.length !== POST_SHEET_CHECKS.length) return undefined
  const checks = readable(value.checks, readCheck)
  return checks.length === POST_SHEET_CHECKS.length ? { number, lengthSeconds, checks } : undefined
}

/**
 * Gives a reason only when it agrees with the state, so a failure left over on a Post that is
 * 'creating' again is not shown.
 */
function readStop(state: PostState, failure: unknown, pause: unknown): TrialStop | undefined {
  const { step, why, whyHe } = fieldsOf(failure)
  if (state === 'failed' && isStepText(step) && isTextUpTo(why, FAILURE_WHY_MAX)) {
    return { kind: 'failed', step, why, ...(isText(whyHe) && { whyHe }) }
  }
  const { kind, tool, step: pausedStep, notConnected } = fieldsOf(pause)
  // The kind is tested first, since it is then used to look up the state that goes with it. A
  // 'credits' pause on a Post that waits for a sign-in does not match, and gives nothing.
  if (!isOneOf(TOOL_PAUSE_KINDS, kind) || !isCostTool(tool) || TOOL_PAUSE_STATES[kind] !== state) {
    return undefined
  }
  return {
    kind: 'paused',
    pause: kind,
    tool,
    step: isStepText(pausedStep) ? pausedStep : null,
    ...(kind === 'sign_in' && notConnected === true && { notConnected }),
  }
}

/**
 * The order decides which rule is told when several are broken: the state first, then the test
 * Post, the channels, the Cadence and the end date.
 */
function goLiveRule(facts: GoLiveFacts): GoLiveRule | undefined {
  const { state, channels, clips } = facts
  // A Pipeline made from Clips may go live from 'draft' as well as from 'trial', because it makes
  // no test Post that would move it on.
  if (state !== 'trial' && !(clips && state === 'draft')) return 'not_trial'
  if (!clips && facts.trialPost !== 'needs_approval') return 'trial_not_made'
  // The length is tested because every is true for an empty list, and a Pipeline without channels
  // would pass. One channel whose login does not work is enough to fail.
  const needsAreClear = channels.length > 0 && channels.every(channel => loginWorks(channel.state))
  if (!needsAreClear) return 'needs'
  if (facts.cadenceRows === 0) return 'no_cadence'
  return facts.endDateGone ? 'end_date_gone' : undefined
}

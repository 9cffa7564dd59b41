import { textStart } from '../../core/cut-text.ts'
import {
  checkedValue,
  fieldsOf,
  givenText,
  isRecord,
  type ReadResult,
  unreadable,
  valueRead,
} from '../../core/parsed.ts'
import {
  by,
  needs,
  oneOf,
  optional,
  orElse,
  type Read,
  readerOf,
  resultReaderOf,
  textUpTo,
} from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { COST_TOOL_NAMES, COST_TOOLS, type CostTool, isCostTool } from '../../costs/cost-tools.ts'
import { isSheetMaker } from '../../posts/maker-words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import { MAKING_STATES, type PostState } from '../../posts/post-states.ts'

export const isMakingState = oneOf(MAKING_STATES)

/** Why making waits for a paid tool. */
export const TOOL_PAUSE_KINDS = ['credits', 'sign_in'] as const
export type ToolPauseKind = (typeof TOOL_PAUSE_KINDS)[number]

/** The state in which each pause puts a Post. */
export const TOOL_PAUSE_STATES = {
  credits: 'waiting_for_tool_credits',
  sign_in: 'waiting_for_tool_sign_in',
} as const satisfies Readonly<Record<ToolPauseKind, PostState>>

/** The tools that making may wait for. */
export const PAUSE_TOOLS = COST_TOOLS

/** The longest id or name of a step in a report of making. */
export const PAUSE_STEP_MAX = 100
export const isStepText = textUpTo(PAUSE_STEP_MAX)

/** Why a paused Post is not made again. */
export const PAUSE_REFUSALS = ['not_making', 'not_waiting', 'not_maker', 'no_maker'] as const
export type PauseRefusal = (typeof PAUSE_REFUSALS)[number]

type MakingState = (typeof MAKING_STATES)[number]

/** The step that a report of making is about. */
export const readReportedStep = readerOf({ id: isStepText, name: isStepText })
export type ReportedStep = Read<typeof readReportedStep>

/** What the making process says when a tool stops it that the Maker can put right. */
const readPause = resultReaderOf(
  {
    kind: needs(
      oneOf(TOOL_PAUSE_KINDS),
      kind => `The pause's kind is ${givenText(kind)}; it must be ${TOOL_PAUSE_KINDS.join(' or ')}.`,
    ),
    tool: needs(
      isCostTool,
      tool => `The pause's tool is ${givenText(tool)}; it must be ${PAUSE_TOOLS.join(' or ')}.`,
    ),
    step: needs(by(readReportedStep), () =>
      t('The pause needs the step it stopped at, with an id and a name of at most {most} characters.', {
        most: PAUSE_STEP_MAX,
      }),
    ),
    /** The Computer never had a sign-in to the tool, or was signed out of it. */
    notConnected: optional(
      needs(oneOf([true]), () => t("The pause's notConnected must be true, or left out.")),
    ),
  },
  () => t('The pause is not an object with a kind, a tool and a step.'),
)
export type ToolPause = Read<typeof readPause>

/** A pause as the Members of the Page see it. */
const readShown = readerOf({
  kind: oneOf(TOOL_PAUSE_KINDS),
  tool: isCostTool,
  step: orElse(isStepText, null),
  maker: isSheetMaker,
  notConnected: optional(oneOf([true])),
})
export type SheetPause = Read<typeof readShown>

type PausedTool = Pick<ToolPause, 'tool' | 'notConnected'>

const REFUSAL_TEXTS: Readonly<Record<PauseRefusal, string>> = {
  not_making: 'This Post is not being made any more. Look at it again.',
  not_waiting: 'This Post is not waiting for a tool any more. Look at it again.',
  not_maker: "Only this Post's Maker can make it again: it is made on their computer, with their accounts.",
  no_maker: "This Post's Maker is not on the Page any more, so nobody can make it again.",
}

/** What a Post in one of these states says in place of that it is not made, or does not wait. */
const STATE_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  creating: 'This Post is already being made again.',
  changes_requested: 'This Post is already being made again.',
  unclaimed: 'This Post was let go. Pick it up to make it again.',
  failed: 'This Post Failed, so it does not wait any more. Look at it again to see why.',
  expired: 'This Post Expired: it reached its publish time before it was made.',
}

/** A step as reports name it, cut to what their readers take: a report that is refused would be lost. */
export function reportedStep({ id, name }: ReportedStep): ReportedStep {
  return { id: textStart(id, PAUSE_STEP_MAX), name: textStart(name, PAUSE_STEP_MAX) }
}

export function parseToolPauseReport(value: unknown): ReadResult<ToolPause> {
  const pause = readPause(value)
  const { kind, notConnected } = fieldsOf(value)
  return checkedValue(valueRead(pause), [
    ...(pause.ok ? [] : pause.problems),
    notConnected === true &&
      kind === 'credits' &&
      t('A pause for credits cannot be for a tool that is not connected.'),
  ])
}

export function readSheetPause(value: unknown): SheetPause | undefined {
  const pause = readShown(value)
  if (!pause?.notConnected || pause.kind === 'sign_in') return pause
  const { notConnected: _notConnected, ...rest } = pause
  return rest
}

/** Reads the answer that a stopped Post is being made again. */
export function readResumedMaking(
  body: unknown,
  postId: string,
): ReadResult<{ readonly id: string; readonly state: MakingState }> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a Post being made again."))
  const { id, state } = body
  return checkedValue(isMakingState(state) ? { id: postId, state } : undefined, [
    id !== postId && t('The online service answered with another Post than the one asked for.'),
    !isMakingState(state) && t('The Post is not being made again in the answer.'),
  ])
}

export function readPauseRefused(body: unknown): Refusal<PauseRefusal> | null {
  return readRefusal(body, PAUSE_REFUSALS)
}

export function pauseRefusalText(refusal: PauseRefusal, state: PostState | null): string {
  const isAboutState = refusal === 'not_making' || refusal === 'not_waiting'
  const known = isAboutState && state !== null ? STATE_TEXTS[state] : undefined
  return t(known ?? REFUSAL_TEXTS[refusal])
}

export function toolPauseSignInLabel({ tool, notConnected }: PausedTool): string {
  if (tool === 'heygen') return notConnected ? t('Add your HeyGen key') : t('Add a new HeyGen key')
  const value = COST_TOOL_NAMES[tool]
  return notConnected ? t('Connect {tool}', { tool: value }) : t('Sign in to {tool}', { tool: value })
}

export function toolPauseSignInNote({ tool, notConnected }: PausedTool): string {
  if (tool === 'heygen') return t('The Post carries on by itself after you add the key.')
  return notConnected
    ? t('The Post carries on by itself after you connect it.')
    : t('The Post carries on by itself after you sign in.')
}

/** What to do before making is tried again at a tool that ran out of money. */
export function toolPauseRetryNote(tool: CostTool): string {
  if (tool === 'heygen') {
    return t(
      'Add to your HeyGen API balance first. What is already paid for is collected, not paid for again.',
    )
  }
  return t('Top up {tool} first. What is already paid for is collected, not paid for again.', {
    tool: COST_TOOL_NAMES[tool],
  })
}

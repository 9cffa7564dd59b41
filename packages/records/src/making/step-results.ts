/*
 * Turns a step's journal entry into the result that is kept online, and reads such results back
 * from data of unknown shape. `stepResultOf` builds a result that keeps the rules between state,
 * error, text and files; `readStepResult` checks those same rules and gathers problems instead of
 * ending at the first. `readSavedSteps` runs that reader over a whole answer, passing along the
 * steps read so far so that a repeated one is noticed. Orders and earlier costs that do not read
 * are dropped without a problem.
 */
import { textStart } from '../core/cut-text.ts'
import {
  fieldsOf,
  isAbsent,
  isFilledTextList,
  isNotBlank,
  isNotNegative,
  isOneOf,
  isRecord,
  isTime,
  isWholeBetween,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../core/read-fields.ts'
import { isRecordId } from '../core/record-id.ts'
import { rounded } from '../core/rounding.ts'
import { utf8Bytes } from '../core/utf8-bytes.ts'
import { t } from '../core/words.ts'
import { isSpentByTool } from '../costs/spent-by-tool.ts'
import type { PostState } from '../posts/post-states.ts'
import type { Step } from '../recipes/recipe.ts'
import { type ChosenAsset, readChosenAssets } from './chosen-assets.ts'
import type { JournalEntry, StepJournal } from './journal/step-journal.ts'
import { readStepFiles, type StepFile } from './step-files.ts'
import { readStepOrders, type StepOrders, stepOrdersOf } from './step-orders.ts'
import { MOST_SAVED_ACTIVE_MS, readStepSize, type StepSize } from './step-size.ts'

export const STEP_RESULT_STATES = ['done', 'failed'] as const
/** The longest text of a result, as JSON. */
export const STEP_TEXT_MAX_BYTES = 256 * 1024
/**
 * Counted by the string's `length`, unlike the limit of the text, which is in bytes of its JSON.
 */
export const STEP_ERROR_MAX = 2000
export const MOST_SAVED_STEPS = 1000
export const MOST_SAVED_ATTEMPTS = 1000
export const MOST_SAVED_CREDITS = 1_000_000

export const STEP_SAVE_REFUSALS = ['not_making', 'not_maker', 'wrong_version'] as const
export type StepSaveRefusal = (typeof STEP_SAVE_REFUSALS)[number]

/** What an AI step wrote: the object in its file. */
export type StepText = Readonly<Record<string, unknown>>

/** How a step ended, kept online for whoever carries the Post on. */
export type StepResult = {
  readonly state: (typeof STEP_RESULT_STATES)[number]
  /** Its place in the Recipe, from 0. */
  readonly position: number
  readonly attempts: number
  readonly creditsUsed: number
  /** There, as text, only when the step failed; such a step has neither a text nor files. */
  readonly error: string | null
  readonly text: StepText | null
  readonly assets: readonly ChosenAsset[]
  readonly files: readonly StepFile[]
  readonly startedAt?: string
  readonly activeMs?: number
  readonly size?: StepSize
  readonly orders?: StepOrders
  /** The later steps that still collect what was ordered for them. It is told with each result, and not kept in it. */
  readonly laterOrders?: readonly string[]
} & EarlierCosts

/** What the making had paid by then for steps that it made again, and what it may have paid besides. */
type EarlierCosts = Pick<StepJournal, 'spentBefore' | 'perhapsSpent'>

export type SavedStep = StepResult & { readonly step: string; readonly savedAt: string }

const MADE = 'This Post is already made, so the results of its steps are not kept online.'
const NOT_MAKING_TEXTS: Readonly<Partial<Record<PostState, string>>> = {
  unclaimed: 'This Post was let go, so the results of its steps are not kept online.',
  needs_approval: MADE,
  scheduled: MADE,
  publishing: MADE,
  published: MADE,
  expired: 'This Post Expired, so the results of its steps are not kept online.',
}
const REFUSAL_TEXTS: Readonly<Record<StepSaveRefusal, string>> = {
  not_making:
    'This Post is not being made on this computer any more, so the results of its steps are not kept online.',
  not_maker:
    'Only the Maker of a Post keeps the results of its steps online: the Post is being made by someone else.',
  wrong_version:
    'The online service has a different Version of this Post than the one this computer is making, so the results of its steps are not kept online.',
}

/**
 * Gives a value only when no field has a problem. The order of the fields is the order of the
 * messages: a running step with -1 credits is told about its state first, then about the credits.
 */
export function readStepResult(value: unknown): ReadResult<StepResult> {
  const given = fieldsOf(value)
  const { state, position, attempts, creditsUsed = 0, error = null, text = null } = given
  const read = readFields(addProblem => ({
    state: isOneOf(STEP_RESULT_STATES, state)
      ? state
      : addProblem(t('The state is not one of {known}.', { known: STEP_RESULT_STATES.join(', ') })),
    position: isWholeBetween(position, 0, MOST_SAVED_STEPS - 1)
      ? position
      : addProblem(
          t("The step's place is not a whole number from 0 to {most}.", { most: MOST_SAVED_STEPS - 1 }),
        ),
    attempts: isWholeBetween(attempts, 1, MOST_SAVED_ATTEMPTS)
      ? attempts
      : addProblem(t('The tries are not a whole number from 1 to {most}.', { most: MOST_SAVED_ATTEMPTS })),
    creditsUsed:
      isNotNegative(creditsUsed) && creditsUsed <= MOST_SAVED_CREDITS
        ? creditsUsed
        : addProblem(t('The credits are not a number from 0 to {most}.', { most: MOST_SAVED_CREDITS })),
    error: readError(error, state, addProblem),
    text: readText(text, state, addProblem),
    assets: unwrap(readChosenAssets(given.assets === undefined ? [] : given.assets), addProblem),
    files: readFiles(given.files, state, addProblem),
    measured: readMeasured(given, addProblem),
  }))
  if (!read.ok) return read
  const { measured, ...result } = read.value
  // Orders on a finished result are passed over without a problem, in line with `stepOrdersOf`,
  // which gives none for a finished step.
  const orders = state === 'failed' && readStepOrders(given.orders)
  return {
    ok: true,
    value: {
      ...result,
      ...measured,
      ...(orders && { orders }),
      ...(isFilledTextList(given.laterOrders) && { laterOrders: given.laterOrders }),
      ...earlierCostsOf(given),
    },
  }
}

/** What does not read is left out. */
export function earlierCostsOf({
  spentBefore,
  perhapsSpent,
}: Readonly<Partial<Record<keyof EarlierCosts, unknown>>>): EarlierCosts {
  return {
    ...(isSpentByTool(spentBefore) && { spentBefore }),
    ...(isSpentByTool(perhapsSpent) && { perhapsSpent }),
  }
}

/** The result to keep of a step. One that was cut off, or is under way, counts as failed. */
export function stepResultOf(
  position: number,
  entry: JournalEntry,
  text: StepText | null,
  files: readonly StepFile[] = [],
): StepResult {
  const { state, attempts, jobs = [], error, assets = [], startedAt, activeMs, size } = entry
  // The error, the text and the files below all follow this flag, which keeps them acceptable to
  // `readStepResult`: a finished step drops the error of an earlier try, any other drops its text
  // and files.
  const isDone = state === 'done'
  // Jobs with a `CARRIED_ON_ID` are left out of the orders, yet their credits still count in
  // `creditsUsed`, which adds up every job of the entry.
  const orders = stepOrdersOf(entry)
  // A count of 0 tries becomes 1, the least that can be read back. A missing or blank error gets a
  // standard sentence, since a failed result without one is refused, and a long one is cut to the
  // limit.
  return {
    state: isDone ? 'done' : 'failed',
    position,
    attempts: Math.max(1, attempts),
    creditsUsed: rounded(jobs.reduce((sum, { credits }) => sum + credits, 0)),
    error: isDone ? null : textStart(error?.trim() || t('The step did not finish.'), STEP_ERROR_MAX),
    text: isDone ? text : null,
    assets,
    files: isDone ? files : [],
    ...(startedAt !== undefined && { startedAt }),
    ...(activeMs !== undefined && { activeMs }),
    ...(size && { size }),
    ...(orders && { orders }),
  }
}

/** Reads the results that are kept of a Version. */
export function readSavedSteps(
  body: unknown,
  postId: string,
  version: number,
): ReadResult<readonly SavedStep[]> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a list of a Post's steps."))
  const problems: string[] = []
  // Reading goes on after a wrong Post or Version, so the problems of the steps are told along
  // with it.
  if (body.postId !== postId || body.version !== version) {
    problems.push(
      t('The online service answered with the steps of another Post or Version than the one asked for.'),
    )
  }
  if (!Array.isArray(body.steps)) {
    return { ok: false, problems: [...problems, t("The answer does not list the Post's steps.")] }
  }
  // Keyed by step id, in the order of the answer. Only steps that read well get in, so an id
  // counts as named twice only when an earlier entry with it was accepted.
  const saved = new Map<string, SavedStep>()
  for (const [index, entry] of body.steps.entries()) {
    const read = readSavedStep(entry, t('Step {number} of the answer', { number: index + 1 }), saved)
    if (read.ok) saved.set(read.value.step, read.value)
    else for (const problem of read.problems) problems.push(problem)
  }
  // A single problem refuses the whole list, with the steps that did read.
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: [...saved.values()] }
}

/**
 * The state sharpens the text only for `not_making`. With `expired` that refusal says the Post
 * Expired; with `null`, or a state that has no text of its own, it falls back to the general
 * sentence.
 */
export function stepSaveRefusalText(refusal: StepSaveRefusal, state: PostState | null): string {
  const known = refusal === 'not_making' && state !== null ? NOT_MAKING_TEXTS[state] : undefined
  return t(known ?? REFUSAL_TEXTS[refusal])
}

/** Whether what a step writes is kept as a text, not as a file. */
export function stepWritesText({ kind }: Pick<Step, 'kind'>): boolean {
  return kind === 'ai'
}

function readError(error: unknown, state: unknown, addProblem: AddProblem): string | null | undefined {
  // A missing error is wrong only for a failed step. With a state that is itself unknown it
  // passes, so that one mistake gives one message.
  if (state === 'failed' && error === null) return addProblem(t('A step that failed says why.'))
  if (error === null) return error
  if (!isNotBlank(error)) addProblem(t('The error is not text.'))
  else if (error.length > STEP_ERROR_MAX) {
    addProblem(t('The error is more than {most} characters.', { most: STEP_ERROR_MAX }))
  }
  if (state === 'done') addProblem(t('A step that finished has no error.'))
  return isNotBlank(error) ? error : undefined
}

function readText(text: unknown, state: unknown, addProblem: AddProblem): StepText | null | undefined {
  if (text === null) return text
  if (!isRecord(text)) addProblem(t('The text is not an object.'))
  else if (jsonBytes(text) > STEP_TEXT_MAX_BYTES) {
    addProblem(t('The text is more than {most} bytes.', { most: STEP_TEXT_MAX_BYTES }))
  }
  if (state === 'failed') addProblem(t('A step that failed has no text: what it wrote is not a result.'))
  return isRecord(text) ? text : undefined
}

function readFiles(
  value: unknown = [],
  state: unknown,
  addProblem: AddProblem,
): readonly StepFile[] | undefined {
  const files = unwrap(readStepFiles(value), addProblem)
  // An empty list is fine for a failed step, and is what `stepResultOf` writes for one; only files
  // in it are refused.
  return state === 'failed' && files && files.length > 0
    ? addProblem(t('A step that failed has no files: what it left is not a result.'))
    : files
}

/**
 * None of the three is required: a missing or `null` one passes and leaves no key, while one that
 * is there but wrong, such as 1.5 ms, adds a problem. A working time of 0 is kept.
 */
function readMeasured(
  { startedAt, activeMs, size: given }: Readonly<Record<string, unknown>>,
  addProblem: AddProblem,
): Pick<StepResult, 'startedAt' | 'activeMs' | 'size'> {
  if (!isAbsent(startedAt) && !isTime(startedAt)) addProblem(t('The time the step started is not a time.'))
  const isMeasured = isWholeBetween(activeMs, 0, MOST_SAVED_ACTIVE_MS)
  if (!isAbsent(activeMs) && !isMeasured) {
    addProblem(
      t('The time the step worked is not a whole number of milliseconds from 0 to {most}.', {
        most: MOST_SAVED_ACTIVE_MS,
      }),
    )
  }
  const size = isAbsent(given) ? undefined : unwrap(readStepSize(given), addProblem)
  return { ...(isTime(startedAt) && { startedAt }), ...(isMeasured && { activeMs }), ...(size && { size }) }
}

/**
 * The id, the time and the repeat are checked in turn, and the first that fails is the only
 * problem told. Problems of the result itself come after that, each with `where` in front, as in
 * `Step 3 of the answer: ...`.
 */
function readSavedStep(
  value: unknown,
  where: string,
  earlier: ReadonlyMap<string, SavedStep>,
): ReadResult<SavedStep> {
  const { step, savedAt } = fieldsOf(value)
  if (!isRecordId(step)) return unreadable(t('{where} has no step id.', { where }))
  if (!isTime(savedAt)) return unreadable(t('{where} has no time it was saved.', { where }))
  if (earlier.has(step)) return unreadable(t('{where} names the step {step} twice.', { where, step }))
  const result = readStepResult(value)
  return result.ok
    ? { ok: true, value: { ...result.value, step, savedAt } }
    : { ok: false, problems: result.problems.map(problem => `${where}: ${problem}`) }
}

function jsonBytes(text: StepText): number {
  try {
    // A text that cannot be turned into JSON counts as endlessly big, so `readText` refuses it as
    // over the limit and no exception leaves the reader.
    return utf8Bytes(JSON.stringify(text))
  } catch {
    // Nested too deep to be sent.
    return Infinity
  }
}

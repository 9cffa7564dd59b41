import type { Fix } from '../../checks/fixes/check-fixes.ts'
import { type Repair, readRepairs } from '../../checks/fixes/repairs.ts'
import {
  fieldsOf,
  isCount,
  isOneOf,
  isRecord,
  isString,
  isText,
  isTextList,
  isTime,
  isWholeBetween,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isSpentByTool, type SpentByTool } from '../../costs/spent-by-tool.ts'
import { type GrokSent, readGrokSent } from '../../steps/tools/grok-plates-step.ts'
import { type AiUse, readAiUse } from '../ai/ai-use.ts'
import { type ChosenAsset, readChosenAssets } from '../chosen-assets.ts'
import { readStepSize, type StepSize } from '../step-size.ts'
import {
  type AiSession,
  type OrderMark,
  type PaidJob,
  parseAiSession,
  parseJob,
  parseOrdering,
} from './journal-entry.ts'
import { parseFixes, parseWaitingFix, type WaitingFix } from './journal-fixes.ts'

export const JOURNAL_STATES = ['running', 'done', 'failed'] as const

/** How far a step got. One that is still running when it is read again was cut off. */
export type JournalEntry = {
  readonly state: (typeof JOURNAL_STATES)[number]
  /** How many tries have begun. */
  readonly attempts: number
  readonly error?: string
  readonly note?: string
  /** What its tries paid for, in that order. */
  readonly jobs?: readonly PaidJob[]
  readonly ordering?: OrderMark
  readonly assets?: readonly ChosenAsset[]
  readonly aiSession?: AiSession
  readonly grok?: GrokSent
  /** When its first try began. */
  readonly startedAt?: string
  /** How long its tries worked, without the waits between them. */
  readonly activeMs?: number
  readonly size?: StepSize
  readonly aiUse?: AiUse
}

/** What another Computer had made when this one carried the Post on. */
export type CarriedOn = {
  readonly steps: readonly string[]
  readonly spent: SpentByTool
  /** Some of what was made was not online any more. */
  readonly partial?: true
}

export type AiUsagePause = { readonly step: string; readonly resumesAt: string }

/** What stood before the round of fixes under way, to go back to when the round makes the Post worse. */
export type BestRound = {
  readonly round: number
  /** How many must-fix findings started the round. */
  readonly findings: number
  readonly folder: string
  readonly saved: readonly string[]
  readonly spent: SpentByTool
}

/** What was made and paid of one Post so far; a stopped making carries on from this file. */
export type StepJournal = {
  readonly steps: Readonly<Record<string, JournalEntry>>
  /** Every time the Post was sent back, the oldest first. */
  readonly fixes?: readonly Fix[]
  readonly waitingFix?: WaitingFix
  readonly waitingRedo?: { readonly id: string; readonly note: string; readonly from: string }
  readonly recipeChange?: { readonly id: string; readonly why: string }
  /** What jobs cost whose entries are gone. */
  readonly spentBefore?: SpentByTool
  /** What the fixes cost that the Post made by itself. */
  readonly fixSpent?: SpentByTool
  readonly carriedOn?: CarriedOn
  readonly aiUsagePause?: AiUsagePause
  /** A round of fixes is under way, which the Checks have not judged yet. */
  readonly fixing?: true
  /** The waiting fix that a person started. */
  readonly startedFix?: string
  /** The count of Retry steps up to which lost orders are forgotten. */
  readonly orderedAgain?: number
  readonly repairs?: readonly Repair[]
  readonly bestRound?: BestRound
}

export function parseStepJournal(value: unknown): ReadResult<StepJournal> {
  if (!isRecord(value) || !isRecord(value.steps)) {
    return unreadable('The journal is not an object with steps.')
  }
  const problems: string[] = []
  const steps: [string, JournalEntry][] = []
  for (const [id, written] of Object.entries(value.steps)) {
    const entry = readEntry(id, written)
    if (entry.ok) steps.push([id, entry.value])
    else problems.push(...entry.problems)
  }
  const fields = readFields(value, problems)
  if (problems.length > 0) return { ok: false, problems }
  return { ok: true, value: { steps: Object.fromEntries(steps), ...fields } }
}

/** A step whose output was deleted is made again. */
export function isStepFinished(entry: JournalEntry | undefined, isOutputPresent: boolean): boolean {
  return entry?.state === 'done' && isOutputPresent
}

/** Tells only the first problem of an entry. */
function readEntry(id: string, value: unknown): ReadResult<JournalEntry> {
  const entry = `The entry for step "${id}"`
  if (!isRecord(value)) return unreadable(`${entry} is not an object.`)
  const { state, attempts, startedAt, activeMs } = value
  if (!isOneOf(JOURNAL_STATES, state)) {
    const states = JOURNAL_STATES.join(', ')
    return unreadable(`${entry} has state ${jsonText(state)}, which is not one of ${states}.`)
  }
  if (!isCount(attempts)) {
    return unreadable(`${entry} has attempts ${jsonText(attempts)}, which is not a count.`)
  }
  const problems: string[] = []
  const take = fieldsTaker(problems)
  const size = readStepSize(value.size)
  const fields = {
    error: take(value.error, readerOf(isString, `${entry} has an error that is not text.`)),
    note: take(value.note, readerOf(isString, `${entry} has a note that is not text.`)),
    jobs: take(value.jobs, jobs => readJobs(jobs, id)),
    ordering: take(value.ordering, parseOrdering, ([why]) => `The paid call begun by step "${id}" ${why}.`),
    assets: take(
      value.assets,
      readChosenAssets,
      why => `The Assets chosen by step "${id}" cannot be read: ${why.join(' ')}`,
    ),
    aiSession: take(
      value.aiSession,
      parseAiSession,
      ([why]) => `The AI session kept by step "${id}" ${why}.`,
    ),
    grok: take(
      value.grok,
      readGrokSent,
      why => `The request sent to Grok by step "${id}" ${why.join(', ')}.`,
    ),
    startedAt: isTime(startedAt) ? startedAt : undefined,
    activeMs: isWholeBetween(activeMs, 0) ? activeMs : undefined,
    size: size.ok ? size.value : undefined,
    aiUse: readAiUse(value.aiUse),
  }
  const [problem] = problems
  return problem === undefined
    ? { ok: true, value: { state, attempts, ...present(fields) } }
    : unreadable(problem)
}

function readJobs(value: unknown, id: string): ReadResult<readonly PaidJob[]> {
  if (!Array.isArray(value)) return unreadable(`The entry for step "${id}" has jobs that are not a list.`)
  const jobs: PaidJob[] = []
  for (const [index, written] of value.entries()) {
    const job = parseJob(written)
    if (!job.ok) return unreadable(`Job ${index + 1} of step "${id}" ${job.problems.join(', ')}.`)
    jobs.push(job.value)
  }
  return { ok: true, value: jobs }
}

function readFields(
  value: Readonly<Record<string, unknown>>,
  problems: string[],
): Omit<StepJournal, 'steps'> {
  const take = fieldsTaker(problems)
  const spent = readerOf(
    isSpentByTool,
    "The journal's credits spent before are not a number of credits for each tool.",
  )
  const orderedAgain = readerOf(
    isWholePositive,
    "The journal's count of Retry steps that ordered again is not a count.",
  )
  const repairs = readRepairs(value.repairs)
  return present({
    fixes: take(value.fixes, parseFixes),
    waitingFix: take(value.waitingFix, parseWaitingFix),
    waitingRedo: take(value.waitingRedo, readWaitingRedo),
    recipeChange: take(value.recipeChange, readRecipeChange),
    spentBefore: take(value.spentBefore, spent),
    fixSpent: take(value.fixSpent, spent),
    carriedOn: take(value.carriedOn, readCarriedOn),
    aiUsagePause: take(value.aiUsagePause, readAiUsagePause),
    fixing: take(value.fixing, readerOf(isTrue, "The journal's fixing marker is not true.")),
    startedFix: take(value.startedFix, readerOf(isText, "The journal's started fix is not the id of a fix.")),
    orderedAgain: take(value.orderedAgain, orderedAgain),
    repairs: repairs.ok && repairs.value.length > 0 ? repairs.value : undefined,
    bestRound: readBestRound(value.bestRound),
  })
}

function readWaitingRedo(value: unknown): ReadResult<NonNullable<StepJournal['waitingRedo']>> {
  const { id, note, from } = fieldsOf(value)
  return isText(id) && isText(note) && isText(from)
    ? { ok: true, value: { id, note, from } }
    : unreadable("The journal's waiting Redo is not { id, note, from }.")
}

function readRecipeChange(value: unknown): ReadResult<NonNullable<StepJournal['recipeChange']>> {
  const { id, why } = fieldsOf(value)
  return isText(id) && isText(why)
    ? { ok: true, value: { id, why } }
    : unreadable("The journal's Change the Recipe is not { id, why }.")
}

function readCarriedOn(value: unknown): ReadResult<CarriedOn> {
  const { steps, spent, partial } = fieldsOf(value)
  if (!isTextList(steps) || !isSpentByTool(spent)) {
    return unreadable("The journal's carried on steps are not { steps, spent }.")
  }
  if (partial !== undefined && partial !== true) {
    return unreadable("The journal's carried on mark is not true.")
  }
  return { ok: true, value: { steps, spent, ...(partial && { partial }) } }
}

function readAiUsagePause(value: unknown): ReadResult<AiUsagePause> {
  const { step, resumesAt } = fieldsOf(value)
  return isText(step) && isTime(resumesAt)
    ? { ok: true, value: { step, resumesAt } }
    : unreadable("The journal's pause for AI usage is not { step, resumesAt } with a time.")
}

function readBestRound(value: unknown): BestRound | undefined {
  const { round, findings, folder, saved, spent = {} } = fieldsOf(value)
  return isWhole(round) && isCount(findings) && isText(folder) && isTextList(saved) && isSpentByTool(spent)
    ? { round, findings, folder, saved, spent }
    : undefined
}

/** Reads fields that may be missing. One that does not read is `undefined` and adds its problem to the list. */
function fieldsTaker(problems: string[]) {
  return <Value>(
    field: unknown,
    read: (field: unknown) => ReadResult<Value>,
    sentenceOf?: (why: readonly string[]) => string,
  ): Value | undefined => {
    if (field === undefined) return undefined
    const result = read(field)
    if (result.ok) return result.value
    const why = sentenceOf ? [sentenceOf(result.problems)] : result.problems
    for (const problem of why) problems.push(problem)
    return undefined
  }
}

function readerOf<Value>(is: (value: unknown) => value is Value, problem: string) {
  return (value: unknown): ReadResult<Value> => (is(value) ? { ok: true, value } : unreadable(problem))
}

/** The fields that hold something. */
function present<Fields extends object>(fields: Fields): Partial<Fields> {
  const kept: Partial<Fields> = { ...fields }
  for (const name in kept) if (kept[name] === undefined) delete kept[name]
  return kept
}

function isTrue(value: unknown): value is true {
  return value === true
}

function isWhole(value: unknown): value is number {
  return Number.isInteger(value)
}

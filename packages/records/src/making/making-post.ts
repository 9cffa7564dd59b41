import { type AiDefaults, pipelineAiOf } from '../accounts/ai-accounts.ts'
import { readStepTools, type StepTool } from '../addons/routing/step-tools.ts'
import type { Blueprint } from '../blueprint/blueprint.ts'
import { parseBlueprint } from '../blueprint/parse-blueprint.ts'
import { type FixCap, fixCapFromElevenLabsTries, isFixCap } from '../checks/fixes/fix-cap.ts'
import { isCalendarDay } from '../core/calendar-days.ts'
import {
  fieldsOf,
  isAbsent,
  isNotNegative,
  isNumber,
  isRecord,
  isTextUpTo,
  isTime,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { COST_TOOLS, type CostTool, type CreditCaps, isCostTool } from '../costs/cost-tools.ts'
import { readCreditCaps } from '../costs/credit-caps.ts'
import type { Clip } from '../footage/clip/clip.ts'
import { readClipDetails } from '../footage/clip/clip-details.ts'
import { readTalkingSnap, type TalkingSnap } from '../footage/talking/talking-snap.ts'
import { type ExampleId, isExampleId } from '../recipes/examples.ts'
import type { ApprovedTotals } from './paid/cost-approval.ts'
import { isTakeOverWay, type TakeOverWay } from './take-over.ts'

const ID_MAX = 100

/** What a making job does: make the Post, or run a fix or a Redo that a Member asked for. */
export type MakingWork =
  | { readonly kind: 'make' }
  | { readonly kind: 'fix'; readonly fixId: string }
  | {
      readonly kind: 'redo'
      readonly redoId: string
      readonly note: string
      /** Whether the Maker said OK to what it pays for again. */
      readonly approved: boolean
    }

/** The Recipe of a making job. Its steps are read when the Post is made. */
export type MakingRecipe = {
  readonly version: number
  readonly steps: readonly unknown[]
  readonly tools?: readonly StepTool[]
  readonly example?: ExampleId
  readonly blueprint?: Blueprint
}

/** One making job of this Computer. */
export type MakingPost = {
  readonly pageId: string
  readonly postId: string
  readonly pipelineId: string
  readonly deadline: string
  /** The number of the Post's Version that it makes. */
  readonly version: number
  readonly work: MakingWork
  readonly fixCap: FixCap
  readonly creditCaps: CreditCaps
  readonly ai: AiDefaults['choices']
  /** Null while the Pipeline has none. */
  readonly recipe: MakingRecipe | null
  readonly pickedUpAt?: string
  readonly slotDay?: string
  readonly trial?: true
  readonly pausedForAiUsage?: true
  /** The tool that the Post waits for. */
  readonly waiting?: { readonly tool: CostTool }
  /** What the Maker said OK to beyond the receipt. */
  readonly costExtras: ApprovedTotals
  readonly costOks: number
  readonly takeOver?: TakeOverWay
  readonly stepRetries: number
  /** The step whose paid order the Maker wants placed again. */
  readonly orderAgain?: string
  readonly clip?: Clip
  readonly snap?: TalkingSnap
}

export type MakingList = {
  readonly posts: readonly MakingPost[]
  /** How many rows could not be read. */
  readonly skipped: number
  readonly readAgainAt?: string
}

/** Names a making job. Whatever lets a job that ended be tried anew changes its key. */
export function makingJobKey({ postId, work, recipe, costOks, stepRetries }: MakingPost): string {
  return [
    `${postId}/${workKey(work)}`,
    recipe ? `@v${recipe.version}` : '',
    costOks > 0 ? `+ok${costOks}` : '',
    stepRetries > 0 ? `+retry${stepRetries}` : '',
  ].join('')
}

export function readMakingList(body: unknown): ReadResult<MakingList> {
  const { posts: rows, readAgainAt } = fieldsOf(body)
  if (!Array.isArray(rows)) {
    return unreadable(t("The online service's answer is not a list of the Posts to make."))
  }
  const posts = Array.from(rows, readMakingPost).filter(post => post !== undefined)
  return {
    ok: true,
    value: { posts, skipped: rows.length - posts.length, ...(isTime(readAgainAt) && { readAgainAt }) },
  }
}

export function readMakingPost(row: unknown): MakingPost | undefined {
  if (!isRecord(row)) return undefined
  const { pageId, postId, pipelineId, deadline, version, costOks, stepRetries } = row
  if (!isRecordId(pageId) || !isRecordId(postId) || !isRecordId(pipelineId)) return undefined
  if (!isTime(deadline) || !isWholePositive(version)) return undefined
  const creditCaps = readCreditCaps(row)
  const fixCap = fixCapOf(row)
  const work = readWork(row.work)
  const recipe = readRecipe(row.recipe)
  const origin = readOrigin(row)
  if (!creditCaps.ok || !fixCap || !work || recipe === undefined || !origin) return undefined
  return {
    pageId,
    postId,
    pipelineId,
    deadline,
    version,
    work,
    fixCap,
    creditCaps: creditCaps.value,
    ai: pipelineAiOf(row.ai),
    recipe,
    ...readMarks(row),
    costExtras: readExtras(row.costExtras),
    costOks: isWholePositive(costOks) ? costOks : 0,
    stepRetries: isWholePositive(stepRetries) ? stepRetries : 0,
    ...origin,
  }
}

export function readWork(value: unknown): MakingWork | undefined {
  const { kind, fixId, redoId, note, approved } = fieldsOf(value)
  if (kind === 'make') return { kind }
  if (kind === 'fix') return isShortText(fixId) ? { kind, fixId } : undefined
  return kind === 'redo' && isShortText(redoId) && typeof note === 'string' && typeof approved === 'boolean'
    ? { kind, redoId, note, approved }
    : undefined
}

function workKey(work: MakingWork): string {
  if (work.kind === 'make') return work.kind
  if (work.kind === 'fix') return `fix/${work.fixId}`
  return `redo/${work.redoId}/${work.approved ? 'approved' : 'asked'}`
}

/** Older rows count how often a Post may use ElevenLabs. */
function fixCapOf({ fixCap, elevenLabsTries }: Readonly<Record<string, unknown>>): FixCap | undefined {
  if (isFixCap(fixCap)) return fixCap
  return isNumber(elevenLabsTries) ? fixCapFromElevenLabsTries(elevenLabsTries) : undefined
}

/** Null is a Pipeline without a Recipe; a row that leaves it out does not read. */
function readRecipe(value: unknown): MakingRecipe | null | undefined {
  if (value === null) return null
  const { version, steps, tools: written, example, blueprint: plan } = fieldsOf(value)
  if (!isWholePositive(version) || !Array.isArray(steps)) return undefined
  const tools = readStepTools(written)
  const blueprint = isAbsent(plan) ? undefined : parseBlueprint(plan)
  return {
    version,
    steps,
    ...(written !== undefined && { tools: tools.ok ? tools.value : [] }),
    ...(isExampleId(example) && { example }),
    ...(blueprint?.ok && { blueprint: blueprint.value }),
  }
}

/** What a Post is made from or waits for; a row is of no use when such a thing is given and does not read. */
function readOrigin(
  row: Readonly<Record<string, unknown>>,
): Pick<MakingPost, 'clip' | 'snap' | 'waiting'> | undefined {
  const clip = isAbsent(row.clip) ? undefined : readClipDetails(row.clip)
  const snap = isAbsent(row.snap) ? undefined : readTalkingSnap(row.snap)
  const { tool } = fieldsOf(row.waiting)
  const isWaitRead = isAbsent(row.waiting) || isCostTool(tool)
  if (clip?.ok === false || snap?.ok === false || !isWaitRead) return undefined
  return {
    ...(isCostTool(tool) && { waiting: { tool } }),
    ...(clip && { clip: clip.value }),
    ...(snap && { snap: snap.value }),
  }
}

function readMarks({
  pickedUpAt,
  slotDay,
  trial,
  pausedForAiUsage,
  takeOver,
  orderAgain,
}: Readonly<Record<string, unknown>>): Partial<MakingPost> {
  return {
    ...(isTime(pickedUpAt) && { pickedUpAt }),
    ...(isCalendarDay(slotDay) && { slotDay }),
    ...(trial === true && { trial }),
    ...(pausedForAiUsage === true && { pausedForAiUsage }),
    ...(isTakeOverWay(takeOver) && { takeOver }),
    ...(isShortText(orderAgain) && { orderAgain }),
  }
}

function readExtras(value: unknown): ApprovedTotals {
  const extras = fieldsOf(value)
  return Object.fromEntries(
    COST_TOOLS.flatMap(tool => (isNotNegative(extras[tool]) ? [[tool, extras[tool]]] : [])),
  )
}

function isShortText(value: unknown): value is string {
  return isTextUpTo(value, ID_MAX)
}

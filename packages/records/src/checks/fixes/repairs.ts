import {
  fieldsOf,
  isNotNegative,
  isOneOf,
  isRecord,
  isText,
  isTextList,
  isWholePositive,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type CostTool, isCostTool } from '../../costs/cost-tools.ts'
import { readProblemInHebrew } from '../checks-report.ts'
import { isMustFixPoint } from '../must-fix.ts'
import {
  type FoundProblem,
  type PlannedRepair,
  REPAIR_WAYS,
  type RepairWay,
  type StepFacts,
} from './check-fixes.ts'

/** What was done: the captions, a step by code, a step by an agent, plates, the voice, or another paid step. */
export const REPAIR_ACTIONS = ['captions', 'remade', 'rewrote', 'repainted', 'voice', 'paid'] as const
export type RepairAction = (typeof REPAIR_ACTIONS)[number]

/**
 * "undone": the round made the Post worse, and what it made was put back. "stopped": it met a Credit cap or a
 * free allowance before it was judged.
 */
export const REPAIR_OUTCOMES = ['fixed', 'not_fixed', 'undone', 'stopped'] as const
export type RepairOutcome = (typeof REPAIR_OUTCOMES)[number]

export type RepairCost =
  | { readonly free: true }
  /** The amount is known once the round is charged. */
  | { readonly tool: CostTool; readonly amount: number | null }

/** A plate's picture before its repair and after it, as paths in the Post's folder. */
export type RepairStill = { readonly before: string; readonly after: string }

/** One problem that a round of fixes set out to repair, and what came of it. */
export type Repair = {
  readonly round: number
  readonly finding: Pick<FoundProblem, 'check' | 'problem' | 'where' | 'point' | 'he'>
  readonly way: RepairWay
  readonly action: RepairAction
  /** The step that the problem blamed. */
  readonly step: string
  /** The plates painted again. */
  readonly plates?: readonly string[]
  readonly cost: RepairCost
  readonly stills?: readonly RepairStill[]
  /** Missing while the round runs. */
  readonly outcome?: RepairOutcome
}

const CAPTIONS_CHECK = 3

export function repairAction(
  { finding, way, voice, fix }: PlannedRepair,
  steps: readonly StepFacts[],
): RepairAction {
  const blamed = steps.find(({ id }) => id === finding.step)
  if (fix.repaint && blamed?.kind === 'tool') return 'repainted'
  switch (way) {
    case 'code':
      return finding.check === CAPTIONS_CHECK || finding.rerun ? 'captions' : 'remade'
    case 'agent':
      return 'rewrote'
    case 'paid':
      return voice ? 'voice' : 'paid'
  }
}

/** The record of a repair whose round starts now. */
export function repairOf(planned: PlannedRepair, round: number, steps: readonly StepFacts[]): Repair {
  const { finding, way, tool, fix } = planned
  const { check, problem, where, point, he, step } = finding
  return {
    round,
    finding: {
      check,
      problem,
      ...(where !== undefined && { where }),
      ...(point && { point }),
      ...(he && { he }),
    },
    way,
    action: repairAction(planned, steps),
    step,
    ...(fix.repaint && { plates: fix.repaint }),
    cost: way === 'paid' && tool ? { tool, amount: null } : { free: true },
  }
}

/** Reads a list of repairs, which counts only as a whole. */
export function readRepairs(value: unknown): ReadResult<readonly Repair[]> {
  if (!Array.isArray(value)) return unreadable('The repairs are not a list.')
  const repairs: Repair[] = []
  for (const [index, entry] of value.entries()) {
    const repair = readRepair(entry)
    if (!repair) return unreadable(`Repair ${index + 1} is not one Vellora reads.`)
    repairs.push(repair)
  }
  return { ok: true, value: repairs }
}

export function readRepair(value: unknown): Repair | undefined {
  const { round, way, action, step, plates, outcome, ...more } = fieldsOf(value)
  const finding = readFinding(more.finding)
  const cost = readCost(more.cost)
  const stills = more.stills === undefined ? [] : readStills(more.stills)
  if (!finding || !cost || !stills) return undefined
  if (!isWholePositive(round) || !isOneOf(REPAIR_WAYS, way) || !isOneOf(REPAIR_ACTIONS, action))
    return undefined
  if (!isText(step) || (plates !== undefined && !isTextList(plates))) return undefined
  if (outcome !== undefined && !isOneOf(REPAIR_OUTCOMES, outcome)) return undefined
  return {
    round,
    finding,
    way,
    action,
    step,
    ...(plates && { plates }),
    cost,
    ...(more.stills !== undefined && { stills }),
    ...(outcome && { outcome }),
  }
}

function readFinding(value: unknown): Repair['finding'] | undefined {
  const { check, problem, where, point, he } = fieldsOf(value)
  if (!isWholePositive(check) || !isText(problem)) return undefined
  if ((where !== undefined && !isText(where)) || (point !== undefined && !isMustFixPoint(point)))
    return undefined
  const hebrew = readProblemInHebrew(he)
  if (he !== undefined && !hebrew) return undefined
  return { check, problem, ...(where && { where }), ...(point && { point }), ...(hebrew && { he: hebrew }) }
}

function readCost(value: unknown): RepairCost | undefined {
  const { free, tool, amount } = fieldsOf(value)
  if (free === true) return { free }
  if (!isCostTool(tool)) return undefined
  return amount === null || isNotNegative(amount) ? { tool, amount } : undefined
}

function readStills(value: unknown): readonly RepairStill[] | undefined {
  if (!Array.isArray(value)) return undefined
  const stills = Array.from(value, (still): RepairStill | undefined => {
    const { before, after } = isRecord(still) ? still : {}
    return isText(before) && isText(after) ? { before, after } : undefined
  }).filter(still => still !== undefined)
  return stills.length === value.length ? stills : undefined
}

import { readCheckProblem } from '../checks/checks-report.ts'
import { readRepair } from '../checks/fixes/repairs.ts'
import {
  fieldsOf,
  isCount,
  isNumber,
  isOneOf,
  isString,
  isText,
  isTextList,
  isTime,
  isWholePositive,
} from '../core/parsed.ts'
import { isCostTool } from '../costs/cost-tools.ts'
import { readBuildCostOk } from '../planning/build-terms.ts'
import type { BuildOutcome, BuildRecord, BuildTry, PickedTake } from './build-folder.ts'
import type { BuildOffer } from './build-rounds.ts'
import { isTakeId } from './build-takes.ts'
import { isMadeOfChange, OFFERED_CHOICES } from './made-by-itself.ts'

/** Why a Build ended before a try passed. */
export const BUILD_END_REASONS = ['time', 'stopped', 'ai_steps', 'tries', 'no_repair'] as const
export const FULL_MAKINGS = ['not_needed', 'not_made', 'made'] as const

const FINDING_KINDS = ['must-fix', 'worth-knowing'] as const

/** Whether a Build's record is whole. It is written again later, so whatever else it holds stays in it. */
export function isBuildRecord(value: unknown): value is BuildRecord {
  const { build, costOk, tries, outcome, take, accepted } = fieldsOf(value)
  return (
    build === 1 &&
    readBuildCostOk(costOk) !== undefined &&
    isListOf(tries, isTry) &&
    isAbsentOr(outcome, isBuildOutcome) &&
    isAbsentOr(take, isPickedTake) &&
    isAbsentOr(accepted, isTime)
  )
}

export function isPickedTake(value: unknown): value is PickedTake {
  const { n, id } = fieldsOf(value)
  return isWholePositive(n) && isTakeId(id)
}

function isTry(value: unknown): value is BuildTry {
  const { n, folder, mustFix, broken, unjudged, reel, repaired, freeSteps, look, rhythm } = fieldsOf(value)
  return (
    isWholePositive(n) &&
    isText(folder) &&
    isCount(mustFix) &&
    isAbsentOr(broken, isString) &&
    (unjudged === undefined || unjudged === true) &&
    isAbsentOr(reel, isText) &&
    isAbsentOr(repaired, list => isListOf(list, repair => readRepair(repair) !== undefined)) &&
    isAbsentOr(freeSteps, report => isListOf(fieldsOf(report).findings, isFreeFinding)) &&
    isAbsentOr(look, judgement => isListOf(fieldsOf(judgement).findings, isLookedFinding)) &&
    isAbsentOr(rhythm, list => isListOf(list, isSentenceFinding))
  )
}

export function isBuildOutcome(value: unknown): value is BuildOutcome {
  const { kind, why, winner, folder, reel, full, fullWhy, stillWrong, offered, aiSteps, minutes } =
    fieldsOf(value)
  if (!isCount(aiSteps)) return false
  if (kind === 'nothing') return typeof why === 'string'
  return (
    (kind === 'passed' || (kind === 'closest' && isOneOf(BUILD_END_REASONS, why))) &&
    isWholePositive(winner) &&
    isText(folder) &&
    isAbsentOr(reel, isText) &&
    isOneOf(FULL_MAKINGS, full) &&
    isAbsentOr(fullWhy, isString) &&
    isTextList(stillWrong) &&
    isListOf(offered, isOffer) &&
    isAbsentOr(minutes, isNumber)
  )
}

function isOffer(value: unknown): value is BuildOffer {
  const { finding, why, choice } = fieldsOf(value)
  const { check, part, madeOf } = fieldsOf(finding)
  const { kind, part: offeredPart, tool } = fieldsOf(choice)
  return (
    readCheckProblem(finding) !== undefined &&
    isWholePositive(check) &&
    isAbsentOr(part, isText) &&
    isAbsentOr(madeOf, isMadeOfChange) &&
    isText(why) &&
    isOneOf(OFFERED_CHOICES, kind) &&
    isAbsentOr(offeredPart, isText) &&
    isAbsentOr(tool, isCostTool)
  )
}

function isSentenceFinding(value: unknown): boolean {
  const { kind, sentence } = fieldsOf(value)
  return isOneOf(FINDING_KINDS, kind) && isText(sentence)
}

function isFreeFinding(value: unknown): boolean {
  const { from, rule } = fieldsOf(value)
  return isSentenceFinding(value) && isText(from) && isText(rule)
}

function isLookedFinding(value: unknown): boolean {
  const { kind, problem, he } = fieldsOf(value)
  return (
    isOneOf(FINDING_KINDS, kind) &&
    isText(problem) &&
    isAbsentOr(he, hebrew => isText(fieldsOf(hebrew).problem))
  )
}

function isListOf(value: unknown, guard: (entry: unknown) => boolean): boolean {
  return Array.isArray(value) && Array.from(value).every(guard)
}

function isAbsentOr(value: unknown, guard: (value: unknown) => boolean): boolean {
  return value === undefined || guard(value)
}

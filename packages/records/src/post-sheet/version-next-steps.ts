import { type ProblemInHebrew, readProblemInHebrew } from '../checks/checks-report.ts'
import { WAITING_FIX_WHYS, type WaitingFixWhy } from '../checks/fixes/after-checks.ts'
import { type FixCostLine, readFixCost } from '../checks/fixes/fix-costs.ts'
import { isAbsent, isOneOf, isRecord, isText, isTime, isWholePositive, valueRead } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { costQuantity } from '../costs/cost-words.ts'
import type { WaitingFix } from '../making/journal/journal-fixes.ts'
import { cleanRecipeChangeWhy } from '../making/redo/redo-route.ts'
import { type RedoWaits, readRedoWaits } from '../making/redo/redo-waits.ts'
import { type NamedUser, readNamedUser } from '../people/named-user.ts'
import { isSheetMaker, type SheetMaker } from '../posts/maker-words.ts'
import { POST_SHEET_CHECKS } from './version-checks.ts'

export type FixProblem = {
  /** The number of the Check that found it, from 1. */
  readonly check: number
  readonly problem: string
  readonly where: string | null
  readonly he?: ProblemInHebrew
}

/** The fix that waits on a Version after its Checks. */
export type PostSheetFix = {
  readonly id?: string
  readonly why: WaitingFixWhy
  /** Whether it uses ElevenLabs credits again. */
  readonly voice: boolean
  /** What stopped an earlier try. */
  readonly reason: string | null
  readonly problems: readonly FixProblem[]
  readonly cost?: readonly FixCostLine[]
  readonly started: boolean
  readonly maker?: SheetMaker
}

/** The Redo that a Member asked for on a Version. */
export type PostSheetRedo = {
  readonly id: string
  readonly by: NamedUser | null
  /** What it would pay for again, for which it waits for an OK. */
  readonly waits: RedoWaits | null
  readonly ok: boolean
  readonly maker?: SheetMaker
}

/** A Redo note that only a change of the Recipe can carry out. */
export type PostSheetRecipeChange = { readonly note: string; readonly why: string; readonly at: string }

/** The fix of a Version; null when none waits, `undefined` when it does not read. */
export function readFix(value: unknown): PostSheetFix | null | undefined {
  if (isAbsent(value)) return null
  if (!isRecord(value) || !Array.isArray(value.problems)) return undefined
  const { id, why, voice, reason = null, started = false, maker } = value
  const problems = Array.from(value.problems, readFixProblem).filter(problem => problem !== undefined)
  const cost = value.cost === undefined ? [] : readFixCost(value.cost)
  if (problems.length !== value.problems.length || !cost) return undefined
  if (id !== undefined && !isText(id)) return undefined
  if (maker !== undefined && !isSheetMaker(maker)) return undefined
  if (!isOneOf(WAITING_FIX_WHYS, why) || typeof voice !== 'boolean' || typeof started !== 'boolean') {
    return undefined
  }
  if (reason !== null && typeof reason !== 'string') return undefined
  return {
    ...(id !== undefined && { id }),
    why,
    voice,
    reason,
    problems,
    ...(cost.length > 0 && { cost }),
    started,
    ...(maker && { maker }),
  }
}

/** The Redo of a Version; null when there is none, `undefined` when it does not read. */
export function readRedo(value: unknown): PostSheetRedo | null | undefined {
  if (isAbsent(value)) return null
  if (!isRecord(value)) return undefined
  const { id, ok, maker } = value
  const by = isAbsent(value.by) ? null : readNamedUser(value.by)
  const waits = isAbsent(value.waits) ? null : readWaits(value.waits)
  if (!isText(id) || typeof ok !== 'boolean' || by === undefined || waits === undefined) return undefined
  if (maker !== undefined && !isSheetMaker(maker)) return undefined
  return { id, by, waits, ok, ...(maker && { maker }) }
}

/** The change that a Recipe needs; null when none, `undefined` when it does not read. */
export function readRecipeChange(value: unknown): PostSheetRecipeChange | null | undefined {
  if (isAbsent(value)) return null
  if (!isRecord(value)) return undefined
  const { note, at } = value
  const cleaned = cleanRecipeChangeWhy(value.why)
  return isText(note) && isTime(at) && cleaned.ok ? { note, why: cleaned.value, at } : undefined
}

export function fixItLabel({ cost = [] }: Pick<PostSheetFix, 'cost'>): string {
  if (cost.length === 0) return t('Fix it')
  return t('Fix it · {cost}', {
    cost: cost.map(({ tool, amount }) => costQuantity(tool, amount)).join(' + '),
  })
}

/** A waiting fix as the online service keeps it with the Version. */
export function sheetFix({ id, why, voice, reason, fix, cost = [] }: WaitingFix): PostSheetFix {
  return {
    id,
    why,
    voice,
    reason: reason ?? null,
    problems: fix.problems.map(({ check, problem, where, he }) => ({
      check,
      problem,
      where: where ?? null,
      ...(he && { he }),
    })),
    ...(cost.length > 0 && { cost: cost.map(({ tool, amount }) => ({ tool, amount })) }),
    started: false,
  }
}

function readFixProblem(value: unknown): FixProblem | undefined {
  if (!isRecord(value)) return undefined
  const { check, problem, where = null } = value
  if (!isWholePositive(check) || check > POST_SHEET_CHECKS.length || typeof problem !== 'string') {
    return undefined
  }
  if (where !== null && typeof where !== 'string') return undefined
  if (value.he === undefined) return { check, problem, where }
  const he = readProblemInHebrew(value.he)
  return he && { check, problem, where, he }
}

function readWaits(value: unknown): RedoWaits | undefined {
  return valueRead(readRedoWaits(value))
}

import { type Repair, readRepairs } from '../checks/fixes/repairs.ts'
import { isRecord } from '../core/parsed.ts'
import { readable } from '../core/shape.ts'
import { type StuckCard, stuckCard } from '../post-sheet/stuck-card.ts'
import { readCheck, type VersionCheck } from '../post-sheet/version-checks.ts'
import { type PostSheetFix, readFix } from '../post-sheet/version-next-steps.ts'
import type { PostState } from '../posts/post-states.ts'

/** What Home knows of the Checks of a Post that needs approval, and of the fix that waits. */
export type HomeFixFacts = {
  readonly checks: readonly VersionCheck[] | null
  readonly fix: PostSheetFix | null
  readonly repairs?: readonly Repair[]
}

/** What does not read is taken as not there, so that the Post keeps its card. */
export function readHomeFixFacts(value: unknown): HomeFixFacts | undefined {
  if (!isRecord(value)) return undefined
  const repairs = readRepairs(value.repairs)
  return {
    checks: readChecks(value.checks),
    fix: readFix(value.fix) ?? null,
    ...(repairs.ok && repairs.value.length > 0 && { repairs: repairs.value }),
  }
}

/** The card of what is left for a person. */
export function homeStuck(state: PostState, facts: HomeFixFacts | undefined): StuckCard | null {
  return facts ? stuckCard({ state, checks: facts.checks, fix: facts.fix }) : null
}

function readChecks(value: unknown): readonly VersionCheck[] | null {
  if (!Array.isArray(value)) return null
  const checks = readable(value, readCheck)
  return checks.length === value.length ? checks : null
}

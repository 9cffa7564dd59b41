import { fieldsOf, isOneOf } from '../core/parsed.ts'
import { oneOf } from '../core/shape.ts'

/** What a Post may be failed on: not what was asked, wrong words, a wrong face, a shot beside its line, a broken picture. */
export const MUST_FIX_POINTS = ['request', 'words', 'likeness', 'story', 'broken'] as const
export type MustFixPoint = (typeof MUST_FIX_POINTS)[number]
export const isMustFixPoint = oneOf(MUST_FIX_POINTS)

/** What the look answers for a fail that is none of the points. */
export const NO_MUST_FIX_POINT = 'none'

/** What the look may remark on, but never fail a Post for. */
export const NEVER_MUST_FIX_AREAS = ['voice', 'timing'] as const

/** Whether a finding fails the Post or is only told to its Maker. */
export type FindingKind = 'must-fix' | 'worth-knowing'

export function findingKind(finding: { readonly kind?: FindingKind }): FindingKind {
  return finding.kind ?? 'must-fix'
}

/** Sorts one failed verdict of the look at the frames. */
export function lookFindingKind(verdict: unknown): {
  readonly kind: FindingKind
  readonly point?: MustFixPoint
} {
  const { area, minor, point } = fieldsOf(verdict)
  if (isOneOf(NEVER_MUST_FIX_AREAS, area)) return { kind: 'worth-knowing' }
  if (minor === true && point !== 'broken') return { kind: 'worth-knowing' }
  if (point === undefined || point === null) return { kind: 'must-fix' }
  return isMustFixPoint(point) ? { kind: 'must-fix', point } : { kind: 'worth-knowing' }
}

import type { PartKind } from '../../blueprint/blueprint.ts'
import { oneOf } from '../../core/shape.ts'
import { EXAMPLES, type ExampleId } from '../../recipes/examples.ts'
import type { ExampleAnswer, FitAnswer, FitChange, FoundRefusal, RequestPart } from './fit-answer.ts'

/** How the Recipe of a new Pipeline starts. */
export const FIT_STARTS = ['as_it_is', 'adapted', 'built_fresh', 'declined'] as const
export type FitStart = (typeof FIT_STARTS)[number]
export const isFitStart = oneOf(FIT_STARTS)

/** The most changes with which an Example is still adapted. */
export const ADAPT_CHANGES_MAX = 3

/** Something that Vellora never makes. */
export type RefusalRule = { readonly id: string; readonly says: string }

export const REFUSALS: readonly RefusalRule[] = [
  { id: 'real_person', says: 'A real person made to say or do what they never did' },
  { id: 'no_rights', says: 'Music, video or pictures the Member has no right to use' },
]

/** Kinds of Parts whose material can be the Member's own, or free, instead. */
const SWAPPABLE_KINDS: readonly PartKind[] = ['sound', 'footage', 'pictures']
/** Kinds of Parts that give a Post its picture. */
const SEEN_KINDS: readonly PartKind[] = ['footage', 'pictures', 'scene']

export type FitRefusal = {
  readonly rule: RefusalRule
  /** Missing when the whole request is refused. */
  readonly part?: RequestPart
  /** A real person is made to speak. */
  readonly speech?: true
}

export type ExampleVerdict = {
  readonly example: ExampleId
  readonly passes: boolean
  readonly why:
    | 'not_answered'
    | 'unsure'
    | 'for_line_not_true'
    | 'not_for_line_true'
    | 'files_not_exact'
    | 'too_many_changes'
    | 'passes'
  readonly changes: number
}

/** How a request is made. */
export type FittedResult = {
  readonly parts: readonly RequestPart[]
  /** What the Post goes without, since Vellora can't make it. */
  readonly leftOut: readonly RequestPart[]
  /** Whether the very point of the request can't be made. */
  readonly closest: boolean
  readonly verdicts: readonly ExampleVerdict[]
  /** The Post without what is left out, in a sentence for the Member. */
  readonly post?: string
} & (
  | {
      readonly start: 'as_it_is' | 'adapted'
      readonly example: ExampleId
      readonly changes: readonly FitChange[]
    }
  | { readonly start: 'built_fresh'; readonly why: 'from_video' | 'none_passes' | 'tie' }
)

export type DeclinedResult = { readonly start: 'declined'; readonly refused: readonly FitRefusal[] } & (
  | { readonly whole: true; readonly parts: readonly RequestPart[] }
  /** What is left of the request waits for the Member's yes. */
  | { readonly whole: false; readonly then: FittedResult }
)

export type FitResult = FittedResult | DeclinedResult

export type FitOptions = {
  readonly refusals?: readonly RefusalRule[]
  /** The Examples that may be chosen. */
  readonly offered?: readonly ExampleId[]
  /** What was read of a video that the Member likes. */
  readonly reading?: object
}

/** How a Member's request is made: the same answer always gives the same start. */
export function fitTest(answer: FitAnswer, options: FitOptions = {}): FitResult {
  const { refusals = REFUSALS } = options
  const { parts } = answer
  const point = parts.find(part => part.point)
  const refused = answer.refused.flatMap(found => refusalOf(found, parts, point, refusals) ?? [])
  if (refused.length === 0) return fitted(answer, parts, options)
  const left = parts.filter(part => !refused.some(refusal => refusal.part === part))
  const declinesAll = refused.some(
    refusal => !refusal.part || (refusal.part === point && !isSwappable(refusal, left)),
  )
  return declinesAll || left.length === 0
    ? { start: 'declined', whole: true, refused, parts }
    : // biome-ignore lint/suspicious/noThenProperty: it is no function, so nothing takes it for a promise.
      { start: 'declined', whole: false, refused, then: fitted(answer, left, options) }
}

export function verdictOf(example: ExampleId, { examples, namesKind }: FitAnswer): ExampleVerdict {
  const answer = examples.find(judged => judged.example === example)
  if (!answer) return { example, passes: false, why: 'not_answered', changes: 0 }
  const changes = changeCount(answer.changes)
  const why = whyOf(answer, namesKind, changes)
  return { example, passes: why === 'passes', why, changes }
}

/** The refusal that applies. Material without a Part is taken to be the point of the request. */
function refusalOf(
  { rule: id, part: place, speech }: FoundRefusal,
  parts: readonly RequestPart[],
  point: RequestPart | undefined,
  refusals: readonly RefusalRule[],
): FitRefusal | undefined {
  const rule = refusals.find(known => known.id === id)
  if (!rule) return undefined
  const part = place === undefined ? (id === 'no_rights' ? point : undefined) : parts[place]
  return { rule, ...(part && { part }), ...(speech && id === 'real_person' && { speech }) }
}

/** Whether other material can take the place of what is refused, and there is something to see. */
function isSwappable({ rule, part }: FitRefusal, left: readonly RequestPart[]): boolean {
  return (
    rule.id === 'no_rights' &&
    part !== undefined &&
    SWAPPABLE_KINDS.includes(part.kind) &&
    left.some(({ kind, cannot }) => SEEN_KINDS.includes(kind) && !cannot)
  )
}

function fitted(
  answer: FitAnswer,
  parts: readonly RequestPart[],
  { offered = EXAMPLES.map(({ id }) => id), reading }: FitOptions,
): FittedResult {
  const verdicts = offered.map(example => verdictOf(example, answer))
  const made = {
    parts,
    leftOut: parts.filter(({ cannot, point }) => cannot && !point),
    closest: parts.some(({ cannot, point }) => cannot && point),
    verdicts,
    ...(answer.post && parts.some(({ cannot }) => cannot) && { post: answer.post }),
  }
  if (reading !== undefined) return { ...made, start: 'built_fresh', why: 'from_video' }
  const [best, next] = verdicts.filter(({ passes }) => passes).sort((a, b) => a.changes - b.changes)
  if (!best) return { ...made, start: 'built_fresh', why: 'none_passes' }
  if (next?.changes === best.changes) return { ...made, start: 'built_fresh', why: 'tie' }
  const { example } = best
  if (best.changes === 0) return { ...made, start: 'as_it_is', example, changes: [] }
  const changes = answer.examples.find(judged => judged.example === example)?.changes ?? []
  return { ...made, start: 'adapted', example, changes }
}

/** However much of its style changes, that is one change. */
function changeCount(changes: readonly FitChange[]): number {
  const ofSteps = changes.filter(({ change }) => change !== 'style')
  return ofSteps.length + (ofSteps.length < changes.length ? 1 : 0)
}

function whyOf(answer: ExampleAnswer, namesKind: boolean, changes: number): ExampleVerdict['why'] {
  if (answer.for === 'unsure' || answer.notFor === 'unsure') return 'unsure'
  if (answer.for === 'no') return 'for_line_not_true'
  if (answer.notFor === 'yes') return 'not_for_line_true'
  if (!namesKind && answer.files !== 'yes') return answer.files === 'no' ? 'files_not_exact' : 'unsure'
  return changes > ADAPT_CHANGES_MAX ? 'too_many_changes' : 'passes'
}

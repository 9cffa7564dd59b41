import type { BlueprintPart } from '../blueprint/blueprint.ts'
import { independentPaidSteps } from '../checks/fixes/check-fixes.ts'
import { aiStepsFrom, blameOf, type DraftPlan } from './build-rounds.ts'

export type ChangeStart = {
  readonly parts: readonly string[]
  /** The step from which making starts again. */
  readonly from: string
  /** The later steps that stay as they are. */
  readonly keep: readonly string[]
  readonly remade: readonly string[]
  readonly aiSteps: number
}

/** Where a change of some Parts starts; `undefined` when no AI step makes them. */
export function changeStart(parts: readonly string[], plan: DraftPlan): ChangeStart | undefined {
  const { steps, endsAt } = plan
  const draft = steps.slice(0, steps.findIndex(({ id }) => id === endsAt) + 1)
  const owned = parts.flatMap(part => {
    const owner = changeOwner(part, plan)
    return owner === undefined ? [] : [{ part, owner }]
  })
  if (parts.length > 0 && owned.length === 0) return undefined
  const owners = owned.map(({ owner }) => owner)
  const first = draft.find(({ id, kind }) => (parts.length > 0 ? owners.includes(id) : kind === 'ai'))
  if (!first) return undefined
  const from = first.id
  const keep = independentPaidSteps(from, draft, owners)
  return {
    parts: owned.map(({ part }) => part),
    from,
    keep,
    remade: draft.slice(draft.indexOf(first)).flatMap(({ id }) => (keep.includes(id) ? [] : [id])),
    aiSteps: aiStepsFrom(steps, { from, keep, upTo: endsAt }),
  }
}

/** The AI step that makes a Part. The Member's own material has none. */
export function changeOwner(partId: string, plan: DraftPlan): string | undefined {
  const part = plan.blueprint?.parts.find(({ id }) => id === partId)
  if (!part || isLinked(part)) return undefined
  const blamed = blameOf(partId, plan)
  return plan.steps.find(({ id }) => id === blamed)?.kind === 'ai' ? blamed : undefined
}

function isLinked(part: BlueprintPart): boolean {
  return 'from' in part && part.from !== undefined && 'linked' in part.from
}

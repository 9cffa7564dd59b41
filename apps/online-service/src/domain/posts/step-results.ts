import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import { type MakingFailure, makingFailureOf } from '@vellora/records/making/making-failure.ts'
import { mayBePaid } from '@vellora/records/making/step-orders.ts'
import type { SavedStep, StepResult } from '@vellora/records/making/step-results.ts'
import type { RowOf, Store } from '../../base/database.ts'
import { storedFiles } from '../../base/files.ts'
import { recipeInUse } from './clips.ts'
import { type Post, stepFiles, stepOrders, stepResults, versionInMaking } from './posts.ts'

const ORDER_ANSWERED = 'Its order was answered after all. Retry step collects what was bought.'

/** How the steps of a Version ended, in the Recipe's order, with what this person has ordered for them. */
export function savedSteps(
  store: Store,
  postId: string,
  version: number,
  personId?: string,
): readonly SavedStep[] {
  const results = resultsOf(store, postId, version)
  const theirs = ordersThatFit(store, postId, version).filter(order => order.personId === personId)
  const others = results.filter(({ stepId }) => !theirs.some(order => order.stepId === stepId))
  return [...others, ...theirs]
    .map(({ result, stepId, savedAt }) => ({ ...result, step: stepId, savedAt }))
    .toSorted((one, other) => one.position - other.position)
}

/** Keeps how a step ended for its Maker. What others have ordered for it stays until it is done. */
export function saveStepResult(
  store: Store,
  step: Omit<RowOf<typeof stepOrders>, 'result' | 'madeFrom'>,
  { orders, laterOrders = [], ...result }: StepResult,
  computerId: string,
): void {
  const { personId, savedAt, ...place } = step
  const { postId, version } = place
  const { position } = result
  store.transaction(() => {
    const known = store.find(stepOrders, { ...place, personId })?.result
    store.remove(stepResults, place)
    store.insert(stepResults, { ...place, position, result, savedAt, computerId })
    store.remove(stepOrders, result.state === 'done' ? place : { ...place, personId })
    const results = resultsOf(store, postId, version)
    for (const { stepId, result: later } of store.list(stepOrders, { postId, version, personId })) {
      if (!laterOrders.includes(stepId)) continue
      const madeFrom = startsBefore(results, later.position)
      store.change(stepOrders, { postId, version, stepId, personId }, { madeFrom })
    }
    if (!orders) return
    const madeFrom = startsBefore(results, position)
    // This Computer hasn't heard of the answer that another brought meanwhile.
    const isAnswered = orders.ordering !== undefined && orders.ordering.at === known?.answered
    store.insert(stepOrders, {
      ...step,
      result: isAnswered && known ? known : { ...result, orders },
      madeFrom,
    })
  })
}

/** Notes which jobs an order became that had no answer, by the time of its mark. False when there is no such order. */
export function answerOrder(
  store: Store,
  place: Pick<RowOf<typeof stepOrders>, 'postId' | 'version' | 'stepId' | 'personId'>,
  at: unknown,
  jobs: readonly PaidJob[],
): boolean {
  const found = store.find(stepOrders, place)
  const { ordering, jobs: before = [] } = found?.result.orders ?? {}
  if (!found || !ordering?.at || ordering.at !== at) return false
  const all = [...before, ...jobs.filter(({ ids }) => !before.some(job => sameJson(job.ids, ids)))]
  const creditsUsed = rounded(sumOf(all.map(({ credits }) => credits)))
  const result = { ...found.result, creditsUsed, orders: { jobs: all }, answered: ordering.at }
  store.change(stepOrders, place, { result })
  return true
}

/** What a failure for want of an answer becomes once that has come. Any other stays as it is. */
export function withLateAnswer(
  store: Store,
  post: Pick<Post, 'id' | 'makerId'>,
  failure: MakingFailure,
): MakingFailure {
  if (failure.kind !== 'may_have_charged') return failure
  const place = { postId: post.id, version: versionInMaking(store, post.id), stepId: failure.step.id }
  const order = store.find(stepOrders, { ...place, personId: post.makerId ?? '' })
  if (order?.result.answered === undefined || order.result.orders.ordering) return failure
  return makingFailureOf({ kind: 'step_failed', step: failure.step, why: ORDER_ANSWERED })
}

/** Whether another Computer made something of a Version since this one did. */
export function isMadeElsewhere(store: Store, postId: string, version: number, computerId: string): boolean {
  return store
    .list(stepResults, { postId, version })
    .some(step => (step.computerId ?? computerId) !== computerId)
}

/** The Recipe's steps for which something was ordered in the making under way, and may be paid. */
export function orderedSteps(store: Store, { id: postId, pipelineId }: Post, personId: string) {
  const paid = ordersThatFit(store, postId, versionInMaking(store, postId)).filter(({ result }) =>
    mayBePaid(result.orders),
  )
  const steps = (recipeInUse(store, pipelineId)?.steps ?? []).map(fieldsOf)
  return steps.flatMap(({ id, name }) => {
    const orders = paid.filter(({ stepId }) => stepId === id)
    const order = orders.find(order => order.personId === personId) ?? orders[0]
    if (!order) return []
    const { jobs = [], ordering } = order.result.orders
    const credits = sumOf(jobs.map(job => (job.lost || job.failed ? 0 : job.credits)))
    const ordered =
      order.personId === personId
        ? { yours: true, credits, ...(ordering && { unanswered: true }) }
        : { yours: false }
    return [{ id: order.stepId, name, ...ordered }]
  })
}

/** The Recipe's steps that were paid for in the making under way, by whoever made them. */
export function paidSteps(store: Store, { id: postId, pipelineId }: Post): readonly unknown[] {
  const making = { postId, version: versionInMaking(store, postId) }
  const made = [...store.list(stepResults, making), ...store.list(stepOrders, making)]
  const paid = made.filter(({ result }) => result.creditsUsed > 0).map(({ stepId }) => stepId)
  const steps = (recipeInUse(store, pipelineId)?.steps ?? []).map(fieldsOf)
  return steps.flatMap(({ id, name }) => (paid.some(stepId => stepId === id) ? [name] : []))
}

/** The files that the steps of a Version left online, each whole. */
export function stepFilesOf(store: Store, postId: string, version: number) {
  return store.list(stepFiles, { postId, version }, 'stepId, path').flatMap(file => {
    const stored = store.find(storedFiles, { id: file.fileId })
    return stored ? [{ ...file, size: stored.size }] : []
  })
}

/** Without the orders that came of steps which were made anew since. */
function ordersThatFit(store: Store, postId: string, version: number) {
  const orders = store.list(stepOrders, { postId, version })
  if (orders.length === 0) return []
  const results = resultsOf(store, postId, version)
  return orders.filter(({ result, madeFrom }) => sameJson(startsBefore(results, result.position), madeFrom))
}

function startsBefore(results: readonly RowOf<typeof stepResults>[], position: number) {
  const earlier = results.filter(result => result.position < position)
  return earlier.map(({ result }) => result.startedAt ?? null)
}

function resultsOf(store: Store, postId: string, version: number) {
  return store.list(stepResults, { postId, version }, 'position, stepId')
}

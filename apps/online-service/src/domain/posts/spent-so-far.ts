import { rounded } from '@vellora/records/core/rounding.ts'
import { toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import { addSpent, type SpentByTool, spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import { unansweredCost } from '@vellora/records/making/journal/journal-changes.ts'
import type { StepResult } from '@vellora/records/making/step-results.ts'
import type { SpentSoFar } from '@vellora/records/post-sheet/spent-so-far.ts'
import type { VersionFacts } from '@vellora/records/post-sheet/upload-finish.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import type { RowOf, Store } from '../../base/database.ts'
import { recipeInUse } from './clips.ts'
import {
  latestVersion,
  type Post,
  type PostVersion,
  posts,
  stepOrders,
  stepResults,
  versionInMaking,
} from './posts.ts'
import { savedSteps } from './step-results.ts'

type Paid = { readonly tool: string; readonly credits: number }

const plus = (one: number, other: number) => one + other
const less = (one: number, other: number) => one - other

/** For the Versions that are there, and for what the next one's making has paid so far. */
export function spentSoFar(store: Store, post: Post): SpentSoFar {
  const { id: postId, pipelineId, state, paidBefore } = post
  const made = latestVersion(store, postId)
  const before = made ? savedSteps(store, postId, made.number) : []
  const making = { postId, version: versionInMaking(store, postId) }
  const results = store.list(stepResults, making)
  const ordered = store.list(stepOrders, making)
  const newest = [...results, ...ordered].toSorted((one, other) => (one.savedAt < other.savedAt ? 1 : -1))[0]
  const { spentBefore = {}, perhapsSpent = {} } = newest?.result ?? {}

  const recipe =
    results.length > 0 ? parseRecipe({ steps: recipeInUse(store, pipelineId)?.steps }) : undefined
  const toolOf = (stepId: string) => {
    const step = recipe?.ok && recipe.value.steps.find(({ id }) => id === stepId)
    return step ? toolPaidBy(step) : undefined
  }
  // A step that the next Version keeps is reported again, with what it cost then.
  const isNew = ({ stepId, result }: (typeof results | typeof ordered)[number]) =>
    !before.some(kept => kept.step === stepId && kept.startedAt === result.startedAt)
  const finished = results.flatMap(row => {
    const { stepId, result } = row
    const tool = toolOf(stepId)
    // What a step bought that is not done stands in its orders, for each person who made it.
    const isOrdered = ordered.some(order => order.stepId === stepId)
    return tool && !isOrdered ? [{ tool, credits: result.creditsUsed, isNew: isNew(row) }] : []
  })
  const { jobs, unanswered } = paidFor(ordered)
  // An order of a making under way may still be answered.
  const isUnderWay = BEING_MADE_STATES.includes(state)
  const earlier = costUntilMade(made?.extras ?? {})
  const sinceMade = [...finished.filter(step => step.isNew), ...paidFor(ordered.filter(isNew)).jobs]
  return summed(paidBefore, {
    // A making knows what it bought twice; one that began on another Computer, not all that was paid before.
    spent: larger(withAll(earlier.spent, sinceMade), withAll(spentBefore, [...finished, ...jobs])),
    perhaps: withAll(larger(earlier.perhaps, perhapsSpent), isUnderWay ? [] : unanswered),
  })
}

/**
 * Runs what lets a making begin anew on a Computer that knows nothing of what was paid for it. `forget` takes away what
 * is not carried on.
 */
export function keepingCosts(store: Store, post: Post, forget = () => {}): void {
  const making = { postId: post.id, version: versionInMaking(store, post.id) }
  store.transaction(() => {
    const before = spentSoFar(store, post)
    forget()
    for (const { stepId, result } of store.list(stepResults, making)) {
      store.change(stepResults, { ...making, stepId }, { result: withoutEarlierCosts(result) })
    }
    for (const { stepId, personId, result } of store.list(stepOrders, making)) {
      store.change(stepOrders, { ...making, stepId, personId }, { result: withoutEarlierCosts(result) })
    }
    const left = spentSoFar(store, { ...post, paidBefore: null })
    const paidBefore = {
      spent: combined(before.spent, left.spent, less),
      perhaps: combined(before.perhaps, left.perhaps, less),
    }
    store.change(posts, { id: post.id }, { paidBefore })
  })
}

/** What others had ordered for a step that this person has finished is never collected, and stays paid. */
export function dropOthersOrders(store: Store, post: Post, stepId: string, personId: string): void {
  const place = { postId: post.id, version: versionInMaking(store, post.id), stepId }
  const others = store.list(stepOrders, place).filter(order => order.personId !== personId)
  if (others.length === 0) return
  const { jobs, unanswered } = paidFor(others)
  const paidBefore = summed(post.paidBefore, { spent: withAll({}, jobs), perhaps: withAll({}, unanswered) })
  store.change(posts, { id: post.id }, { paidBefore })
  for (const order of others) store.remove(stepOrders, { ...place, personId: order.personId })
}

/** What was paid since the newest Version was made, for one that is not finished; `undefined` when that is nothing. */
export function spentSinceVersion(store: Store, post: Post): SpentSoFar | undefined {
  const made = latestVersion(store, post.id)
  if (!made) return undefined
  const { spent, perhaps } = spentSoFar(store, post)
  const since = {
    spent: combined(spent, made.extras.spent, less),
    perhaps: combined(perhaps, made.extras.perhapsSpent, less),
  }
  return [since.spent, since.perhaps].some(each => Object.keys(each).length > 0) ? since : undefined
}

/** What a Version cost: its own making may not know of all that was paid before. */
export function costInAll(
  store: Store,
  post: Post,
  { spent = {}, perhapsSpent = {} }: Pick<VersionFacts, 'spent' | 'perhapsSpent'>,
): Required<Pick<VersionFacts, 'spent' | 'perhapsSpent'>> {
  const known = spentSoFar(store, post)
  const told = summed(post.paidBefore, { spent, perhaps: perhapsSpent })
  return { spent: larger(known.spent, told.spent), perhapsSpent: larger(known.perhaps, told.perhaps) }
}

export function spentOnAll(store: Store, posts: readonly Post[]): SpentByTool {
  const paid = posts.flatMap(post => Object.entries(spentSoFar(store, post).spent))
  return withAll(
    {},
    paid.map(([tool, credits]) => ({ tool, credits })),
  )
}

/** Up to the newest Version, and for what was given up after it. */
function costUntilMade({ spent = {}, perhapsSpent = {}, unfinished }: PostVersion['extras']): SpentSoFar {
  return summed(unfinished, { spent, perhaps: perhapsSpent })
}

function paidFor(rows: readonly RowOf<typeof stepOrders>[]) {
  const orders = rows.map(({ result }) => result.orders)
  return {
    jobs: orders.flatMap(({ jobs = [] }) => jobs),
    unanswered: orders.flatMap(({ ordering, jobs = [] }) =>
      ordering ? [{ tool: ordering.tool, credits: unansweredCost(ordering, jobs) }] : [],
    ),
  }
}

function withoutEarlierCosts<Result extends Omit<StepResult, 'orders'>>(result: Result): Result {
  return { ...result, spentBefore: undefined, perhapsSpent: undefined }
}

function summed(one: SpentSoFar | null | undefined, other: SpentSoFar): SpentSoFar {
  return {
    spent: combined(other.spent, one?.spent, plus),
    perhaps: combined(other.perhaps, one?.perhaps, plus),
  }
}

function larger(one: SpentByTool, other: SpentByTool | undefined): SpentByTool {
  return combined(one, other, Math.max)
}

function combined(
  one: SpentByTool,
  other: SpentByTool = {},
  combine: (one: number, other: number) => number,
): SpentByTool {
  const tools = new Set([...Object.keys(one), ...Object.keys(other)])
  const amounts = [...tools].map(tool => [tool, rounded(combine(spentOn(one, tool), spentOn(other, tool)))])
  return Object.fromEntries(amounts.filter(([, amount]) => Number(amount) > 0))
}

function withAll(spent: SpentByTool, paid: readonly Paid[]): SpentByTool {
  return paid.reduce((sum, { tool, credits }) => (credits > 0 ? addSpent(sum, tool, credits) : sum), spent)
}

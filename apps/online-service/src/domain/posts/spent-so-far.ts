import { toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import { addSpent, type SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { unansweredCost } from '@vellora/records/making/journal/journal-changes.ts'
import type { SpentSoFar } from '@vellora/records/post-sheet/spent-so-far.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import type { Store } from '../../base/database.ts'
import { recipeInUse } from './clips.ts'
import { latestVersion, type Post, stepOrders, stepResults, versionInMaking } from './posts.ts'
import { savedSteps } from './step-results.ts'

/** For the Version that is there, and for what the next one's making has paid so far. */
export function spentSoFar(store: Store, { id: postId, pipelineId, state }: Post): SpentSoFar {
  const made = latestVersion(store, postId)
  const before = made ? savedSteps(store, postId, made.number) : []
  const making = { postId, version: versionInMaking(store, postId) }
  const results = store.list(stepResults, making)
  const ordered = store.list(stepOrders, making)
  const newest = [...results, ...ordered].toSorted((one, other) => (one.savedAt < other.savedAt ? 1 : -1))[0]
  const { spentBefore = {}, perhapsSpent = {} } = newest?.result ?? {}

  const recipe = parseRecipe({ steps: recipeInUse(store, pipelineId)?.steps })
  const toolOf = (stepId: string) => {
    const step = recipe.ok && recipe.value.steps.find(({ id }) => id === stepId)
    return step ? toolPaidBy(step) : undefined
  }
  const finished = results.flatMap(({ stepId, result: { creditsUsed: credits, startedAt } }) => {
    // A step that the next Version keeps is reported again, with what it cost then.
    const isKept = before.some(kept => kept.step === stepId && kept.startedAt === startedAt)
    const tool = toolOf(stepId)
    // What a step bought that is not done stands in its orders, for each person who made it.
    const isOrdered = ordered.some(order => order.stepId === stepId)
    return tool && !isKept && !isOrdered ? [{ tool, credits }] : []
  })
  const jobs = ordered.flatMap(({ result }) => result.orders.jobs ?? [])
  // An order of a making under way may still be answered.
  const isUnderWay = BEING_MADE_STATES.includes(state)
  const unanswered = ordered.flatMap(({ result: { orders } }) =>
    orders.ordering && !isUnderWay
      ? [{ tool: orders.ordering.tool, credits: unansweredCost(orders.ordering, orders.jobs ?? []) }]
      : [],
  )
  return {
    spent: withAll(made ? (made.extras.spent ?? {}) : spentBefore, [...finished, ...jobs]),
    perhaps: withAll(perhapsSpent, unanswered),
  }
}

export function spentOnAll(store: Store, posts: readonly Post[]): SpentByTool {
  const paid = posts.flatMap(post => Object.entries(spentSoFar(store, post).spent))
  return withAll(
    {},
    paid.map(([tool, credits]) => ({ tool, credits })),
  )
}

function withAll(
  spent: SpentByTool,
  paid: readonly { readonly tool: string; readonly credits: number }[],
): SpentByTool {
  return paid.reduce((sum, { tool, credits }) => (credits > 0 ? addSpent(sum, tool, credits) : sum), spent)
}

import { t } from '../../core/words.ts'
import { COST_TOOL_NAMES } from '../../costs/cost-tools.ts'
import { bestOf, choose, type RouterCandidate } from './router-candidates.ts'
import { standInFor } from './stand-in.ts'
import type { StepNeed } from './step-need.ts'

/** Why a tool was picked. */
export type RouteReason =
  | 'over_cap'
  | 'no_match'
  | 'stand_in'
  | 'only_option'
  | 'free_wins'
  | 'paid_clearly_better'
  | 'faster'
  | 'best_score'

type Reason = { readonly why: RouteReason; readonly reason: string }

type Picked = {
  readonly need: StepNeed
  readonly pick: RouterCandidate
  readonly meetsNeed: boolean
  /** All tools that are ready here, also those that would pass their Credit cap. */
  readonly ready: readonly RouterCandidate[]
}

const ARTICLE = /^(?:An?|The) /

/** The first of the reasons that holds for a pick. */
export function reasonFor(picked: Picked): Reason {
  const { pick, ready } = picked
  const words = picked.need.words.replace(ARTICLE, article => article.toLowerCase())
  const others = ready.filter(candidate => candidate !== pick && !candidate.overCap)
  return (
    overCapReason(pick, ready, words) ??
    loneReason(picked, others, words) ??
    costReason(pick, others, words) ??
    scoreReason(pick, others, words)
  )
}

function overCapReason(
  pick: RouterCandidate,
  ready: readonly RouterCandidate[],
  words: string,
): Reason | undefined {
  const wanted = choose(ready)
  if (!wanted?.overCap || !wanted.spend) return undefined
  const values = { name: wanted.name, words, tool: COST_TOOL_NAMES[wanted.spend.tool], freeName: pick.name }
  return {
    why: 'over_cap',
    reason: t(
      "{name} would be the pick for {words}, but it would pass this Pipeline's {tool} credit cap, so {freeName} does it.",
      values,
    ),
  }
}

/** The reason for a tool that was picked because nothing else here can make the step. */
function loneReason(
  { pick, need, meetsNeed }: Picked,
  others: readonly RouterCandidate[],
  words: string,
): Reason | undefined {
  const { name } = pick
  if (!meetsNeed) {
    return {
      why: 'no_match',
      reason: t('Nothing here does {words} yet, so {name} stands in, and it does not work in Hebrew.', {
        words,
        name,
      }),
    }
  }
  if (others.length > 0) return undefined
  if (!pick.standIn) {
    return {
      why: 'only_option',
      reason: t('{name} is the only tool here that does {words}.', { name, words }),
    }
  }
  const how = t(standInFor(need.step).how)
  return {
    why: 'stand_in',
    reason: t('Nothing else here does {words}, so it is made the free way, {how}.', { words, how }),
  }
}

function costReason(
  pick: RouterCandidate,
  others: readonly RouterCandidate[],
  words: string,
): Reason | undefined {
  const { name } = pick
  const rival = bestOf(others.filter(({ cost }) => (cost === 'paid') !== (pick.cost === 'paid')))
  if (!rival) return undefined
  if (pick.cost === 'paid') {
    return {
      why: 'paid_clearly_better',
      reason: t(
        '{name} scores {whole} of 5 for {words}, a point or more above the best free tool, {freeName}.',
        { name, whole: Math.round(pick.mean), words, freeName: rival.name },
      ),
    }
  }
  if (rival.mean < pick.mean) return undefined
  const costPhrase = t(pick.cost === 'free' ? 'free' : 'on your plan')
  const values = { kind: t('{name} is {costPhrase}', { name, costPhrase }), name: rival.name, words }
  return {
    why: 'free_wins',
    reason:
      Math.round(rival.mean) === Math.round(pick.mean)
        ? t('{kind} and as good as {name} for {words}.', values)
        : t('{kind} and close to {name} for {words}, so it wins on cost.', values),
  }
}

function scoreReason(pick: RouterCandidate, others: readonly RouterCandidate[], words: string): Reason {
  const { name, mean } = pick
  const equal = bestOf(
    others.filter(other => other.mean === mean && (other.cost === 'paid') === (pick.cost === 'paid')),
  )
  if (equal && equal.speed < pick.speed) {
    return {
      why: 'faster',
      reason: t('{name} and {otherName} score the same for {words}, and {quickerName} is quicker.', {
        name,
        otherName: equal.name,
        words,
        quickerName: name,
      }),
    }
  }
  return {
    why: 'best_score',
    reason: t('{name} scores {whole} of 5 for {words}.', { name, whole: Math.round(mean), words }),
  }
}

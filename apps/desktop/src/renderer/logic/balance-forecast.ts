import { type PostSpend, type PostSpendFacts, postSpendOf } from '@vellora/records/checks/fixes/fix-cap.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { t } from '@vellora/records/core/words.ts'
import { COST_TOOL_NAMES, type CostTool } from '@vellora/records/costs/cost-tools.ts'
import { amountAtTool, costAmountText, costFigure, costQuantity } from '@vellora/records/costs/cost-words.ts'
import { momentsBetween } from '@vellora/records/pipelines/cadence/slots.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { wholeBought } from './costs.ts'
import { type ToolStanding, type ToolStandings, toolBalanceKnown } from './tool-waits.ts'

export const FORECAST_DAYS = 30

export type Cover = 'all' | 'some' | 'none' | 'unknown'

export type ForecastLine = {
  readonly tool: CostTool
  readonly toolName: string
  readonly cover: Cover
  readonly label: string
  readonly verdict: string
  readonly detail: string
}

export type BalanceForecast = {
  readonly posts: number
  readonly lead: string | null
  readonly lines: readonly ForecastLine[]
  readonly resume: readonly string[]
  /** Stands in place of the lines. */
  readonly empty: string | null
}

type PausedPipeline = PostSpendFacts & { readonly name: string; readonly posts: number }

type ForecastFacts = PostSpendFacts & {
  readonly posts: number
  readonly tools: ToolStandings
  readonly paused?: readonly PausedPipeline[]
}

const COVER_LABELS: Readonly<Record<Cover, string>> = {
  all: 'Covered',
  some: 'Partly covered',
  none: 'Not covered',
  unknown: 'Not known',
}

const RESUME_LINES_MOST = 2

/** Whether the balances at the paid tools last for the Posts that are due. */
export function balancesForecast({ posts, tools, paused = [], ...facts }: ForecastFacts): BalanceForecast {
  const resume = resumeCreditsLines(paused)
  const only = (empty: string) => ({ posts, lead: null, lines: [], resume, empty })
  if (posts === 0) {
    return only(
      paused.length > 0
        ? t('While it is paused no Posts are due, so there is nothing to cover.')
        : t('No Posts are due in the next {days} days, so there is nothing to cover.', {
            days: FORECAST_DAYS,
          }),
    )
  }
  const spends = trySpendOf(facts)
  if (spends instanceof Error) {
    return only(
      t('{problem} So Vellora cannot say whether the balances last the next {days} days.', {
        problem: spends.message,
        days: FORECAST_DAYS,
      }),
    )
  }
  if (spends.length === 0) return only(t('This Recipe uses no paid tool, so there is nothing to cover.'))
  const lead = t(
    'What {posts} this Pipeline makes in the next {days} days would use, at the estimate for a Post on its Recipe and its fixes, against your balance at each paid tool.',
    {
      posts: posts === 1 ? t('the 1 Post') : t('the {posts} Posts', { posts }),
      days: FORECAST_DAYS,
    },
  )
  const lines = spends.map(({ tool, most }) =>
    balanceForecastLine(tool, most, costAmountText(tool, most, 'up_to'), posts, tools[tool]),
  )
  return { posts, lead, lines, resume, empty: null }
}

export function balanceForecastLine(
  tool: CostTool,
  most: number,
  perPostText: string,
  posts: number,
  status: ToolStanding | undefined,
): ForecastLine {
  const line = (cover: Cover, verdict: string, detail: string) => ({
    tool,
    toolName: COST_TOOL_NAMES[tool],
    cover,
    label: t(COVER_LABELS[cover]),
    verdict,
    detail,
  })
  const need = rounded(most * posts)
  const needText = costAmountText(tool, need, 'about')
  const aheadOf =
    posts === 1
      ? t('the 1 Post in the next {days} days', { days: FORECAST_DAYS })
      : t('the {posts} Posts in the next {days} days', { posts, days: FORECAST_DAYS })
  const known = toolBalanceKnown(tool, status)
  if (known.kind === 'unknown') {
    return line('unknown', capitalised(t('{needText} for {aheadOf}', { needText, aheadOf })), known.why)
  }

  const balance = rounded(known.balance)
  const values = {
    posts,
    aheadOf,
    needText,
    perPostText,
    costFigure: costFigure(tool, balance),
    days: FORECAST_DAYS,
  }
  if (balance >= need) {
    return line(
      'all',
      posts === 1
        ? t('Enough for {aheadOf}', values)
        : t('Enough for all {posts} Posts in the next {days} days', values),
      t('about {need} of your {balance}', {
        need: costFigure(tool, need),
        balance: costQuantity(tool, balance),
      }),
    )
  }
  const covered = Math.min(posts - 1, wholeBought(balance, most))
  if (covered > 0) {
    return line(
      'some',
      t('Enough for about {covered} of the {posts} Posts in the next {days} days; top up to cover the rest', {
        ...values,
        covered,
      }),
      t('{needText} needed and you have {costFigure}', values),
    )
  }
  return line(
    'none',
    posts === 1
      ? t('Not enough for {aheadOf}; top up to cover it', values)
      : t(
          'Not enough for even one of the {posts} Posts in the next {days} days; top up to cover them',
          values,
        ),
    t('a Post uses {perPostText} and you have {costFigure}', values),
  )
}

export function resumeCreditsLines(paused: readonly PausedPipeline[]): string[] {
  const costs = paused.flatMap(pipeline => {
    const spends = trySpendOf(pipeline)
    const most = spends instanceof Error ? 0 : (spends.find(({ tool }) => tool === 'higgsfield')?.most ?? 0)
    const credits = rounded(most * pipeline.posts)
    return credits > 0 ? [{ name: pipeline.name, credits }] : []
  })
  if (costs.length <= RESUME_LINES_MOST) {
    return costs.map(({ name, credits }) =>
      t('{creditsText} if you resume {name}', { creditsText: creditsText(credits), name }),
    )
  }
  const all = creditsText(sumOf(costs.map(({ credits }) => credits)))
  return [
    t('{creditsText} if you resume {length} paused Pipelines', { creditsText: all, length: costs.length }),
  ]
}

/** The Slots of a Pipeline's Cadence within the forecast's days, whatever its state. */
export function postsInForecast(
  { cadence, endsOn }: Pick<PipelineEntry, 'cadence' | 'endsOn'>,
  pageTimeZone: string,
  now: number,
): number {
  const plan = { pageTimeZone, cadence, endsOn, channelIds: [] }
  return new Set(momentsBetween(plan, now, now + FORECAST_DAYS * DAY_MS).map(({ at }) => at)).size
}

/** `postSpendOf`, with the error of a step that cannot be priced as a value. */
export function trySpendOf(facts: PostSpendFacts): readonly PostSpend[] | Error {
  try {
    return postSpendOf(facts)
  } catch (reason) {
    return reason instanceof Error ? reason : new Error(String(reason))
  }
}

function creditsText(credits: number): string {
  return t('About {amount}', { amount: amountAtTool('higgsfield', credits) })
}

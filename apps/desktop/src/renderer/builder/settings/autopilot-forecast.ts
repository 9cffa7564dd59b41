import { t } from '@vellora/records/core/words.ts'
import type { PricedStep } from '@vellora/records/costs/paid-steps.ts'
import type { PipelineSettings } from '@vellora/records/pipelines/pipeline-settings.ts'
import { type BalanceForecast, balancesForecast, postsInForecast } from '../../logic/balance-forecast.ts'
import type { ToolStandings } from '../../logic/tool-waits.ts'
import type { CostOkForecast } from '../../making/cost-ok-subject.ts'
import type { Builder } from '../builder.ts'

export type ForecastInputs = Pick<Builder, 'head' | 'now' | 'recipe' | 'settings'> & {
  readonly pageTimeZone: string
  readonly steps: readonly PricedStep[]
}

export function forecastInputsOf({ head, now, recipe, settings, list }: Builder): ForecastInputs {
  const steps = recipe.phase === 'ready' ? recipe.current?.steps : undefined
  return { head, now, recipe, settings, pageTimeZone: list.pageTimeZone, steps: steps ?? [] }
}

/** The forecast beside the receipt of Autopilot's cost OK. */
export function autopilotForecast(inputs: ForecastInputs, tools: ToolStandings): CostOkForecast {
  const { recipe, settings } = inputs
  if (recipe.phase !== 'ready' || !recipe.rows || settings.phase !== 'ready') {
    return { kind: 'note', text: t('Vellora cannot say yet whether your balances last.') }
  }
  const { empty, lines } = pipelineForecast(inputs, settings.settings, tools, false)
  return empty ? { kind: 'note', text: empty } : { kind: 'lines', lines }
}

/** A paused Pipeline has no Posts due; with `offersResume` the forecast says what they would use. */
export function pipelineForecast(
  { head, pageTimeZone, now, steps }: ForecastInputs,
  { fixCap }: PipelineSettings,
  tools: ToolStandings,
  offersResume: boolean,
): BalanceForecast {
  const facts = { steps, fixCap, posts: postsInForecast(head.entry, pageTimeZone, now) }
  const isPaused = head.state === 'paused'
  return balancesForecast({
    ...facts,
    posts: isPaused || head.state === 'ended' ? 0 : facts.posts,
    tools,
    paused: isPaused && offersResume ? [{ ...facts, name: head.name }] : [],
  })
}

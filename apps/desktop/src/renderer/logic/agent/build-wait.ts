import type { BuildDoing, BuildView } from '@vellora/records/builds/build-wait.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { COST_TOOL_NAMES } from '@vellora/records/costs/cost-tools.ts'
import { BUILD_ESTIMATE_MINUTES } from '@vellora/records/planning/build-terms.ts'
import { buildPriceWords } from './agent.ts'

/** `fill` is from 0 to 1. */
export type TryDot = { readonly state: 'done' | 'now' | 'ahead'; readonly fill: number }

type TimeWords = (time: string) => string

const DONE: TryDot = { state: 'done', fill: 1 }
const AHEAD: TryDot = { state: 'ahead', fill: 0 }

const FILLS: Readonly<Record<BuildDoing['kind'], number>> = {
  waiting: 0.08,
  starting: 0.08,
  drafting: 0.35,
  judged: 0.7,
  fixing: 0.9,
  making_in_full: 1,
}

export function buildTryDots(view: BuildView): readonly TryDot[] {
  return Array.from({ length: view.of }, (_, index) => tryDot(view, index + 1))
}

export function buildDoingWords({ doing, stopping }: BuildView, timeWords?: TimeWords): string {
  if (stopping) return t('Stopping…')
  switch (doing.kind) {
    case 'starting':
      return t('Getting everything ready…')
    case 'drafting':
      if (doing.siteAway) return t("Waiting for your product's site to open. Vellora keeps trying it.")
      return doing.n === 1 ? t('Making the first draft…') : t('Making draft {number}…', { number: doing.n })
    case 'judged':
      return doing.passed
        ? t('Draft {number} passed the Checks.', { number: doing.n })
        : t('The Checks found things to fix in draft {number}.', { number: doing.n })
    case 'fixing':
      return t('Fixing draft {number}…', { number: doing.n })
    case 'making_in_full':
      return t('Making the best draft in full…')
    case 'waiting':
      if (doing.why === 'post_due')
        return t('A Post is due, so it is made first. The Build carries on after it.')
      if (doing.tool) {
        return t(
          'Something is paid for already at {tool}. Connect it in Connections, and the Build collects it and carries on by itself.',
          { tool: COST_TOOL_NAMES[doing.tool] },
        )
      }
      if (doing.why === undefined) return t('Waiting for its turn on this computer…')
      return doing.until !== undefined && timeWords
        ? t('Waiting for your Claude plan. The Build carries on by itself: {time}.', {
            time: timeWords(doing.until),
          })
        : t('Waiting for your Claude plan. The Build carries on by itself when its usage resets.')
  }
}

/** `name` is the test Post's name for the Format. */
export function buildWaitWords(view: BuildView, name: string, timeWords?: TimeWords) {
  const n = Math.max(1, view.n)
  const left = triesLeft(view)
  return {
    badge: t('Building'),
    title: view.change ? t('Making your change') : t('Building your {name}', { name }),
    doing: buildDoingWords(view, timeWords),
    tries: {
      strong: t('Try {number} of {of}', { number: n, of: view.of }),
      rest: left > 0 ? tn(left, '1 more if it needs fixing', '{count} more if it needs fixing') : '',
    },
    cap: capWords(view) + priceWords(view),
    leave: t('You can leave this screen. It shows here when it is ready.'),
    stop: t('Stop'),
    draft: view.n > 0 ? draftWords(view.n) : undefined,
    carryOn: t('Carry on now'),
    carryOnLine: t('It uses the last of your Claude plan, so your Posts may have to wait until it resets.'),
  }
}

/** How long a Build has worked, which a long draft would else leave untold; empty in its first minute. */
export function workedWords({ startedAt, waitedMs, waitingSince }: BuildView, now: number): string {
  const minutes = Math.floor(((waitingSince ?? now) - startedAt - waitedMs) / MINUTE_MS)
  return minutes > 0 ? tn(minutes, '1 minute so far', '{count} minutes so far') : ''
}

export function draftWords(n: number): string {
  return t('Draft {number}', { number: n })
}

function tryDot(view: BuildView, place: number): TryDot {
  const { n, ended } = view
  if (ended) {
    const winner = ended.outcome.kind === 'nothing' ? 0 : ended.outcome.winner
    return place <= Math.max(n, winner) ? DONE : AHEAD
  }
  const step = stepOf(view)
  if (place < n) return DONE
  if (step.kind === 'making_in_full') return place === n ? DONE : AHEAD
  if (place > Math.max(1, n)) return AHEAD
  return hasPassed(step) ? DONE : { state: 'now', fill: FILLS[step.kind] }
}

function triesLeft(view: BuildView): number {
  const step = stepOf(view)
  const isLastTry = view.stopping || step.kind === 'making_in_full' || hasPassed(step)
  return isLastTry ? 0 : view.of - Math.max(1, view.n)
}

function stepOf({ doing, before }: BuildView): BuildDoing {
  return doing.kind === 'waiting' ? (before ?? { kind: 'starting' }) : doing
}

function hasPassed(step: BuildDoing): boolean {
  return step.kind === 'judged' && step.passed
}

function capWords({ change, of, computer }: BuildView): string {
  const tries = tn(of, 'Up to {count} try', 'Up to {count} tries')
  if (change) return t('{tries}, then it stops.', { tries })
  const minutes = t('About {from} to {to} minutes', BUILD_ESTIMATE_MINUTES[computer])
  return t('{tries}, then it stops. {minutes}.', { tries, minutes })
}

function priceWords({ price }: BuildView): string {
  return price.length === 0
    ? t(' Free, on your Claude plan.')
    : t(' {price} for the finished one, made once.', { price: buildPriceWords(price) })
}

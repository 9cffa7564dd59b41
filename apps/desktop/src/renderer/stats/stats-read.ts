import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { StatsPeriod, StatsPlatform } from '@vellora/records/stats/stats-headline.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useState } from 'react'
import { type ReadState, useRead } from '../kit/state/use-read.ts'

const REFRESH_MS = 300_000

export type ChosenPipeline = { readonly id: string; readonly name: string }

export type StatsChoices = {
  readonly page: MyPage
  readonly days: StatsPeriod
  readonly tab: FeedTab
  /** The platform that the reads are made with. */
  readonly platform: StatsPlatform
  readonly pipeline: ChosenPipeline | null
}

export type StatsFailure = Extract<ReadState<unknown>, { phase: 'failed' }>

export type StatsRead<Value> = {
  /** The last answer, which stays while other choices are read. */
  readonly last:
    | { readonly value: Value; readonly key: string; readonly pipelineName: string | null }
    | undefined
  readonly failure: StatsFailure | undefined
  readonly busy: boolean
  /** The last answer is about the present choices. */
  readonly isCurrent: boolean
  /** The part opened on a remembered answer, so it plays no arrival. */
  readonly still: boolean
}

export function useStatsRead<Value>(
  remember: string,
  ask: () => Promise<WindowCallAnswer<Value>>,
  keyParts: readonly (string | number | undefined)[],
  pipelineName: string | null = null,
): StatsRead<Value> {
  const key = keyParts.join('/')
  const read = useRead(ask, key, { refreshOnFocus: true, refreshEvery: REFRESH_MS, remember })
  const [still] = useState(read.phase === 'ready')
  const [last, setLast] = useState<StatsRead<Value>['last']>()
  if (read.phase === 'ready' && (read.value !== last?.value || key !== last.key)) {
    setLast({ value: read.value, key, pipelineName })
  }
  return {
    last,
    failure: read.phase === 'failed' ? read : undefined,
    busy: read.phase === 'loading',
    isCurrent: last?.key === key,
    still,
  }
}

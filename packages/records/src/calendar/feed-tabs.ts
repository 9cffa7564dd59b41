import { oneOf } from '../core/shape.ts'
import { DEFAULT_PIPELINE_FORMAT, type PipelineFormat } from '../posts/pipeline-format.ts'

/** The parts of what a Page publishes: everything, its feed, its Stories. */
export const FEED_TABS = ['all', 'feed', 'stories'] as const
export type FeedTab = (typeof FEED_TABS)[number]
export const isFeedTab = oneOf(FEED_TABS)

export const DEFAULT_FEED_TAB: FeedTab = 'all'

const FEED_FORMATS: readonly PipelineFormat[] = ['reel', 'picture', 'film']

export function inFeedTab(format: PipelineFormat | undefined, tab: FeedTab): boolean {
  return tab === 'all' || (tab === 'feed') === FEED_FORMATS.includes(format ?? DEFAULT_PIPELINE_FORMAT)
}

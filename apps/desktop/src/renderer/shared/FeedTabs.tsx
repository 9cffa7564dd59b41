import { FEED_TABS, type FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { t } from '@vellora/records/core/words.ts'
import { Tabs } from '../kit/controls/Tabs.tsx'

type FeedTabsProps = {
  readonly tab: FeedTab
  readonly counts?: Readonly<Record<FeedTab, number>>
  readonly onTab: (tab: FeedTab) => void
  readonly label?: string
  readonly className?: string
}

/** The selection follows the focus, so the arrow keys select. */
export function FeedTabs({ tab, counts, onTab, label = t('Show'), className }: FeedTabsProps) {
  const names = { all: t('All'), feed: t('Feed'), stories: t('Stories') }
  const tabs = FEED_TABS.map(id => ({
    id,
    label: names[id],
    count: counts?.[id],
    attributes: { onFocus: () => onTab(id) },
  }))
  return <Tabs label={label} className={className} tabs={tabs} current={tab} onSelect={onTab} />
}

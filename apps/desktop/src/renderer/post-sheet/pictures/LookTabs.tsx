import { t } from '@vellora/records/core/words.ts'
import { channelLabel, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import { useState } from 'react'
import { Segmented } from '../../kit/controls/Segmented.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'

type LookTabsProps = {
  readonly tabs: readonly PostChannel[]
  readonly shown: PostChannel | undefined
  readonly onPick: (channelId: string) => void
}

export function useLookTabs(tabs: readonly PostChannel[]): LookTabsProps {
  const [picked, onPick] = useState<string>()
  return { tabs, shown: tabs.find(({ channelId }) => channelId === picked) ?? tabs[0], onPick }
}

export function LookTabs({ tabs, shown, onPick }: LookTabsProps) {
  if (tabs.length === 0) return null
  const options = tabs.map(tab => ({
    id: tab.channelId,
    label: channelLabel(tab, tabs),
    iconOnly: true,
    mark: (
      <>
        <PlatformMark platform={tab.platform} size="lg" decorative />
        {tabs.some(other => other !== tab && other.platform === tab.platform) && (
          <bdi className="ps-look-name vl-truncate">{tab.name}</bdi>
        )}
      </>
    ),
  }))
  return (
    <Segmented
      className="ps-look-tabs"
      label={t('Show it as on')}
      options={options}
      value={shown?.channelId}
      onChange={onPick}
    />
  )
}

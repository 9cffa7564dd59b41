import { t } from '@vellora/records/core/words.ts'
import { useId, useState } from 'react'
import { Tabs } from '../kit/controls/Tabs.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import type { PanelProps } from './builder.ts'
import { BUILDER_PANELS } from './builder-panels.ts'
import { BUILDER_TABS, type BuilderTabId } from './builder-tab-list.ts'
import { ShownTabContext } from './use-bar-host.ts'

/** The tab row and the panels. A panel stays once it was opened, so that its unsaved edits outlive a change of tab. */
export function BuilderTabs({ builder }: PanelProps) {
  const id = useId()
  const { tab: current, needs } = builder
  const [opened, setOpened] = useState<readonly BuilderTabId[]>([current])
  if (!opened.includes(current)) setOpened([...opened, current])
  const tabIdOf = (tab: BuilderTabId) => `${id}-tab-${tab}`
  const panelIdOf = (tab: BuilderTabId) => `${id}-panel-${tab}`

  const tabs = BUILDER_TABS.map(tab => ({
    id: tab.id,
    label: (
      <>
        {tab.name()}
        {tab.id === 'recipe' && needs.rows.length > 0 && (
          <span
            className="builder-tab-warning"
            role="img"
            aria-label={t('Needs something')}
            title={t('Needs something')}
          >
            <Icon name="alert" size={14} />
          </span>
        )}
      </>
    ),
    attributes: { id: tabIdOf(tab.id), 'aria-controls': panelIdOf(tab.id), 'data-tab': tab.id },
  }))

  return (
    <>
      <Tabs
        className="builder-tabs"
        label={t('Parts of the Pipeline')}
        tabs={tabs}
        current={current}
        onSelect={builder.openTab}
      />
      {BUILDER_TABS.map(({ id: tab }) => {
        const Panel = BUILDER_PANELS[tab]
        return (
          <div
            key={tab}
            id={panelIdOf(tab)}
            role="tabpanel"
            aria-labelledby={tabIdOf(tab)}
            hidden={tab !== current}
          >
            {Panel && opened.includes(tab) && (
              <ShownTabContext value={tab === current}>
                <Panel builder={builder} />
              </ShownTabContext>
            )}
          </div>
        )
      })}
    </>
  )
}

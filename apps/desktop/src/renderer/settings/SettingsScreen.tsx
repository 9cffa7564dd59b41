import { t } from '@vellora/records/core/words.ts'
import { type KeyboardEvent, useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { arrowMove } from '../kit/controls/arrow-move.ts'
import { TabPanel, Tabs } from '../kit/controls/Tabs.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { useSignedInUser } from '../shared/frame/frame-context.ts'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { useScreenToast } from '../shared/use-screen-toast.tsx'
import { AppearanceTab } from './AppearanceTab.tsx'
import { FreeProgramsTab } from './FreeProgramsTab.tsx'
import { NotificationsTab } from './NotificationsTab.tsx'
import { OperatorInvitations } from './OperatorInvitations.tsx'
import { ProfileTab } from './ProfileTab.tsx'
import type { SettingsToast } from './settings-toast.ts'
import { ThisComputerTab } from './ThisComputerTab.tsx'
import { useComputerSettings } from './use-computer-settings.ts'
import { useConfirmationWatch } from './use-confirmation-watch.ts'
import { useOperatorInvitations } from './use-operator-invitations.ts'
import { PROFILE_EDITS } from './use-profile-edit.ts'
import './Settings.css'

const PANEL_ID = 'settings-panel'

const TABS = [
  { id: 'profile', name: 'Profile', guide: 'settings.profile' },
  { id: 'notifications', name: 'Notifications', guide: 'settings.notifications' },
  { id: 'appearance', name: 'Appearance', guide: 'settings.appearance' },
  { id: 'computer', name: 'This computer', guide: 'settings.guides' },
  { id: 'licences', name: 'Free programs', guide: undefined },
  { id: 'invitations', name: 'Invitations', guide: undefined },
] as const
type TabId = (typeof TABS)[number]['id']

export function SettingsScreen() {
  const user = useSignedInUser()
  const guard = useUnsavedGuard()
  const computer = useComputerSettings()
  const { invitations, change } = useOperatorInvitations(user.id)
  const screenToast = useScreenToast()
  const [chosen, setChosen] = useState<TabId>('profile')
  const [linkSentTo, setLinkSentTo] = useState<string>()
  const tabs = TABS.filter(tab => tab.id !== 'invitations' || invitations)
  const current = tabs.some(tab => tab.id === chosen) ? chosen : 'profile'
  const toast: SettingsToast = (title, text = '') => screenToast.showToast({ tone: 'success', title, text })

  useConfirmationWatch(user, linkSentTo)
  useRepressEntry(current === 'profile' ? undefined : { close: () => setChosen('profile') })

  async function open(id: TabId) {
    if (id !== current && !(await guard.ask('close', PROFILE_EDITS))) return
    setChosen(id)
    document.getElementById(`${PANEL_ID}-${id}`)?.focus()
  }

  function openByKey(event: KeyboardEvent) {
    if (event.key === 'ArrowUp' || event.key === 'ArrowDown') return
    const next =
      tabs[
        arrowMove(
          event.key,
          tabs.findIndex(tab => tab.id === current),
          tabs.length,
        ) ?? -1
      ]
    if (!next) return
    event.preventDefault()
    void open(next.id)
  }

  return (
    <div className="settings vl-measure">
      <PageHeader title={t('Settings')} tight />
      <Tabs
        label={t('Settings')}
        panelId={PANEL_ID}
        current={current}
        onSelect={id => void open(id)}
        onKeyDown={openByKey}
        tabs={tabs.map(({ id, name, guide }) => ({
          id,
          label: t(name),
          attributes:
            guide && !(id === 'computer' && id === current)
              ? { ...guideTarget(guide), type: 'button' }
              : undefined,
        }))}
      />
      <TabPanel key={current} id={PANEL_ID} current={current} className="settings-panel">
        {current === 'profile' && <ProfileTab user={user} toast={toast} onLinkSent={setLinkSentTo} />}
        {current === 'notifications' && <NotificationsTab userId={user.id} />}
        {current === 'appearance' && <AppearanceTab view={computer} />}
        {current === 'computer' && <ThisComputerTab view={computer} toast={toast} />}
        {current === 'licences' && <FreeProgramsTab />}
        {current === 'invitations' && invitations && (
          <OperatorInvitations invitations={invitations} change={change} toast={toast} />
        )}
      </TabPanel>
      {screenToast.toast}
    </div>
  )
}

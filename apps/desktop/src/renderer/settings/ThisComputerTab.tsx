import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Switch } from '../kit/controls/Switch.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { useRead } from '../kit/state/use-read.ts'
import { computerSettingLabel, trayName } from '../logic/computer-settings.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { useSignOut } from '../shared/frame/use-sign-out.ts'
import { SYSTEM_SETTINGS_LABEL } from '../shared/system-settings-label.ts'
import { useAutopilotOpen } from '../shared/use-autopilot-open.ts'
import { useCall } from '../shared/use-call.ts'
import { useComputerName } from '../shared/use-computer-name.ts'
import { AddYourPhone } from './AddYourPhone.tsx'
import { ClipsRow } from './ClipsRow.tsx'
import { GuideChoices } from './GuideChoices.tsx'
import { OtherComputers } from './OtherComputers.tsx'
import { ComputerSettingsProblem, Problem } from './SettingsProblem.tsx'
import type { SettingsToast } from './settings-toast.ts'
import { UpdatesRow } from './UpdatesRow.tsx'
import type { ComputerSettingsView } from './use-computer-settings.ts'

export function ThisComputerTab({
  view,
  toast,
}: {
  readonly view: ComputerSettingsView
  readonly toast: SettingsToast
}) {
  const isAutopilotOpen = useAutopilotOpen()
  const name = useComputerName()
  const guard = useUnsavedGuard()
  const { signOut, isRunning, hasFailed } = useSignOut(() => guard.ask('app'))
  const waitsForApproval =
    useLoginItemWaiting(view) && view.phase === 'ready' && view.settings.startWithWindows
  return (
    <>
      <section>
        <SectionHead title={<bdi>{name || t('This computer')}</bdi>} lead={t('This computer')} size="card" />
        <RowList>
          <div>
            <SwitchRow
              view={view}
              setting="startWithWindows"
              waiting={waitsForApproval}
              note={
                isAutopilotOpen
                  ? t('Posts you picked up and Autopilot you switched on only get made while Vellora runs.')
                  : t('Posts you picked up only get made while Vellora runs.')
              }
            />
            {waitsForApproval && <LoginItemsNote />}
          </div>
          <TrayRow view={view} />
          <ClipsRow toast={toast} />
          <UpdatesRow />
          <Row
            title={t('Sign out of Vellora')}
            note={t(
              'Making stops on this computer. Your AI and Tool Accounts stay signed in to their own apps.',
            )}
          >
            <Button size="sm" icon="logout" aria-disabled={isRunning} onClick={() => void signOut()}>
              {t('Sign out')}
            </Button>
          </Row>
        </RowList>
        <ComputerSettingsProblem view={view} />
        {hasFailed && <Problem message={t('Vellora could not sign you out. Try again.')} />}
      </section>
      <OtherComputers />
      <AddYourPhone />
      <GuideChoices />
    </>
  )
}

/** Whether macOS holds the login item back for the person's approval. */
export function useLoginItemWaiting(view: ComputerSettingsView): boolean {
  const isSaving = view.phase === 'ready' && view.saving.has('startWithWindows')
  const isOn = view.phase === 'ready' && view.settings.startWithWindows
  const read = useRead(
    () => window.vellora.macAccess.loginItemNeedsApproval(),
    `login-item-needs-approval ${isOn} ${isSaving}`,
    { refreshOnFocus: true },
  )
  return !isSaving && read.phase === 'ready' && read.value
}

export function LoginItemsNote() {
  const opening = useCall()
  const open = () => void opening.run(() => window.vellora.macAccess.openSystemSettings('login-items'))
  return (
    <div className="settings-fold">
      <Notice
        tone="waiting"
        action={
          <Button size="sm" onClick={open}>
            {t(SYSTEM_SETTINGS_LABEL)}
          </Button>
        }
      >
        {t('macOS is waiting for you to allow Vellora under Login Items.')}
      </Notice>
      {opening.problem && (
        <Problem message={t('Vellora could not open System Settings. Open it yourself, then Login Items.')} />
      )}
    </div>
  )
}

function TrayRow({ view }: { readonly view: ComputerSettingsView }) {
  const read = useRead(() => window.vellora.settings.hasTray(), 'tray', { refreshOnFocus: true })
  const place = trayName(window.vellora.platform)
  if (read.phase === 'ready' && !read.value) {
    return (
      <Row
        title={t('Closing the window ends Vellora')}
        note={t('This desktop has no {place}. Making goes on when you open Vellora again.', { place })}
      />
    )
  }
  return (
    <SwitchRow
      view={view}
      setting="keepRunningInTray"
      note={t('Closing the window leaves Vellora in the {place}, so making goes on.', { place })}
    />
  )
}

type SwitchRowProps = {
  readonly view: ComputerSettingsView
  readonly setting: 'startWithWindows' | 'keepRunningInTray'
  readonly note: string
  readonly waiting?: boolean
}

function SwitchRow({ view, setting, note, waiting }: SwitchRowProps) {
  const title = computerSettingLabel({ setting }, window.vellora.platform)
  return (
    <Row title={title} note={note}>
      {view.phase === 'ready' ? (
        <Switch
          on={view.settings[setting]}
          label={title}
          busy={view.saving.has(setting)}
          waiting={waiting}
          onChange={on => view.change(setting, on)}
        />
      ) : (
        <span className="settings-no-switch vl-skeleton" />
      )}
    </Row>
  )
}

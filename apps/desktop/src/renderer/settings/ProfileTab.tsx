import { t } from '@vellora/records/core/words.ts'
import type { SavedProfile } from '@vellora/records/people/profile.ts'
import type { User } from '@vellora/records/people/user.ts'
import { type ReactNode, useId, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Badge } from '../kit/controls/Chip.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { isolated } from '../logic/members.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { useCall } from '../shared/use-call.ts'
import {
  EmailEditor,
  linkOutcome,
  NameEditor,
  PasswordEditor,
  type ProfileOutcome,
  UsernameEditor,
} from './ProfileEditors.tsx'
import { ProfilePhoto } from './ProfilePhoto.tsx'
import { Problem } from './SettingsProblem.tsx'
import type { SettingsToast } from './settings-toast.ts'
import { useFreshProfile } from './use-confirmation-watch.ts'
import { PROFILE_EDITS } from './use-profile-edit.ts'

const ROWS = [
  { field: 'displayName', name: 'Name', button: 'Edit', label: 'Edit your name', Editor: NameEditor },
  {
    field: 'username',
    name: 'Username',
    button: 'Edit',
    label: 'Edit your username',
    Editor: UsernameEditor,
  },
  { field: 'email', name: 'Email', button: 'Change', label: 'Change your email', Editor: EmailEditor },
  {
    field: 'password',
    name: 'Password',
    button: 'Change',
    label: 'Change your password',
    Editor: PasswordEditor,
  },
] as const
type ProfileField = (typeof ROWS)[number]['field']

type ProfileTabProps = {
  readonly user: User
  readonly toast: SettingsToast
  readonly onLinkSent: (email: string) => void
}

export function ProfileTab({ user: signedIn, toast, onLinkSent }: ProfileTabProps) {
  const id = useId()
  const guard = useUnsavedGuard()
  const [user, setUser] = useLocalCopy(signedIn)
  const [open, setOpen] = useState<ProfileField>()
  useFreshProfile()

  function close(field: ProfileField) {
    setOpen(undefined)
    document.getElementById(`${id}-${field}`)?.focus()
  }

  async function toggle(field: ProfileField) {
    if (!(await guard.ask('close', PROFILE_EDITS))) return
    if (field === open) close(field)
    else setOpen(field)
  }

  function show({ saved, sentTo, title, text }: ProfileOutcome) {
    if (saved) setUser(saved.user)
    if (sentTo) onLinkSent(sentTo)
    toast(title, text)
  }

  const values: Readonly<Record<ProfileField, ReactNode>> = {
    displayName: <bdi>{user.displayName}</bdi>,
    username: <bdi dir="ltr">@{user.username}</bdi>,
    email: (
      <>
        <bdi>{user.email}</bdi>
        {!user.emailConfirmedAt && (
          <>
            {' '}
            <Badge tone="waiting" small>
              {t('Not confirmed')}
            </Badge>
            <ResendLinkLine onSent={saved => show(linkOutcome(saved, user.email))} />
          </>
        )}
      </>
    ),
    password: '••••••••••',
  }

  return (
    <RowList>
      <ProfilePhoto user={user} toast={toast} onPhoto={photo => setUser(now => ({ ...now, photo }))} />
      {ROWS.map(({ field, name, button, label, Editor }) => (
        <div key={field}>
          <div className="profile-row">
            <span className="vl-muted">{t(name)}</span>
            <div className="vl-strong">{values[field]}</div>
            <Button
              id={`${id}-${field}`}
              size="sm"
              aria-label={t(label)}
              aria-expanded={open === field}
              onClick={() => void toggle(field)}
            >
              {t(button)}
            </Button>
          </div>
          {open === field && (
            <Editor
              user={user}
              onCancel={() => void toggle(field)}
              onSaved={outcome => {
                show(outcome)
                close(field)
              }}
            />
          )}
        </div>
      ))}
      <div className="profile-row">
        <span className="vl-muted">{t('Time zone')}</span>
        {t('Matches this computer ({gmtOffset}). Your Weekly summary arrives Sunday 09:00 here.', {
          gmtOffset: isolated(gmtOffset()),
        })}
      </div>
    </RowList>
  )
}

export function ResendLinkLine({ onSent }: { readonly onSent: (saved: SavedProfile) => void }) {
  const sending = useCall()
  async function send() {
    const answer = await sending.run(() => window.vellora.settings.sendConfirmationAgain())
    if (answer) onSent(answer.value)
  }
  return (
    <div className="vl-small vl-muted">
      {t('Press the button in the email we sent you.')}{' '}
      <button type="button" className="settings-link" disabled={sending.isBusy} onClick={() => void send()}>
        {sending.isBusy ? t('Sending…') : t('Send the link again')}
      </button>
      <Problem message={sending.problem} />
    </div>
  )
}

function gmtOffset(): string {
  const parts = new Intl.DateTimeFormat('en', { timeZoneName: 'shortOffset' }).formatToParts()
  return parts.find(part => part.type === 'timeZoneName')?.value ?? 'GMT'
}

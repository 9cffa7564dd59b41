/*
 * Sends Invitations by email and lists the ones already sent, with buttons to send again or
 * cancel. The list belongs to the parent: after each call that succeeds, the change function edits
 * it in place of a new read, and a toast tells the result. The form and the rows each have their
 * own call state, so a failed send shows under the form and a failed resend or cancel shows under
 * the list.
 */
import { t } from '@vellora/records/core/words.ts'
import { INVITATION_LIFETIME_DAYS } from '@vellora/records/people/invitation.ts'
import {
  checkOperatorInvitation,
  type OperatorInvitation,
} from '@vellora/records/people/operator-invitations.ts'
import { EMAIL_MAX } from '@vellora/records/people/user.ts'
import { type FormEvent, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Card, RowList } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { useFocusAfterRemoval } from '../kit/focus/use-focus-after-removal.ts'
import { useNow } from '../kit/state/use-now.ts'
import { localTimeZone, shortDateInZone } from '../logic/dates.ts'
import { invitationStateLine } from '../logic/members.ts'
import { useCall } from '../shared/use-call.ts'
import { Problem } from './SettingsProblem.tsx'
import type { SettingsToast } from './settings-toast.ts'
import type { ChangeInvitations } from './use-operator-invitations.ts'

type OperatorInvitationsProps = {
  readonly invitations: readonly OperatorInvitation[]
  /**
   * Takes a function from the present list to the next one, so an edit made after a wait still
   * starts from the latest list.
   */
  readonly change: ChangeInvitations
  readonly toast: SettingsToast
}

export function OperatorInvitations({ invitations, change, toast }: OperatorInvitationsProps) {
  const now = useNow()
  const zone = localTimeZone()
  // One call state serves every row: while one Invitation is being resent or cancelled, the
  // buttons of all rows are disabled, and they share one problem line.
  const rowCall = useCall()
  // Cancelling removes the row together with the button that had focus. The list's length tells
  // the hook about it, and the section has tabIndex -1 so that it can take focus from code.
  const section = useFocusAfterRemoval(invitations.length)
  // The state line's fields are spread last, so they win over fields of the same name in the
  // Invitation. They bring the kind, line and canChange that the rows below draw from.
  const rows = invitations.map(invitation => ({
    ...invitation,
    ...invitationStateLine(invitation, now, zone),
  }))
  // Counts waiting rows only: two waiting and one joined give '2 waiting to sign up'. With no rows
  // at all the heading has no lead, and the empty text speaks instead.
  const count = rows.filter(row => row.kind === 'waiting').length
  const waiting = count === 0 ? t('Nobody is waiting') : t('{count} waiting to sign up', { count })

  // Shared by a first send and a resend, which differ only in the toast's title.
  function showSent(title: string, sent: OperatorInvitation) {
    const { email, expiresAt } = sent
    // Matches on email, not id, so an address never has two rows even if the answer carries a new
    // id. With a and b listed, sending to b again gives b, a.
    change(list => [sent, ...list.filter(other => other.email !== email)])
    toast(
      title,
      t('{email} has until {until} to sign up.', { email, until: shortDateInZone(expiresAt, now, zone) }),
    )
  }

  async function resend(id: string) {
    const answer = await rowCall.run(() => window.vellora.operatorInvitations.resend(id))
    // There is no answer when the call failed. The list then stays as it was, and the problem line
    // under it tells why.
    if (answer) showSent(t('Invitation sent again'), answer.value)
  }

  async function cancel(id: string, email: string) {
    // The row goes only after the cancel has succeeded, so a failure leaves it there to be tried
    // again.
    if (!(await rowCall.run(() => window.vellora.operatorInvitations.cancel(id)))) return
    change(list => list.filter(other => other.id !== id))
    toast(t('Invitation cancelled'), t('The link sent to {email} no longer works.', { email }))
  }

  return (
    <>
      <SendForm onSent={sent => showSent(t('Invitation sent'), sent)} />
      <section ref={section} tabIndex={-1} aria-label={t('Invited')}>
        <SectionHead title={t('Invited')} lead={rows.length > 0 && waiting} size="card" />
        <RowList>
          {rows.length === 0 && (
            <p className="vl-row vl-muted">
              {t('Nobody is invited yet. The people you invite show here, and you can see when they join.')}
            </p>
          )}
          {rows.map(({ id, email, kind, line, canChange }) => (
            <Row
              key={id}
              data-kind={kind}
              mark={<Icon name={kind === 'joined' ? 'check' : 'mail'} />}
              title={<bdi>{email}</bdi>}
              note={line}
            >
              {canChange && (
                <>
                  <Button
                    size="sm"
                    aria-label={t('Send again to {email}', { email })}
                    disabled={rowCall.isBusy}
                    onClick={() => void resend(id)}
                  >
                    {t('Send again')}
                  </Button>
                  <Button
                    size="sm"
                    variant="ghost"
                    aria-label={t('Cancel the Invitation to {email}', { email })}
                    disabled={rowCall.isBusy}
                    onClick={() => void cancel(id, email)}
                  >
                    {t('Cancel')}
                  </Button>
                </>
              )}
            </Row>
          ))}
        </RowList>
        <Problem message={rowCall.problem} />
      </section>
    </>
  )
}

function SendForm({ onSent }: { readonly onSent: (sent: OperatorInvitation) => void }) {
  const [email, setEmail] = useState('')
  // Holds back the error until the person has left the field or tried to send, so a half-typed
  // address isn't called wrong.
  const [isTouched, setTouched] = useState(false)
  const sending = useCall()
  // Worked out on every render, so the button, the error and the send all judge the same text.
  const check = checkOperatorInvitation({ email })

  async function send(event: FormEvent) {
    // Keeps the browser from submitting the form itself, which would load the page anew.
    event.preventDefault()
    setTouched(true)
    // False when the address doesn't pass, and empty when the call fails; both stop at the next
    // check with the typed text kept. What is sent is the checked value, not the raw text.
    const answer =
      check.ok && (await sending.run(() => window.vellora.operatorInvitations.send({ email: check.value })))
    if (!answer) return
    // The next address may be typed by now.
    setEmail(now => (now === email ? '' : now))
    // Starts the next address fresh, with no error until the field is left again.
    setTouched(false)
    onSent(answer.value)
  }

  return (
    <section>
      <p className="vl-muted">
        {t(
          'Invite someone to Vellora. They get an email with a link to paste when they sign up, and the link works for {days} days.',
          { days: INVITATION_LIFETIME_DAYS },
        )}
      </p>
      <Card>
        <form className="settings-form" noValidate onSubmit={event => void send(event)}>
          <Field
            label={t('Email')}
            icon="mail"
            type="email"
            dir="ltr"
            placeholder="dana@example.com"
            autoComplete="off"
            spellCheck={false}
            maxLength={EMAIL_MAX}
            value={email}
            error={isTouched && email.trim() !== '' && !check.ok && t('That is not an email address.')}
            onBlur={() => setTouched(true)}
            onChange={event => {
              setEmail(event.target.value)
              // A problem with the last send was about the old text, so it is cleared once the
              // text changes.
              sending.clear()
            }}
          />
          <div className="settings-buttons">
            <Button type="submit" variant="primary" icon="send" disabled={!check.ok || sending.isBusy}>
              {t('Send Invitation')}
            </Button>
          </div>
        </form>
      </Card>
      <Problem message={sending.problem} />
    </section>
  )
}

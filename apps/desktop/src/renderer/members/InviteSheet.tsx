/*
 * Asks for a username or email and an access level, and sends the Invitation. What is typed is
 * checked on every render, and that check decides both whether the form can be sent and whether an
 * error shows. A send runs through `useCall`, which supplies the busy flag and the problem text. A
 * success goes to `onSent` with the new Invitation; anything else goes to `onRefused`, and the
 * sheet stays open with its fields as they were.
 */
import { t } from '@vellora/records/core/words.ts'
import { checkNewInvitation, INVITATION_LIFETIME_DAYS } from '@vellora/records/people/invitation.ts'
import type { Invitation, PagePeople } from '@vellora/records/people/members.ts'
import { ACCESS_ORDER, type MemberAccess } from '@vellora/records/people/page.ts'
import { type FormEvent, useId, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { ChoiceRow } from '../kit/controls/ChoiceRow.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Sheet } from '../kit/layers/Sheet.tsx'
import { accessWords } from '../logic/access-words.ts'
import { accessMayWords } from '../logic/members.ts'
import { runListedAction } from '../shared/listed-action.ts'
import { useCall } from '../shared/use-call.ts'

type InviteSheetProps = {
  /**
   * `access` here is the inviter's own level, handed to the listed action. The level being offered
   * is the state below.
   */
  readonly people: Pick<PagePeople, 'pageId' | 'pageName' | 'access'>
  /** Why nobody more can be invited. */
  readonly fullReason: string | undefined
  readonly onClose: () => void
  readonly onSent: (invitation: Invitation) => void
  readonly onRefused: () => void
}

export function InviteSheet({ people, fullReason, onClose, onSent, onRefused }: InviteSheetProps) {
  const { pageId, pageName } = people
  // One id ties three things together: the form, the submit button that stands outside it in the
  // sheet's foot, and the label of the access choices.
  const id = useId()
  const [to, setTo] = useState('')
  const [access, setAccess] = useState<MemberAccess>('editor')
  // Set on blur or Enter and not set back, so a half-typed address shows no error until the person
  // pauses there, and later edits are judged as they are typed.
  const [isTouched, setTouched] = useState(false)
  const sending = useCall()
  const isValid = checkNewInvitation({ to, access }).ok
  const canSend = isValid && !fullReason && !sending.isBusy
  // A field that is empty or holds only spaces shows no error, even after it was touched.
  const showsError = isTouched && to.trim() !== '' && !isValid

  // The check on `canSend` is repeated here because a form can be submitted from the keyboard,
  // without the button being pressed.
  async function send(event: FormEvent) {
    event.preventDefault()
    if (!canSend) return
    const sent = await sending.run(() =>
      runListedAction('invite_member', { access: people.access, name: pageName }, () =>
        window.vellora.members.invite(pageId, { to, access }),
      ),
    )
    if (sent) onSent(sent.value)
    else onRefused()
  }
  // Cancel and the sheet's own close both come through here, so neither can close the sheet while
  // a send is under way.
  const close = () => {
    if (!sending.isBusy) onClose()
  }

  return (
    <Sheet
      className="invite-sheet"
      aria-label={t('Invite')}
      aria-modal
      title={t('Invite to {pageName}', { pageName })}
      onClose={close}
      foot={
        <>
          <Button variant="primary" type="submit" form={id} disabled={!canSend}>
            {t('Send Invitation')}
          </Button>
          <Button variant="ghost" onClick={close}>
            {t('Cancel')}
          </Button>
        </>
      }
    >
      <form id={id} noValidate onSubmit={event => void send(event)}>
        {fullReason && <Notice icon="users">{fullReason}</Notice>}
        <Field
          label={t('Who')}
          icon="users"
          dir="ltr"
          placeholder={t('@username or email')}
          hint={t(
            'A username finds someone already on Vellora. An email sends a link to paste when signing up.',
          )}
          error={showsError && t('That is not a @username or an email address.')}
          autoFocus
          autoComplete="off"
          spellCheck={false}
          value={to}
          onChange={event => {
            // The last problem spoke of the earlier text, so an edit clears it.
            setTo(event.target.value)
            sending.clear()
          }}
          onBlur={() => setTouched(true)}
          onKeyDown={event => event.key === 'Enter' && setTouched(true)}
        />
        <div className="vl-field" role="radiogroup" aria-labelledby={`${id}-access`}>
          <span id={`${id}-access`} className="vl-field-label">
            {t('Access')}
          </span>
          {ACCESS_ORDER.map(choice => (
            <ChoiceRow
              key={choice}
              name="access"
              title={accessWords(choice)}
              note={accessMayWords(choice)}
              checked={choice === access}
              onChange={() => setAccess(choice)}
            />
          ))}
        </div>
        <p className="vl-small vl-muted">
          {t('The Invitation lapses after {days} days. You can resend or cancel it from Members.', {
            days: INVITATION_LIFETIME_DAYS,
          })}
        </p>
        {sending.problem && (
          <Notice ref={bringIntoView} tone="failed">
            {sending.problem}
          </Notice>
        )}
      </form>
    </Sheet>
  )
}

/** In a low window the notice lies below the fold. */
function bringIntoView(notice: HTMLElement | null): void {
  // As a ref this gets the element when the notice mounts and `null` when it goes. Being one
  // function outside the component, it keeps its identity, so React does not call it again on each
  // render.
  notice?.scrollIntoView({ block: 'nearest' })
}

/*
 * Shows one Invitation in the details card: who it is for, how it stands and what access it will
 * bring. It holds no state of its own. The words come from the Invitation, the moment and the time
 * zone passed in, and the two buttons call back to the owner, which does the work and reports it
 * through `busy`.
 */
import { t } from '@vellora/records/core/words.ts'
import { INVITATION_LIFETIME_DAYS } from '@vellora/records/people/invitation.ts'
import { type Invitation, invitationTargetName } from '@vellora/records/people/members.ts'
import { Button } from '../kit/controls/Button.tsx'
import { StateDot } from '../kit/controls/Chip.tsx'
import { accessMayWords, invitationSentLine, invitationStateLine } from '../logic/members.ts'
import { DetailsPane, DetailsPart } from './DetailsPane.tsx'
import { AccessMark, InvitationMark } from './member-marks.tsx'

type InvitationDetailsProps = {
  readonly invitation: Invitation
  /**
   * The sent line and the state line are worked out from this one moment, so they cannot disagree
   * within a render.
   */
  readonly now: number
  readonly timeZone: string
  readonly busy: boolean
  readonly onResend: () => void
  readonly onCancel: () => void
}

export function InvitationDetails({
  invitation,
  now,
  timeZone,
  busy,
  onResend,
  onCancel,
}: InvitationDetailsProps) {
  const { to, access } = invitation
  // `kind` picks both the dot and the first button's label: a lapsed Invitation gets the `expired`
  // dot and "Send again", any other the `waiting` dot and "Resend".
  const { kind, line } = invitationStateLine(invitation, now, timeZone)
  const value =
    to.kind === 'email' ? t('Sent to that address with a link.') : t('Waiting for them in Vellora.')
  return (
    <DetailsPane
      mark={<InvitationMark to={to} size={52} />}
      name={invitationTargetName(to)}
      line={invitationSentLine(invitation, now, timeZone)}
      actions={
        <>
          <Button icon="send" disabled={busy} onClick={onResend}>
            {kind === 'lapsed' ? t('Send again') : t('Resend')}
          </Button>
          <Button variant="ghost" destructive disabled={busy} onClick={onCancel}>
            {t('Cancel Invitation')}
          </Button>
        </>
      }
    >
      <DetailsPart title={t('Status')}>
        <p className="invitation-status">
          <StateDot tone={kind === 'lapsed' ? 'expired' : 'waiting'} />
          {line}
        </p>
        <p className="vl-small vl-muted">
          {t('{count} Invitations lapse after {days} days.', {
            count: value,
            days: INVITATION_LIFETIME_DAYS,
          })}
        </p>
      </DetailsPart>
      <DetailsPart title={t("Access they'll get")}>
        <AccessMark access={access} />
        <p className="vl-small vl-muted">{accessMayWords(access)}</p>
      </DetailsPart>
    </DetailsPane>
  )
}

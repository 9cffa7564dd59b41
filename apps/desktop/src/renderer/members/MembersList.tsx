/*
 * Draws the Members of a Page and, for those who may see them, its Invitations, as one set of
 * pressable rows. Both groups report through the same `onSelect` and are compared with the same
 * `selectedId`, so at most one id is selected across the two. The owner keeps the selection and
 * decides what is shown for it; nothing is stored here.
 */
import { t } from '@vellora/records/core/words.ts'
import { type Invitation, invitationTargetName, type Member } from '@vellora/records/people/members.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { RowList } from '../kit/display/Card.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { invitationSentLine } from '../logic/members.ts'
import { AccessMark, InvitationBadge, InvitationMark, MemberAvatar } from './member-marks.tsx'

type MembersListProps = {
  readonly members: readonly Member[]
  /** `undefined` for somebody who may not see them. */
  readonly invitations: readonly Invitation[] | undefined
  /**
   * Either a `userId` or an Invitation's `id`. With `undefined` no row is pressed.
   */
  readonly selectedId: string | undefined
  /**
   * Sets the words of the sent line and decides whether a badge reads Pending or Lapsed.
   */
  readonly now: number
  readonly timeZone: string
  readonly onSelect: (id: string) => void
}

export function MembersList({ members, invitations, selectedId, now, timeZone, onSelect }: MembersListProps) {
  // Gives Member and Invitation rows the same button behaviour. `aria-pressed` is more than a hint
  // for screen readers: `MembersBody` finds the selected row by it when focus has to move. `as
  // const` keeps `'button'` a literal type, not a plain string.
  const selectable = (id: string) =>
    ({ as: 'button', 'aria-pressed': id === selectedId, onClick: () => onSelect(id) }) as const
  return (
    <div className="members-list">
      <RowList {...guideTarget('members.list')}>
        {members.map(member => (
          <Row
            key={member.userId}
            {...selectable(member.userId)}
            mark={<MemberAvatar member={member} size={36} />}
            title={<bdi title={member.displayName}>{member.displayName}</bdi>}
            note={
              <>
                <bdi>@{member.username}</bdi>
                {member.isYou && ` · ${t('You')}`}
              </>
            }
          >
            <AccessMark access={member.access} {...guideTarget('members.access')} />
          </Row>
        ))}
      </RowList>
      {invitations && (
        <>
          <SectionHead title={t('Invitations')} size="group" />
          <RowList {...guideTarget('members.pending')}>
            {invitations.length === 0 && <p className="vl-row vl-muted">{t('No Invitation is waiting.')}</p>}
            {invitations.map(invitation => (
              <Row
                key={invitation.id}
                {...selectable(invitation.id)}
                mark={<InvitationMark to={invitation.to} size={36} />}
                title={<bdi>{invitationTargetName(invitation.to)}</bdi>}
                note={invitationSentLine(invitation, now, timeZone)}
              >
                <InvitationBadge invitation={invitation} now={now} />
              </Row>
            ))}
          </RowList>
        </>
      )}
    </div>
  )
}

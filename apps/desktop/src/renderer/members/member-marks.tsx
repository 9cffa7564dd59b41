/*
 * Small marks shared by the list and the details, so that a Member, an Invitation or an access
 * level looks alike in both.
 */
import { t } from '@vellora/records/core/words.ts'
import { invitationStateAt } from '@vellora/records/people/invitation.ts'
import type { Invitation, Member } from '@vellora/records/people/members.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import type { ComponentProps } from 'react'
import { Badge, Chip } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import type { IconName } from '../kit/display/icons.ts'
import { accessWords } from '../logic/access-words.ts'
import { Avatar } from '../shared/pictures/Avatar.tsx'

/**
 * The `Record` type demands an icon for every access level, so a new level does not compile
 * without one.
 */
export const ACCESS_ICONS: Readonly<Record<MemberAccess, IconName>> = {
  viewer: 'eye',
  editor: 'edit',
  manager: 'key',
}

export function AccessMark({ access, ...chip }: ComponentProps<'span'> & { readonly access: MemberAccess }) {
  return (
    <Chip {...chip} icon={ACCESS_ICONS[access]}>
      {accessWords(access)}
    </Chip>
  )
}

/**
 * The avatar wants an `id`, which a Member carries as `userId`.
 */
export function MemberAvatar({ member, size }: { readonly member: Member; readonly size: number }) {
  return <Avatar user={{ ...member, id: member.userId }} size={size} />
}

/**
 * The icon scales with its frame: 52 gives 21.84, rounded to 22, and 36 gives 15.12, rounded to
 * 15.
 */
export function InvitationMark({ to, size }: Pick<Invitation, 'to'> & { readonly size: number }) {
  return (
    <span className="invitation-mark vl-dashed" style={{ width: size, height: size }}>
      <Icon name={to.kind === 'email' ? 'mail' : 'at'} size={Math.round(size * 0.42)} />
    </span>
  )
}

/**
 * Worked out from `now`, so a badge can turn to Lapsed without a new read.
 */
export function InvitationBadge({
  invitation,
  now,
}: {
  readonly invitation: Invitation
  readonly now: number
}) {
  return invitationStateAt(invitation, now) === 'lapsed' ? (
    <Badge tone="expired">{t('Lapsed')}</Badge>
  ) : (
    <Badge tone="waiting">{t('Pending')}</Badge>
  )
}

/*
 * Shows one Member in the details card: their access, their computers and a way off the Page. Two
 * questions shape it: whether the viewer may manage Members, and whether the shown Member is the
 * viewer. The first turns the access mark into a control, the second swaps Remove for Leave.
 * Changes are passed to the owner, which sets `busy` while they run.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  canMakePosts,
  MANAGE_MEMBERS_ACCESS,
  type Member,
  type PagePeople,
} from '@vellora/records/people/members.ts'
import { ACCESS_ORDER, accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { accessWords } from '../logic/access-words.ts'
import { accessMayWords, memberLine } from '../logic/members.ts'
import { DetailsPane, DetailsPart } from './DetailsPane.tsx'
import { MemberComputers } from './MemberComputers.tsx'
import { ACCESS_ICONS, AccessMark, MemberAvatar } from './member-marks.tsx'
import type { MakingSwitch } from './use-making-switch.ts'

type MemberDetailsProps = {
  readonly member: Member
  readonly people: PagePeople
  readonly making: MakingSwitch
  readonly now: number
  readonly timeZone: string
  readonly busy: boolean
  /**
   * Reachable on the person's own row too: somebody who may manage can change their own level
   * here.
   */
  readonly onChangeAccess: (access: MemberAccess) => void
  /** On the person's own row this is Leave. */
  readonly onRemove: () => void
}

export function MemberDetails(props: MemberDetailsProps) {
  const { member, people, making, now, timeZone, busy, onChangeAccess, onRemove } = props
  // Judged by the viewer's own access, not by that of the Member shown.
  const mayManage = accessAtLeast(people.access, MANAGE_MEMBERS_ACCESS)
  // If the computers could not be read, the line under the name is built from an empty list. The
  // failure itself is told further down, by `MemberComputers`.
  const computers = making.computers.phase === 'ready' ? making.computers.value : []
  // Needs no right to manage, so a Viewer can leave as well.
  const leave = (
    <Button variant="ghost" icon="logout" disabled={busy} onClick={onRemove}>
      <span className="vl-truncate">{t('Leave {pageName}', { pageName: people.pageName })}</span>
    </Button>
  )
  // Without the right this is `false`, and `DetailsPane` then draws no actions row for another
  // Member.
  const remove = mayManage && (
    <Button variant="ghost" destructive disabled={busy} onClick={onRemove}>
      {t('Remove from Page')}
    </Button>
  )
  return (
    <DetailsPane
      mark={<MemberAvatar member={member} size={52} />}
      name={member.displayName}
      line={memberLine(member, people.createdBy, computers, now, timeZone)}
      actions={member.isYou ? leave : remove}
    >
      <DetailsPart title={t('Access')}>
        {mayManage ? (
          <Segmented
            label={t('Access')}
            options={ACCESS_ORDER.map(id => ({ id, label: accessWords(id), icon: ACCESS_ICONS[id] }))}
            value={member.access}
            busy={busy}
            onChange={onChangeAccess}
          />
        ) : (
          <AccessMark access={member.access} />
        )}
        <p className="vl-small vl-muted">{accessMayWords(member.access)}</p>
      </DetailsPart>
      <DetailsPart title={member.isYou ? t('This computer') : t('Their computer')}>
        {canMakePosts(member.access) ? (
          <MemberComputers member={member} making={making} now={now} timeZone={timeZone} />
        ) : (
          <p className="vl-muted">{t("Viewers don't make Posts.")}</p>
        )}
      </DetailsPart>
    </DetailsPane>
  )
}

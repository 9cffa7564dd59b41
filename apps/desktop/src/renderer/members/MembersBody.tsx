/*
 * Joins the list of people, the details of the selected one, the invite sheet and the remove
 * dialog. `useMemberActions` turns the read into the `view` that is drawn here, and its actions
 * change it. One selected id is looked up first among the Invitations, then among the Members, and
 * falls back to the person's own row. List and details share one clock, and rows that are being
 * changed are marked by id in `busyRows`. When a row or a dialog goes, focus is offered to the row
 * that is then selected.
 */
import { sentenceText } from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  invitationStateAt,
  PAGE_PEOPLE_MAX,
  pageFullReason,
  pageHasRoomFor,
} from '@vellora/records/people/invitation.ts'
import {
  canSeeInvitations,
  isLastManager,
  type Member,
  type MembersView,
} from '@vellora/records/people/members.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useEffect, useRef, useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { useHomeState } from '../home/home-state.tsx'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { Presence } from '../kit/motion/Presence.tsx'
import { useNow } from '../kit/state/use-now.ts'
import { localTimeZone } from '../logic/dates.ts'
import { viewerAccessNote } from '../logic/members.ts'
import { useScreenToast } from '../shared/use-screen-toast.tsx'
import { InvitationDetails } from './InvitationDetails.tsx'
import { InviteSheet } from './InviteSheet.tsx'
import { MemberDetails } from './MemberDetails.tsx'
import { MembersList } from './MembersList.tsx'
import { type RemoveAsking, RemoveDialog } from './RemoveDialog.tsx'
import { type ComputersView, useMakingSwitch } from './use-making-switch.ts'
import { useMemberActions } from './use-member-actions.ts'

type MembersBodyProps = {
  readonly read: { readonly value: MembersView; readonly reload: () => void }
  readonly computers: ComputersView
  readonly page: MyPage
  /** Plays the arrival motion, after a skeleton. */
  readonly arrives: boolean
  readonly onLeft: (pageName: string) => void
}

/** The list of a Page's people, and beside it the details of the selected one. */
export function MembersBody({ read, computers, page, arrives, onLeft }: MembersBodyProps) {
  const { toast, showToast } = useScreenToast()
  // From here on `view` is drawn, not `read.value`. `busyRows` holds ids of both kinds, a Member's
  // `userId` and an Invitation's `id`.
  const { view, busyRows, ...actions } = useMemberActions({ read, showToast, onLeft })
  const { people } = view
  const making = useMakingSwitch(computers, people, showToast)
  // A `userId` or an Invitation's `id`. It is not cleared when its row goes; the lookups below
  // then simply find nothing and fall back.
  const [selectedId, select] = useState<string>()
  // Set while the dialog is open. It keeps the Member as they were when asked about, so the dialog
  // can still name them after their row has gone.
  const [asking, setAsking] = useState<RemoveAsking>()
  const [isInviting, setInviting] = useState(false)
  const clock = { now: useNow(), timeZone: usePageTimeZone(page.id) }

  const isManager = canSeeInvitations(people.access)
  // For anyone else this is empty, and the list below gets `undefined` in its place, which hides
  // the section and does not claim that nobody is waiting.
  const invitations = isManager ? view.invitations : []
  // A lapsed Invitation is still listed but takes no place. With 4 Members and 3 Invitations, one
  // of them lapsed, `pageHasRoomFor` is given 4 and 2.
  const pendingInvitations = invitations.filter(
    sent => invitationStateAt(sent, clock.now) === 'pending',
  ).length
  const hasRoom = pageHasRoomFor({ members: people.members.length, pendingInvitations })
  const note = viewerAccessNote(people.access, people.members, people.pageName)
  const invitation = invitations.find(({ id }) => id === selectedId)
  // Opens on the person's own details, and comes back to them once the selected Member or
  // Invitation is gone.
  const member =
    people.members.find(({ userId }) => userId === selectedId) ?? people.members.find(({ isYou }) => isYou)

  // The pressed button goes with the Member or Invitation that it removed.
  const rowCount = people.members.length + invitations.length
  // Remembers the count of the last run, so that just a shrinking list moves focus. From 5 rows to
  // 4 it does; from 4 to 5 the new count is merely stored. The effect runs after the DOM is
  // updated, when the fallback row is already the pressed one.
  const countBefore = useRef(rowCount)
  useEffect(() => {
    if (rowCount < countBefore.current) focusSelectedRow()
    countBefore.current = rowCount
  }, [rowCount])

  function invite() {
    // It would lie over the sheet's buttons.
    showToast(undefined)
    setInviting(true)
  }

  // The last Manager gets a dialog that offers no way to leave. This matters on the person's own
  // row alone: for anybody else the kind is `remove`, whatever `isLastManager` answers.
  function askToRemove(asked: Member) {
    const leaving = isLastManager(people.members, asked.userId) ? 'last_manager' : 'leave'
    setAsking({ kind: asked.isYou ? leaving : 'remove', member: asked })
  }

  return (
    <>
      <PageHeader
        title={t('Members')}
        lead={t('Who is on {pageName}. A Page has room for {max} people, waiting Invitations included.', {
          pageName: people.pageName,
          max: PAGE_PEOPLE_MAX,
        })}
      >
        {isManager && (
          <Button variant="primary" icon="userPlus" {...guideTarget('members.invite')} onClick={invite}>
            {t('Invite')}
          </Button>
        )}
      </PageHeader>
      {note && (
        <Notice className="members-note" icon="lock">
          {note}
        </Notice>
      )}
      <div className={classNames('members', arrives && 'vl-arrive')}>
        <MembersList
          {...clock}
          members={people.members}
          invitations={isManager ? invitations : undefined}
          selectedId={invitation?.id ?? member?.userId}
          onSelect={select}
        />
        {invitation ? (
          <InvitationDetails
            key={invitation.id}
            {...clock}
            invitation={invitation}
            busy={busyRows.has(invitation.id)}
            onResend={() => void actions.resend(invitation)}
            onCancel={() => void actions.cancel(invitation)}
          />
        ) : (
          member && (
            <MemberDetails
              key={member.userId}
              {...clock}
              member={member}
              people={people}
              making={making}
              busy={busyRows.has(member.userId)}
              onChangeAccess={access => void actions.changeAccess(member, access)}
              onRemove={() => askToRemove(member)}
            />
          )
        )}
      </div>
      <Presence>
        {isInviting && (
          <InviteSheet
            people={people}
            fullReason={hasRoom ? undefined : sentenceText(pageFullReason(pendingInvitations > 0))}
            onClose={() => setInviting(false)}
            onRefused={read.reload}
            onSent={sent => {
              setInviting(false)
              // Until the list holds this id, the details stay on the person's own row, then move
              // to the new Invitation without another press.
              select(sent.id)
              actions.noteSent(sent)
            }}
          />
        )}
      </Presence>
      <Presence onLeft={focusSelectedRow}>
        {asking && (
          <RemoveDialog
            asking={asking}
            pageName={people.pageName}
            busy={busyRows.has(asking.member.userId)}
            onClose={() => setAsking(undefined)}
            onConfirm={() => void actions.remove(asking.member).then(() => setAsking(undefined))}
          />
        )}
      </Presence>
      {toast}
    </>
  )
}

/**
 * Relies on the `members-list` class and the `aria-pressed` that `MembersList` sets on its rows; a
 * change there must be made here too. With no row pressed the query gives `null`.
 */
function focusSelectedRow() {
  takeLostFocus(document.querySelector('.members-list [aria-pressed="true"]'))
}

/** Only Home's record carries a Page's time zone; until it is read, this Computer's stands in. */
function usePageTimeZone(pageId: string): string {
  const home = useHomeState()
  const page = home?.phase === 'ready' ? home.pages.find(({ id }) => id === pageId) : undefined
  // Also covers a Home that is ready but does not list this Page.
  return page?.timeZone ?? localTimeZone()
}

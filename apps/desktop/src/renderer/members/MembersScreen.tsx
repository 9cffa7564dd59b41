/*
 * Reads the Members and the computers of the chosen Page and hands both to `MembersBody`. The two
 * reads refresh on focus, on a timer and on change notices. Until they have settled a skeleton
 * stands in, and a failed read of the Members shows a box with the reason.
 */
import { t } from '@vellora/records/core/words.ts'
import { Card } from '../kit/display/Card.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import { useSkeleton } from '../kit/motion/use-skeleton.ts'
import { useRead } from '../kit/state/use-read.ts'
import { PAGE_CHANGED, SETTINGS_CHANGED } from '../shared/change-notices.ts'
import { useChosenPage, useFrame } from '../shared/frame/frame-context.ts'
import { MembersBody } from './MembersBody.tsx'
import './Members.css'

/** Nothing is pushed for a change that is made while the live socket is down. */
const REFRESH_MS = 20_000

export function MembersScreen() {
  const page = useChosenPage()
  const { notePageGone } = useFrame()
  const members = useRead(() => window.vellora.members.read(page.id), page.id, {
    refreshOnFocus: true,
    refreshEvery: REFRESH_MS,
    refreshOn: PAGE_CHANGED,
  })
  // Listens for changed settings as well as a changed Page, unlike the read above.
  const computers = useRead(() => window.vellora.computers.read(page.id), page.id, {
    refreshOnFocus: true,
    refreshEvery: REFRESH_MS,
    refreshOn: `${SETTINGS_CHANGED} ${PAGE_CHANGED}`,
  })
  // Once the Members have failed there is nothing to wait for, so the skeleton ends even if the
  // computers are still loading.
  const skeleton = useSkeleton(
    members.phase === 'loading' || (members.phase === 'ready' && computers.phase === 'loading'),
  )

  // The button belongs to the Members' failure, but a failed read of the computers is started
  // again with it.
  function retry() {
    for (const read of [members, computers]) if (read.phase === 'failed') read.reload()
  }

  // Failed computers do not hold the screen back. They are passed on as they are, and their
  // message shows in the details.
  if (members.phase === 'ready' && computers.phase !== 'loading') {
    return (
      <MembersBody
        read={members}
        computers={computers}
        page={page}
        arrives={skeleton.arrives}
        onLeft={name => notePageGone({ how: 'left', name })}
      />
    )
  }
  // The status line is in place before it has words, so that screen readers announce them when
  // they appear.
  return (
    <>
      <PageHeader title={t('Members')} />
      {members.phase === 'failed' ? (
        <FailedBox
          title={t('The Members did not open')}
          message={members.message}
          onRetry={members.retryable ? retry : undefined}
        />
      ) : (
        <p role="status" className="vl-unseen">
          {skeleton.shown && t('Opening the Members…')}
        </p>
      )}
      {skeleton.shown && <MembersSkeleton />}
    </>
  )
}

/**
 * Hidden from screen readers, as the status line speaks for it.
 */
export function MembersSkeleton() {
  return (
    <div className="members members-skeleton" aria-hidden="true">
      <Card className="members-skeleton-list">
        <span className="vl-skeleton" />
        {[1, 2, 3, 4].map(row => (
          <div key={row}>
            <span className="vl-skeleton" />
            <span className="vl-skeleton" />
            <span className="vl-skeleton" />
          </div>
        ))}
      </Card>
      <Card className="member-details">
        <span className="vl-skeleton" />
      </Card>
    </div>
  )
}

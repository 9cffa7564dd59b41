import { memo } from 'react'
import { Presence } from '../kit/motion/Presence.tsx'
import { pageChangedNotice } from '../shared/change-notices.ts'
import { usePostSheetOpener } from '../shared/posts/post-sheet-opener.ts'
import { NotificationsBell } from './NotificationsBell.tsx'
import { NotificationsPanel } from './NotificationsPanel.tsx'
import { useBell } from './use-bell.ts'

/** The top bar's bell, with its panel. */
export const BellHost = memo(({ userId }: { readonly userId: string }) => {
  const bell = useBell(userId, usePostSheetOpener().open)
  return (
    <>
      <NotificationsBell bell={bell} />
      <Presence>{bell.open && <NotificationsPanel bell={bell} onJoinedPage={pageChangedNotice} />}</Presence>
    </>
  )
})

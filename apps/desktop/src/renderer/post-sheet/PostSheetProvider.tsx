import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { Presence } from '../kit/motion/Presence.tsx'
import { useFrame } from '../shared/frame/frame-context.ts'
import {
  OpenedPostContext,
  PostSheetOpenerContext,
  useOpenedPost,
  usePostSheetOpener,
  usePostSheetState,
} from '../shared/posts/post-sheet-opener.ts'
import { useScreenToast } from '../shared/use-screen-toast.tsx'
import { OutsideRetryContext, useRetryFromOutside } from './outside-retry.ts'

/** Lets every screen open a Post's sheet, and retry a Post without it. */
export function PostSheetProvider({ children }: { readonly children: ReactNode }) {
  const { opener, opened } = usePostSheetState()
  const { toast, showToast } = useScreenToast()
  const retry = useRetryFromOutside(showToast)
  return (
    <PostSheetOpenerContext value={opener}>
      <OpenedPostContext value={opened}>
        <OutsideRetryContext value={retry}>
          {children}
          {toast}
        </OutsideRetryContext>
      </OpenedPostContext>
    </PostSheetOpenerContext>
  )
}

export function OpenPostSheet() {
  const { close } = usePostSheetOpener()
  const { post } = useOpenedPost()
  const { section, page, target } = useFrame()
  // It goes with the screen under it. The frame has asked about its edits by then.
  const place = useRef([section, page?.id, target])
  useLayoutEffect(() => {
    const now = [section, page?.id, target]
    if (now.some((part, index) => part !== place.current[index])) close()
    place.current = now
  }, [close, section, page?.id, target])
  // Loaded once the frame stands. Through Suspense, React would hold the first sheet back for 300 ms.
  const [host, setHost] = useState<typeof import('./PostSheetHost.tsx')>()
  useEffect(() => void import('./PostSheetHost.tsx').then(setHost), [])
  return <Presence>{post && host && <host.PostSheetHost key={post.postId} request={post} />}</Presence>
}

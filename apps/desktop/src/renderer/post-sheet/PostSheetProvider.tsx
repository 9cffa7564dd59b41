import { lazy, type ReactNode, Suspense } from 'react'
import { Presence } from '../kit/Presence.tsx'
import { useScreenToast } from '../shared/use-screen-toast.tsx'
import { OutsideRetryContext, useRetryFromOutside } from './outside-retry.ts'
import { PostSheetOpenerContext, usePostSheetOpener, usePostSheetOpenerState } from './post-sheet-opener.ts'

const PostSheetHost = lazy(async () => ({ default: (await import('./PostSheetHost.tsx')).PostSheetHost }))

/** Lets every screen open a Post's sheet, and retry a Post without it. */
export function PostSheetProvider({ children }: { readonly children: ReactNode }) {
  const opener = usePostSheetOpenerState()
  const { toast, showToast } = useScreenToast()
  const retry = useRetryFromOutside(showToast)
  return (
    <PostSheetOpenerContext value={opener}>
      <OutsideRetryContext value={retry}>
        {children}
        {toast}
      </OutsideRetryContext>
    </PostSheetOpenerContext>
  )
}

export function OpenPostSheet() {
  const { post } = usePostSheetOpener()
  return (
    <Suspense>
      <Presence>{post && <PostSheetHost key={post.postId} request={post} />}</Presence>
    </Suspense>
  )
}

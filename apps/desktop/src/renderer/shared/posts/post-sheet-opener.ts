import { createContext, useCallback, useContext, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useUnsavedGuard } from '../frame/unsaved-edits.ts'

export type PostRef = { readonly pageId: string; readonly postId: string }

type OpenOptions = {
  /** Opens straight into the schedule dialog. */
  readonly schedule?: boolean
  /** The card or row that was pressed; the approval stamp lands on it. */
  readonly from?: Element | null
}

export type OpenPostRequest = PostRef & { readonly schedule?: true; readonly from?: Element }

/** What opens and closes a sheet. It never changes, so that no screen is drawn again for each sheet. */
export type PostSheetOpener = {
  readonly open: (pageId: string, postId: string, options?: OpenOptions) => void
  readonly close: () => void
  readonly approved: (postId: string) => void
  readonly stampLanded: () => void
}

export type OpenedPost = {
  readonly post: OpenPostRequest | undefined
  /** The Post whose approval stamp is still to be played on the screen it was opened from. */
  readonly stamping: string | undefined
}

export const PostSheetOpenerContext = createContext<PostSheetOpener | undefined>(undefined)
export const OpenedPostContext = createContext<OpenedPost>({ post: undefined, stamping: undefined })

export function usePostSheetOpener(): PostSheetOpener {
  const opener = useContext(PostSheetOpenerContext)
  if (!opener) throw new Error('A Post sheet can only be opened inside the frame.')
  return opener
}

export const useOpenedPost = () => useContext(OpenedPostContext)

/** Made once, by the frame. */
export function usePostSheetState(): { readonly opener: PostSheetOpener; readonly opened: OpenedPost } {
  const guard = useUnsavedGuard()
  const [post, setPost] = useState<OpenPostRequest>()
  const [stamping, setStamping] = useState<string>()
  const shown = useRef(post)
  useLayoutEffect(() => {
    shown.current = post
  })

  const open = useCallback(
    async (pageId: string, postId: string, { schedule, from }: OpenOptions = {}) => {
      const isOpen = shown.current?.pageId === pageId && shown.current.postId === postId
      if (isOpen && !schedule) return
      if (!isOpen && !(await guard.ask('post'))) return
      setPost({ pageId, postId, ...(schedule && { schedule }), ...(from && { from }) })
    },
    [guard],
  )
  const close = useCallback(() => setPost(undefined), [])
  const approved = useCallback((postId: string) => {
    if (shown.current?.postId === postId && shown.current.from) setStamping(postId)
  }, [])
  const stampLanded = useCallback(() => setStamping(undefined), [])

  return {
    opener: useMemo(() => ({ open, close, approved, stampLanded }), [open, close, approved, stampLanded]),
    opened: useMemo(() => ({ post, stamping }), [post, stamping]),
  }
}

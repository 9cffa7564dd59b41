import { createContext, useContext } from 'react'
import type { ThumbnailCover, ThumbnailFacts } from '../../logic/posts/post-kinds.ts'

export type FullScreenPost = Pick<ThumbnailFacts, 'format'> & {
  readonly id: string
  readonly pageId: string
  readonly cover: ThumbnailCover
}

/** The Posts that the viewer steps through. */
export type PostList = { readonly listId: string; readonly posts: readonly FullScreenPost[] }

export type OpenPostsRequest = PostList & { readonly at: number; readonly from?: HTMLElement | null }

/** A video that is no Post's. `from` gets the focus back. */
export type OpenFileRequest = {
  readonly file: {
    readonly address: string
    readonly name: string
    readonly width?: number
    readonly height?: number
    readonly poster?: string
  }
  readonly from?: HTMLElement | null
}

/** What thumbnails ask of the full-screen viewer. */
export type FullScreen = {
  readonly open: (request: OpenPostsRequest) => void
  readonly openFile: (request: OpenFileRequest) => void
  /** Registers the element that shows a Post of a list, for the viewer to grow out of. Returns the undo. */
  readonly register: (listId: string, post: PostIds, element: HTMLElement) => () => void
  readonly isShowing: boolean
}

type PostIds = Pick<FullScreenPost, 'id' | 'pageId'>

export const FullScreenContext = createContext<FullScreen | undefined>(undefined)
export const PostListContext = createContext<PostList | undefined>(undefined)

/** `undefined` where no viewer stands around the caller. */
export function useFullScreen(): FullScreen | undefined {
  return useContext(FullScreenContext)
}

export function postKey({ pageId, id }: PostIds): string {
  return `${pageId}/${id}`
}

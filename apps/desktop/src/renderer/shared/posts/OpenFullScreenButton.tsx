/*
 * Draws a button that opens the full-screen viewer at its Post, and registers its element with the
 * viewer under the same list id that it opens with. The surrounding list comes from context; the
 * button's own events are kept from the elements around it.
 */
import { t } from '@vellora/records/core/words.ts'
import { type SyntheticEvent, useContext, useEffect, useId, useRef } from 'react'
import { Icon } from '../../kit/display/Icon.tsx'
import { type FullScreenPost, PostListContext, useFullScreen } from './full-screen-context.ts'

type OpenFullScreenButtonProps = {
  readonly post: FullScreenPost
  readonly label: string
  /** False while its place hides it. */
  readonly isSeen?: boolean
}

/** Opens the viewer on the list that the Post stands in, or on the Post alone. */
export function OpenFullScreenButton({ post, label, isSeen = true }: OpenFullScreenButtonProps) {
  const viewer = useFullScreen()
  const around = useContext(PostListContext)
  const ownListId = useId()
  const button = useRef<HTMLButtonElement>(null)
  // -1 outside a list, and also in a list that does not hold this Post; both then open a list of
  // one at index 0.
  const at = around?.posts.findIndex(({ id, pageId }) => id === post.id && pageId === post.pageId) ?? -1
  const { listId, posts } = around && at >= 0 ? around : { listId: ownListId, posts: [post] }

  const { id, pageId } = post
  const register = viewer?.register
  // Returns what `register` gives back as the cleanup. It depends on the two ids and not on
  // `post`, since a caller may build a new object on each render.
  useEffect(
    () => (button.current ? register?.(listId, { id, pageId }, button.current) : undefined),
    [register, listId, id, pageId],
  )

  // Stands after the hooks, which must run in the same order on each render.
  if (!viewer) return null
  const open = (event: SyntheticEvent) => {
    event.stopPropagation()
    viewer.open({ listId, posts, at: Math.max(at, 0), from: button.current })
  }

  const name = t('Open {name} full screen', { name: label })
  return (
    <button
      type="button"
      ref={button}
      className="pv-control pv-full"
      aria-label={name}
      title={name}
      onClick={open}
      onKeyDown={event => ['Enter', ' '].includes(event.key) && keepFromThumbnail(event)}
      onPointerDown={keepFromThumbnail}
      onDoubleClick={keepFromThumbnail}
    >
      {isSeen && <Icon name="fullScreen" size={12} />}
    </button>
  )
}

function keepFromThumbnail(event: SyntheticEvent) {
  event.stopPropagation()
}

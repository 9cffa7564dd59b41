/*
 * Opens Posts and files full screen and tells the components below whether that is going on. An
 * opener calls `open` or `openFile` from the context, the request lands in state, and the matching
 * viewer is drawn while the children are inert. Lists register the elements of their Posts, so
 * that the Post viewer can look them up by list and Post.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react'
import { Presence } from '../kit/motion/Presence.tsx'
import { loadedWhenOpened } from '../kit/state/loaded-when-opened.tsx'
import {
  type FullScreen,
  FullScreenContext,
  type OpenFileRequest,
  type OpenPostsRequest,
  postKey,
} from '../shared/posts/full-screen-context.ts'

const PostViewer = loadedWhenOpened(async () => (await import('./PostViewer.tsx')).PostViewer)
const FileViewer = loadedWhenOpened(async () => (await import('./FileViewer.tsx')).FileViewer)

type Request = OpenPostsRequest | OpenFileRequest

export function FullScreenProvider({ children }: { readonly children: ReactNode }) {
  // `count` becomes the viewer's key, so opening again mounts a new viewer with fresh state, even
  // for the same request. Closing keeps the count, as going back to 0 would use old keys again.
  const [{ request, count }, setOpened] = useState<{ readonly request?: Request; readonly count: number }>({
    count: 0,
  })
  // Held in state so that it stays the same map; it is changed in place, so registering an element
  // renders nothing.
  const [elements] = useState(() => new Map<string, HTMLElement>())
  const [isDrawn, setDrawn] = useState(false)
  // `request` covers the first render, before the effect in `WhileDrawn` has run; `isDrawn` covers
  // the time after closing until the viewer has unmounted.
  const isShowing = isDrawn || request !== undefined
  const close = () => setOpened({ count })

  // Free of `request`, so the functions keep their identity and the context value changes only
  // when `isShowing` does.
  const actions = useMemo((): Omit<FullScreen, 'isShowing'> => {
    const open = (request: Request) => setOpened(last => ({ request, count: last.count + 1 }))
    return {
      open,
      openFile: open,
      register(listId, post, element) {
        const key = `${listId} ${postKey(post)}`
        elements.set(key, element)
        // If a newer element has taken the same key, the cleanup of the older one must leave it in
        // place.
        return () => {
          if (elements.get(key) === element) elements.delete(key)
        }
      },
    }
  }, [elements])
  const viewer = useMemo(() => ({ ...actions, isShowing }), [actions, isShowing])

  return (
    <FullScreenContext value={viewer}>
      <div style={{ display: 'contents' }} inert={request !== undefined}>
        {children}
      </div>
      <Presence>
        {request && (
          <WhileDrawn key={count} onChange={setDrawn}>
            {'file' in request ? (
              <FileViewer request={request} onClose={close} />
            ) : (
              <PostViewer
                request={request}
                find={(listId, post) => elements.get(`${listId} ${postKey(post)}`)}
                onClose={close}
              />
            )}
          </WhileDrawn>
        )}
      </Presence>
    </FullScreenContext>
  )
}

function WhileDrawn({
  onChange,
  children,
}: {
  readonly onChange: (isDrawn: boolean) => void
  readonly children: ReactNode
}) {
  useEffect(() => {
    onChange(true)
    return () => onChange(false)
  }, [onChange])
  return children
}

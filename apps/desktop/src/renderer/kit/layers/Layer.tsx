import { type ReactNode, useContext, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { PresenceContext } from '../motion/Presence.tsx'

/** How a layer arrives and leaves; motion.css holds each kind's animations and its height above the screen. */
export type LayerKind = 'screen' | 'layer' | 'toast' | 'bar' | 'dialog' | 'menu' | 'dock' | 'sheet'

type LayerProps = { readonly kind: LayerKind; readonly children?: ReactNode }

/**
 * Content above the screen that stays where it is in the page's tree. The nearest `Presence` waits for its leaving.
 * The element takes no room of its own; its children place themselves.
 */
export function Layer({ kind, children }: LayerProps) {
  const element = useRef<HTMLDivElement>(null)
  const { leaving, attach } = useContext(PresenceContext)

  useLayoutEffect(() => (element.current ? attach(element.current) : undefined), [attach])

  return (
    <div
      ref={element}
      className="vl-leave"
      data-leave={kind}
      data-leaving={leaving ? '' : undefined}
      data-entered={kind === 'screen' ? '' : undefined}
    >
      {children}
    </div>
  )
}

/** A layer whose element stands inside the given container. */
export function showInLayer(content: ReactNode, container: Element, kind: LayerKind): ReactNode {
  return createPortal(<Layer kind={kind}>{content}</Layer>, container)
}

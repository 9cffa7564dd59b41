import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { isDrawn } from './drawn.ts'
import { afterAnimations } from './motion-timing.ts'

type PresenceDeps = {
  readonly leaving: boolean
  /** Registers an element whose animations must end before the content goes; returns its removal. */
  readonly attach: (element: Element) => () => void
}

export const PresenceContext = createContext<PresenceDeps>({ leaving: false, attach: () => () => {} })

/** Keeps content that has become nothing on screen until its leave animations have ended. */
export function Presence({
  children,
  onLeft,
}: {
  readonly children?: ReactNode
  readonly onLeft?: () => void
}) {
  const present = isDrawn(children)
  const [gone, setGone] = useState(!present)
  const wasShown = useRef(false)
  const lastContent = useRef<ReactNode>(null)
  const [attached] = useState(() => new Set<Element>())
  const notifyLeft = useEffectEvent(() => onLeft?.())

  useLayoutEffect(() => {
    if (present) lastContent.current = children
  })

  useLayoutEffect(() => {
    if (present) return setGone(false)
    return afterAnimations(attached, () => setGone(true))
  }, [present, attached])

  useEffect(() => {
    if (gone && wasShown.current) notifyLeft()
    wasShown.current = !gone
  }, [gone])

  const parts = useMemo<PresenceDeps>(
    () => ({
      leaving: !present,
      attach: element => {
        attached.add(element)
        return () => attached.delete(element)
      },
    }),
    [present, attached],
  )
  const content = present ? children : gone ? null : lastContent.current
  return <PresenceContext value={parts}>{content}</PresenceContext>
}

/** Whether the nearest `Presence` is letting its content go. */
export function useLeaving(): boolean {
  return useContext(PresenceContext).leaving
}

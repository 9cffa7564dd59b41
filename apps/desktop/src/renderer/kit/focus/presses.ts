import { type RefObject, useEffect, useEffectEvent } from 'react'
import { useLeaving } from '../motion/Presence.tsx'

/** What floats above everything: a press in it never counts as one outside the thing under it. */
const NEVER_OUTSIDE = '.vl-toast, .lib-menu, .vl-date-pop, .guide, .guide-help'

/** The newest is last, and the only one that is called. */
const escapeListeners: (() => void)[] = []

/** Runs a function when Escape is pressed while its caller is active and nothing newer waits for the key. */
export function useEscape(onEscape: () => void, active = true): void {
  const leaving = useLeaving()
  const escaped = useEffectEvent(onEscape)
  const waits = active && !leaving

  useEffect(() => {
    if (!waits) return
    const listener = () => escaped()
    if (escapeListeners.length === 0) window.addEventListener('keydown', runNewestListener)
    escapeListeners.push(listener)
    return () => {
      escapeListeners.splice(escapeListeners.indexOf(listener), 1)
      if (escapeListeners.length === 0) window.removeEventListener('keydown', runNewestListener)
    }
  }, [waits])
}

function runNewestListener(event: KeyboardEvent) {
  // An input method takes Escape for itself, to drop what is being composed.
  if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return
  event.preventDefault()
  escapeListeners.at(-1)?.()
}

/** Runs a function when a press of the main button begins and ends outside an element. */
export function useOutsidePress(
  element: RefObject<Element | null>,
  onPress: () => void,
  /** A selector of elements whose presses never count as outside. */
  keep?: string,
): void {
  const leaving = useLeaving()
  const pressed = useEffectEvent(onPress)
  const isOutside = useEffectEvent((target: EventTarget | null) => {
    if (!(target instanceof Element) || !target.isConnected || element.current?.contains(target)) return false
    if (target.closest(keep ? `${NEVER_OUTSIDE}, ${keep}` : NEVER_OUTSIDE)) return false
    return document.querySelector('[aria-modal="true"]') === null
  })

  useEffect(() => {
    if (leaving) return
    let beganOutside = false
    const onDown = (event: PointerEvent) => {
      beganOutside = event.button === 0 && isOutside(event.target)
    }
    const onClick = (event: MouseEvent) => {
      const counts = beganOutside && isOutside(event.target)
      beganOutside = false
      if (counts) pressed()
    }
    window.addEventListener('pointerdown', onDown, true)
    window.addEventListener('click', onClick, true)
    return () => {
      window.removeEventListener('pointerdown', onDown, true)
      window.removeEventListener('click', onClick, true)
    }
  }, [leaving])
}

/** Whether the window's language reads right to left. */
export function isRightToLeft(): boolean {
  return window.vellora.language === 'he'
}

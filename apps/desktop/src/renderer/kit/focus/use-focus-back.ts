import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useLeaving } from '../motion/Presence.tsx'
import { ignoreKeyPresses } from '../presses/late-key.ts'
import { drawnAnew, focusOneOf, nextAlike } from './next-alike.ts'

/** Two presses of Enter that are no further apart are meant as one. */
const DOUBLE_ENTER_MS = 500

/** What had the focus before each menu came. A dialog that is opened from a menu outlives it. */
const menuOpeners = new WeakMap<Element, Element>()

/**
 * Gives the focus back, when the caller goes, to the element that had it before the caller came. A caller that is a
 * menu names itself.
 */
export function useFocusBack(
  mayReturn: () => boolean = () => true,
  menu?: RefObject<HTMLElement | null>,
): void {
  const leaving = useLeaving()
  const [before] = useState(() => {
    const focused = document.activeElement
    const around = focused?.closest('[role="menu"]')
    return (around && menuOpeners.get(around)) ?? focused
  })
  const [alike] = useState(() => (before instanceof HTMLElement ? nextAlike(before) : []))
  useLayoutEffect(() => {
    if (menu?.current && before) menuOpeners.set(menu.current, before)
  }, [menu, before])
  const lastPress = useRef<Pick<KeyboardEvent, 'key' | 'timeStamp'>>(undefined)
  const giveBack = useEffectEvent(() => {
    if (!(before instanceof HTMLElement) || !mayReturn()) return
    before.focus({ preventScroll: true })
    // The card of a Post that was approved or deleted has gone, or is on its way out.
    const { key, timeStamp = 0 } = lastPress.current ?? {}
    if (document.activeElement !== before) focusOneOf([...drawnAnew(before), ...alike], key)
    // The second half of a double Enter would press what opened the thing that the first half closed.
    if (key === 'Enter') ignoreKeyPresses(before, timeStamp + DOUBLE_ENTER_MS)
  })

  useEffect(() => {
    if (leaving) return
    const note = (press: KeyboardEvent) => {
      lastPress.current = press
    }
    window.addEventListener('keydown', note, true)
    return () => {
      window.removeEventListener('keydown', note, true)
      giveBack()
    }
  }, [leaving])
}

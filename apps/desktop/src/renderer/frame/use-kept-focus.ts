import { type RefObject, useEffect } from 'react'
import { drawnAnew, focusOneOf, nextAlike } from '../kit/focus/next-alike.ts'
import { lendFocus } from '../kit/focus/take-lost-focus.ts'

/** By then a screen has given the focus to what it wants, and a dialog has given it back. */
const OTHERS_FIRST_MS = 100

/**
 * When the control that had the focus is taken away, or moved in its list, and nobody else took the focus, the keyboard
 * goes on from there, the same control of the list's next item, the open dialog or the screen, and not from the
 * window's first control. A panel may name the element that takes it instead, by its id, in `data-focus-heir`.
 */
export function useKeptFocus(screen: RefObject<HTMLElement | null>, showsScreen: boolean): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    let isPressed = false
    function onFocusOut({ target, relatedTarget }: FocusEvent) {
      if (relatedTarget || isPressed || !(target instanceof HTMLElement)) return
      const heir = target.closest<HTMLElement>('[data-focus-heir]')?.dataset.focusHeir
      const next = nextAlike(target)
      const lostIn = target.closest('[role=dialog]')
      clearTimeout(timer)
      timer = setTimeout(() => {
        if (isFocusLost()) target.focus({ preventScroll: true })
        if (isFocusLost()) focusOneOf([...drawnAnew(target), ...next])
        if (isFocusLost() && heir) document.getElementById(heir)?.focus({ preventScroll: true })
        takeUp(lostIn)
      }, OTHERS_FIRST_MS)
    }
    const takeUp = (lostIn?: Element | null) =>
      isFocusLost() && focusArea(openDialog(lostIn) ?? screen.current)
    // Whoever has just signed in had the focus in a form that went before all this came.
    if (showsScreen && navigator.userActivation.hasBeenActive)
      timer = setTimeout(() => takeUp(), OTHERS_FIRST_MS)
    // A press on the ground takes the focus away on purpose.
    const onPress = ({ type }: Event) => {
      isPressed = type === 'mousedown'
    }
    const presses = ['mousedown', 'mouseup', 'dragend'] as const
    document.addEventListener('focusout', onFocusOut)
    for (const type of presses) document.addEventListener(type, onPress, true)
    return () => {
      clearTimeout(timer)
      document.removeEventListener('focusout', onFocusOut)
      for (const type of presses) document.removeEventListener(type, onPress, true)
    }
  }, [screen, showsScreen])
}

const isFocusLost = () => document.activeElement === document.body

/** A sheet beside the screen takes up only what was lost in it. */
function openDialog(lostIn: Element | null | undefined): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>('[role=dialog], [role=alertdialog]')].findLast(
    dialog => !dialog.closest('[inert]') && (dialog === lostIn || !('beside' in dialog.dataset)),
  )
}

/** An area that could always be focused would also take the focus of every press on its ground. */
function focusArea(area: HTMLElement | null): void {
  if (!area) return
  if (!area.hasAttribute('tabindex')) {
    area.tabIndex = -1
    area.addEventListener('blur', () => area.removeAttribute('tabindex'), { once: true })
  }
  area.focus({ preventScroll: true })
  // A control that is turned off while it works, or what follows it, takes it back.
  lendFocus()
}

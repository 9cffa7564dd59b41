import { type FocusEvent, type RefObject, useState } from 'react'
import { useEscape, useOutsidePress } from '../kit/focus/presses.ts'
import { usePopoverPlacement } from '../kit/layers/popover-placement.ts'

/** What opens beside a button of the side column, and closes as soon as the person turns elsewhere. */
export function useSideMenu(
  area: RefObject<HTMLElement | null>,
  button: RefObject<HTMLElement | null>,
  menu: RefObject<HTMLElement | null>,
) {
  const [isOpen, setOpen] = useState(false)
  const place = usePopoverPlacement(isOpen, button, menu)

  const close = () => setOpen(false)
  const closeToButton = () => {
    close()
    button.current?.focus()
  }
  useEscape(closeToButton, isOpen)
  useOutsidePress(area, close)

  return {
    isOpen,
    /** Open and in its place, so that it can take the focus. */
    isShown: isOpen && place !== undefined,
    toggle: () => setOpen(open => !open),
    open: () => setOpen(true),
    close,
    closeToButton,
    /** For the element that holds both. A focus that goes nowhere means that the window lost it. */
    onBlur: ({ relatedTarget }: FocusEvent) => {
      if (relatedTarget && !area.current?.contains(relatedTarget)) close()
    },
    style: place ?? ({ visibility: 'hidden' } as const),
  }
}

import { type RefObject, useEffect, useRef } from 'react'

/** Once the focused entry was scrolled so far away that it is drawn no more, Tab goes on from what is in view. */
export function useTabInView(list: RefObject<HTMLElement | null>) {
  const last = useRef<Element>(undefined)

  useEffect(() => {
    function onKeyDown(event: KeyboardEvent) {
      const isLost = last.current?.isConnected === false && document.activeElement?.contains(list.current)
      if (event.key !== 'Tab' || !isLost) return
      const top = list.current?.closest('.frame-screen')?.getBoundingClientRect().top ?? 0
      // The Folders stand above it, in a list of their own.
      const buttons = [...(list.current?.parentElement?.querySelectorAll<HTMLElement>('li > button') ?? [])]
      const seen = buttons.find(button => button.getBoundingClientRect().top >= top)
      if (!seen) return
      event.preventDefault()
      seen.focus()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [list])

  return (focused: Element) => {
    last.current = focused
  }
}

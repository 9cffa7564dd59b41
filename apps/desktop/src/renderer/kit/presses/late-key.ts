/** Drops what an element is pressed with until a time: that was meant for what had the focus before it. */
export function ignoreKeyPresses(element: HTMLElement, until: number): void {
  const over = new AbortController()
  element.addEventListener(
    'keydown',
    event => {
      // The time of the press itself: a busy window gets its events late.
      if (event.timeStamp > until) over.abort()
      else if (event.key === 'Enter' || (event.key === ' ' && element instanceof HTMLButtonElement))
        event.preventDefault()
    },
    { signal: over.signal },
  )
}

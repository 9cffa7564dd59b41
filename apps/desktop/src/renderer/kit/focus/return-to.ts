const SETTLES_MS = 1500

/** Focuses an element and scrolls to it, again for as long as what still loads above it moves it away. */
export function returnTo(element: HTMLElement): void {
  const ended = new AbortController()
  const end = () => ended.abort()
  const moves = new ResizeObserver(() => element.scrollIntoView({ block: 'center', behavior: 'instant' }))
  ended.signal.addEventListener('abort', () => moves.disconnect())

  element.focus({ preventScroll: true })
  for (const beside of element.closest('main')?.children ?? []) moves.observe(beside)
  setTimeout(end, SETTLES_MS)
  for (const type of ['wheel', 'pointerdown', 'keydown']) {
    window.addEventListener(type, end, { signal: ended.signal, passive: true })
  }
}

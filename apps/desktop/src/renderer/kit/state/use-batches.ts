import { useState } from 'react'

/** How many items of a long list to draw: another batch whenever the element given `endRef` comes into view. */
export function useBatches(scope: string, size: number) {
  const [drawn, setDrawn] = useState({ scope, count: size })
  const count = drawn.scope === scope ? drawn.count : size
  const endRef = (end: HTMLElement | null) => {
    if (!end) return
    const observer = new IntersectionObserver(entries => {
      if (entries.some(entry => entry.isIntersecting)) setDrawn({ scope, count: count + size })
    })
    observer.observe(end)
    return () => observer.disconnect()
  }
  return { count, endRef }
}

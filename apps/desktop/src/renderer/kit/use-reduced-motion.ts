import { useSyncExternalStore } from 'react'

const QUERY = '(prefers-reduced-motion: reduce)'

/** Whether the system asks for reduced motion, followed as it changes. */
export function useReducedMotion(): boolean {
  return useSyncExternalStore(followChanges, prefersReducedMotion)
}

/** The same, asked at the moment something is about to move. */
export function prefersReducedMotion(): boolean {
  return matchMedia(QUERY).matches
}

function followChanges(tell: () => void) {
  const query = matchMedia(QUERY)
  query.addEventListener('change', tell)
  return () => query.removeEventListener('change', tell)
}

import { useSyncExternalStore } from 'react'

const QUERY = '(prefers-reduced-motion: reduce)'

/** Whether the system asks for reduced motion, followed as it changes. */
export function useReducedMotion(): boolean {
  return useSyncExternalStore(followChanges, prefersReducedMotion)
}

/** Whether the system asks for reduced motion at this moment, for code that is about to animate. */
export function prefersReducedMotion(): boolean {
  return matchMedia(QUERY).matches
}

function followChanges(listener: () => void) {
  const query = matchMedia(QUERY)
  query.addEventListener('change', listener)
  return () => query.removeEventListener('change', listener)
}

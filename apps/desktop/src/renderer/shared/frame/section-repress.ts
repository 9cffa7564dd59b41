import { createContext, type RefObject, useContext, useEffect, useMemo, useRef } from 'react'
import { prefersReducedMotion } from '../../kit/motion/use-reduced-motion.ts'
import { useUnsavedGuard } from './unsaved-edits.ts'

/** What a second press on a section's name does on a screen that has something open. */
export type RepressEntry = {
  readonly close: () => void
  /** The editors whose unsaved edits the close would lose. */
  readonly owners?: readonly string[]
}

type ReadEntry = () => RepressEntry | undefined

export type RepressRegistry = { readonly add: (read: ReadEntry) => () => void }

export const RepressContext = createContext<RepressRegistry>({ add: () => () => {} })

/** Sets what a second press on the current section does for as long as the caller is shown. */
export function useRepressEntry(entry: RepressEntry | undefined): void {
  const { add } = useContext(RepressContext)
  const latest = useRef(entry)
  useEffect(() => {
    latest.current = entry
  })
  useEffect(() => add(() => latest.current), [add])
}

/** A second press closes what the section has open; with nothing open, it goes back to the top. */
export function useSectionRepress(own: RepressEntry | undefined, main: RefObject<HTMLElement | null>) {
  const { ask } = useUnsavedGuard()
  const isHandling = useRef(false)
  const screens = useRef(new Set<ReadEntry>())

  const registry = useMemo<RepressRegistry>(
    () => ({
      add: read => {
        screens.current.add(read)
        return () => screens.current.delete(read)
      },
    }),
    [],
  )

  async function press() {
    if (isHandling.current) return
    isHandling.current = true
    try {
      const open = [own, ...[...screens.current].map(read => read())].filter(entry => entry !== undefined)
      const owners = open.flatMap(entry => entry.owners ?? [])
      if (open.length === 0) {
        main.current?.scrollTo({ top: 0, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
      } else if (await ask('section', owners)) {
        // What was opened last closes first.
        for (const { close } of open.reverse()) close()
      }
    } finally {
      isHandling.current = false
    }
  }

  return { registry, press }
}

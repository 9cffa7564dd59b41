import { type FocusEvent, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { createDismissTimer } from './dismiss-timer.ts'

export type DismissHandlers = {
  readonly onPointerMove: () => void
  readonly onPointerLeave: () => void
  readonly onFocus: () => void
  readonly onBlur: (event: FocusEvent) => void
}

/** Dismisses what is shown after a while, unless the pointer or the focus rests on it. */
export function useDismissTimer(shown: unknown, onDismiss: () => void): DismissHandlers {
  const [timer] = useState(createDismissTimer)
  const dismiss = useEffectEvent(onDismiss)

  useEffect(() => {
    // An element that is gone fires no `pointerleave` or `blur`, which would end its pauses.
    if (shown === undefined || shown === null || shown === false) return timer.clearPauses()
    timer.start(() => dismiss())
    // Whoever is on the way to it by keyboard gets there.
    const onKey = ({ key }: KeyboardEvent) => (key === 'Tab' || key === 'Escape') && timer.renew()
    window.addEventListener('keydown', onKey, true)
    return () => {
      timer.stop()
      window.removeEventListener('keydown', onKey, true)
    }
  }, [shown, timer])

  return useMemo(
    () => ({
      // Not its entering, which a toast that comes up under a resting pointer has too.
      onPointerMove: () => timer.pause('pointer'),
      onPointerLeave: () => timer.resume('pointer'),
      onFocus: () => timer.pause('focus'),
      onBlur: event => {
        if (!event.currentTarget.contains(event.relatedTarget)) timer.resume('focus')
      },
    }),
    [timer],
  )
}

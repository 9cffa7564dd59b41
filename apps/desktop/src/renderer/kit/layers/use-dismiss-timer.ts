import { type FocusEvent, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { createDismissTimer } from './dismiss-timer.ts'

export type DismissHandlers = {
  readonly onPointerEnter: () => void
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
    return timer.stop
  }, [shown, timer])

  return useMemo(
    () => ({
      onPointerEnter: () => timer.pause('pointer'),
      onPointerLeave: () => timer.resume('pointer'),
      onFocus: () => timer.pause('focus'),
      onBlur: event => {
        if (!event.currentTarget.contains(event.relatedTarget)) timer.resume('focus')
      },
    }),
    [timer],
  )
}

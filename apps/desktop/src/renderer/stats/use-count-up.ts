/*
 * Moves a shown number towards `value` frame by frame, fast at first and slower near the end. An
 * interrupted run hands its position to the next through `latest`, so the number doesn't jump.
 */
import { useEffect, useRef, useState } from 'react'

/** The number to show now: it counts up from 0 at first, and later glides to each new value. */
export function useCountUp(value: number, firstMs: number, glideMs: number): number {
  const [shown, setShown] = useState(firstMs > 0 ? 0 : value)
  const latest = useRef(shown)
  const isFirst = useRef(true)

  useEffect(() => {
    const duration = isFirst.current ? firstMs : glideMs
    isFirst.current = false
    const from = latest.current
    const show = (number: number) => {
      latest.current = number
      setShown(number)
    }
    if (duration <= 0 || from === value) return show(value)
    const began = performance.now()
    let frame = requestAnimationFrame(function step() {
      const left = 1 - (performance.now() - began) / duration
      if (left <= 0) return show(value)
      // What remains shrinks with the cube of the time left: from 0 to 100, halfway through, 0.5
      // cubed leaves 12.5, so 87.5 is shown.
      show(value - (value - from) * left ** 3)
      frame = requestAnimationFrame(step)
    })
    return () => cancelAnimationFrame(frame)
  }, [value, firstMs, glideMs])

  // With both durations 0 the value passes straight through, without waiting a render for the
  // effect.
  return firstMs > 0 || glideMs > 0 ? shown : value
}

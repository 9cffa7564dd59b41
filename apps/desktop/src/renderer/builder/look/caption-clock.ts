import { prefersReducedMotion } from '../../kit/motion/use-reduced-motion.ts'

/** By then every word of the sample has started. */
export const STILL_TIME = 3

const LOOP_SECONDS = 4
const STEPS_A_SECOND = 20

const isStill = prefersReducedMotion()
const loadedAt = performance.now()
const listeners = new Set<() => void>()
let time = isStill ? STILL_TIME : 0
let frame = 0

/** The one clock of all caption previews, in seconds. It runs only while somebody listens. */
export const captionClock = {
  now: () => time,
  subscribe(listener: () => void): () => void {
    if (listeners.size === 0 && !isStill) frame = requestAnimationFrame(tick)
    listeners.add(listener)
    return () => {
      listeners.delete(listener)
      if (listeners.size === 0) cancelAnimationFrame(frame)
    }
  },
}

function tick() {
  frame = requestAnimationFrame(tick)
  const seconds = ((performance.now() - loadedAt) / 1000) % LOOP_SECONDS
  const stepped = Math.floor(seconds * STEPS_A_SECOND) / STEPS_A_SECOND
  if (stepped === time) return
  time = stepped
  for (const listener of listeners) listener()
}

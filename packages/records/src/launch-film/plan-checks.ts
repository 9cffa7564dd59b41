import { LAUNCH_FILM_RUNTIME } from './film-schedule.ts'

/** The scene of the word "Meet" and the logo. */
export const LAUNCH_FILM_MEET = { id: 'meet', minSeconds: 1.5 } as const

/** How long a feature's result stays before its scene ends. */
export const LAUNCH_FILM_RESULT_STOP = { minSeconds: 1.5, maxSeconds: 3.5 } as const

/** The scene of the swapping line, and how long each of its words is read. */
export const LAUNCH_FILM_SWAP = { id: 'swap', holdSeconds: 1 } as const

/** What lies between the last letter of a heading and the first letter typed into an input after it. */
export const LAUNCH_FILM_INPUT_LEAD = {
  holdSeconds: LAUNCH_FILM_RUNTIME.headingHoldSeconds,
  leaveFrames: LAUNCH_FILM_RUNTIME.leaveFrames,
  placeholderSeconds: LAUNCH_FILM_RUNTIME.placeholderLeadSeconds,
} as const

/**
 * How long a press may still be meant for what was there before. It is enough to see that something else has come under
 * the pointer.
 */
export const LATE_PRESS_MS = 700

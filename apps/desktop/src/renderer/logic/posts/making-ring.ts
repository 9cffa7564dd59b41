/** One step of the Recipe on the ring around a Post that is being made. */
export type RingArc = {
  readonly tone: 'done' | 'todo' | 'live' | 'waiting' | 'cost' | 'failed'
  /** Its part of the whole ring; the shares sum to 1. */
  readonly share: number
  readonly fill: number
  /** The fill is an estimate. */
  readonly guess: boolean
}

export type RingLine = {
  readonly tone: 'live' | 'paused' | 'stopped'
  readonly name: string
  readonly detail: string | null
  readonly left: string
}

export type RingState = { readonly arcs: readonly RingArc[]; readonly line: RingLine }

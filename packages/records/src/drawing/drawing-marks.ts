/** The attributes by which a drawn page says what each of its elements is. */
export const DRAWING_MARKS = {
  /** The element that the Drawing is drawn in; only what lies inside it is measured. */
  drawing: 'data-drawing',
  part: 'data-part',
  /** The index of an item or line of the Part, from 0. */
  item: 'data-item',
  /** Letters that are words, although their Part is not a words Part. */
  words: 'data-words',
  /** A box whose text scrolls: only what it shows is measured. */
  scrolls: 'data-scrolls',
} as const

/** In pixels of the page. */
export type DrawingBox = readonly [left: number, top: number, width: number, height: number]

/** One element as it was measured at one moment. */
export type DrawingThing = {
  readonly kind: 'media' | 'text' | 'shape'
  readonly box: DrawingBox
  /** The box of a text's own letters. */
  readonly ink: DrawingBox | null
  /** How far its letters stick out of the nearest box that clips them. */
  readonly clipped: number
  readonly label: string
  readonly part: string | null
  readonly item: string | null
  readonly words: boolean
  /** With that of all its ancestors. */
  readonly opacity: number
}

export type DrawingMoment = {
  readonly frame: number
  /** Whether the page marks a Drawing at all. */
  readonly drawing: boolean
  readonly things: readonly DrawingThing[]
  /** Indexes into `things`: what is drawn over the letters of a text. */
  readonly over: readonly (readonly [front: number, behind: number])[]
}

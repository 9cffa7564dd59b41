import { hasEmoji } from '@vellora/records/text-style/emoji-font.ts'

// What a composition is. The renderer and the bundle's page run the same one, each on a canvas of its own kind, so
// nothing here or in a composition may use Node or the browser's document.

export type FilmSize = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
}

export type FontChoice = { readonly family: string; readonly weight: number }

/** Anything that can be drawn: a loaded picture, a sprite, a frame of footage. */
export type Picture = { readonly width: number; readonly height: number }

type Shared =
  | keyof CanvasCompositing
  | keyof CanvasPath
  | keyof CanvasRect
  | keyof CanvasShadowStyles
  | 'save'
  | 'restore'
  | 'translate'
  | 'scale'
  | 'rotate'
  | 'beginPath'
  | 'filter'
  | 'fillStyle'
  | 'strokeStyle'
  | 'lineWidth'
  | 'lineJoin'
  | 'lineCap'
  | 'createLinearGradient'
  | 'createRadialGradient'
  | 'font'
  | 'letterSpacing'
  | 'direction'
  | 'textAlign'
  | 'textBaseline'
  | 'fillText'
  | 'strokeText'
  | 'measureText'

/** The part of the standard 2D context that both canvases have. */
export type Context2D = Pick<CanvasRenderingContext2D, Shared> & {
  fill(): void
  stroke(): void
  clip(): void
  drawImage(picture: Picture | CanvasImageSource, ...place: number[]): void
  /** Only the renderer's canvas has it; a browser takes the axes from the font's face. */
  fontVariationSettings?: string
}

/** What a composition gets to prepare with, once its fonts and pictures are loaded. */
export type Stage = {
  /** For measuring text. */
  readonly context: Context2D
  readonly setFont: (context: Context2D, font: FontChoice, size: number) => void
  readonly picture: (name: string) => Picture
  /** A picture painted once. Whatever is blurred has to be one: a blur costs 25 ms a shape. */
  readonly sprite: (width: number, height: number, paint: (context: Context2D) => void) => Picture
}

/** A file of the public folder, and a frame of it at the film's rate. Past its end, its last frame is held. */
export type FootageFrame = { readonly file: string; readonly frame: number }

/** A word where it is painted. The bundle's page lays an element there for the Self-check to measure. */
export type WordMark = {
  readonly text: string
  readonly part: string
  readonly item: number
  readonly font: FontChoice
  readonly size: number
  /** The middle of the word. */
  readonly x: number
  readonly y: number
  readonly opacity: number
}

export type Painter = {
  /**
   * Paints a whole frame from its number alone, since frames are dealt among threads: no clock, no chance, nothing
   * kept from the frame before. `footage` is already cut to fill the frame.
   */
  readonly paint: (context: Context2D, frame: number, footage?: Picture) => void
  readonly wordsAt?: (frame: number) => readonly WordMark[]
}

/** A composition with its props. */
export type Film = {
  readonly size: FilmSize
  readonly fonts: readonly FontChoice[]
  /** Their font is large, and most films have none. */
  readonly hasEmoji?: boolean
  /** Names in the public folder. */
  readonly pictures?: readonly string[]
  readonly footageAt?: (frame: number) => FootageFrame | undefined
  /** The Blueprint Part that the canvas is marked as, on the bundle's page. */
  readonly part?: string
  readonly prepare: (stage: Stage) => Painter
}

export type Composition<Props> = (props: Props) => Film

/** Compositions by id, each taking its props as JSON text. */
export type Compositions = Readonly<Record<string, Composition<string>>>

/** The props are those that our own render step wrote a moment before, so they are taken as they come. */
export function fromJson<Props>(composition: Composition<Props>): Composition<string> {
  return json => composition(JSON.parse(json))
}

export function openFilm(compositions: Compositions, id: string, props: string): Film {
  const composition = Object.hasOwn(compositions, id) ? compositions[id] : undefined
  if (!composition) throw new Error(`There is no composition called "${id}".`)
  return { hasEmoji: hasEmoji(props), ...composition(props) }
}

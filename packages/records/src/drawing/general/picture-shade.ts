import type { Span } from '../../blueprint/measured-blueprint.ts'
import { clamp } from '../../core/clamp.ts'
import { toDecimals } from '../../core/rounding.ts'
import { type Stops, stopsCss } from './general-drawing-burn.ts'
import {
  type DrawingFrame,
  type Drawn,
  element,
  moveTo,
  overlaps,
  runsOf,
  setAt,
  styleText,
} from './general-drawing-frame.ts'
import { type LaidLine, LINE_HEIGHT } from './general-drawing-lines.ts'
import type { WordsLayout } from './words-layout.ts'

/** While words stand on a picture, it is calmer there. */
type PictureShade = Span & { readonly bands: readonly Band[] }
type Band = { readonly top: number; readonly bottom: number; readonly opacity: number }

/** A little lighter than black, so that no dark photo is taken for a black frame. */
const SHADE = '38, 38, 38'
/** How dark it is behind letters of so many pixels: large ones need less. */
const DARK = { size: 60, opacity: 0.64 } as const
const LIGHT = { size: 180, opacity: 0.42 } as const
/** So far from an edge, a shade goes on to it. */
const TO_EDGE = 0.6
/** How far the shade reaches past the words, as a share of the height, and in how many steps it is drawn. */
const FADE = 0.36
const STEPS = 24
const FADE_FRAMES = 8

/** The shades over one picture or shot, which come and go with the words. */
export function drawShades(
  id: string,
  item: Span,
  { blueprint: { fps, size, stillPages }, layout }: DrawingFrame,
): Pick<Drawn, 'elements' | 'timeline'> {
  const own = layout ? shadesOf(layout, size[1]).filter(shade => overlaps(shade, item)) : []
  return {
    elements: own.map(({ from, bands }, place) => {
      const background = `linear-gradient(to bottom, ${stopsCss(shadeStops(bands, size[1]))})`
      const style = styleText({ background, opacity: from <= item.from ? 1 : 0 })
      return element('div', { id: `${id}-shade${place}`, class: 'fill', style })
    }),
    timeline: own.flatMap(({ from, to }, place) => {
      const shade = `${id}-shade${place}`
      const turn = (opacity: number, start: number) =>
        stillPages === undefined
          ? moveTo(shade, { opacity }, { start, frames: FADE_FRAMES }, fps)
          : setAt(shade, { opacity }, start, fps)
      return [...(from > item.from ? [turn(1, from)] : []), ...(to < item.to ? [turn(0, to)] : [])]
    }),
  }
}

function shadesOf(layout: WordsLayout, height: number): readonly PictureShade[] {
  const lines = Array.from(layout.values()).filter(({ isOnPicture }) => isOnPicture)
  const spans = lines.map(({ line: { from, to }, ...line }) => ({ from, to, band: bandOf(line, height) }))
  return runsOf(spans, overlaps).map(run => ({
    from: Math.min(...run.map(({ from }) => from)),
    to: Math.max(...run.map(({ to }) => to)),
    bands: run.map(({ band }) => band),
  }))
}

/** The shade of a line reaches the edge that it is near to, and both from the middle. */
function bandOf(
  { middle, size, rowBreaks }: Pick<LaidLine, 'middle' | 'size' | 'rowBreaks'>,
  height: number,
): Band {
  const half = ((rowBreaks.length + 1) * size * LINE_HEIGHT) / 2
  const large = clamp((size - DARK.size) / (LIGHT.size - DARK.size), 0, 1)
  return {
    top: middle < height * TO_EDGE ? 0 : middle - half,
    bottom: middle > height * (1 - TO_EDGE) ? height : middle + half,
    opacity: DARK.opacity + large * (LIGHT.opacity - DARK.opacity),
  }
}

function shadeStops(bands: readonly Band[], height: number): Stops {
  return Array.from({ length: STEPS + 1 }, (_, step) => {
    const at = (height * step) / STEPS
    const opacities = bands.map(({ top, bottom, opacity }) => {
      const near = clamp(1 - Math.max(top - at, at - bottom) / (height * FADE), 0, 1)
      return opacity * near * near * (3 - 2 * near)
    })
    return [`rgba(${SHADE}, ${toDecimals(Math.max(...opacities), 3)})`, toDecimals((100 * step) / STEPS, 2)]
  })
}

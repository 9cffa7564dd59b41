/*
 * Measures what a drawing shows at the moment its page stands at. `measuringScript` turns
 * `drawingProbe` into a script for the page; there, `seek` moves the drawing and `measure` walks
 * its elements, turning each visible one into text, media or shape things. The list of things is
 * then compared with itself to find what lies over letters, so the pairs in `over` are places in
 * `things` and hold only for that one result.
 */
import { pageScript } from '@vellora/records/core/page-script.ts'
import {
  DRAWING_MARKS,
  type DrawingBox,
  type DrawingMoment,
  type DrawingThing,
} from '@vellora/records/drawing/drawing-marks.ts'
import { DRAWING_SELF_CHECK } from '@vellora/records/drawing/drawing-self-check.ts'
import { type FrameSize, measuringTools } from './measuring-tools.ts'

/** A statement that gives a page the global `__velloraDrawing`, with `seek(seconds)` and `measure()`. */
export function measuringScript(frame: FrameSize): string {
  const { shownOpacity: opacity, overlapPixels: overlap } = DRAWING_SELF_CHECK
  // `drawingProbe` runs inside the page, out of reach of this module's imports and constants.
  // Whatever it uses must be handed over as an argument here or be declared in its own body.
  const probe = pageScript(drawingProbe, { measuringTools }, frame, DRAWING_MARKS, { opacity, overlap })
  return `void (window.__velloraDrawing = ${probe})`
}

/** Measures a drawing from inside its page, where this runs. Less than `least` does not count. */
function drawingProbe(
  handed: { readonly measuringTools: typeof measuringTools },
  frame: FrameSize,
  marks: typeof DRAWING_MARKS,
  least: { readonly opacity: number; readonly overlap: number },
) {
  type Found = { readonly element: Element; readonly thing: DrawingThing }

  // Compared with an upper-case tag name, because `tagName` is upper case for HTML elements but
  // stays "svg" for an SVG in an HTML page.
  const MEDIA = ['IMG', 'VIDEO', 'CANVAS', 'SVG', 'IFRAME', 'OBJECT', 'EMBED']
  // Shares of an overlap's width and height: the middle first, then a point in each quarter, for
  // shapes that leave the middle empty.
  const HIT_POINTS = [
    [0.5, 0.5],
    [0.25, 0.25],
    [0.75, 0.25],
    [0.25, 0.75],
    [0.75, 0.75],
  ] as const
  const tools = handed.measuringTools(frame)
  return { seek: tools.seekTo, measure }

  function measure(): Omit<DrawingMoment, 'frame'> {
    const drawing = document.querySelector(`[${marks.drawing}]`)
    if (!drawing) return { drawing: false, things: [], over: [] }
    // Document order, with one or two entries for an element. `coveringPairs` numbers the things
    // by their place here, so `things` must not be sorted or filtered afterwards.
    const found = Array.from(drawing.querySelectorAll('*')).flatMap(element =>
      thingsOf(element, drawing).map(thing => ({ element, thing })),
    )
    return { drawing: true, things: found.map(({ thing }) => thing), over: coveringPairs(found) }
  }

  function thingsOf(element: Element, drawing: Element): readonly DrawingThing[] {
    // An SVG counts as one thing. Its own parent is outside any `svg`, so it passes, while the
    // shapes within it are left out.
    if (tools.isSkipped(element) || element.parentElement?.closest('svg')) return []
    const opacity = tools.opacityOf(element)
    if (opacity === null || opacity < least.opacity) return []
    const rectangle = element.getBoundingClientRect()
    const thing = {
      box: tools.boxOf(rectangle),
      ink: null,
      clipped: 0,
      ...marksOf(element),
      opacity: tools.rounded(opacity),
    }
    // Media and shapes must be on screen to count; letters are not held to this check.
    const isOnScreen = tools.isOnScreen(rectangle)
    if (MEDIA.includes(element.tagName.toUpperCase())) return isOnScreen ? [{ ...thing, kind: 'media' }] : []
    const letters = lettersOf(element, drawing)
    // An element with letters and a background gives two things, the text before the shape.
    return [
      ...(letters ? [{ ...thing, ...letters, kind: 'text' } as const] : []),
      ...(isOnScreen && paints(getComputedStyle(element)) ? [{ ...thing, kind: 'shape' } as const] : []),
    ]
  }

  function marksOf(element: Element) {
    const partElement = element.closest(`[${marks.part}]`)
    const itemElement = element.closest(`[${marks.item}]`)
    const part = partElement?.getAttribute(marks.part) ?? null
    // An item counts only inside the part. With `data-item` on an element around the part,
    // `closest` finds it, but the part does not contain it, so the item is null.
    const item = partElement?.contains(itemElement) ? itemElement?.getAttribute(marks.item) : null
    const words = element.closest(`[${marks.words}]`) !== null
    return { label: labelOf(element, part), part, item: item ?? null, words }
  }

  function labelOf(element: Element, part: string | null): string {
    const tag = element.tagName.toLowerCase()
    if (element.id) return `${tag}#${element.id}`
    if (element.classList.length > 0) return `${tag}.${element.classList[0]}`
    return part === null ? tag : `${tag} in [data-part=${part}]`
  }

  function lettersOf(element: Element, drawing: Element) {
    const ink = tools.inkOf(element, true)
    if (!ink) return null
    const scroller = element.closest(`[${marks.scrolls}]`)?.getBoundingClientRect()
    // Outside a scroller, letters that are cut off are measured as such. Inside one they are meant
    // to run out of sight, so the ink is narrowed to the scroller's sides and nothing counts as
    // clipped: a long line in a 50 px scroller has ink 50 px wide. Letters wholly beside it give
    // no text.
    if (!scroller) return { ink, clipped: tools.clippedBy(element, ink, drawing) }
    const left = Math.max(ink[0], scroller.left)
    const width = Math.min(ink[0] + ink[2], scroller.right) - left
    const seen: DrawingBox = [tools.rounded(left), ink[1], tools.rounded(width), ink[3]]
    return width > 0 ? { ink: seen, clipped: 0 } : null
  }

  function paints(style: CSSStyleDeclaration): boolean {
    const hasBorder = (side: string) => {
      const border = (what: string) => style.getPropertyValue(`border-${side}-${what}`)
      return Number.parseFloat(border('width')) > 0 && border('style') !== 'none' && !isClear(border('color'))
    }
    return (
      style.backgroundImage !== 'none' ||
      !isClear(style.backgroundColor) ||
      style.boxShadow !== 'none' ||
      ['top', 'right', 'bottom', 'left'].some(hasBorder)
    )
  }

  function isClear(colour: string): boolean {
    if (!colour || colour === 'transparent') return true
    // The fourth value is the alpha: "rgba(0, 0, 0, 0)" gives "0" and is clear, while "rgb(1, 2,
    // 3)" has no fourth value and is opaque.
    const alpha = /^rgba?\((.*)\)$/.exec(colour)?.[1]?.split(/[\s,/]+/)[3]
    return alpha !== undefined && Number.parseFloat(alpha) === 0
  }

  function coveringPairs(found: readonly Found[]): DrawingMoment['over'] {
    // `elementsFromPoint` passes over elements with `pointer-events: none`, which could still
    // cover letters. This style makes them count while the pairs are sought, and the `finally`
    // takes it away again even after an error, so that the page is left as it was.
    const hittable = document.createElement('style')
    hittable.textContent = '* { pointer-events: auto !important }'
    document.head.append(hittable)
    try {
      return found.flatMap((text, behind) =>
        found.flatMap((other, front) => (isInFront(other, text) ? [[front, behind] as const] : [])),
      )
    } finally {
      hittable.remove()
    }
  }

  /** Whether a thing is drawn over the letters of a text. */
  function isInFront(other: Found, text: Found): boolean {
    if (text.thing.kind !== 'text' || !text.thing.ink) return false
    // An element's background lies behind its own letters and those of its descendants, so
    // relatives are not compared. `contains` is also true of the element itself, which keeps a
    // text apart from the shape of the same element.
    if (other.element.contains(text.element) || text.element.contains(other.element)) return false
    const one = text.thing.ink
    // Another text covers only where its letters are; media and shapes have no ink and count with
    // their whole box.
    const two = other.thing.ink ?? other.thing.box
    const [left, top] = [Math.max(one[0], two[0]), Math.max(one[1], two[1])]
    const width = Math.min(one[0] + one[2], two[0] + two[2]) - left
    const height = Math.min(one[1] + one[3], two[1] + two[3]) - top
    // Touching edges and thin overlaps end here, as do things that lie apart, whose width or
    // height is negative.
    if (width <= least.overlap || height <= least.overlap) return false
    for (const [across, down] of HIT_POINTS) {
      const hits = document.elementsFromPoint(left + across * width, top + down * height)
      const textAt = hits.findIndex(hit => text.element.contains(hit))
      const otherAt = hits.findIndex(hit => other.element.contains(hit))
      // The topmost element comes first in the hits, so the smaller place is in front. The first
      // point that meets both things decides; where a point misses one of them, the next is tried.
      if (textAt >= 0 && otherAt >= 0) return otherAt < textAt
    }
    return false
  }
}

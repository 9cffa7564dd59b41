import { DRAWING_MARKS } from '@vellora/records/drawing/drawing-marks.ts'
import { DRAWING_SELF_CHECK } from '@vellora/records/drawing/drawing-self-check.ts'

/** Functions for a script that measures a page from inside. That script defines the page's size as `W` and `H`. */
export const DRAWING_IN_PAGE = `
const SKIPPED = new Set(['SCRIPT', 'STYLE', 'NOSCRIPT', 'TEMPLATE', 'HEAD', 'TITLE', 'META', 'LINK'])
const rounded = value => Math.round(value * 100) / 100
const boxOf = ({ left, top, width, height }) => [left, top, width, height].map(rounded)
const timelines = () => Object.values(window.__timelines ?? {}).filter(each => typeof each?.seek === 'function')

function seekTo(second) {
  for (const timeline of timelines()) {
    timeline.pause?.()
    timeline.seek(second, false)
  }
  window.gsap?.ticker?.tick?.()
}

// With that of its ancestors; null for an element that is not shown.
function opacityOf(element) {
  if (getComputedStyle(element).visibility === 'hidden') return null
  let opacity = 1
  for (let each = element; each; each = each.parentElement) {
    const style = getComputedStyle(each)
    if (style.display === 'none') return null
    opacity *= Number(style.opacity)
  }
  return opacity
}

function isOnScreen({ left, top, right, bottom, width, height }) {
  return width > 0 && height > 0 && right > 0 && bottom > 0 && left < W && top < H
}

// The box of the letters under an element, or of its own letters only.
function inkOf(element, onlyOwn) {
  const rows = []
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const parent = text.parentElement
    if (!text.data.trim() || SKIPPED.has(parent.tagName) || (onlyOwn && parent !== element)) continue
    const range = document.createRange()
    range.selectNodeContents(text)
    rows.push(...[...range.getClientRects()].filter(row => row.width > 0 && row.height > 0))
  }
  if (rows.length === 0) return null
  const [left, top] = ['left', 'top'].map(side => Math.min(...rows.map(row => row[side])))
  const [right, bottom] = ['right', 'bottom'].map(side => Math.max(...rows.map(row => row[side])))
  return boxOf({ left, top, width: right - left, height: bottom - top })
}

function clippedBy(element, [left, top, width, height], stop = document.documentElement) {
  for (let each = element; each && each !== stop; each = each.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(each)
    if (overflowX === 'visible' && overflowY === 'visible') continue
    const box = each.getBoundingClientRect()
    return rounded(Math.max(0, box.left - left, box.top - top, left + width - box.right, top + height - box.bottom))
  }
  return 0
}
`

const MEASURING = String.raw`
const MEDIA = new Set(['IMG', 'VIDEO', 'CANVAS', 'SVG', 'IFRAME', 'OBJECT', 'EMBED'])
const HIT_POINTS = [[0.5, 0.5], [0.25, 0.25], [0.75, 0.25], [0.25, 0.75], [0.75, 0.75]]
const markedAround = (element, mark) => element.closest('[' + mark + ']')

function isClear(colour) {
  if (!colour || colour === 'transparent') return true
  const alpha = /^rgba?\((.*)\)$/.exec(colour)?.[1].split(/[\s,/]+/)[3]
  return parseFloat(alpha) === 0
}

function paints(style) {
  const hasBorder = side =>
    parseFloat(style['border' + side + 'Width']) > 0 &&
    style['border' + side + 'Style'] !== 'none' &&
    !isClear(style['border' + side + 'Color'])
  return (
    style.backgroundImage !== 'none' ||
    !isClear(style.backgroundColor) ||
    style.boxShadow !== 'none' ||
    ['Top', 'Right', 'Bottom', 'Left'].some(hasBorder)
  )
}

function labelOf(element, part) {
  const tag = element.tagName.toLowerCase()
  if (element.id) return tag + '#' + element.id
  if (element.classList.length > 0) return tag + '.' + element.classList[0]
  return part === null ? tag : tag + ' in [data-part=' + part + ']'
}

function marksOf(element) {
  const partElement = markedAround(element, MARKS.part)
  const itemElement = markedAround(element, MARKS.item)
  const part = partElement?.getAttribute(MARKS.part) ?? null
  const item = partElement?.contains(itemElement) ? itemElement.getAttribute(MARKS.item) : null
  return { label: labelOf(element, part), part, item, words: markedAround(element, MARKS.words) !== null }
}

function lettersOf(element, drawing) {
  const ink = inkOf(element, true)
  if (!ink) return null
  const scroller = markedAround(element, MARKS.scrolls)?.getBoundingClientRect()
  if (!scroller) return { ink, clipped: clippedBy(element, ink, drawing) }
  const left = Math.max(ink[0], scroller.left)
  const width = Math.min(ink[0] + ink[2], scroller.right) - left
  return width > 0 ? { ink: [rounded(left), ink[1], rounded(width), ink[3]], clipped: 0 } : null
}

function thingsOf(element, drawing) {
  const tag = element.tagName.toUpperCase()
  if (SKIPPED.has(tag) || element.parentElement.closest('svg')) return []
  const opacity = opacityOf(element)
  if (opacity === null || opacity < LEAST_OPACITY) return []
  const rectangle = element.getBoundingClientRect()
  const thing = { box: boxOf(rectangle), ink: null, clipped: 0, ...marksOf(element), opacity: rounded(opacity) }
  if (MEDIA.has(tag)) return isOnScreen(rectangle) ? [{ ...thing, kind: 'media' }] : []
  const letters = lettersOf(element, drawing)
  return [
    ...(letters ? [{ ...thing, ...letters, kind: 'text' }] : []),
    ...(isOnScreen(rectangle) && paints(getComputedStyle(element)) ? [{ ...thing, kind: 'shape' }] : []),
  ]
}

function isInFront(other, text) {
  if (other.element.contains(text.element) || text.element.contains(other.element)) return false
  const [one, two] = [text.thing.ink, other.thing.ink ?? other.thing.box]
  const [left, top] = [0, 1].map(axis => Math.max(one[axis], two[axis]))
  const [right, bottom] = [0, 1].map(axis => Math.min(one[axis] + one[axis + 2], two[axis] + two[axis + 2]))
  if (right - left <= LEAST_OVERLAP || bottom - top <= LEAST_OVERLAP) return false
  for (const [across, down] of HIT_POINTS) {
    const hits = document.elementsFromPoint(left + across * (right - left), top + down * (bottom - top))
    const [textAt, otherAt] = [text, other].map(({ element }) => hits.findIndex(hit => element.contains(hit)))
    if (textAt >= 0 && otherAt >= 0) return otherAt < textAt
  }
  return false
}

function coveringPairs(found) {
  const hittable = document.createElement('style')
  hittable.textContent = '* { pointer-events: auto !important }'
  document.head.append(hittable)
  try {
    return found.flatMap((text, behind) =>
      text.thing.kind === 'text' ? found.flatMap((other, front) => (isInFront(other, text) ? [[front, behind]] : [])) : [],
    )
  } finally {
    hittable.remove()
  }
}

function measure() {
  const drawing = document.querySelector('[' + MARKS.drawing + ']')
  if (!drawing) return { drawing: false, things: [], over: [] }
  const found = [...drawing.querySelectorAll('*')].flatMap(element =>
    thingsOf(element, drawing).map(thing => ({ element, thing })),
  )
  return { drawing: true, things: found.map(({ thing }) => thing), over: coveringPairs(found) }
}
`

/** A statement that gives a page the global `__velloraDrawing`, with `seek(seconds)` and `measure()`. */
export function measuringScript(width: number, height: number): string {
  const { shownOpacity, overlapPixels } = DRAWING_SELF_CHECK
  const values = [width, height, JSON.stringify(DRAWING_MARKS), shownOpacity, overlapPixels]
  return `void (window.__velloraDrawing = ((W, H, MARKS, LEAST_OPACITY, LEAST_OVERLAP) => {
${DRAWING_IN_PAGE}${MEASURING}
return { seek: seekTo, measure }
})(${values.join(', ')}))`
}

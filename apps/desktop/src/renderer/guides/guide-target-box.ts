import { type Box, boxOf, grown, overlap, type Size, sharedBox, unionOf } from './boxes.ts'

const RINGED_WHOLE = 'img, video, canvas, svg, input, textarea, select, progress'
const PAINTED_PIECE_SHARE = 0.9
/** A painted element that is filled this far across is ringed whole. */
const FILLED_SHARE = 0.7
const SCROLL_MARGIN = 56
const SIDES = ['top', 'right', 'bottom', 'left'] as const
const NO_COLOUR = /^(?:transparent|rgba\(.*,\s*0\)|.*\/\s*0\))?$/
const SHOWN = { opacityProperty: true, visibilityProperty: true }

/** The box to ring: what the element shows, not its empty width. */
export function guideTargetBox(element: Element): Box | undefined {
  const whole = boxOf(element.getBoundingClientRect())
  if (whole.w === 0 || whole.h === 0) return undefined
  const paints = hasOwnPaint(getComputedStyle(element))
  if (element.matches(`${RINGED_WHOLE}, [data-guide-whole]`) || (paints && element.matches('button, a')))
    return whole
  const shown = unionOf(piecesInside(element, whole.w).flatMap(piece => sharedBox(piece, whole) ?? []))
  return !shown || (paints && shown.w >= whole.w * FILLED_SHARE) ? whole : shown
}

export function hasOwnPaint(style: Pick<CSSStyleDeclaration, 'getPropertyValue'>): boolean {
  const value = (name: string) => style.getPropertyValue(name)
  const isSet = (name: string) => !['', 'none'].includes(value(name))
  const hasBorder = (side: string) =>
    isSet(`border-${side}-style`) &&
    Number.parseFloat(value(`border-${side}-width`)) > 0 &&
    !NO_COLOUR.test(value(`border-${side}-color`))
  return (
    !NO_COLOUR.test(value('background-color')) ||
    isSet('background-image') ||
    isSet('box-shadow') ||
    SIDES.some(hasBorder)
  )
}

/** The lines of words on the screen, which notes should not cover. */
export function visibleTextBoxes(window: Size, leftOut: readonly Element[], most = 800): Box[] {
  const screen = { x: 0, y: 0, ...window }
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  const boxes: Box[] = []
  for (let text = walker.nextNode(); text && boxes.length < most; text = walker.nextNode()) {
    const parent = text.parentElement
    if (!parent?.checkVisibility(SHOWN) || leftOut.some(element => element.contains(parent))) continue
    boxes.push(...lineBoxes(text).filter(line => line.w > 2 && line.h > 2 && overlap(line, screen)))
  }
  return boxes.slice(0, most)
}

export function scrollTargetsIntoView(targets: readonly HTMLElement[], window: Size): void {
  const [first] = targets
  const all = unionOf(targets.map(target => boxOf(target.getBoundingClientRect())))
  if (!first || !all) return
  const { x, y, w, h } = grown(all, SCROLL_MARGIN)
  const { top = 0, bottom = window.h } = scrollerOf(first)?.getBoundingClientRect() ?? {}
  if (x >= 0 && x + w <= window.w && y >= Math.max(0, top) && y + h <= Math.min(window.h, bottom)) return
  for (const target of new Set([targets.at(-1) ?? first, first])) {
    const margin = target.style.scrollMargin
    target.style.scrollMargin = `${SCROLL_MARGIN}px`
    target.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' })
    target.style.scrollMargin = margin
  }
}

export function scrollerOf(element: Element): Element | undefined {
  for (let above = element.parentElement; above; above = above.parentElement) {
    if (above.scrollHeight > above.clientHeight && /auto|scroll/.test(getComputedStyle(above).overflowY))
      return above
  }
  return undefined
}

function piecesInside(element: Element, targetWidth: number): Box[] {
  return [...element.childNodes].flatMap(child => {
    if (!(child instanceof Element)) return lineBoxes(child)
    const style = getComputedStyle(child)
    if (style.display === 'contents') return piecesInside(child, targetWidth)
    if (!child.checkVisibility(SHOWN)) return []
    const box = boxOf(child.getBoundingClientRect())
    const isPiece =
      child.matches(RINGED_WHOLE) || (hasOwnPaint(style) && box.w < targetWidth * PAINTED_PIECE_SHARE)
    return isPiece && box.w > 1 && box.h > 1 ? [box] : piecesInside(child, targetWidth)
  })
}

function lineBoxes(node: Node): Box[] {
  if (!(node instanceof Text) || node.data.trim() === '') return []
  const range = document.createRange()
  range.selectNodeContents(node)
  return [...range.getClientRects()].map(boxOf)
}

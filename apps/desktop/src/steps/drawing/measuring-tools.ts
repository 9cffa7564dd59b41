import type { DrawingBox } from '@vellora/records/drawing/drawing-marks.ts'

export type FrameSize = { readonly width: number; readonly height: number }

export type MeasuringTools = ReturnType<typeof measuringTools>

/** What drawings are moved and measured with from inside their page, where this runs. */
export function measuringTools(frame: FrameSize) {
  type DrawnWindow = Window & {
    readonly __timelines?: Readonly<Record<string, Partial<Record<'pause' | 'seek', Move>> | undefined>>
    readonly gsap?: { readonly ticker?: { readonly tick?: () => void } }
  }
  type Move = (...given: readonly unknown[]) => unknown

  const SKIPPED = ['SCRIPT', 'STYLE', 'NOSCRIPT', 'TEMPLATE', 'HEAD', 'TITLE', 'META', 'LINK']
  return { rounded, boxOf, isSkipped, seekTo, opacityOf, isOnScreen, inkOf, clippedBy }

  function rounded(value: number): number {
    return Math.round(value * 100) / 100
  }

  function boxOf({
    left,
    top,
    width,
    height,
  }: Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>): DrawingBox {
    return [rounded(left), rounded(top), rounded(width), rounded(height)]
  }

  function isSkipped(element: Element): boolean {
    return SKIPPED.includes(element.tagName.toUpperCase())
  }

  function seekTo(second: number): void {
    const page: DrawnWindow = window
    for (const timeline of Object.values(page.__timelines ?? {})) {
      if (typeof timeline?.seek !== 'function') continue
      timeline.pause?.()
      timeline.seek(second, false)
    }
    page.gsap?.ticker?.tick?.()
  }

  /** With that of its ancestors; null for an element that is not shown. */
  function opacityOf(element: Element): number | null {
    if (getComputedStyle(element).visibility === 'hidden') return null
    let opacity = 1
    for (let each: Element | null = element; each; each = each.parentElement) {
      const style = getComputedStyle(each)
      if (style.display === 'none') return null
      opacity *= Number(style.opacity)
    }
    return opacity
  }

  function isOnScreen({ left, top, right, bottom, width, height }: DOMRect): boolean {
    return width > 0 && height > 0 && right > 0 && bottom > 0 && left < frame.width && top < frame.height
  }

  /** The box of the letters under an element, or of its own letters only. */
  function inkOf(element: Element, onlyOwn: boolean): DrawingBox | null {
    const rows: DOMRect[] = []
    const range = document.createRange()
    const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const { currentNode: text } = texts
      const parent = text.parentElement
      if (!text.textContent?.trim() || !parent || isSkipped(parent) || (onlyOwn && parent !== element))
        continue
      range.selectNodeContents(text)
      rows.push(...Array.from(range.getClientRects()).filter(row => row.width > 0 && row.height > 0))
    }
    if (rows.length === 0) return null
    const left = Math.min(...rows.map(row => row.left))
    const top = Math.min(...rows.map(row => row.top))
    const right = Math.max(...rows.map(row => row.right))
    const bottom = Math.max(...rows.map(row => row.bottom))
    return boxOf({ left, top, width: right - left, height: bottom - top })
  }

  /** How far letters stick out of the nearest box that clips them, up to an element that is not looked at. */
  function clippedBy(
    element: Element,
    [left, top, width, height]: DrawingBox,
    stop: Element = document.documentElement,
  ): number {
    for (let each: Element | null = element; each && each !== stop; each = each.parentElement) {
      const { overflowX, overflowY } = getComputedStyle(each)
      if (overflowX === 'visible' && overflowY === 'visible') continue
      const box = each.getBoundingClientRect()
      const past = [box.left - left, box.top - top, left + width - box.right, top + height - box.bottom]
      return rounded(Math.max(0, ...past))
    }
    return 0
  }
}

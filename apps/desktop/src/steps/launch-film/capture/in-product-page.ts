// These functions are sent to the product's page as source, so each uses nothing outside itself.

/** Where and how a field draws one line of its text. */
export function measureField(element: Element) {
  const style = getComputedStyle(element)
  const inset = (side: string) =>
    (Number.parseFloat(style.getPropertyValue(`border-${side}-width`)) || 0) +
    (Number.parseFloat(style.getPropertyValue(`padding-${side}`)) || 0)
  const { x, y, width, height } = element.getBoundingClientRect()
  const size = Number.parseFloat(style.fontSize)
  const inner = height - inset('top') - inset('bottom')
  const line = Number.parseFloat(style.lineHeight) || 1.2 * size

  let bg = 'rgb(255, 255, 255)'
  for (let each: Element | null = element; each; each = each.parentElement) {
    const colour = getComputedStyle(each).backgroundColor
    if (/^(?:|transparent|rgba\(.*,\s*0\))$/.test(colour)) continue
    bg = colour
    break
  }
  return {
    box: {
      x: x + inset('left'),
      y: y + inset('top'),
      width: width - inset('left') - inset('right'),
      height: element.tagName === 'INPUT' ? inner : Math.min(inner, line),
    },
    size,
    color: style.color,
    bg,
    font: style.fontFamily,
  }
}

/** The box around all that the page shows on its own background. */
export function measureContent(frame: { readonly width: number; readonly height: number }) {
  const SHOWN = 'input, textarea, select, button, img, svg, canvas, video, picture'
  const BACKDROP_SHARE = 0.6
  const colourOf = (element: Element) => {
    const colour = getComputedStyle(element).backgroundColor
    return /^(?:|transparent|rgba\(.*,\s*0\))$/.test(colour) ? undefined : colour
  }
  const paper = colourOf(document.documentElement) ?? colourOf(document.body) ?? 'rgb(255, 255, 255)'

  const boxes = Array.from(document.body.querySelectorAll('*')).flatMap(element => {
    const box = element.getBoundingClientRect()
    if (box.width < 1 || box.height < 1) return []
    if (box.right <= 0 || box.bottom <= 0 || box.left >= frame.width || box.top >= frame.height) return []
    if (box.width * box.height > BACKDROP_SHARE * frame.width * frame.height) return []
    const { visibility, opacity } = getComputedStyle(element)
    if (visibility === 'hidden' || Number(opacity) < 0.05) return []
    const hasText = Array.from(element.childNodes).some(
      node => node.nodeType === Node.TEXT_NODE && node.textContent?.trim(),
    )
    return hasText || (colourOf(element) ?? paper) !== paper || element.matches(SHOWN) ? [box] : []
  })
  if (boxes.length === 0) return undefined
  const x = Math.max(0, Math.min(...boxes.map(box => box.left)))
  const y = Math.max(0, Math.min(...boxes.map(box => box.top)))
  const right = Math.min(frame.width, Math.max(...boxes.map(box => box.right)))
  const bottom = Math.min(frame.height, Math.max(...boxes.map(box => box.bottom)))
  return { x, y, width: right - x, height: bottom - y }
}

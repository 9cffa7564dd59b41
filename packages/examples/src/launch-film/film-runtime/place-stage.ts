/** Puts the stage with the screens right over the page's backdrop, and under everything else. */
export function placeStage(
  root: HTMLElement,
  stage: HTMLElement,
  frame: { readonly width: number; readonly height: number },
): void {
  const layers = Array.from(root.children)
    .filter(child => !child.matches('[data-vf], script, style, link, template'))
    .map(element => ({ element, style: getComputedStyle(element) }))
    .filter(({ style }) => style.display !== 'none')
    .map(({ element, style }) => ({ element, style, level: levelOf(style) }))
  const backdrop = markedBackdrop() ?? paintedBackdrop()
  const before = backdrop?.element ?? null
  if (stage.previousElementSibling !== before || stage.parentElement !== root) {
    if (before) before.after(stage)
    else root.prepend(stage)
  }
  stage.style.zIndex = String(Math.max(0, Math.ceil(backdrop?.level ?? 0)))

  function markedBackdrop() {
    return layers
      .filter(({ element }) => element.matches('[data-backdrop]'))
      .reduce<(typeof layers)[number] | undefined>(
        (top, layer) => (top && top.level > layer.level ? top : layer),
        undefined,
      )
  }

  function paintedBackdrop() {
    const lowest = layers.toSorted((one, other) => one.level - other.level)[0]
    return lowest && fillsFrame(lowest.element) && isPainted(lowest) ? lowest : undefined
  }

  /** Elements that are not positioned lie under those that are. */
  function levelOf({ position, zIndex }: CSSStyleDeclaration): number {
    return position === 'static' ? -0.5 : Number.parseInt(zIndex, 10) || 0
  }

  function fillsFrame(element: Element): boolean {
    const { left, top, width, height } = element.getBoundingClientRect()
    return left <= 1 && top <= 1 && width >= frame.width - 2 && height >= frame.height - 2
  }

  function isPainted({ element, style }: (typeof layers)[number]): boolean {
    if (element.matches('img, picture, video, canvas, svg') || style.backgroundImage !== 'none') return true
    const [, opacity = '1'] = /^rgba\(.*[,/]\s*([\d.]+)\)$/.exec(style.backgroundColor) ?? []
    return style.backgroundColor !== 'transparent' && Number(opacity) >= 0.99
  }
}

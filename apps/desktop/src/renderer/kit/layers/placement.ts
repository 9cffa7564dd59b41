export type Size = { readonly width: number; readonly height: number }
export type Place = { readonly left: number; readonly top: number }
export type Sides = {
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
}

/** Where a popup menu opens: at the button that opened it, or where the pointer was. */
export type MenuPlace = { readonly button: Sides } | { readonly x: number; readonly y: number }

const GAP = 6
const MARGIN = 8

/**
 * Under the anchor, along its start side, or its end side where the window ends; above it when only there is more
 * room. Always inside the window.
 */
export function placeByAnchor(anchor: Sides, size: Size, window: Size, rightToLeft: boolean): Place {
  const below = anchor.bottom + GAP
  const above = anchor.top - GAP - size.height
  const roomBelow = window.height - MARGIN - below
  const fits = size.height <= roomBelow || roomBelow >= anchor.top - GAP - MARGIN
  const toLeft = anchor.right - size.width
  const fitsRight = anchor.left + size.width <= window.width - MARGIN
  const left = (rightToLeft && toLeft >= MARGIN) || !fitsRight ? toLeft : anchor.left
  return clampInside({ left, top: fits ? below : above }, size, window)
}

/** From the point toward the end of the line and down, or the other way where the window ends. */
export function placeByPoint(
  { x, y }: { readonly x: number; readonly y: number },
  size: Size,
  window: Size,
  rightToLeft: boolean,
): Place {
  const fitsRight = x + size.width <= window.width - MARGIN
  const fitsLeft = x - size.width >= MARGIN
  const opensLeft = rightToLeft ? fitsLeft || !fitsRight : !fitsRight
  const opensUp = y + size.height > window.height - MARGIN
  return clampInside(
    { left: opensLeft ? x - size.width : x, top: opensUp ? y - size.height : y },
    size,
    window,
  )
}

export type PlacedMenu = Place & {
  /** The corner that the menu grows from, as a transform origin. */
  readonly origin: `${'left' | 'right'} ${'top' | 'bottom'}`
}

export function placeMenu(at: MenuPlace, size: Size, window: Size, rightToLeft: boolean): PlacedMenu {
  if ('button' in at) {
    const place = placeByAnchor(at.button, size, window, rightToLeft)
    const side = place.left < at.button.left ? 'right' : 'left'
    return { ...place, origin: `${side} ${place.top < at.button.top ? 'bottom' : 'top'}` }
  }
  const place = placeByPoint(at, size, window, rightToLeft)
  const side = place.left < at.x - 1 ? 'right' : 'left'
  return { ...place, origin: `${side} ${place.top < at.y - 1 ? 'bottom' : 'top'}` }
}

function clampInside({ left, top }: Place, size: Size, window: Size): Place {
  return {
    left: Math.max(MARGIN, Math.min(left, window.width - MARGIN - size.width)),
    top: Math.max(MARGIN, Math.min(top, window.height - MARGIN - size.height)),
  }
}

export const PREVIEW_SCALES = { full: 1, mid: 0.75, small: 0.5 } as const

/** In preview units. */
export const PHONE_FRAME = { width: 270, height: 556 } as const

export const PHONE_FONT =
  '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif'

/** A CSS length. One unit is `--u`, which is a pixel unless a preview sets it. */
export function previewUnits(count: number): string {
  return `calc(${count} * var(--u, 1px))`
}

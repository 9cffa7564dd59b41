/**
 * Keeps the icons of the phone previews as path data and turns one into SVG markup on request. The
 * paint is decided while the markup is made, from the icon's `filled` and `width`, and the colour
 * comes from the text around it.
 */
type PhoneIcon = { readonly path: string; readonly filled?: true; readonly width?: number }

/**
 * Named paths serve more than one icon: the heart is drawn both as an outline and filled.
 */
const HEART = 'M12 20.5C6 16.5 3 13 3 9a4.7 4.7 0 0 1 9-2 4.7 4.7 0 0 1 9 2c0 4-3 7.5-9 11.5z'
const BUBBLE = 'M20 16.2A9 9 0 1 0 16.2 20L21 21z'
const BOOKMARK = 'M5 3h14v18l-7-6-7 6z'
const SHARE = 'M13 4l9 8-9 8v-5c-5 0-8 1-11 5 0-7 4-11 11-11z'
/**
 * Ends closed, so an icon can append its inner drawing, which has to begin with its own `M`.
 */
const SQUARE = 'M8 3h8a5 5 0 0 1 5 5v8a5 5 0 0 1-5 5H8a5 5 0 0 1-5-5V8a5 5 0 0 1 5-5z'

/** Stand-ins for the icons of the platforms' own apps, in a box of 24 by 24. */
export const PHONE_ICONS = {
  home: { path: 'M3 11l9-8 9 8v10h-6v-7H9v7H3z' },
  search: { path: 'M18 10.5a7.5 7.5 0 1 1-15 0 7.5 7.5 0 0 1 15 0zM16 16l5 5' },
  addSquare: { path: `${SQUARE}M12 8v8M8 12h8` },
  reels: { path: `${SQUARE}M10 8.5l5.5 3.5-5.5 3.5z` },
  friends: {
    path: 'M12.5 8a3.5 3.5 0 1 1-7 0 3.5 3.5 0 0 1 7 0zM2 21c0-8 14-8 14 0M16 5c4 1 4 6 0 7M18 15.5c2.5.7 4 2.5 4 5.5',
  },
  plus: { path: 'M12 5v14M5 12h14', width: 3 },
  inbox: { path: 'M3 4h18v14h-6l-3 3-3-3H3zM8 11h8' },
  person: { path: 'M16 7a4 4 0 1 1-8 0 4 4 0 0 1 8 0zM4 21c0-9 16-9 16 0' },
  play: { path: 'M3 4h18v13H3zM8 21h8M10.5 8l4 2.5-4 2.5z' },
  store: { path: 'M3 10l2-6h14l2 6zM5 10v10h14V10M10 20v-5h4v5' },
  bell: { path: 'M4 18l2-4v-4a6 6 0 0 1 12 0v4l2 4zM10 21h4' },
  menu: { path: 'M4 6h16M4 12h16M4 18h16' },
  mail: { path: 'M3 5h18v14H3zM3 7l9 6 9-6' },
  heart: { path: HEART },
  bubble: { path: BUBBLE },
  plane: { path: 'M22 3H2l7 7.5L12 21zM22 3L9 10.5' },
  bookmark: { path: BOOKMARK },
  heartFilled: { path: HEART, filled: true },
  bubbleFilled: { path: BUBBLE, filled: true },
  bookmarkFilled: { path: BOOKMARK, filled: true },
  share: { path: SHARE, filled: true },
  thumb: { path: 'M3 11h4v10H3zM7 11l4-8c3 0 3 3 2 7h8l-2 11H7' },
  shareLine: { path: SHARE },
  globe: { path: 'M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0zM3 12h18M12 3c-5 5-5 13 0 18 5-5 5-13 0-18' },
  more: { path: 'M5 12h.01M12 12h.01M19 12h.01', width: 3.5 },
  close: { path: 'M5 5l14 14M19 5L5 19' },
  repost: { path: 'M2 8l4-4 4 4M6 4v14h7M22 16l-4 4-4-4M18 20V6h-7' },
  views: { path: 'M5 21v-8M10 21V3M15 21v-6M20 21V9' },
  upload: { path: 'M12 16V3M7 8l5-5 5 5M4 15v6h16v-6' },
  note: { path: 'M12 18a3 3 0 1 1-6 0 3 3 0 0 1 6 0V3c1 3 3 4 6 4' },
} as const satisfies Record<string, PhoneIcon>

/**
 * Follows the table's keys, so a misspelt icon name fails the type check.
 */
export type PhoneIconName = keyof typeof PHONE_ICONS

export function phoneIconHtml(name: PhoneIconName): string {
  // The wider type is needed because `as const` leaves `filled` and `width` off the entries that
  // do not set them. A line is 2 wide unless its icon says otherwise.
  const { path, filled, width = 2 }: PhoneIcon = PHONE_ICONS[name]
  // A filled icon has no stroke, so a `width` on it would have no effect. Round caps matter for
  // `more`: its lines are only 0.01 long and show as dots 3.5 across.
  const paint = filled
    ? 'fill="currentColor"'
    : `fill="none" stroke="currentColor" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"`
  return `<svg class="ph-i" viewBox="0 0 24 24" aria-hidden="true" ${paint}><path d="${path}"/></svg>`
}

import { PLATFORM_NAMES, type Platform } from '@vellora/records/channels/channel.ts'
import { type ReactNode, useId } from 'react'
import { classNames } from '../class-names.ts'
import './PlatformMark.css'

export type PlatformMarkSize = 'sm' | 'md' | 'lg' | 'xl'

type PlatformMarkProps = {
  readonly platform: Platform
  readonly size?: PlatformMarkSize
  /** Puts a small dot on the mark's corner. */
  readonly needsAttention?: boolean
  readonly label?: string
  /** Hidden from assistive technology: what stands beside the mark says it already. */
  readonly decorative?: boolean
  readonly role?: string
  readonly title?: string
  readonly className?: string
}

export function PlatformMark({
  platform,
  size = 'md',
  needsAttention = false,
  label,
  decorative = false,
  role = 'img',
  title,
  className,
}: PlatformMarkProps) {
  const id = useId().replaceAll(/[^A-Za-z0-9_-]/g, '_')
  const naming = decorative
    ? { 'aria-hidden': true, title }
    : { role, 'aria-label': label ?? PLATFORM_NAMES[platform], title: title ?? label }
  return (
    <span
      {...naming}
      className={classNames('vl-plat', `vl-plat-${platform}`, size !== 'md' && `vl-plat-${size}`, className)}
      data-platform={platform}
      data-size={size}
      data-attention={needsAttention ? '' : undefined}
    >
      {platformMarkSvg(platform, id)}
    </span>
  )
}

/** A platform's own mark. Gradients are named from the id, which must be unique to each drawn mark. */
export function platformMarkSvg(platform: Platform, id: string): ReactNode {
  return (
    <svg viewBox="0 0 24 24" aria-hidden="true">
      {DRAWINGS[platform](id)}
    </svg>
  )
}

const TILE =
  'M6.4 0h11.2A6.4 6.4 0 0 1 24 6.4v11.2a6.4 6.4 0 0 1-6.4 6.4H6.4A6.4 6.4 0 0 1 0 17.6V6.4A6.4 6.4 0 0 1 6.4 0z'

/** Glyphs from Simple Icons (https://simpleicons.org, CC0). */
const TIKTOK_GLYPH =
  'M12.525.02c1.31-.02 2.61-.01 3.91-.02.08 1.53.63 3.09 1.75 4.17 1.12 1.11 2.7 1.62 4.24 1.79v4.03c-1.44-.05-2.89-.35-4.2-.97-.57-.26-1.1-.59-1.62-.93-.01 2.92.01 5.84-.02 8.75-.08 1.4-.54 2.79-1.35 3.94-1.31 1.92-3.58 3.17-5.91 3.21-1.43.08-2.86-.31-4.08-1.03-2.02-1.19-3.44-3.37-3.65-5.71-.02-.5-.03-1-.01-1.49.18-1.9 1.12-3.72 2.58-4.96 1.66-1.44 3.98-2.13 6.15-1.72.02 1.48-.04 2.96-.04 4.44-.99-.32-2.15-.23-3.02.37-.63.41-1.11 1.04-1.36 1.75-.21.51-.15 1.07-.14 1.61.24 1.64 1.82 3.02 3.5 2.87 1.12-.01 2.19-.66 2.77-1.61.19-.33.4-.67.41-1.06.1-1.79.06-3.57.07-5.36.01-4.03-.01-8.05.02-12.07z'
const X_GLYPH =
  'M14.234 10.162 22.977 0h-2.072l-7.591 8.824L7.251 0H.258l9.168 13.343L.258 24H2.33l8.016-9.318L16.749 24h6.993zm-2.837 3.299-.929-1.329L3.076 1.56h3.182l5.965 8.532.929 1.329 7.754 11.09h-3.182z'
const FACEBOOK_GLYPH =
  'M16.65 15.47l.53-3.47h-3.33V9.75c0-.95.47-1.88 1.96-1.88h1.51V4.92s-1.37-.23-2.69-.23c-2.74 0-4.53 1.66-4.53 4.67V12H7.05v3.47h3.05V24h3.75v-8.53z'
const YOUTUBE_GLYPH =
  'M8.9 6.9c0-.85.92-1.38 1.66-.95l8.2 5.1c.7.43.7 1.47 0 1.9l-8.2 5.1c-.74.43-1.66-.1-1.66-.95z'

const WARM = ['#FFDD55', '#FF543E', '#C837AB'] as const
const COOL = '#3771C8'

const DRAWINGS: Readonly<Record<Platform, (id: string) => ReactNode>> = {
  instagram: id => (
    <>
      <defs>
        <radialGradient id={`${id}-warm`} gradientUnits="userSpaceOnUse" cx="6.4" cy="25.8" r="25.8">
          <stop offset="0" stopColor={WARM[0]} />
          <stop offset="0.1" stopColor={WARM[0]} />
          <stop offset="0.5" stopColor={WARM[1]} />
          <stop offset="1" stopColor={WARM[2]} />
        </radialGradient>
        <radialGradient
          id={`${id}-cool`}
          gradientUnits="userSpaceOnUse"
          cx="0"
          cy="0"
          r="1"
          gradientTransform="translate(-4 1.7) rotate(78.7) scale(11.5 47.5)"
        >
          <stop offset="0" stopColor={COOL} />
          <stop offset="0.13" stopColor={COOL} />
          <stop offset="1" stopColor="#6600FF" stopOpacity="0" />
        </radialGradient>
      </defs>
      <path d={TILE} fill={`url(#${id}-warm)`} />
      <path d={TILE} fill={`url(#${id}-cool)`} />
      <g fill="none" stroke="#FFFFFF" strokeWidth="2">
        <rect x="5" y="5" width="14" height="14" rx="4.2" />
        <circle cx="12" cy="12" r="3.4" />
      </g>
      <circle cx="16.25" cy="7.75" r="1.15" fill="#FFFFFF" />
    </>
  ),
  facebook: () => (
    <>
      <path d={TILE} fill="#0866FF" />
      <path d={FACEBOOK_GLYPH} fill="#FFFFFF" />
    </>
  ),
  youtube: () => (
    <>
      <path d={TILE} fill="#FF0000" />
      <path d={YOUTUBE_GLYPH} fill="#FFFFFF" />
    </>
  ),
  tiktok: () => (
    <>
      <path d={TILE} fill="#000000" />
      <g transform="translate(5.2 4.6) scale(0.6)">
        <path d={TIKTOK_GLYPH} fill="#25F4EE" transform="translate(-1.3 -1.3)" />
        <path d={TIKTOK_GLYPH} fill="#FE2C55" transform="translate(1.3 1.3)" />
        <path d={TIKTOK_GLYPH} fill="#FFFFFF" />
      </g>
      <TileEdge platform="tiktok" />
    </>
  ),
  x: () => (
    <>
      <path d={TILE} fill="#000000" />
      <path
        d={X_GLYPH}
        fill="#FFFFFF"
        stroke="#FFFFFF"
        strokeWidth="0.9"
        transform="translate(5.1 5.1) scale(0.575)"
      />
      <TileEdge platform="x" />
    </>
  ),
}

/** A hairline that shows a black tile on a dark ground. */
function TileEdge({ platform }: { readonly platform: 'tiktok' | 'x' }) {
  return (
    <rect
      x="0.5"
      y="0.5"
      width="23"
      height="23"
      rx="5.9"
      fill="none"
      stroke={`var(--platform-${platform})`}
      strokeOpacity="0.35"
    />
  )
}

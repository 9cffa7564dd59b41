import type { ComponentProps } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { PHONE_FONT, PHONE_FRAME, PREVIEW_SCALES, previewUnits } from './phone-measures.ts'
import './PhoneFrame.css'

const SIDE_KEYS = ['mute', 'up', 'down', 'power']

type PhoneFrameProps = ComponentProps<'div'> & {
  /** Ignored when `unit` is given. */
  readonly scale?: keyof typeof PREVIEW_SCALES
  /** One preview unit as any CSS length. */
  readonly unit?: string
  /** A white screen whose content starts under the status bar; otherwise a black one that the content fills. */
  readonly light?: boolean
}

/** A drawn phone. Its children fill its screen, left to right in every language. */
export function PhoneFrame({
  scale = 'full',
  unit,
  light,
  className,
  style,
  children,
  ...rest
}: PhoneFrameProps) {
  const measures = {
    '--u': unit ?? `${PREVIEW_SCALES[scale]}px`,
    width: previewUnits(PHONE_FRAME.width),
    height: previewUnits(PHONE_FRAME.height),
    fontFamily: PHONE_FONT,
  }
  return (
    <div
      {...rest}
      dir="ltr"
      className={classNames('ph', light && 'ph-light', className)}
      style={{ ...measures, ...style }}
    >
      {SIDE_KEYS.map(key => (
        <span key={key} className={`ph-key ph-key-${key}`} />
      ))}
      <div className="ph-screen">
        {children}
        <span className="ph-status" aria-hidden="true">
          9:41
          <span className="ph-island" />
          <svg viewBox="0 0 52 10" fill="currentColor" aria-hidden="true">
            <path d="M0 6h2.5v4H0zM3.6 4h2.5v6H3.6zM7.2 2h2.5v8H7.2zM10.8 0h2.5v10h-2.5zM17 3a9 9 0 0 1 13 0l-6.5 7z" />
            <rect x="33.5" y="0.5" width="16.5" height="9" rx="2.8" />
            <path d="M50.8 3.5a1.6 1.6 0 0 1 0 3z" />
          </svg>
        </span>
        <span className="ph-home" />
      </div>
    </div>
  )
}

/** Draws markup made by phone-pieces.ts, and nothing else: any other text is for React to draw. */
export function PhonePiece({ html }: { readonly html: string }) {
  return <span className="ph-piece" dangerouslySetInnerHTML={{ __html: html }} />
}

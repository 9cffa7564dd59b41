import type { ReactNode } from 'react'
import { classNames } from '../kit/class-names.ts'
import type { RingArc, RingLine } from '../logic/posts/making-ring.ts'
import './MakingRing.css'

/** The outline's length, whatever its size on the screen. */
const OUTLINE = 1000
const GAP = 10
/** So that a step that has just begun shows. */
const LEAST_FILL = 0.5

type MakingRingProps = {
  /** Without a ring, the thumbnail stands alone. */
  readonly ring: { readonly arcs: readonly RingArc[] } | null | undefined
  readonly size: 'big' | 'thumb'
  readonly className?: string
  /** The thumbnail. */
  readonly children: ReactNode
}

export function MakingRing({ ring, size, className, children }: MakingRingProps) {
  return (
    <span className={classNames('making-ring', className)} data-size={size}>
      {children}
      {ring && (
        <svg className="making-ring-arcs" aria-hidden="true">
          {placed(ring.arcs).map(place => (
            <MakingRingArc key={place.step} arc={place.arc} start={place.start} length={place.length} />
          ))}
        </svg>
      )}
    </span>
  )
}

type MakingRingArcProps = { readonly arc: RingArc; readonly start: number; readonly length: number }

export function MakingRingArc({ arc, start, length }: MakingRingArcProps) {
  const dash = (drawn: number) => ({
    pathLength: OUTLINE,
    strokeDasharray: `${drawn} ${OUTLINE - drawn}`,
    strokeDashoffset: -start,
  })
  return (
    <>
      <rect {...dash(length)} />
      {arc.fill > 0 && (
        <rect
          {...dash(Math.max(LEAST_FILL, length * arc.fill))}
          className={classNames('making-ring-fill', arc.guess && 'is-guess')}
          data-step={arc.tone}
        />
      )}
    </>
  )
}

export function MakingRingLine({
  line,
  className,
}: {
  readonly line: RingLine
  readonly className?: string
}) {
  return (
    <span className={classNames('making-ring-line vl-small', className)} data-step={line.tone}>
      <span className="vl-truncate">
        <b>{line.name}</b>
        {line.detail && ` · ${line.detail}`}
      </span>
      {line.left && <span className="vl-tabular"> {line.left}</span>}
    </span>
  )
}

function placed(arcs: readonly RingArc[]) {
  let next = 0
  return arcs.map((arc, step) => {
    const start = next
    const whole = arc.share * OUTLINE
    next += whole
    return { step, arc, start, length: arcs.length === 1 ? whole : Math.max(whole / 2, whole - GAP) }
  })
}

export const GRAPHITE_FILTER = 'guide-graphite'

type PencilStrokeProps = { readonly path: string; readonly delay: number; readonly duration: number }

/** A line that draws itself, twice over as a soft pencil leaves it. Times are milliseconds. */
export function PencilStroke({ path, delay, duration }: PencilStrokeProps) {
  return (
    <g className="guide-stroke" style={{ '--stroke-time': `${duration}ms` }}>
      <path d={path} pathLength={1} strokeWidth={2.6} style={{ '--stroke-delay': `${delay}ms` }} />
      <path
        d={path}
        pathLength={1}
        strokeWidth={1.1}
        strokeOpacity={0.55}
        transform="translate(1.2 0.8)"
        style={{ '--stroke-delay': `${delay + 30}ms` }}
      />
    </g>
  )
}

/** The grain of graphite on paper, for the group that holds the strokes. */
export function GraphiteFilter() {
  return (
    <filter id={GRAPHITE_FILTER} x="-10%" y="-10%" width="120%" height="120%">
      <feTurbulence type="fractalNoise" baseFrequency="0.9" numOctaves={1} seed={4} />
      <feDisplacementMap in="SourceGraphic" scale={1.8} xChannelSelector="R" yChannelSelector="G" />
    </filter>
  )
}

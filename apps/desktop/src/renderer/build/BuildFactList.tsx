import { Icon } from '../kit/display/Icon.tsx'
import type { BuildFact } from '../logic/agent/agent.ts'

const FACT_ICONS = { clock: 'clock', tries: 'redo', spark: 'sparkles' } as const

type BuildFactListProps = {
  readonly facts: readonly BuildFact[]
  readonly label: string
  readonly className?: string
  readonly iconSize?: number
}

/** How long something takes, how often it is tried, and what it costs. */
export function BuildFactList({
  facts,
  label,
  className = 'build-facts',
  iconSize = 16,
}: BuildFactListProps) {
  return (
    <ul className={`${className} vl-well`} aria-label={label}>
      {facts.map(({ icon, strong, rest }) => (
        <li key={icon}>
          <Icon name={FACT_ICONS[icon]} size={iconSize} />
          <span>
            <b>{strong}</b>
            {rest}
          </span>
        </li>
      ))}
    </ul>
  )
}

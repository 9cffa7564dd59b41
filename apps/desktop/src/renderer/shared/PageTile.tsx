import { classNames } from '../kit/class-names.ts'
import { initialsOf } from '../logic/page-settings.ts'
import './PageTile.css'

type PageTileProps = { readonly name: string; readonly colour: string; readonly large?: boolean }

/** A Page's colour with its initials, by which one Page is told from another at a glance. */
export function PageTile({ name, colour, large = false }: PageTileProps) {
  return (
    <span
      className={classNames('page-tile', large && 'is-large')}
      style={{ backgroundColor: colour, color: inkOn(colour) }}
      aria-hidden="true"
    >
      {initialsOf(name)}
    </span>
  )
}

/** White on a dark colour, near black on a light one. */
function inkOn(colour: string): string {
  return `oklch(from ${colour} clamp(0.2, (0.7 - l) * 1000, 1) 0 0)`
}

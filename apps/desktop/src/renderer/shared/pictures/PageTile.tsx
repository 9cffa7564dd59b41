import { classNames } from '../../kit/class-names.ts'
import type { LogoPage } from './PageLogo.tsx'
import { PictureOrInitials } from './PictureOrInitials.tsx'
import { usePageLogo } from './use-page-logo.ts'
import './PageTile.css'

type PageTileProps = {
  readonly name: string
  readonly colour: string
  /** Whose logo to show. */
  readonly page?: Pick<LogoPage, 'id' | 'logo'>
  /** A picture in place of the stored logo. */
  readonly picture?: string
  readonly large?: boolean
  readonly className?: string
}

/** A Page's logo, or its colour with its initials. */
export function PageTile({ name, colour, page, picture, large = false, className }: PageTileProps) {
  const logo = usePageLogo(page?.id ?? '', page?.logo ?? null)
  const shown = picture ?? (logo.phase === 'ready' ? logo.picture : undefined)
  const look = {
    className: classNames('page-tile', large && 'is-large', className),
    style: { '--pc': colour },
  }
  // Without a frame around it: a Calendar shows over a hundred.
  if (shown) return <img {...look} src={shown} alt="" draggable={false} />
  return (
    <span {...look} aria-hidden="true">
      <PictureOrInitials read={logo} name={name} />
    </span>
  )
}

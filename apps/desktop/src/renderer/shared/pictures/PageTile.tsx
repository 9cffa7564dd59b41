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
  return (
    <span
      className={classNames('page-tile', large && 'is-large', className)}
      style={{ '--pc': colour }}
      aria-hidden="true"
    >
      <PictureOrInitials read={picture ? { phase: 'ready', picture } : logo} name={name} />
    </span>
  )
}

/*
 * Shows a Page's stored logo, with the initials of its name to stand in when there is none.
 */
import { PictureOrInitials } from './PictureOrInitials.tsx'
import { usePageLogo } from './use-page-logo.ts'

export type LogoPage = { readonly id: string; readonly name: string; readonly logo: string | null }

export function PageLogo({ page }: { readonly page: LogoPage }) {
  return <PictureOrInitials read={usePageLogo(page.id, page.logo)} name={page.name} />
}

import { initialsOf } from '../../logic/page-settings.ts'
import type { PictureRead } from './use-picture.ts'
import './PictureOrInitials.css'

/** Fills its parent with the picture, or with the name's initials when there is none. Empty while it loads. */
export function PictureOrInitials({ read, name }: { readonly read: PictureRead; readonly name: string }) {
  if (read.phase === 'ready')
    return <img className="mark-picture" src={read.picture} alt="" draggable={false} />
  if (read.phase === 'loading') return null
  // Drawn by the style sheet, so that they are no part of the words of a button around them.
  return <span className="mark-initials" data-initials={initialsOf(name)} aria-hidden="true" />
}

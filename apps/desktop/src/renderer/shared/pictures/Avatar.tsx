import { classNames } from '../../kit/class-names.ts'
import { forgetWithPerson } from '../person-stores.ts'
import { PictureOrInitials } from './PictureOrInitials.tsx'
import { createPictureCache } from './picture-cache.ts'
import { usePicture, type WantedPicture } from './use-picture.ts'
import './Avatar.css'

const photos = createPictureCache()
forgetWithPerson(photos.forget)

type AvatarProps = {
  readonly user: { readonly id: string; readonly displayName: string; readonly photo?: string | null }
  readonly size?: number
  readonly className?: string
}

/** A person's photo or initials. It is decoration: the name stands beside it. */
export function Avatar({ user, size = 30, className }: AvatarProps) {
  const photo = usePicture(user.photo ? wantedPhoto(user.id, user.photo) : undefined)
  return (
    <span className={classNames('vl-avatar', className)} style={{ '--size': `${size}px` }} aria-hidden="true">
      <PictureOrInitials read={photo} name={user.displayName} />
    </span>
  )
}

/** Lets every avatar show a photo that was just stored, without reading it back. */
export function keepUserPhoto(userId: string, photoId: string, picture: string): void {
  photos.keep(`${userId}/${photoId}`, picture)
}

function wantedPhoto(userId: string, photoId: string): WantedPicture {
  const key = `${userId}/${photoId}`
  return {
    key,
    cached: photos.cached(key),
    load: () => photos.ask(key, () => window.vellora.userPhoto.read(userId, photoId)),
  }
}

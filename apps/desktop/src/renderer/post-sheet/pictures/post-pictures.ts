import { t } from '@vellora/records/core/words.ts'
import type { VersionPicture } from '@vellora/records/making/picture-list.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { useState } from 'react'
import { useRead } from '../../kit/state/use-read.ts'
import { forgetWithPerson } from '../../shared/person-stores.ts'
import type { PhonePicture } from '../../shared/phone/PicturePhone.tsx'
import { createPictureCache, type ReadPicture } from '../../shared/pictures/picture-cache.ts'
import { type PictureRead, usePicture } from '../../shared/pictures/use-picture.ts'
import { postPictureAddress, type VersionRef } from '../../shared/posts/media-addresses.ts'
import { usePostCover } from '../../shared/posts/post-covers.ts'
import type { PostRef } from '../../shared/posts/post-sheet-opener.ts'

type Pictures = readonly VersionPicture[]
type Shown = { readonly subject: string; readonly read: Pictures | undefined; readonly list: Pictures }

const MOST_KEPT_PICTURES = 36

const keptPictures = createPictureCache(MOST_KEPT_PICTURES)
forgetWithPerson(keptPictures.forget)

/** A Version's pictures, read again when `stamp` changes. The last list stays meanwhile, so nothing blinks. */
export function usePostPictures(
  { pageId, postId, version }: VersionRef,
  stamp: string | number | undefined,
  on = true,
) {
  const subject = `${pageId}/${postId}/${version}`
  const reading = useRead<Pictures>(
    async () =>
      on ? window.vellora.postSheet.readPictures(pageId, postId, version) : { ok: true, value: [] },
    on ? `${subject}/${stamp}` : 'off',
    { refreshOnFocus: true },
  )
  const read = reading.phase === 'ready' ? reading.value : undefined
  const [shown, setShown] = useState<Shown>()
  if (read && read !== shown?.read) setShown({ subject, read, list: read })
  const failed = reading.phase === 'failed' ? reading.message : undefined
  return {
    list: shown?.subject === subject && failed === undefined ? shown.list : undefined,
    failed,
    /** Shown until the next read. */
    set: (list: Pictures) => setShown(before => ({ subject, read: before?.read, list })),
    reload: reading.phase === 'loading' ? undefined : reading.reload,
  }
}

export function phonePictures(ask: VersionRef, list: Pictures = []): readonly PhonePicture[] {
  return list.map(({ number, says }, place) => ({
    address: postPictureAddress(ask, number),
    label: t('Picture {number}', { number: place + 1 }),
    says,
  }))
}

export function useVersionCover(
  { pageId, postId }: PostRef,
  version: PostVersion | undefined,
): string | undefined {
  const read = usePostCover({
    pageId,
    id: postId,
    cover: version?.cover && { ...version.cover, version: version.number },
  })
  return read.phase === 'ready' ? read.picture : undefined
}

/** A picture that is read once for the window. */
export function useKeptPicture(read: ReadPicture, key: string): PictureRead {
  return usePicture({ key, cached: keptPictures.cached(key), load: () => keptPictures.ask(key, read) })
}

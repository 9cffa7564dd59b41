/*
 * Shows a Post's pictures on a drawn phone for the full-screen viewer. One `ask` names the Page,
 * Post and version for both the loading hook and the phone's pictures, so the two can't drift
 * apart.
 */
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { phonePictures, usePostPictures } from '../post-sheet/pictures/post-pictures.ts'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { PicturePhone, phoneAccount } from '../shared/phone/PicturePhone.tsx'
import { PHONE_UNIT } from './ViewerDialog.tsx'

type PicturesProps = {
  readonly post: PostSheet
  readonly version: PostVersion
  readonly tab: PostChannel | undefined
}

export function FullScreenPictures({ post, version, tab }: PicturesProps) {
  const ask = { pageId: post.pageId, postId: post.id, version: version.number }
  const { list, failed } = usePostPictures(ask, version.pictureCount)
  // An empty list is treated like one that hasn't come, so `PicturePhone` is drawn only with a
  // list that has something in it. Otherwise the bare frame says what failed, or that reading goes
  // on.
  return list?.length ? (
    <PicturePhone
      {...phoneAccount(post, version, tab)}
      unit={PHONE_UNIT}
      pictures={phonePictures(ask, list)}
    />
  ) : (
    <PhoneFrame light unit={PHONE_UNIT}>
      <p className="ph-waiting" role="status" dir="auto">
        {failed ?? t('The pictures are being read.')}
      </p>
    </PhoneFrame>
  )
}

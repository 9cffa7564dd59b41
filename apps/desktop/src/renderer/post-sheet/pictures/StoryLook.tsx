import { platformsNamed } from '@vellora/records/channels/channel-login.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import type { ReactNode } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { localTimeZone } from '../../logic/dates.ts'
import { dayAndTime } from '../../logic/posts/post-channels.ts'
import { PhoneFrame, PhonePiece } from '../../shared/phone/PhoneFrame.tsx'
import { type PhoneAccount, phoneAccount } from '../../shared/phone/PicturePhone.tsx'
import { PHONE_PIECES, storyTopHtml } from '../../shared/phone/phone-pieces.ts'
import { ApprovedStamp } from '../../shared/posts/ApprovedStamp.tsx'
import { PostVideoPreview } from '../../shared/posts/PostVideoPreview.tsx'
import { DownloadButton } from '../DownloadButton.tsx'
import { LookTabs, useLookTabs } from './LookTabs.tsx'
import { phonePictures, usePostPictures, useVersionCover } from './post-pictures.ts'

type StoryLookProps = {
  readonly post: PostSheet
  readonly version: PostVersion
  readonly stamped: boolean
  readonly now: number
}

export function StoryLook({ post, version, stamped, now }: StoryLookProps) {
  const ask = { pageId: post.pageId, postId: post.id, version: version.number }
  const isPicture = Boolean(post.pictures)
  const { list, failed } = usePostPictures(ask, version.pictureCount, isPicture)
  const cover = useVersionCover(ask, version)
  const look = useLookTabs(post.channels)
  const [picture] = phonePictures(ask, list)
  const media = isPicture ? (
    picture && (
      <img
        className="ph-fill ps-story-picture"
        src={picture.address}
        alt={t("The Story's picture")}
        aria-description={picture.says}
        draggable={false}
      />
    )
  ) : (
    <figure className="ph-fill ps-story-video" aria-label={t("The Story's video")}>
      {cover && <img className="pv-picture" src={cover} alt="" draggable={false} />}
      {version.cover && <PostVideoPreview ask={ask} size="big" hovered={false} />}
    </figure>
  )
  return (
    <section className="ps-stack" data-story="" aria-label={t('As it will look')}>
      <div className="ps-look-head">
        <h3 className="vl-title-3">{t('As it will look')}</h3>
        {(picture || version.cover) && (
          <DownloadButton ask={ask} kind={isPicture ? 'pictures' : 'video'} name={post.pipelineName} />
        )}
      </div>
      <LookTabs {...look} />
      <div className="ps-stage" {...(!isPicture && guideTarget('post-sheet.preview'))}>
        {media ? (
          <StoryPhone {...phoneAccount(post, version, look.shown)}>{media}</StoryPhone>
        ) : (
          <p className="vl-muted">{failed ?? t('The Story is being read.')}</p>
        )}
        {stamped && <ApprovedStamp />}
      </div>
      <p className="ps-look-note vl-small vl-muted">{storyNote(post, now)}</p>
    </section>
  )
}

function StoryPhone({
  platform,
  name,
  initials,
  colour,
  children,
}: PhoneAccount & { readonly children: ReactNode }) {
  const app = platform === 'facebook' ? 'facebook' : 'instagram'
  return (
    <PhoneFrame className="pp" unit="var(--ps-unit)" style={{ '--pc': colour }}>
      {children}
      <PhonePiece
        html={PHONE_PIECES.storyScrims + storyTopHtml(app, name, initials) + PHONE_PIECES[`${app}Reply`]}
      />
    </PhoneFrame>
  )
}

function storyNote(post: PostSheet, now: number): string {
  const when = postHasSlot(post.slotAt)
    ? dayAndTime(publishingTime(post), now, localTimeZone())
    : t('never published')
  const ticked = post.channels.filter(({ included }) => included).map(({ platform }) => platform)
  return ticked.length === 0
    ? when
    : t('A Story on {platforms} · {when}', { platforms: platformsNamed(ticked), when })
}

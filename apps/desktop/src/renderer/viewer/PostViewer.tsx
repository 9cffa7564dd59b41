/*
 * Shows one Post of a list full screen and steps to its neighbours. `PostViewer` owns the place in
 * the list, while `ShownPost` reads the Post's sheet and fills the dialog. Until the sheet
 * arrives, or if its read fails, the dialog works from what the Post itself carries; the tabs, the
 * phone header and the pictures need the sheet.
 */
import { t } from '@vellora/records/core/words.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import { useState } from 'react'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { useRead } from '../kit/state/use-read.ts'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { phoneReelHeader } from '../shared/phone/phone-pieces.ts'
import { type FullScreenPost, type OpenPostsRequest, postKey } from '../shared/posts/full-screen-context.ts'
import { postVideoAddress } from '../shared/posts/media-addresses.ts'
import { usePostCover } from '../shared/posts/post-covers.ts'
import { FullScreenPictures } from './FullScreenPictures.tsx'
import { PHONE_UNIT, ViewerDialog } from './ViewerDialog.tsx'
import { ViewerDownload } from './ViewerDownload.tsx'

type PostViewerProps = {
  readonly request: OpenPostsRequest
  /** The element that shows a Post of a list. */
  readonly find: (listId: string, post: FullScreenPost) => HTMLElement | undefined
  readonly onClose: () => void
}

export function PostViewer({ request, find, onClose }: PostViewerProps) {
  const { listId, posts, from } = request
  // `request.at` counts only at mount, so a new request must come with a new key, as the provider
  // gives it.
  const [at, setAt] = useState(request.at)
  // A place outside the list falls back to the first Post, and an empty list shows nothing.
  const post = posts[at] ?? posts[0]
  if (!post) return null

  function step(by: -1 | 1) {
    // Adding the length keeps the remainder from going below zero: with three Posts, one back from
    // 0 is (0 - 1 + 3) % 3 = 2, and one on from 2 is 0.
    const next = (at + by + posts.length) % posts.length
    const shown = posts[next]
    setAt(next)
    // Brings the Post's element into view in its list, as the next render looks it up again for
    // the dialog's `origin`.
    if (shown) find(listId, shown)?.scrollIntoView({ block: 'nearest' })
  }

  return (
    <ShownPost
      post={post}
      origin={find(listId, post) ?? from}
      onStep={posts.length > 1 ? step : undefined}
      onClose={onClose}
    />
  )
}

type ShownPostProps = {
  readonly post: FullScreenPost
  readonly origin: HTMLElement | null | undefined
  readonly onStep: ((by: -1 | 1) => void) | undefined
  readonly onClose: () => void
}

function ShownPost({ post, origin, onStep, onClose }: ShownPostProps) {
  // The video address and the download both use the cover's version, and the sheet's version is
  // looked up by the same number.
  const ask = { pageId: post.pageId, postId: post.id, version: post.cover.version }
  const read = useRead(() => window.vellora.postSheet.read(post.pageId, post.id), postKey(post))
  const sheet = read.phase === 'ready' ? read.value : undefined
  // Before the sheet is read, the format alone decides. Afterwards a `picture` Post whose sheet
  // has no pictures is handled as a video.
  const isPictures = post.format === 'picture' && (!sheet || Boolean(sheet.pictures))
  const cover = usePostCover({ ...post, cover: isPictures ? undefined : post.cover })
  // Kept while stepping, since `ShownPost` is drawn without a key: the next Post opens on the same
  // channel if it includes it, and otherwise on its first tab.
  const [pressed, setPressed] = useState<string>()

  const tabs = sheet?.channels.filter(({ included }) => included) ?? []
  const tab = tabs.find(({ channelId }) => channelId === pressed) ?? tabs[0]
  const version = sheet?.versions.find(({ number }) => number === ask.version)
  // `false` for a video. A picture Post gets an empty phone until both its sheet and the matching
  // version are there.
  const pictures =
    isPictures &&
    (sheet && version ? (
      <FullScreenPictures post={sheet} version={version} tab={tab} />
    ) : (
      <PhoneFrame light unit={PHONE_UNIT} />
    ))

  return (
    <ViewerDialog
      label={sheet?.pipelineName ?? t('A Post')}
      address={postVideoAddress(ask)}
      poster={cover.phase === 'ready' ? cover.picture : undefined}
      wide={(sheet?.format ?? post.format) === 'film'}
      look={tab && version && phoneReelHeader(tab, version)}
      pictures={pictures}
      origin={origin}
      grownFrom={origin?.closest('.pv') ?? origin}
      onStep={onStep}
      onClose={onClose}
    >
      <ViewerDownload ask={ask} kind={isPictures ? 'pictures' : 'video'} name={sheet?.pipelineName} />
      <fieldset className="viewer-tabs" aria-label={t('Show it as on')}>
        {tabs.map(each => (
          <button
            key={each.channelId}
            type="button"
            aria-pressed={each === tab}
            onClick={() => setPressed(each.channelId)}
          >
            <PlatformMark platform={each.platform} decorative />
            {channelLabel(each, tabs)}
          </button>
        ))}
        {read.phase === 'failed' && <p role="alert">{read.message}</p>}
      </fieldset>
    </ViewerDialog>
  )
}

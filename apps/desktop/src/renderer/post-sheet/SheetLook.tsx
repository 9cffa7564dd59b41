import { accessAtLeast } from '@vellora/records/people/page.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import type { PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import { isBeingMade } from '../logic/posts/post-sheet.ts'
import { PictureLook } from './pictures/PictureLook.tsx'
import { StoryLook } from './pictures/StoryLook.tsx'
import { CoverRow } from './SummarySections.tsx'
import type { SheetParts } from './sheet-actions.ts'
import { VersionPreview } from './VersionPreview.tsx'

/** The column that shows the Post itself. */
export function SheetLook({
  sheet: { post, busy },
  actions,
  edits,
  now,
  shown,
}: SheetParts & { readonly shown: PostVersion | undefined }) {
  const { state, format } = post
  const isLatest = shown === post.versions.at(-1)
  const stamped = isLatest && state === 'scheduled' && post.approvedBy !== null
  const editable =
    isLatest && accessAtLeast(post.access, 'editor') && (state === 'needs_approval' || state === 'scheduled')

  function look() {
    const isMade = shown && !isBeingMade(shown)
    if (isMade && format === 'story')
      return <StoryLook post={post} version={shown} stamped={stamped} now={now} />
    if (shown?.pictureCount)
      return (
        <PictureLook
          post={post}
          version={isLatest ? withCaptions(shown, edits.captions) : shown}
          stamped={stamped}
          editable={editable && state === 'needs_approval'}
          actions={actions.pictures}
        />
      )
    return (
      <>
        <VersionPreview post={post} version={shown} stamped={stamped} />
        {shown?.cover && (
          <CoverRow
            cover={shown.cover}
            channels={edits.channels.plan.channels}
            wide={format === 'film'}
            busy={busy}
            onChange={editable ? actions.cover.open : undefined}
          />
        )}
      </>
    )
  }

  return <div className="ps-look">{look()}</div>
}

/** The phone shows a caption as it is being written. */
function withCaptions(version: PostVersion, captions: PlatformTexts): PostVersion {
  return { ...version, editedCaptions: { ...version.editedCaptions, ...captions } }
}

import { entryWords } from '@vellora/records/actions/action-list.ts'
import { PLATFORM_NAMES, type Platform } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { captionsMissingCredit } from '@vellora/records/footage/clip/clip-credit.ts'
import {
  type ApproveRefusal,
  approveRefusalText,
} from '@vellora/records/post-sheet/changes/approval-rules.ts'
import { captionPlatform } from '@vellora/records/posts/captions/caption-rules.ts'
import { CAPTION_KEYS } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import type { Service } from '../base/service-context.ts'
import { tickedPlaces } from '../domain/posts/post-places.ts'
import { pipelineOfPost } from '../domain/posts/post-sheet.ts'
import { nextFreeSlot } from '../domain/posts/post-slots.ts'
import { postStamp } from '../domain/posts/post-stamp.ts'
import { timeCame } from '../domain/posts/post-times.ts'
import { type Post, type PostVersion, versionFiles } from '../domain/posts/posts.ts'
import { type Html, html, paragraph } from '../http/html.ts'

/** Why a press is refused on a Post that still waits for approval. */
const REFUSED_WHILE_WAITING = [
  'edited',
  'version_changed',
  'disconnected',
] as const satisfies readonly ApproveRefusal[]

/** What was made of a Post, and its captions. */
export function madeOnPhone(service: Service, post: Post, version: PostVersion): Html {
  return html`<div data-media="${mediaPath(service, post, version)}"></div>
    <div>${{
      html: captionLines(service, post, version)
        .map(line => line.html)
        .join(''),
    }}</div>`
}

/** The one press that a Post takes, and what the page shows once the press was refused. */
export function approvalOnPhone(service: Service, post: Post, version: PostVersion): Html {
  if (!takesOnePress(service, post, version))
    return paragraph(t('It needs a closer look. Open it in Vellora on your computer.'))
  const refusals = REFUSED_WHILE_WAITING.map(refusal =>
    refusalNote(refusal, approveRefusalText(refusal, post.state)),
  )
  const seen = { version: version.number, seen: postStamp(service, post, version) }
  return html`${{ html: refusals.map(note => note.html).join('') }}<button data-path="/pages/${post.pageId}/posts/${post.id}/approve" data-json="${JSON.stringify(seen)}">${entryWords('approve_post').button}</button>`
}

export function refusalNote(refusal: string, text: string): Html {
  return html`<p data-refusal="${refusal}" role="alert" hidden>${text}</p>`
}

/** It changes with the files alone: the page loads them anew when it does, and stops a video that plays. */
function mediaPath(
  { store }: Service,
  { id: postId, pageId }: Post,
  { number: version }: PostVersion,
): string {
  const filesOf = (kind: 'picture' | 'video') => store.list(versionFiles, { postId, version, kind }, 'number')
  const pictures = filesOf('picture')
  const [list, files] =
    pictures.length > 0 ? (['pictures', pictures] as const) : (['video-link', filesOf('video')] as const)
  const ids = files.map(({ fileId }) => fileId).join()
  return `/pages/${pageId}/posts/${postId}/versions/${version}/${list}?files=${ids}`
}

/** Platforms with the same caption share a line. */
function captionLines({ store }: Service, post: Post, version: PostVersion): readonly Html[] {
  const platforms = new Set(tickedPlaces(store, post.id).map(({ channel }) => channel.platform))
  const byCaption = Map.groupBy(platforms, platform => captionOn(version, platform))
  return [...byCaption]
    .filter(([caption]) => caption !== '')
    .map(([caption, of]) => {
      const names = of.map(platform => PLATFORM_NAMES[platform]).join(', ')
      return html`<section><p><b>${names}</b> <mark>${t('Edited')}</mark></p><p class="caption"><bdi>${caption}</bdi></p></section>`
    })
}

/** YouTube has a title and a description. */
function captionOn(version: PostVersion, platform: Platform): string {
  const keys = CAPTION_KEYS.filter(key => captionPlatform(key) === platform)
  return keys
    .map(key => publishedCaption(version, key))
    .filter(text => text !== '')
    .join('\n\n')
}

/** What the Checks found, a note that no new version answered, a missed time and a Clip without its credit are weighed on the Post's sheet. */
function takesOnePress(service: Service, post: Post, version: PostVersion): boolean {
  const { store } = service
  const { checks, fix, redo, recipeChange, editedCaptions } = version
  if (post.heldBack || fix || redo || recipeChange || checks?.some(({ passed }) => !passed)) return false
  if (tickedPlaces(store, post.id).length === 0) return false
  if (!post.clip) return !timeCame(service, post)
  const isCredited = captionsMissingCredit(editedCaptions, post.clip.credit.creator).length === 0
  return isCredited && nextFreeSlot(service, pipelineOfPost(store, post), post.id) !== undefined
}

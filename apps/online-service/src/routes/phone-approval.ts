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
import { contentStamp } from '../domain/posts/content-stamp.ts'
import { tickedPlaces } from '../domain/posts/post-places.ts'
import { pipelineOfPost } from '../domain/posts/post-sheet.ts'
import { nextFreeSlot } from '../domain/posts/post-slots.ts'
import { timeCame } from '../domain/posts/post-times.ts'
import { latestVersion, type Post, type PostVersion, versionFiles } from '../domain/posts/posts.ts'
import { type Html, html, paragraph } from '../http/html.ts'

/** Why a press is refused on a Post that still waits for approval. */
const SEEN_TOO_LATE = ['edited', 'version_changed'] as const satisfies readonly ApproveRefusal[]

/** A Post that waits for approval, as the Phone page shows it: what was made, its captions and the one press. */
export function approvalOnPhone(service: Service, post: Post): Html {
  const { store } = service
  const version = latestVersion(store, post.id)
  if (!version) return html``
  const { number } = version
  const path = `/pages/${post.pageId}/posts/${post.id}`
  const hasPictures = store.count(versionFiles, { postId: post.id, version: number, kind: 'picture' }) > 0
  const seen = contentStamp(store, version)
  // The page keeps what it has loaded from an address.
  const media = `${path}/versions/${number}/${hasPictures ? 'pictures' : 'video-link'}?seen=${seen}`
  const captions = captionLines(service, post, version).map(line => line.html)
  const press = takesOnePress(service, post, version)
    ? html`<button data-path="${path}/approve" data-json="${JSON.stringify({ version: number, seen })}">${entryWords('approve_post').button}</button>`
    : paragraph(t('It needs a closer look. Open it in Vellora on your computer.'))
  const refusals = SEEN_TOO_LATE.map(refusal => refusalNote(refusal, post).html)
  return html`<div data-media="${media}"></div>${{ html: captions.join('') }}${{ html: refusals.join('') }}${press}`
}

/** The page shows it once a press was refused for it. */
function refusalNote(refusal: ApproveRefusal, { state }: Post): Html {
  return html`<p data-refusal="${refusal}" role="alert" hidden>${approveRefusalText(refusal, state)}</p>`
}

/** Platforms with the same caption share a line. */
function captionLines({ store }: Service, post: Post, version: PostVersion): readonly Html[] {
  const platforms = new Set(tickedPlaces(store, post.id).map(({ channel }) => channel.platform))
  const byCaption = Map.groupBy(platforms, platform => captionOn(version, platform))
  return [...byCaption]
    .filter(([caption]) => caption !== '')
    .map(([caption, of]) => {
      const names = of.map(platform => PLATFORM_NAMES[platform]).join(', ')
      return html`<p><b>${names}</b></p><p class="caption" dir="auto">${caption}</p>`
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

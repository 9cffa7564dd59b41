import { entryWords } from '@vellora/records/actions/action-list.ts'
import { PLATFORM_NAMES, type Platform } from '@vellora/records/channels/channel.ts'
import { loginWorks } from '@vellora/records/channels/channel-login.ts'
import { shortened } from '@vellora/records/core/cut-text.ts'
import { t } from '@vellora/records/core/words.ts'
import { captionsMissingCredit } from '@vellora/records/footage/clip/clip-credit.ts'
import {
  type ApproveRefusal,
  approveRefusalText,
} from '@vellora/records/post-sheet/changes/approval-rules.ts'
import { stampPart } from '@vellora/records/post-sheet/changes/seen-post.ts'
import { captionPlatform } from '@vellora/records/posts/captions/caption-rules.ts'
import { CAPTION_KEYS } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import { platformChoiceLines } from '@vellora/records/posts/platform-choices.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import type { Store } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { picturesOf } from '../../domain/posts/post-choices.ts'
import { tickedPlaces } from '../../domain/posts/post-places.ts'
import { pipelineOfPost } from '../../domain/posts/post-sheet.ts'
import { nextFreeSlot } from '../../domain/posts/post-slots.ts'
import { channelGoesOutAt, goesOutAt, timeCame } from '../../domain/posts/post-times.ts'
import { type Post, type PostVersion, versionFiles } from '../../domain/posts/posts.ts'
import { sentOn } from '../../domain/posts/sent-post.ts'
import { all, type Html, html, paragraph } from '../../http/html.ts'

/** Why a press is refused on a Post that still waits for approval. */
const REFUSED_WHILE_WAITING = [
  'edited',
  'time_came',
  'slot_moved',
  'version_changed',
  'disconnected',
] as const satisfies readonly ApproveRefusal[]

const POST_CHANGED = 'This Post changed while you were looking. Look at it again before you approve.'

/** What was made of a Post, and with what it goes out. `stamp` is the Version's. */
export function madeOnPhone(
  service: Service,
  post: Post,
  version: PostVersion,
  stamp: string,
  timeZone: string,
): Html {
  return html`<div data-media="${mediaPath(service, post, version)}"></div>
    <div>${all([
      watched(html`<b>${t('Pictures')}</b>`, stampPart(stamp, 'pictures'), 'unshown'),
      watched(html`<b>${t('Cover')}</b>`, stampPart(stamp, 'cover'), 'unshown'),
      ...captionLines(service, post, version),
      ...placesLines(service, post, stamp, timeZone),
    ])}</div>`
}

/** A line that the page marks once `key` is another than the person saw. */
export function watched(line: Html, key: string, look = ''): Html {
  return html`<section class="${look}" data-key="${key}"><p>${line} <mark>${t('Edited')}</mark></p></section>`
}

/** The one press that a Post takes, and what the page shows once the press was refused. */
export function approvalOnPhone(service: Service, post: Post, version: PostVersion, stamp: string): Html {
  if (!takesOnePress(service, post, version))
    return paragraph(t('It needs a closer look. Open it in Vellora on your computer.'))
  const refusals = REFUSED_WHILE_WAITING.map(refusal => {
    // Nobody need have changed a Clip whose free Slot went to another.
    const text = post.clip && refusal === 'edited' ? t(POST_CHANGED) : approveRefusalText(refusal, post.state)
    return refusalNote(refusal, text)
  })
  const late = !post.clip && timeCame(service, post)
  const seen = { version: version.number, seen: stamp, late }
  const due = late ? dueOn(service, post) : []
  const approve = (look: string, label: string) =>
    html`<button class="${look}" data-path="/pages/${post.pageId}/posts/${post.id}/approve" data-json="${JSON.stringify(seen)}">${label}</button>`
  const press =
    due.length > 0
      ? html`${lateNote(service, post, due)}<button class="asks">${entryWords('post_now').button}</button>${approve('sure', t('Yes, post it'))}`
      : approve('', entryWords('approve_post').button)
  return html`${all(refusals)}${notDoneNote(version)}${press}`
}

/** What the note that the Version answers also asked for. */
function notDoneNote({ redoNote, extras: { notDone } }: PostVersion): Html | '' {
  if (!redoNote || !notDone) return ''
  const note = t('Redo: "{redoNote}"', { redoNote: shortened(redoNote, 200) })
  return html`<p dir="auto">${note}</p><p><b>${t('Part of this note was not done')}</b></p><p dir="auto">${notDone}</p>`
}

/** The Channels whose time has come. The others keep theirs, which the card names. */
function dueOn({ store, now }: Service, post: Post): readonly string[] {
  return reachedOn(store, post)
    .filter(({ place }) => Date.parse(channelGoesOutAt(post, place)) <= now())
    .map(({ label }) => label)
}

/** Past its time, an approval asks as the agent's card does. */
function lateNote({ store }: Service, post: Post, due: readonly string[]): Html {
  const pipelineName = pipelineOfPost(store, post).name
  const rows = due.map(label => html`<li><b><bdi>${label}</bdi></b></li>`)
  return html`<p>${t(
    'Its time has passed, so this approves "{pipelineName}" and posts it publicly right away, on:',
    { pipelineName },
  )}</p><ul>${all(rows)}</ul>`
}

/** In each card: which refusals it takes, and in which words, depends on its Post. */
export function refusalNote(refusal: string, text: string): Html {
  return html`<p data-refusal="${refusal}" role="alert" hidden>${text}</p>`
}

/** It changes with the files and their order alone: the page loads them anew when it does, and stops a video that plays. */
function mediaPath(
  { store }: Service,
  { id: postId, pageId }: Post,
  { number: version }: PostVersion,
): string {
  const pictures = picturesOf(store, postId, version)
  const videos = () => store.list(versionFiles, { postId, version, kind: 'video' }, 'number')
  const [list, files] =
    pictures.length > 0 ? (['pictures', pictures] as const) : (['video-link', videos()] as const)
  const ids = files.map(({ fileId }) => fileId).join()
  return `/pages/${pageId}/posts/${postId}/versions/${version}/${list}?files=${ids}`
}

/** Where it goes, at which times of their own, and what each platform is told beside the words. */
function placesLines(service: Service, post: Post, stamp: string, timeZone: string): readonly Html[] {
  const { store, now } = service
  const places = reachedOn(store, post)
  const first = goesOutAt(store, post)
  const names = places.map(({ label, place }) => {
    const at = channelGoesOutAt(post, place)
    const hasOwnTime = !post.clip && at !== first
    return html`<bdi>${label}</bdi>${hasOwnTime ? `, ${homeSlotLabel(at, now(), timeZone)}` : ''}`
  })
  const told = places.flatMap(({ label, place }) => {
    const choices = place.story ? null : sentOn(store, post, place)
    return choices ? { label, choices } : []
  })
  const music = told.filter(({ choices }) => choices.withMusic).map(({ label }) => label)
  const line = (name: string, text: Html, key: string) =>
    watched(html`<b><bdi>${name}</bdi></b> ${text}`, key)
  const choices = [
    ...platformChoiceLines(told, pipelineOfPost(store, post).format === 'picture'),
    ...(music.length > 0 ? [{ name: t('Music'), text: music.join(' · ') }] : []),
  ]
  const between = html` · `
  const listed = all(names.flatMap((name, place) => (place > 0 ? [between, name] : [name])))
  return [
    ...(names.length > 0
      ? [line(t('Channels'), listed, stampPart(stamp, 'channels') + stampPart(stamp, 'times'))]
      : []),
    ...choices.map(({ name, text }) => line(name, html`<bdi>${text}</bdi>`, text)),
  ]
}

/** It passes over a Channel whose login has ended. A Story says that it is one. */
function reachedOn(store: Store, post: Post) {
  const isStory = pipelineOfPost(store, post).format === 'story'
  const places = tickedPlaces(store, post.id).filter(({ channel }) => loginWorks(channel.state))
  const channels = places.map(({ channelId, channel: { platform, name } }) => ({ channelId, platform, name }))
  return places.map(place => {
    const { platform, name } = place.channel
    const placement = place.story || isStory ? ({ placement: 'story' } as const) : {}
    return {
      place,
      label: channelLabel({ channelId: place.channelId, platform, name, ...placement }, channels),
    }
  })
}

/** Platforms with the same caption share a line. */
function captionLines({ store }: Service, post: Post, version: PostVersion): readonly Html[] {
  if (pipelineOfPost(store, post).format === 'story') return []
  const platforms = new Set(tickedPlaces(store, post.id).map(({ channel }) => channel.platform))
  const byCaption = Map.groupBy(platforms, platform => captionOn(version, platform))
  return [...byCaption]
    .filter(([caption]) => caption !== '')
    .map(([caption, of]) => {
      const names = of.map(platform => PLATFORM_NAMES[platform]).join(', ')
      return html`<section data-key="${caption}"><p><b>${names}</b> <mark>${t('Edited')}</mark></p><p class="caption" dir="auto">${caption}</p></section>`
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
  if (reachedOn(store, post).length === 0) return false
  if (!post.clip) return true
  const isCredited = captionsMissingCredit(editedCaptions, post.clip.credit.creator).length === 0
  return isCredited && nextFreeSlot(service, pipelineOfPost(store, post), post.id) !== undefined
}

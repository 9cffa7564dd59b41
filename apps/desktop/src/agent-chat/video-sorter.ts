/*
 * Sorts newly dropped videos into footage or a liked example, and returns what the chat should do
 * next: nothing, ask, say a text itself, or go on to the agent. The words around the drop and any
 * earlier pick decide the role; then the videos are either kept in the store or filed through the
 * port and dropped from it. The given messages are never changed in place: each outcome that
 * alters them carries a new list, which the caller has to use from then on. Filing a video that
 * was already kept as the liked one is a separate entry that skips the decision.
 */
import type { AgentMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import { type Language, spokenIn, t } from '@vellora/records/core/words.ts'
import type { PlanRound } from '@vellora/records/planning/agent-plan.ts'
import {
  type DroppedVideo,
  referenceVideoOf,
  referenceVideoRefusal,
  type VideosToSort,
  videoQuestion,
  videosToSort,
} from '@vellora/records/planning/reference/reference-video.ts'
import { decideVideoRole, type VideoWords } from '@vellora/records/planning/reference/video-words.ts'
import type { FiledFootage, VideoPort } from './chat-deps.ts'

export type Sorting = {
  /** The last one is the person's new message. */
  readonly messages: readonly AgentMessage[]
  readonly pageId: string
  readonly port: Pick<VideoPort, 'says' | 'fileFootage'> & {
    readonly store: Pick<VideoPort['store'], 'discard' | 'keep' | 'sourceOf'>
  }
  /**
   * Handed on to `fileFootage` only; the steps in the store do not look at it.
   */
  readonly signal: AbortSignal
  readonly language?: Language
}

export type SortedVideos =
  | { readonly kind: 'none' }
  | { readonly kind: 'ask'; readonly round: PlanRound }
  /** Vellora answers `text` itself, without the agent. */
  | { readonly kind: 'say'; readonly messages: readonly AgentMessage[]; readonly text: string }
  | {
      readonly kind: 'go'
      readonly messages: readonly AgentMessage[]
      /**
       * True when at least one file was filed, false when filing brought none, and absent when the
       * video was kept as the liked one.
       */
      readonly isFiled?: boolean
      /** Names the videos that did not reach the Library, and why. */
      readonly notFiled?: string
    }

const NOTHING_SAID: VideoWords = { current: 'neither', previous: 'neither' }

/** Decides whether newly dropped videos are footage for the Library, or the one video that the Posts are to look like. */
export async function sortVideos(sorting: Sorting): Promise<SortedVideos> {
  const { messages, port, language = 'en' } = sorting
  const batch = videosToSort(messages)
  if (!batch) return { kind: 'none' }
  const role = decideVideoRole({ ...batch, says: await wordsOf(batch, port) })
  if (role === 'ask')
    return { kind: 'ask', round: spokenIn(language, () => videoQuestion(batch.videos.length)) }
  // Both branches take the same arguments, so only the function is chosen here. Any role other
  // than `ask` and `reference` is filed as footage.
  return (role === 'reference' ? keepAsLiked : fileAsFootage)(sorting, batch.videos)
}

/** Files the video that the Posts were to look like, with the last message. */
export async function fileLikedVideo(sorting: Sorting): Promise<SortedVideos> {
  const { messages, pageId, port, signal } = sorting
  const liked = referenceVideoOf(messages)
  const path = liked && (await port.store.sourceOf(liked.id))
  // The empty list leaves every video in the messages; only the text about the loss is returned.
  if (!liked || path === undefined) return lost(sorting, [])
  // Its copy stays: a Pipeline may have been made after it.
  const footage = await port.fileFootage(pageId, [path], signal)
  return withFiled(usedInPosts(messages, [liked], footage), messages.length - 1, footage)
}

async function wordsOf({ asked, pick, current, previous }: VideosToSort, port: Sorting['port']) {
  // An explicit pick settles the role, so the words are not sent for judging. Without a `says`
  // port there is nobody to judge them.
  if (pick || !port.says) return NOTHING_SAID
  // Once the question has been asked, the previous words are left out. A failed judgement counts
  // as nothing said, so it cannot fail the sorting.
  return port.says({ current, previous: asked ? '' : previous }).catch(() => NOTHING_SAID)
}

async function keepAsLiked(sorting: Sorting, videos: readonly DroppedVideo[]): Promise<SortedVideos> {
  const { messages, port, language = 'en' } = sorting
  const haveReference = referenceVideoOf(messages) !== undefined
  const refusal = spokenIn(language, () => referenceVideoRefusal({ videos, haveReference }))
  if (refusal !== undefined) {
    // The stored copies and their entries in the messages go together, so that no message points
    // at a discarded id.
    await discard(port, videos)
    return { kind: 'say', messages: withoutVideos(messages, videos), text: refusal }
  }
  const [liked] = videos
  // Only the first video is kept. If the store no longer has it to keep, the whole batch leaves
  // the messages.
  if (!liked || !(await port.store.keep(liked.id))) return lost(sorting, videos)
  // The liked video is found by identity, so the batch must hold the same objects as the messages,
  // not copies of them.
  return {
    kind: 'go',
    messages: withVideos(messages, video =>
      video === liked ? { ...video, role: 'reference', isFootage: false } : video,
    ),
  }
}

async function fileAsFootage(sorting: Sorting, videos: readonly DroppedVideo[]): Promise<SortedVideos> {
  const { messages, pageId, port, signal } = sorting
  const paths = await Promise.all(videos.map(({ id }) => port.store.sourceOf(id)))
  // All or nothing: if one of three videos has no source, none of the three is filed.
  if (!paths.every(path => path !== undefined)) return lost(sorting, videos)
  const footage = await port.fileFootage(pageId, paths, signal)
  // Must follow the filing, which works from the paths the store gave. Videos that could not be
  // filed are discarded too.
  await discard(port, videos)
  // Looked up in the original messages, by identity, before the videos are taken out. The index
  // stays right because the later steps map the list without changing its length.
  const carrier = messages.findIndex(
    message => message.role === 'person' && message.videos?.some(video => videos.includes(video)),
  )
  return withFiled(withoutVideos(usedInPosts(messages, videos, footage), videos), carrier, footage)
}

/** The same video may have come again, under another id. */
function usedInPosts(
  messages: readonly AgentMessage[],
  videos: readonly DroppedVideo[],
  { notFiled }: FiledFootage,
): readonly AgentMessage[] {
  // Refused files are known by name only, so two videos sharing a name are both left out when one
  // is refused.
  const used = videos.filter(({ name }) => !notFiled.some(file => file.name === name))
  // Ids cannot match for a repeated drop, so name and duration stand in for them. Only a video
  // already marked as the reference is flagged as footage.
  const isUsed = ({ role, name, durationSec }: DroppedVideo) =>
    role === 'reference' && used.some(video => video.name === name && video.durationSec === durationSec)
  return withVideos(messages, video => (isUsed(video) ? { ...video, isFootage: true } : video))
}

function withVideos(
  messages: readonly AgentMessage[],
  changed: (video: DroppedVideo) => DroppedVideo,
): readonly AgentMessage[] {
  return messages.map(message =>
    message.role === 'person' && message.videos
      ? { ...message, videos: message.videos.map(changed) }
      : message,
  )
}

/**
 * Adds the filed files after those the carrier message already has. A carrier of -1 matches no
 * message, so the files are then attached nowhere. Two refusals become two "name: problem"
 * paragraphs with an empty line between them.
 */
function withFiled(
  messages: readonly AgentMessage[],
  carrier: number,
  { filed, notFiled }: FiledFootage,
): SortedVideos {
  return {
    kind: 'go',
    messages: messages.map((message, place) =>
      place === carrier && message.role === 'person'
        ? { ...message, files: [...(message.files ?? []), ...filed] }
        : message,
    ),
    isFiled: filed.length > 0,
    ...(notFiled.length > 0 && {
      notFiled: notFiled.map(({ name, problem }) => `${name}: ${problem}`).join('\n\n'),
    }),
  }
}

function lost({ messages, language = 'en' }: Sorting, videos: readonly DroppedVideo[]): SortedVideos {
  const text = spokenIn(language, () => t('Vellora could not find that video any more. Drop it here again.'))
  return { kind: 'say', messages: withoutVideos(messages, videos), text }
}

async function discard({ store }: Sorting['port'], videos: readonly DroppedVideo[]): Promise<void> {
  // Waits for every discard and ignores failures, so a copy that cannot be removed does not stop
  // the turn.
  await Promise.allSettled(videos.map(({ id }) => store.discard(id)))
}

function withoutVideos(
  messages: readonly AgentMessage[],
  gone: readonly DroppedVideo[],
): readonly AgentMessage[] {
  return messages.map(message => {
    if (message.role !== 'person' || !message.videos) return message
    const { videos, ...rest } = message
    const left = videos.filter(video => !gone.includes(video))
    // When no video is left, the `videos` key is removed altogether instead of staying as an empty
    // list.
    return left.length > 0 ? { ...rest, videos: left } : rest
  })
}

import type { DroppedVideoAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { isAbsent, isText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { spokenIn } from '@vellora/records/core/words.ts'
import { translated as translatedProblem } from '@vellora/records/making/failure-words.ts'
import {
  DROPPED_VIDEOS_MAX,
  type DroppedVideo,
  readDroppedVideos,
} from '@vellora/records/planning/reference/reference-video.ts'
import { type ChatShared, refused } from './chat-state.ts'

/** Takes in a video that was dropped into a planning chat, where it lies. */
export async function holdVideo(
  { deps, language, translated, logged }: ChatShared,
  path: unknown,
): Promise<DroppedVideoAnswer> {
  if (!deps.videos) return refused(translated('This build of Vellora cannot take a video you like.'))
  if (!isText(path) || path.includes('\0'))
    return refused(translated('Vellora could not tell which file was dropped.'))
  const stored = await deps.videos.store.hold(path).catch(logged('Could not take in a dropped video: '))
  if (!stored) return refused(translated('Vellora could not take in that video. Try dropping it again.'))
  if (stored.ok) return { ok: true, video: stored.video }
  return refused(spokenIn(language, () => translatedProblem(stored.problem)))
}

/** Forgets dropped videos that were taken out of the message again. */
export async function letGoOfVideos({ deps, logged }: ChatShared, typed: unknown): Promise<void> {
  for (const id of videoIdsOf(typed) ?? []) {
    await deps.videos?.store.discard(id).catch(logged('Could not let go of a dropped video: '))
  }
}

/** The dropped videos that a message names; `undefined` unless each is still stored. */
export async function droppedVideosOf(
  { deps }: ChatShared,
  typed: unknown,
): Promise<readonly DroppedVideo[] | undefined> {
  const ids = videoIdsOf(typed)
  if (!ids) return undefined
  const stored = await Promise.all(ids.map(id => deps.videos?.store.held(id).catch(() => undefined)))
  const videos = readDroppedVideos(stored)
  return videos.length === ids.length ? videos : undefined
}

function videoIdsOf(typed: unknown): readonly string[] | undefined {
  if (isAbsent(typed)) return []
  const isList = Array.isArray(typed) && typed.length <= DROPPED_VIDEOS_MAX && typed.every(isRecordId)
  return isList ? [...new Set(typed)] : undefined
}

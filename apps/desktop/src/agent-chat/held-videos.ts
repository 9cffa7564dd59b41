import type { HeldVideoAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { isAbsent, isText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import {
  DROPPED_VIDEOS_MAX,
  type DroppedVideo,
  readDroppedVideos,
} from '@vellora/records/planning/reference/reference-video.ts'
import { type ChatShared, refused } from './chat-state.ts'

/** Takes in a video that was dropped into a planning chat, where it lies. */
export async function holdVideo({ deps, say, logged }: ChatShared, path: unknown): Promise<HeldVideoAnswer> {
  if (!deps.videos) return refused(say('This build of Vellora cannot take a video you like.'))
  if (!isText(path) || path.includes('\0'))
    return refused(say('Vellora could not tell which file was dropped.'))
  const held = await deps.videos.store.hold(path).catch(logged('Could not take in a dropped video: '))
  if (!held) return refused(say('Vellora could not take in that video. Try dropping it again.'))
  return held.ok ? { ok: true, video: held.video } : refused(say(held.problem))
}

export async function letGoOfVideos({ deps, logged }: ChatShared, typed: unknown): Promise<void> {
  for (const id of videoIdsOf(typed) ?? []) {
    await deps.videos?.store.discard(id).catch(logged('Could not let go of a dropped video: '))
  }
}

/** The held videos that a message names; `undefined` unless every one is held. */
export async function heldVideosOf(
  { deps }: ChatShared,
  typed: unknown,
): Promise<readonly DroppedVideo[] | undefined> {
  const ids = videoIdsOf(typed)
  if (!ids) return undefined
  const held = await Promise.all(ids.map(id => deps.videos?.store.held(id).catch(() => undefined)))
  const videos = readDroppedVideos(held)
  return videos.length === ids.length ? videos : undefined
}

function videoIdsOf(typed: unknown): readonly string[] | undefined {
  if (isAbsent(typed)) return []
  const isList = Array.isArray(typed) && typed.length <= DROPPED_VIDEOS_MAX && typed.every(isRecordId)
  return isList ? [...new Set(typed)] : undefined
}

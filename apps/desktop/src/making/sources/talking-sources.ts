import { join } from 'node:path'
import type { TalkingSnap } from '@vellora/records/footage/talking/talking-snap.ts'
import { pickTalkingClip, talkingClipsOf } from '@vellora/records/library/talking-clips.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import {
  fetchAssets,
  forStep,
  type MaterialDeps,
  type MaterialFile,
  readMaterial,
} from './library-material.ts'
import { type TakenClips, takenClipsRecord } from './taken-clips.ts'

export const TALKING_CLIPS_FOLDER = 'Talking clips'
export const MORE_CLIPS_NEEDED =
  'Every clip this Pipeline has was made into a Post. Add more clips of you talking to the camera, and Vellora makes the next Post from the first one you add.'
export const SNAP_SOURCE_UNKNOWN =
  "This part's video is not on this computer. It is another part of a video made into a Post on another computer, or this computer lost its record of it: make it on the computer that made the first Post."
const NO_OTHER_CLIP = 'This Pipeline has no other clip left. Add more clips of you talking to the camera.'
const NO_OTHER_PART = 'This Post is made from another part of that clip, so no other clip can take its place.'
const NO_CLIPS =
  'This Pipeline has no clips yet. Add clips of you talking to the camera to its Folder, and Vellora makes a Post from each.'

export type TalkingSourcesDeps = MaterialDeps & {
  /** The application's data folder. */
  readonly folder: string
  readonly postId: string
  /** There for a Post made from another part of another Post's clip. */
  readonly snap?: Pick<TalkingSnap, 'sourcePostId'> | undefined
  /** Of a test Post, which never goes out, so that its clip is still there for one that does. */
  readonly isTest?: boolean
  readonly now?: () => number
}

export type TalkingClip = MaterialFile & { readonly clipId: string }

/**
 * Brings the clip that a Post is made from. Each Post of a Pipeline gets one of its own, and keeps it, unless it is
 * among those that turned out to be of no use.
 */
export function talkingSources(
  deps: TalkingSourcesDeps,
): (signal?: AbortSignal, passedOver?: readonly string[]) => Promise<TalkingClip> {
  const { folder, pageId, pipelineId, postId, snap, isTest = false, now = Date.now } = deps
  const record = takenClipsRecord(join(folder, TALKING_CLIPS_FOLDER), pageId, pipelineId)

  async function nextClip(taken: TakenClips, passedOver: readonly string[]): Promise<string> {
    const { library, links } = await readMaterial(deps)
    const clips = talkingClipsOf(library, links).map(({ id }) => id)
    if (clips.length === 0) throw new PermanentStepFailure(NO_CLIPS)
    const made = Object.fromEntries(
      [...taken].flatMap(([post, clip]) => (clip.isTest && post !== postId ? [] : [[post, clip.clipId]])),
    )
    const usable = clips.filter(id => !passedOver.includes(id))
    const clipId = pickTalkingClip(usable, made, postId)
    if (clipId === undefined) {
      throw new PermanentStepFailure(passedOver.length > 0 ? NO_OTHER_CLIP : MORE_CLIPS_NEEDED)
    }
    return clipId
  }

  function snappedClip(taken: TakenClips, sourcePostId: string): string {
    const source = taken.get(sourcePostId)
    if (!source) throw new PermanentStepFailure(SNAP_SOURCE_UNKNOWN)
    return source.clipId
  }

  return (signal, passedOver = []) =>
    forStep(async () => {
      if (snap && passedOver.length > 0) throw new PermanentStepFailure(NO_OTHER_PART)
      const taken = await record.read()
      const clipId = snap ? snappedClip(taken, snap.sourcePostId) : await nextClip(taken, passedOver)
      const before = taken.get(postId)
      if (before?.clipId !== clipId || before.isTest !== isTest) {
        const at = new Date(now()).toISOString()
        await record.write(new Map([...taken, [postId, { clipId, at, isTest }]]))
      }
      const [clip] = await fetchAssets(deps, [{ id: clipId }], signal)
      if (!clip) throw new LibraryCacheError('The clip is no longer in the Library.', true)
      return { clipId, name: clip.asset.name, file: clip.file }
    })
}

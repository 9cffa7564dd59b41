import type { Platform } from '@vellora/records/channels/channel.ts'
import { typedCaptionsKept } from '@vellora/records/checks/words/typed-captions.ts'
import { versionCaptions } from '@vellora/records/checks/words/version-words.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { isStartFromScratchNote } from '@vellora/records/making/redo/redo-note.ts'
import type { TrialMadeFile } from '@vellora/records/post-sheet/trial-made-files.ts'
import {
  checkHeldToSchedule,
  checkScheduledFinish,
  finishedStateOf,
  type VersionFacts,
} from '@vellora/records/post-sheet/upload-finish.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import type { Store } from '../../base/database.ts'
import { refuse } from '../../base/refusal.ts'
import type { Service } from '../../base/service-context.ts'
import { stopIfInTrouble } from '../autopilot.ts'
import { channels } from '../channels.ts'
import { type Pipeline, pipelines } from '../pipelines.ts'
import { turnOnIfPromised } from './going-live.ts'
import { setVersionFile } from './post-files.ts'
import { movePost } from './post-moves.ts'
import { nextFreeSlot, takeSlot } from './post-slots.ts'
import { timingOf } from './post-times.ts'
import {
  latestVersion,
  type Post,
  type PostVersion,
  postChannels,
  posts,
  postVersions,
  versionFiles,
  versionInMaking,
} from './posts.ts'
import { costInAll } from './spent-so-far.ts'

/** Adds what was made of a Post and sends the Post where it goes from here: to a person, or on to its time. */
export function addVersion(
  service: Service,
  post: Post,
  facts: VersionFacts,
  { cover, reel }: Pick<PostVersion, 'cover' | 'reel'>,
): Post {
  const { store } = service
  const { lengthSeconds, checks, words, fix, redoNote, cover: _, ...extras } = facts
  const ticked = tickedPlatforms(store, post.id)
  const isByHand = post.autonomy === 'manual'
  const next = post.trial ? 'needs_approval' : finishedStateOf(post.autonomy)
  const before = latestVersion(store, post.id)
  if (next === 'scheduled') {
    const checked = checkScheduledFinish({ autonomy: post.autonomy, ticked, youtubeTitle: words.title })
    if (!checked.ok) refuse(409, checked.rule, { state: post.state })
  }
  store.insert(postVersions, {
    ...newVersion(service, post),
    lengthSeconds,
    redoNote,
    words,
    captions: versionCaptions(ticked, words, { typed: isByHand }),
    editedCaptions: before ? typedCaptionsKept(before, words) : {},
    checks,
    fix,
    cover: cover && keptCover(service, post.id, before, cover),
    reel,
    extras: { ...extras, ...((before || post.paidBefore) && costInAll(store, post, extras)) },
  })
  store.change(posts, { id: post.id }, { paidBefore: null })
  if (post.trial) return trialIsMade(service, post)
  if (next === 'scheduled') return movePost(service, post, 'scheduled')
  // What is finished after Autopilot was switched off waits for a person like any other Post.
  const pipeline = store.find(pipelines, { id: post.pipelineId, autonomy: 'autopilot' })
  if (!pipeline || post.autonomy !== 'autopilot' || post.state !== 'creating')
    return movePost(service, post, 'needs_approval')
  const note = whyHeldBack(facts, ticked)
  if (note === undefined)
    return post.clip ? intoFreeSlot(service, post, pipeline) : movePost(service, post, 'scheduled')
  const waiting = movePost(service, post, 'needs_approval', { heldBack: { note } })
  stopIfInTrouble(service, pipeline)
  return waiting
}

/** A person's own picture stays the cover, but for a Post that they had made from scratch. */
function keptCover(
  service: Service,
  postId: string,
  before: PostVersion | undefined,
  made: SheetCover,
): SheetCover {
  const isAllNew = isStartFromScratchNote(before?.redo?.note ?? '')
  const own = before?.cover?.source === 'upload' && !isAllNew ? before : undefined
  const file = own && service.store.find(versionFiles, { postId, version: own.number, kind: 'cover' })
  if (!own?.cover || !file) return made
  const version = versionInMaking(service.store, postId)
  setVersionFile(service, { postId, version, kind: 'cover', number: file.number }, file.fileId)
  return { ...own.cover, frames: made.frames }
}

function intoFreeSlot(service: Service, post: Post, pipeline: Pipeline): Post {
  const free = pipeline.state === 'live' ? nextFreeSlot(service, pipeline, post.id) : undefined
  if (!free) return movePost(service, post, 'needs_approval')
  const { publishAt, channels: own } = timingOf(service.store, post)
  const isTimed = publishAt !== null || own.some(channel => channel.publishAt !== null)
  return movePost(service, post, 'scheduled', isTimed ? { slotAt: free.at } : takeSlot(service, post, free))
}

/** A test Post whose Recipe uploads nothing leaves files in place of a video. */
export function addTrialVersion(
  service: Service,
  post: Post,
  madeFiles: readonly TrialMadeFile[],
  spent: SpentByTool,
): Post {
  const { store } = service
  const isKnown = !latestVersion(store, post.id) && !post.paidBefore
  const extras = isKnown ? { spent } : costInAll(store, post, { spent })
  store.insert(postVersions, { ...newVersion(service, post), madeFiles, extras })
  store.change(posts, { id: post.id }, { paidBefore: null })
  return trialIsMade(service, post)
}

function trialIsMade(service: Service, post: Post): Post {
  const { store, live } = service
  if (store.change(pipelines, { id: post.pipelineId, state: 'draft' }, { state: 'trial' }) > 0) {
    live.changed(post.pageId, 'pipelines')
  }
  const made = movePost(service, post, 'needs_approval')
  turnOnIfPromised(service, post.pipelineId)
  return made
}

/** A Version as the Post sheet lists it. */
type ListedVersion = PostVersion & {
  /** What it was sent back for, when nobody is making that. */
  readonly openNote?: string
}

/** A Post's Versions, and last the one that a Redo is making. That one is not stored until it is handed in. */
export function listedVersions(service: Service, post: Post): readonly ListedVersion[] {
  const stored = service.store.list(postVersions, { postId: post.id }, 'number')
  const sentBack = stored.at(-1)
  const work = post.making?.work
  if (!sentBack?.redo) return stored
  const { redo } = sentBack
  const before = stored.slice(0, -1)
  const made = { ...sentBack, redo: null }
  if (work?.kind !== 'redo' || work.redoId !== redo.id) return [...before, { ...made, openNote: redo.note }]
  const inMaking = { ...newVersion(service, post), redo, redoNote: redo.note }
  return [...before, made, { ...inMaking, createdAt: redo.at }]
}

function newVersion({ store, now }: Service, post: Post): PostVersion {
  const work = post.making?.work
  return {
    postId: post.id,
    number: versionInMaking(store, post.id),
    makerId: post.makerId,
    createdAt: new Date(now()).toISOString(),
    lengthSeconds: null,
    redoId: work?.kind === 'redo' ? work.redoId : null,
    redoNote: null,
    words: null,
    captions: {},
    editedCaptions: {},
    checks: null,
    fix: null,
    redo: null,
    recipeChange: null,
    cover: null,
    madeFiles: null,
    reel: null,
    extras: {},
  }
}

function tickedPlatforms(store: Store, postId: string): readonly Platform[] {
  const ticked = store.list(postChannels, { postId, included: true, story: false })
  return ticked.flatMap(({ channelId }) => store.find(channels, { id: channelId })?.platform ?? [])
}

/** `undefined` when Autopilot lets a Post go out by itself. */
function whyHeldBack(
  { checks, words }: VersionFacts,
  ticked: readonly Platform[],
): string | null | undefined {
  const failed = checks.find(({ passed }) => !passed)
  if (failed) return failed.reason
  return checkHeldToSchedule({ ticked, youtubeTitle: words.title }).ok ? undefined : null
}

import { createHash } from 'node:crypto'
import type { Platform } from '@vellora/records/channels/channel.ts'
import { parseChecksReport } from '@vellora/records/checks/checks-report.ts'
import { readVersionWords, versionCaptions } from '@vellora/records/checks/words/version-words.ts'
import { fieldsOf, isString, valueRead } from '@vellora/records/core/parsed.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { manualRunOf } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualFinishCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { stampOf } from '@vellora/records/post-sheet/changes/seen-post.ts'
import {
  checkScheduledFinish,
  finishRefusalText,
  type SeenPlan,
} from '@vellora/records/post-sheet/upload-finish.ts'
import { platformChoiceLines } from '@vellora/records/posts/platform-choices.ts'
import { channelLabel, loginEnded } from '@vellora/records/posts/post-channels.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { tryReadJson } from '../files/json-file.ts'
import type { ManualMakingSource } from './manual-making-source.ts'
import {
  type ChannelsLook,
  type FinishFacts,
  type OpenPost,
  type PostChannel,
  pathIn,
  wordsFor,
} from './open-post.ts'

export const NO_UPLOAD =
  "This Pipeline's Recipe has no Upload step, so Vellora has nothing to send. Add one in the Recipe, then schedule the Post."

export type ChannelsDeps = {
  readonly channels: (pageId: string, postId: string) => Promise<readonly PostChannel[]>
  readonly source: Pick<ManualMakingSource, 'read'>
}

export function finishCardOf(post: OpenPost): ManualFinishCard | null {
  const { view, channels: look, finishFacts } = post
  if (view.next.kind !== 'finish') return null
  const ticked = tickedIn(look)
  const platforms = platformsOf(ticked)
  return {
    reading: !look || look.kind === 'reading',
    get unread() {
      return look?.kind === 'unread' ? translated(look.message) : null
    },
    channels: reachedIn(ticked).map(({ platform, name, at }) => ({ platform, name, at })),
    aiMadeLabel: aiMadeLabelOf(post, ticked),
    get labels() {
      return labelLines(post, reachedIn(ticked))
    },
    words: platforms.map(platform => ({ platform, text: wordsOn(platform, finishFacts) })),
    blocked: whyBlocked(post, platforms),
    failedChecks: finishFacts?.failedChecks ?? [],
    stamp: planStampOf(post),
  }
}

/** Reads what the Upload step names among its inputs; a Reel's and a picture Post's name them alike. */
export async function finishFactsOf(post: OpenPost): Promise<FinishFacts> {
  const inputs = fieldsOf(uploadStepOf(post)?.settings.inputs)
  const reads = uploadStepOf(post)?.reads ?? []
  const read = (path: unknown) =>
    isString(path) && reads.includes(path) ? tryReadJson(pathIn(post, path)) : undefined
  const checks = valueRead(parseChecksReport(await read(inputs.report)))?.checks ?? []
  return {
    words: valueRead(readVersionWords(await read(inputs.words))) ?? null,
    failedChecks: checks.filter(({ passed }) => !passed).map(({ name }) => name),
  }
}

export async function finishedOf(post: OpenPost): Promise<OpenPost['finished']> {
  const upload = uploadStepOf(post)
  const { state } = fieldsOf(upload && (await tryReadJson(pathIn(post, upload.writes))))
  return isString(state) ? { state } : null
}

/** Runs beside the keeper's turns; of two looks the newer one wins. */
export async function lookAtChannels(post: OpenPost, deps: ChannelsDeps): Promise<void> {
  const reading = { kind: 'reading' } as const
  post.channels = reading
  const look = await readChannels(post, deps)
  if (post.channels !== reading) return
  post.channels = look
  post.platforms = platformsOf(tickedIn(look))
}

/** For the words that are shown before the finish, which looks at the Channels itself. */
export async function lookWhereItGoes(post: OpenPost, deps: ChannelsDeps): Promise<void> {
  post.platforms = []
  post.platforms = platformsOf(tickedIn(await readChannels(post, deps)))
}

/**
 * Reads when and where the Post goes out, which others may change while it is made. Throws why it can't be made any
 * more.
 */
export async function readPlan(post: OpenPost, deps: ChannelsDeps): Promise<void> {
  const { pageId, postId } = post.opened.post
  const opened = await deps.source.read(postId)
  const channels = await deps.channels(pageId, postId)
  // The steps on the screen are those of the job that it was opened with.
  post.opened = { ...opened, post: post.opened.post }
  post.channels = { kind: 'read', channels }
  post.platforms = platformsOf(tickedIn(post.channels))
  post.ended = undefined
}

/** As a Version's stamp, but only of what others may change while the Post is made. */
export function planStampOf({ opened, channels }: OpenPost): string {
  const named = (of: readonly PostChannel[]) => of.map(({ platform, name }) => [platform, name])
  const ticked = tickedIn(channels)
  return stampOf({
    ...{ captions: '', pictures: '', cover: '', choices: '', music: '' },
    times: hash([opened.goesOutAt, ...new Set(ticked.map(({ at }) => at))]),
    channels: hash([named(ticked), named(reachedIn(ticked))]),
  })
}

/** What the online service holds the Post to when it is handed in. */
export function seenPlanOf({ channels }: OpenPost): SeenPlan {
  return Object.fromEntries(tickedIn(channels).map(({ channelId, at }) => [channelId, at]))
}

function hash(value: unknown): string {
  return createHash('sha256').update(JSON.stringify(value)).digest('hex')
}

export async function readChannels(
  { opened: { post } }: OpenPost,
  { channels }: ChannelsDeps,
): Promise<ChannelsLook> {
  try {
    return { kind: 'read', channels: await channels(post.pageId, post.postId) }
  } catch (error) {
    return { kind: 'unread', message: wordsFor(error, "read the Post's Channels") }
  }
}

export function uploadStepOf({ lane }: OpenPost): Step | undefined {
  return lane.recipe.steps.find(step => manualRunOf(step) === 'finish')
}

function tickedIn(look: ChannelsLook | undefined): readonly PostChannel[] {
  return look?.kind === 'read' ? look.channels.filter(({ included }) => included) : []
}

/** The Post passes over a Channel that is disconnected, unless somebody connects it in time. */
function reachedIn(ticked: readonly PostChannel[]): readonly PostChannel[] {
  return ticked.filter(channel => !loginEnded(channel))
}

function platformsOf(channels: readonly PostChannel[]): readonly Platform[] {
  return [...new Set(channels.map(({ platform }) => platform))]
}

function whyBlocked(post: OpenPost, ticked: readonly Platform[]): string | null {
  if (!uploadStepOf(post)) return NO_UPLOAD
  if (post.channels?.kind !== 'read') return null
  const youtubeTitle = post.finishFacts?.words?.title ?? ''
  const check = checkScheduledFinish({ autonomy: 'manual', ticked, youtubeTitle })
  return check.ok ? null : finishRefusalText(check.rule)
}

/** As the Pipeline has it until the Maker says otherwise. */
function aiMadeLabelOf({ record: { uploaded } }: OpenPost, ticked: readonly PostChannel[]): boolean | null {
  const labelled = ticked.flatMap(({ choices }) => choices?.aiMadeLabel ?? [])
  return uploaded && labelled.length > 0 ? (uploaded.aiMadeLabel ?? labelled.includes(true)) : null
}

function labelLines(post: OpenPost, channels: readonly PostChannel[]): ManualFinishCard['labels'] {
  const own = post.record.uploaded?.aiMadeLabel
  const places = channels.map(channel => {
    const { aiMadeLabel, madeForKids } = channel.choices ?? {}
    const choices = { aiMadeLabel: aiMadeLabel === undefined ? undefined : (own ?? aiMadeLabel), madeForKids }
    return { label: channelLabel(channel, channels), choices }
  })
  return platformChoiceLines(places, false)
}

function wordsOn(platform: Platform, facts: FinishFacts | undefined): string {
  if (!facts?.words) return ''
  const captions = versionCaptions([platform], facts.words, { typed: true })
  if (platform !== 'youtube') return captions[platform] ?? ''
  return [captions.youtube, captions.youtube_description].filter(Boolean).join('\n\n')
}

import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { sentences } from '@vellora/records/core/sentence.ts'
import {
  coverFrameTimes,
  coverPickPrompt,
  coverPickSchema,
  readCoverPick,
} from '@vellora/records/posts/cover/cover-pick.ts'
import type { CoverFacts } from '@vellora/records/posts/cover/post-cover.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { messageOf } from '../../base/error-message.ts'
import { WordedError } from '../../base/worded-error.ts'
import { remove } from '../../files/move-and-remove.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { FRAMES_FOLDER, makeSheet, sheetTile, takeFrames } from './cover-frames.ts'
import { readCoverMoment } from './cover-moment.ts'

const COVER_FOLDER = 'cover'
const COVER_ANSWER_FILE = 'cover-pick.json'

export type CoverTools = {
  readonly ffmpeg: FfmpegPrograms
  readonly ai: StepExecutor
  readonly account: AiAccount
}

export type CoverWork = {
  readonly deps: CoverTools
  /** The upload step and its context. */
  readonly step: Step
  readonly context: StepContext
  readonly video: string
  readonly lengthSeconds: number | null
  readonly renderCover: string
}

export type CoverFrame = { readonly ms: number; readonly file: string }

type FramesPlace = {
  readonly ffmpeg: FfmpegPrograms
  readonly video: string
  readonly folder: string
  readonly signal: AbortSignal
}

/** The picture that a Post goes out with, and the frames that it was picked from. */
export type PickedCover = {
  readonly file: string
  readonly ms: number | null
  readonly frames: readonly CoverFrame[]
  readonly source: CoverFacts['source']
}

/**
 * Has the AI pick a Post's cover from frames of its video. Whatever goes wrong, the render's own cover stays, with a
 * note that says why; only a stop is thrown.
 */
export async function pickCover(work: CoverWork): Promise<PickedCover> {
  const { deps, context, video, lengthSeconds, renderCover } = work
  const { signal } = context
  const renderMs = await readCoverMoment(renderCover)
  const asRendered: PickedCover = { file: renderCover, ms: renderMs ?? null, frames: [], source: 'render' }
  const times = lengthSeconds === null ? [] : coverFrameTimes({ lengthSeconds, renderMs })
  if (times.length === 0) return asRendered

  async function keepRenders(cover: PickedCover, why: string): Promise<PickedCover> {
    signal.throwIfAborted()
    await context.recordNote(
      `The cover was not picked by the agent (${why}), so the video's default cover is used.`,
    )
    return cover
  }

  const folder = join(dirname(context.output), COVER_FOLDER)
  let frames: readonly CoverFrame[]
  try {
    frames = await framesAt(times, { ffmpeg: deps.ffmpeg, video, folder, signal })
  } catch (error) {
    return keepRenders(asRendered, `its frames could not be taken: ${messageOf(error)}`)
  }
  const isRendersFirst = frames[0]?.ms === renderMs
  const withFrames = { ...asRendered, frames, ms: isRendersFirst ? asRendered.ms : null }
  if (deps.account !== 'claude') {
    return keepRenders(
      withFrames,
      'only Claude can look at a picture, and Vellora does not pass pictures to Codex yet',
    )
  }
  try {
    const { ms, file } = await pickedFrame(work, folder, frames, isRendersFirst)
    return { file, ms, frames, source: 'agent' }
  } catch (error) {
    return keepRenders(withFrames, messageOf(error))
  }
}

async function framesAt(
  times: readonly number[],
  { ffmpeg, video, folder, signal }: FramesPlace,
): Promise<readonly CoverFrame[]> {
  await remove(folder)
  await mkdir(join(folder, FRAMES_FOLDER), { recursive: true })
  const frames = times.map((ms, place) => ({ ms, file: join(folder, FRAMES_FOLDER, `${place + 1}.jpg`) }))
  const wanted = frames.map(({ ms, file }) => ({ seconds: ms / 1000, file }))
  const { video: kind } = await probeMedia(ffmpeg.ffprobe, video, { signal })
  await takeFrames(ffmpeg.ffmpeg, video, wanted, signal, kind)
  return frames
}

async function pickedFrame(
  { deps: { ffmpeg, ai }, step, context, video }: CoverWork,
  folder: string,
  frames: readonly CoverFrame[],
  isRendersFirst: boolean,
): Promise<CoverFrame> {
  const { signal } = context
  const { video: picture } = await probeMedia(ffmpeg.ffprobe, video, { signal })
  if (!picture || picture.width === 0 || picture.height === 0) throw new Error('the video has no picture')
  const tile = sheetTile(picture.width, picture.height)
  const count = frames.length
  const sheet = await makeSheet(ffmpeg.ffmpeg, folder, count, tile, signal)
  const answer = join(folder, COVER_ANSWER_FILE)
  const asking: Step = {
    id: step.id,
    name: step.name,
    kind: 'ai',
    settings: { schema: coverPickSchema(count) },
    prompt: coverPickPrompt({ sheet, frames: count, renderPick: isRendersFirst }),
    reads: [],
    writes: step.writes.replace(/[^/]*$/, COVER_ANSWER_FILE),
  }
  await ai(asking, { ...context, inputs: [sheet], output: answer, note: undefined })
  const pick = readCoverPick(await readJsonFile(answer, "the agent's pick of the cover"), count)
  const picked = pick.ok ? frames[pick.value.frame - 1] : undefined
  if (!picked) throw new WordedError(pick.ok ? 'it is not a frame' : sentences(...pick.problems))
  return picked
}

import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { SCENE_CUT_SCORE } from '@vellora/records/checks/reference/reading-measures.ts'
import type { LyricProps } from '@vellora/records/compositions/lyric/lyric-props.ts'
import { playedRange, type SeenFootage } from '@vellora/records/compositions/lyric/lyric-shades.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { wholeList } from '@vellora/records/core/shape.ts'
import { SOURCES_FILES } from '@vellora/records/footage/lyric/lyric-sources.ts'
import { findBeatGrid } from '@vellora/records/timings/beat-grid.ts'
import { type BeatShot, LOUDNESS_STEP_SECONDS } from '@vellora/records/timings/shots/beat-shots.ts'
import { type FootageStretch, readFootageStretch } from '@vellora/records/timings/shots/played-footage.ts'
import { LOOK_STEP_SECONDS } from '@vellora/records/timings/shots/shot-starts.ts'
import { tryReadJson } from '../../../files/json-file.ts'
import { discard } from '../../../files/move-and-remove.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { defaultConcurrency } from '../../drawing/remotion-render.ts'
import { SPARE_FRAMES } from '../../drawing/smooth-slow-items.ts'
import { HEARING_RATE, heardSamples } from '../../music/heard-samples.ts'
import { footageSeerIn, seeFootage } from '../../pictures/footage-seer.ts'
import { smoothSlowClips } from '../../pictures/smooth-slow-clips.ts'
import { transcriberProgram } from '../../speech/transcriber.ts'

const LOOKING_TIMEOUT_MS = 2 * 60_000
const LOOK_SIZE = 16
const MOST_STILL_SECONDS = 1

type Lasting = { readonly seconds: number }

/** `folder` exists, and takes scratch files. */
export type FootageWork = {
  readonly ffmpeg: FfmpegPrograms
  readonly footage: string
  readonly folder: string
  readonly signal: AbortSignal
}

/** The beats of a stretch of a song and its loudness window by window; `undefined` without a steady beat. */
export async function clipBeats(
  { ffmpeg, folder, signal }: FootageWork,
  song: string,
  part: { readonly start: number; readonly seconds: number },
) {
  const scratchFile = join(folder, 'hearing.f32')
  const samples = await heardSamples({
    ffmpeg: ffmpeg.ffmpeg,
    file: song,
    part,
    scratchFile,
    signal,
    what: "Hearing the song's beat",
  })
  const grid = findBeatGrid(samples, HEARING_RATE, part.seconds)
  const loudness = piecesOf(samples, HEARING_RATE * LOUDNESS_STEP_SECONDS).map(window =>
    Math.sqrt(window.reduce((sum, sample) => sum + sample * sample, 0) / window.length),
  )
  return grid && { beats: grid.beats, loudness }
}

/** A part of the footage, in seconds. */
type FootagePart = { readonly from: number; readonly seconds: number }

/** A tiny picture of the footage for every step of time; `undefined` when there are not two. */
export function footageLooks({ ffmpeg, footage, folder, signal }: FootageWork, part?: FootagePart) {
  const file = join(folder, 'looks.rgb')
  const filter = `fps=${1 / LOOK_STEP_SECONDS},scale=${LOOK_SIZE}:${LOOK_SIZE}:flags=area,format=rgb24`
  return orNone(signal, async () => {
    const args = argv`-y -v error ${partOf(part)} ${mediaInput(footage)} -an -vf ${filter} -f rawvideo ${file}`
    await runToEnd('Looking at the footage', ffmpeg.ffmpeg, args, { signal, timeoutMs: LOOKING_TIMEOUT_MS })
    const looks = piecesOf(await readFile(file), 3 * LOOK_SIZE ** 2).map(look => [...look])
    return looks.length > 1 ? looks : undefined
  }).finally(() => discard(file))
}

/** The frames at which the footage itself has a cut. */
export function footageCuts({ ffmpeg, footage, signal }: FootageWork, fps: number, part?: FootagePart) {
  return orNone(signal, async () => {
    let log = ''
    const args = argv`-hide_banner -v info -nostats ${partOf(part)} ${mediaInput(footage)} -an -vf ${`scale=160:-2,scdet=threshold=${SCENE_CUT_SCORE}`} -f null -`
    await runToEnd("Finding the footage's cuts", ffmpeg.ffmpeg, args, {
      signal,
      timeoutMs: LOOKING_TIMEOUT_MS,
      onStderr: text => {
        log += text
      },
    })
    return Array.from(log.matchAll(/lavfi\.scd\.time:\s*([\d.]+)/g), ([, seconds]) =>
      Math.round((Number(seconds) + (part?.from ?? 0)) * fps),
    )
  })
}

/** What the shade behind the words is measured by. */
export async function seenFootage(
  work: FootageWork,
  props: LyricProps,
  known: { readonly looks?: SeenFootage['looks']; readonly sceneCuts?: SeenFootage['cuts'] | undefined },
): Promise<SeenFootage | undefined> {
  if (known.looks) return { from: 0, looks: known.looks, cuts: known.sceneCuts ?? [] }
  const { fps } = props
  const { from, to } = playedRange(props)
  const part = { from: from / fps, seconds: (to + 1 - from) / fps }
  const looks = await footageLooks(work, part)
  return looks && { from, looks, cuts: (await footageCuts(work, fps, part)) ?? [] }
}

function partOf(part: FootagePart | undefined): readonly string[] {
  return part ? argv`-ss ${part.from.toFixed(3)} -t ${part.seconds.toFixed(3)}` : []
}

export function footageSights({ ffmpeg, footage, folder, signal }: FootageWork) {
  return orNone(signal, async () => {
    const program = transcriberProgram()
    const seer = program.own ? footageSeerIn(program.folder) : undefined
    return seer === undefined ? undefined : seeFootage({ seer, ffmpeg, footage, work: folder, signal })
  })
}

/** What the Sources step noted beside the footage. Without a note it is one take, in time with the song. */
export async function footageRecord(
  footage: string,
): Promise<{ readonly synced: boolean; readonly stretches: readonly FootageStretch[] }> {
  const { synced, stretches } = fieldsOf(await tryReadJson(join(dirname(footage), SOURCES_FILES.picked)))
  return {
    synced: synced !== false,
    stretches: wholeList(stretches, readFootageStretch) ?? [],
  }
}

/** Whether footage lasts until a part of its song ends. Else it is no performance of that part. */
export function lastsUntilEnd(footage: Lasting, part: Lasting & { readonly start: number }): boolean {
  return footage.seconds > part.start + part.seconds - MOST_STILL_SECONDS
}

/** The shots, each slowed one with the name of a smooth copy in the folder, when that could be made. */
export async function smoothSlowShots(
  { ffmpeg, footage, folder, signal }: FootageWork,
  shots: readonly BeatShot[],
  { fps, frames }: LyricProps,
): Promise<readonly BeatShot[]> {
  const clips = shots.map(({ from, footageFrom, rate = 1 }, place) => ({
    file: footage,
    from: footageFrom / fps,
    seconds: (((shots[place + 1]?.from ?? frames) - from) * rate + SPARE_FRAMES) / fps,
    rate,
  }))
  const copies = await smoothSlowClips(ffmpeg, clips, {
    folder,
    fps,
    name: place => `slow-${place}.mp4`,
    signal,
    atOnce: defaultConcurrency(),
  })
  return shots.map((shot, place) => ({ ...shot, ...(copies[place] && { file: copies[place] }) }))
}

/** For what only makes the shots better: any failure but a stop leaves it out. */
function orNone<Result>(signal: AbortSignal, work: () => Promise<Result>): Promise<Result | undefined> {
  return work().catch(error => {
    if (signal.aborted) throw error
    return undefined
  })
}

/** Whole pieces only. */
function piecesOf<Piece>(
  whole: { readonly length: number; subarray(from: number, to: number): Piece },
  size: number,
): Piece[] {
  return Array.from({ length: Math.floor(whole.length / size) }, (_, place) =>
    whole.subarray(place * size, (place + 1) * size),
  )
}

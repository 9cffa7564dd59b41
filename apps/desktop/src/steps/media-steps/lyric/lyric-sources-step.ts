/*
 * Gathers what a lyric video is built from: a song of usable length, its lyrics unless the Post
 * brings its own words, and footage cut to fit. The song is settled first, because its length
 * decides whether the footage runs as one take beside it or is cut into stretches. The footage is
 * then measured, divided into stretches and rendered into one file next to a WAV of the song. The
 * name of the Post's folder seeds the choices of clip, order and starting points, so the same
 * folder and inputs lead to the same choices. The record of what was picked is written last, once
 * the files that it describes are there.
 */
import { mkdir, readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { LYRIC_CHECKS } from '@vellora/records/checks/steps/lyric-checks.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { milliseconds, toDecimals } from '@vellora/records/core/rounding.ts'
import {
  asSentence,
  englishText,
  type Sentence,
  sentence,
  sentences,
} from '@vellora/records/core/sentence.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import {
  footageOrder,
  parseLyricSourcesStep,
  pickFootageClip,
  SOURCES_FILES,
} from '@vellora/records/footage/lyric/lyric-sources.ts'
import { parseLyrics } from '@vellora/records/footage/lyric/lyrics.ts'
import { withoutTimes } from '@vellora/records/footage/lyric/timed-lyrics.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError, wordingOf } from '../../../base/worded-error.ts'
import { decodedText } from '../../../files/decoded-text.ts'
import { moveOver, remove } from '../../../files/move-and-remove.ts'
import { emptyFolder } from '../../../files/work-folders.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import { argv } from '../../../programs/argv.ts'
import { type FfmpegPrograms, findFfmpeg } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import { orUnreadable } from '../../../programs/program-failures.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { settingsOf, usable, writeJson } from '../../../runner/step-io.ts'
import { FRAMES_FOLDER, makeSheet, sheetTile, takeFrames } from '../../pictures/cover-frames.ts'
import { AT_MOST_LONGEST, LONGEST_SOUND_HOURS } from '../../speech/sound-to-hear.ts'
import { makeFittedFootage } from './fitted-footage.ts'
import { type FootageVideo, oneTake, picturesStretches } from './picture-stretches.ts'
import { playableSeconds } from './playable-seconds.ts'
import { loudnessEachSecond } from './song-loudness.ts'

/**
 * `name` is what messages and the record of picks show; `file` is what gets opened.
 */
type NamedFile = { readonly name: string; readonly file: string }

/** What the Pipeline links. `synced` when the footage is a performance of this very song. */
type Sources = {
  readonly song: NamedFile
  /**
   * Only a song with an id can be passed over for another; one without an id is either used or
   * fails the step.
   */
  readonly songId?: string
  readonly lyrics?: NamedFile
  readonly footage: readonly NamedFile[]
  readonly synced: boolean
}

type LyricSourcesOptions = {
  /**
   * May be called several times in one run. It has to leave out the ids in `passedOver`, since the
   * search for a song ends only when a usable one comes or this call fails.
   */
  readonly sources: (
    signal: AbortSignal,
    wanted: { readonly ownWords: boolean; readonly passedOver: readonly string[] },
  ) => Promise<Sources>
  readonly ffmpeg?: FfmpegPrograms
  /** How long the one take is that the Post shows; without it, the Post is cut from all of the footage. */
  readonly takeSeconds?: number | undefined
}

type Size = { readonly width: number; readonly height: number; readonly fps: number }

/**
 * Caps how far a synced take follows a long song, unless the step's own `maxFootageSeconds` is
 * higher.
 */
const SYNCED_FOOTAGE_MAX_SECONDS = 20 * 60
const PICTURES_MAX_SECONDS = 10 * 60
/**
 * For a song shorter than this, the song's own length is the bar instead.
 */
const PERFORMANCE_LEAST_SECONDS = 8
const READING_TIMEOUT_MS = 60_000
const FFMPEG_TIMEOUT_MS = 20 * 60_000
const SHEET_FRAMES = 9

/** The step that brings a song, its lyrics and the footage into the Post's folder, in the shape that the rest needs. */
export function lyricSourcesStep(options: LyricSourcesOptions): StepExecutor {
  return async (step, context) => {
    const { postFolder, output, signal, reportProgress } = context
    // `size` is whatever remains of the settings once the two named ones are taken out, and it
    // goes to the footage maker as it is.
    const { maxFootageSeconds, ownWords, ...size } = settingsOf(step, parseLyricSourcesStep)
    const ffmpeg = options.ffmpeg ?? findFfmpeg()
    const found = await sourcesWithSong(options.sources, ownWords, ffmpeg, context)
    const { song, songId, songSeconds, lyrics, footage, ...sources } = found
    // Read before any rendering, so missing or unusable lyrics fail the step before FFmpeg has
    // spent minutes on it.
    const text = ownWords ? undefined : await lyricsText(lyrics)
    // With its own words the Post has no lyrics to keep in time, so even synced footage is treated
    // as plain pictures.
    const isOneVideo = !ownWords && sources.synced
    const seed = basename(postFolder)
    const used = usedFootage(footage, isOneVideo, seed)
    const videos = await playableVideos(used, ffmpeg, signal)
    const [first] = videos
    // What is too short for a performance starts again, so that there is enough to cut shots from.
    const synced = isOneVideo && first.seconds >= Math.min(PERFORMANCE_LEAST_SECONDS, songSeconds)
    // A performance that proved too short still gets a take length here, so it is repeated: a 5 s
    // clip with 60 s wanted becomes 12 stretches of 5 s.
    const takeSeconds = options.takeSeconds ?? (isOneVideo ? maxFootageSeconds : undefined)
    // The song's length is rounded up with a second to spare, so that the picture does not end
    // before the sound: a song of 200.4 s allows a take of 202 s, and one of 1500 s stops at 1200
    // s.
    const longestTake = Math.max(
      maxFootageSeconds,
      Math.min(SYNCED_FOOTAGE_MAX_SECONDS, Math.ceil(songSeconds) + 1),
    )
    // A synced take has to start at 0, as any other start would shift the picture against the
    // song. `options.takeSeconds` has no say in this case; it counts only for footage that is not
    // synced.
    const stretches = synced
      ? [{ ...first, from: 0, seconds: Math.min(longestTake, first.seconds) }]
      : takeSeconds
        ? oneTake(seed, videos, takeSeconds)
        : picturesStretches(seed, videos, Math.max(maxFootageSeconds, PICTURES_MAX_SECONDS))
    const footageSeconds = sumOf(stretches.map(({ seconds }) => seconds))
    const [wav, made] = [join(output, SOURCES_FILES.song), join(output, SOURCES_FILES.footage)]
    await mkdir(output, { recursive: true })
    // `-vn` drops cover art, which FFmpeg would otherwise see as a video stream. The loudness is
    // later measured on this WAV, so it has to be finished before the record is written.
    await runToEnd(
      'Making the song a WAV',
      ffmpeg.ffmpeg,
      argv`-y -v error ${mediaInput(song.file)} ${AT_MOST_LONGEST} -vn -ac 2 -ar 44100 -c:a pcm_s16le ${wav}`,
      { signal, timeoutMs: FFMPEG_TIMEOUT_MS },
    )
    await makeFittedFootage(ffmpeg, {
      stretches,
      size,
      output: made,
      folder: output,
      signal,
      report: reportProgress,
    })
    if (text !== undefined) await writeWhole(join(output, SOURCES_FILES.lyrics), text)
    // Taken from the finished footage rather than the source videos, so its frames show what the
    // Post will show, and `footageSeconds` fits their times.
    if (ownWords) await footageSheet(ffmpeg.ffmpeg, made, footageSeconds, size, output, signal)

    // Stretches can repeat a video, hence the set of names. The stretches are listed only without
    // sync, since a synced take is known to start at 0.
    await writeJson(join(output, SOURCES_FILES.picked), {
      song: song.name,
      songId,
      lyrics: ownWords ? undefined : lyrics?.name,
      footage: [...new Set(stretches.map(({ name }) => name))].join(', '),
      footageSeconds,
      synced,
      ...(ownWords && { songSeconds, loudness: await loudnessEachSecond(ffmpeg.ffmpeg, wav, signal) }),
      ...(!synced && {
        stretches: stretches.map(({ name, from, seconds }) => ({ footage: name, from, seconds })),
      }),
    })
  }
}

/** A lyrics file's text, and its lines. `name` is what a failure calls the file. */
export async function readLyrics({ name, file }: NamedFile) {
  const written = await readFile(file).catch((cause: unknown) => {
    throw new WordedError(
      sentence('Cannot read the lyrics ({name}): {problem}', { name, problem: asSentence(wordingOf(cause)) }),
      { cause },
    )
  })
  // The same text without times is both checked and returned, so `text` and `lines` cannot differ
  // in content.
  const text = withoutTimes(decodedText(written))
  return { text, lines: usable(parseLyrics(text), sentence('The lyrics ({name}) cannot be used:', { name })) }
}

/** A performance of the song is one video; all others take turns. */
function usedFootage(footage: readonly NamedFile[], isOneVideo: boolean, seed: string): readonly NamedFile[] {
  // The pick is made even when all of the footage is used, so its check of the names applies in
  // both cases.
  const names = footage.map(({ name }) => name)
  const picked = usable(pickFootageClip(names, seed))
  // The set keeps files that share a name from being taken twice over: names a, a, b become a, b,
  // and looking up a then brings both of its files once.
  return [...new Set(isOneVideo ? [picked] : footageOrder(names, seed))].flatMap(name =>
    footage.filter(video => video.name === name),
  )
}

/** A jingle is too short for a Post, and a day of rain too long, so the next sound is taken in its place. */
async function sourcesWithSong(
  sources: LyricSourcesOptions['sources'],
  ownWords: boolean,
  ffmpeg: FfmpegPrograms,
  { signal, recordNote }: StepContext,
): Promise<Sources & { readonly songSeconds: number }> {
  // From song id to the reason it was refused. The keys tell `sources` what to skip; the values go
  // into the note or the final failure.
  const passedOver = new Map<string, Sentence>()
  while (true) {
    // When the choice runs out after some songs were refused, the failure starts with those
    // reasons, or the user would read only that nothing was found. Other errors, such as a
    // cancelled run, pass through unchanged.
    const found = await sources(signal, { ownWords, passedOver: [...passedOver.keys()] }).catch(error => {
      if (passedOver.size === 0 || !(error instanceof PermanentStepFailure)) throw error
      throw new PermanentStepFailure(sentences(...passedOver.values(), error.wording), { cause: error })
    })
    const { song, songId } = found
    const songSeconds = await lengthOfSong(song, ffmpeg, signal)
    const isTooLong = songSeconds > LONGEST_SOUND_HOURS * 3600
    // The least length applies only to songs with an id. A 3 s sound without one is accepted,
    // because there is no other to take in its place.
    if (!isTooLong && (songId === undefined || songSeconds >= LYRIC_CHECKS.rules.minSeconds)) {
      if (passedOver.size > 0) await recordNote(englishText(sentences(...passedOver.values())))
      return { ...found, songSeconds }
    }
    const why = isTooLong ? tooLong(song.name) : tooShort(song.name, songSeconds)
    // Without an id only a sound that is too long gets this far.
    if (songId === undefined) throw new PermanentStepFailure(why)
    passedOver.set(songId, why)
  }
}

function tooLong(song: string): Sentence {
  return sentence(
    'The sound {song} is longer than {hours} hours, which is too long for the song of a Post.',
    {
      song,
      hours: LONGEST_SOUND_HOURS,
    },
  )
}

function tooShort(song: string, seconds: number): Sentence {
  return sentence('The sound {song} is only {seconds} s long, which is too short for the song of a Post.', {
    song,
    seconds: toDecimals(seconds, 1),
  })
}

async function lengthOfSong(
  { name, file }: NamedFile,
  { ffprobe }: FfmpegPrograms,
  signal: AbortSignal,
): Promise<number> {
  const facts = await orUnreadable(signal, () => probeMedia(ffprobe, file, { signal }))
  const seconds = facts?.audio?.seconds
  // A stated length of 0 is treated like a missing sound stream.
  if (seconds) return seconds
  throw new PermanentStepFailure(sentence('The song ({song}) has no sound in it.', { song: name }))
}

/**
 * Measures the files one after another and keeps their order, so the first video returned is the
 * first playable one of the order given. Files without a playable picture are dropped silently;
 * the step fails only when none is left, which is why the result can be typed as never empty.
 */
async function playableVideos(
  footage: readonly NamedFile[],
  { ffprobe }: FfmpegPrograms,
  signal: AbortSignal,
): Promise<readonly [FootageVideo, ...FootageVideo[]]> {
  const reading = { signal, timeoutMs: READING_TIMEOUT_MS }
  const videos: FootageVideo[] = []
  for (const video of footage) {
    const seconds = await orUnreadable(signal, () => playableSeconds(ffprobe, video.file, reading))
    if (seconds) videos.push({ ...video, seconds })
  }
  const [first, ...others] = videos
  if (first) return [first, ...others]
  throw new PermanentStepFailure(
    sentence('The footage ({footage}) has no picture in it.', { footage: footage[0]?.name ?? '' }),
  )
}

async function lyricsText(lyrics: NamedFile | undefined): Promise<string> {
  if (lyrics) return (await readLyrics(lyrics)).text
  throw new PermanentStepFailure(
    'To make a lyric video, the Pipeline must link the lyrics (a .txt or .lrc file) beside the song.',
  )
}

/** A numbered sheet of frames, for the AI that writes a line about the footage. */
async function footageSheet(
  ffmpeg: string,
  footage: string,
  seconds: number,
  { width, height }: Size,
  output: string,
  signal: AbortSignal,
): Promise<void> {
  // Frames and sheet are made in a folder of their own that is emptied first, so frames from an
  // earlier run cannot get into the sheet.
  const folder = join(output, 'sheet')
  await emptyFolder(folder)
  await mkdir(join(folder, FRAMES_FOLDER))
  // Each frame comes from the middle of its ninth, away from the very start and end: 90 s of
  // footage gives frames at 5, 15 and so on up to 85 s.
  const frames = Array.from({ length: SHEET_FRAMES }, (_, place) => ({
    seconds: milliseconds(((place + 0.5) / SHEET_FRAMES) * seconds),
    file: join(folder, FRAMES_FOLDER, `${place + 1}.jpg`),
  }))
  await takeFrames(ffmpeg, footage, frames, signal)
  // The sheet has to leave the folder before the folder is removed.
  await moveOver(
    await makeSheet(ffmpeg, folder, SHEET_FRAMES, sheetTile(width, height), signal),
    join(output, 'sheet.jpg'),
  )
  await remove(folder)
}

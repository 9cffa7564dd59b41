import { join } from 'node:path'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { alignLyrics } from '@vellora/records/footage/lyric/lyric-alignment.ts'
import { parseAlignLyricsStep } from '@vellora/records/footage/lyric/lyric-timings.ts'
import type { LyricLine } from '@vellora/records/footage/lyric/lyrics.ts'
import { sungAsHeard, unlistedSinging } from '@vellora/records/footage/lyric/sung-order.ts'
import { type HeardWord, readTranscript } from '@vellora/records/timings/word-timings.ts'
import type { AddonFolders } from '../../../addons/run/addon-python.ts'
import { messageOf } from '../../../base/error-message.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { tryReadJson } from '../../../files/json-file.ts'
import { discard } from '../../../files/move-and-remove.ts'
import { emptyFolder } from '../../../files/work-folders.ts'
import { type FfmpegPrograms, findFfmpeg } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import { showStepStatus } from '../../../programs/step-status.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { settingsOf, usable, writeJson } from '../../../runner/step-io.ts'
import {
  LYRIC_TIMING_HEARD,
  lyricTimingFolder,
  timeLyricsWithAddon,
} from '../../addon-programs/lyric-timing.ts'
import { hearSinging } from '../../speech/hear-singing.ts'
import type { Transcription } from '../../speech/run-transcriber.ts'
import { wordsHeardIn } from '../../speech/transcribe-words.ts'
import { transcriberProgram } from '../../speech/transcriber.ts'
import { logTranscriber } from '../../speech/transcriber-log.ts'
import { readLyrics } from './lyric-sources-step.ts'

type Hearing = Pick<Transcription, 'program' | 'transcriber' | 'signal'> & {
  readonly ffmpeg: FfmpegPrograms
  readonly song: string
  readonly work: string
  readonly lines: readonly LyricLine[]
}

type Heard = {
  /** In the order and number that the song sings them. */
  readonly lines: readonly LyricLine[]
  readonly words: readonly HeardWord[]
  /** What was heard without knowing the lyrics. */
  readonly listening: readonly HeardWord[] | undefined
}

/** The step that puts every word of the lyrics on the second at which it is sung. */
export function alignLyricsStep(addons?: AddonFolders): StepExecutor {
  return async (step, { postFolder, output, signal }) => {
    const { heardAtLeast, ...transcriber } = settingsOf(step, parseAlignLyricsStep)
    const [songPath = '', lyricsPath = ''] = step.reads
    const { lines: written } = await readLyrics({
      name: lyricsPath,
      file: inPostFolder(postFolder, lyricsPath),
    })
    const [song, work] = [inPostFolder(postFolder, songPath), join(postFolder, step.id, 'work')]
    const hearing = {
      program: transcriberProgram(),
      ffmpeg: findFfmpeg(),
      transcriber,
      song,
      work,
      lines: written,
      signal,
    }
    try {
      // Asked before a transcriber opens the file with an FFmpeg of its own, which would follow a playlist.
      const { audio } = await probeMedia(hearing.ffmpeg.ffprobe, song, { signal })
      if (!audio?.seconds)
        throw new WordedError(
          sentence('The song ({song}) has no sound for the transcriber to hear.', { song: songPath }),
        )
      const { lines, words, listening } =
        (await heardByAddon(hearing, addons)) ?? (await heardWithout(hearing))
      const timings = usable(alignLyrics(lines, words, audio.seconds, heardAtLeast))
      const unlisted = listening ? unlistedSinging(lines, listening) : []
      await writeJson(output, { ...timings, ...(unlisted.length > 0 && { unlisted }) })
    } finally {
      await discard(work)
    }
  }
}

/** `undefined` when the Lyric timing Add-on is not installed, or failed. */
async function heardByAddon(hearing: Hearing, addons: AddonFolders | undefined): Promise<Heard | undefined> {
  const { ffmpeg, song, work, lines, transcriber, signal } = hearing
  const folder = lyricTimingFolder(addons)
  if (!addons || !folder) return undefined

  const timed = async (lines: readonly LyricLine[], work: string, ifNot: string) => {
    try {
      await emptyFolder(work)
      await timeLyricsWithAddon({
        root: addons.root,
        folder,
        ffmpeg,
        song,
        lines,
        work,
        language: transcriber.language,
        signal,
      })
      return { lines, words: await wordsHeardIn(work) }
    } catch (error) {
      if (signal.aborted) throw error
      logTranscriber(`The Lyric timing Add-on did not time ${ifNot}: ${messageOf(error)}`)
      return undefined
    } finally {
      showStepStatus(null)
    }
  }

  const asWritten = await timed(lines, work, 'the lyrics, so the song hearer times them')
  if (!asWritten) return undefined
  const listening = valueRead(readTranscript(await tryReadJson(join(work, LYRIC_TIMING_HEARD))))
  const sung = listening && sungAsHeard(lines, listening)
  const asSung =
    sung &&
    (await timed(
      sung,
      join(work, 'as-sung'),
      'the lines the song repeats, so the lyrics are timed as written',
    ))
  return { ...(asSung ?? asWritten), listening }
}

async function heardWithout({
  program,
  transcriber,
  ffmpeg,
  song,
  work,
  lines,
  signal,
}: Hearing): Promise<Heard> {
  await emptyFolder(work)
  await hearSinging({ program, file: song, transcriber, folder: work, signal }, ffmpeg)
  const words = await wordsHeardIn(work)
  return { lines: sungAsHeard(lines, words) ?? lines, words, listening: words }
}

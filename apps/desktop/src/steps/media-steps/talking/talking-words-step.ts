import { dirname, join } from 'node:path'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { talkingFace, talkingFaceTimes } from '@vellora/records/footage/talking/talking-face.ts'
import { readTranscriber } from '@vellora/records/timings/transcriber.ts'
import { type HeardWord, readTranscript } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { discard } from '../../../files/move-and-remove.ts'
import { emptyFolder } from '../../../files/work-folders.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { showStepStatus } from '../../../programs/step-status.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import { readClipWords } from '../../ai-steps/talking-plan-step.ts'
import { lookForFaces } from '../../pictures/face-finder.ts'
import { TRANSCRIPT_FILE } from '../../speech/run-transcriber.ts'
import { hearSong, type SongToHear, songHearerIn, songHearerModels } from '../../speech/song-hearer.ts'
import { readTranscriptFile } from '../../speech/transcribe-words.ts'
import { TRANSCRIBER_HEARS, transcriberProgram } from '../../speech/transcriber.ts'
import { probeVideo } from '../uploaded/chosen-video.ts'
import type { FillFinder } from '../uploaded/uploaded-video-step.ts'
import { uploadedWordsStep, writeHeardWords } from '../uploaded/uploaded-words-step.ts'

/** Hears a language that the built-in transcriber does not. Resolves to `undefined` where it cannot run. */
export type OtherHearing = (
  job: Pick<SongToHear, 'ffmpeg' | 'song' | 'work' | 'language' | 'signal'>,
) => Promise<readonly HeardWord[] | undefined>

const FINDING_FACE_LINE = 'Finding your face in the clip, so the words and pictures stay clear of it.'
/** Tried when the built-in transcriber hears no word. */
const UNHEARD_LANGUAGE = 'he'
/** Fewer words than this are what a hearer makes up from noise. */
const UNHEARD_FEWEST = 4

/** Hears a clip of someone talking, and finds their face in it. */
export function talkingWordsStep(ffmpeg: FfmpegPrograms, other: OtherHearing = whisperHearing): StepExecutor {
  const builtIn = uploadedWordsStep(ffmpeg)
  return async (step, context) => {
    const { postFolder, inputs, output, signal } = context
    const [clip] = inputs
    if (clip === undefined)
      throw new PermanentStepFailure(
        sentence('Step "{id}" reads the clip, and reads nothing.', { id: step.id }),
      )
    const { video, audio } = await probeVideo(ffmpeg.ffprobe, clip, signal)
    const work = join(postFolder, step.id, 'whisper')
    const hearOther = async (language: string) =>
      audio ? other({ ffmpeg, song: clip, work, language, signal }) : undefined

    const asked = readTranscriber(step.settings, 'settings', [])?.language
    const inAsked = asked && !TRANSCRIBER_HEARS.includes(asked) ? await hearOther(asked) : undefined
    await (inAsked ? writeHeardWords(output, inAsked) : builtIn(step, context))
    if (!asked && (await readClipWords(output)).length === 0) {
      const words = (await hearOther(UNHEARD_LANGUAGE)) ?? []
      if (words.length >= UNHEARD_FEWEST) await writeHeardWords(output, words)
    }

    if (!video)
      throw new PermanentStepFailure(
        sentence('Step "{id}": the clip has no picture to find a face in.', { id: step.id }),
      )
    await writeFaces(ffmpeg, clip, video, context)
  }
}

/** Has a clip that is not upright cropped around its speaker. */
export function faceAcross({ ffmpeg }: FfmpegPrograms): FillFinder {
  return async (video, size, signal) => {
    const { seconds } = size
    const face = talkingFace(
      await lookForFaces({ ffmpeg, video, size, seconds, line: FINDING_FACE_LINE, signal }),
    )
    return face && (face.x + face.width / 2) / size.width
  }
}

async function writeFaces(
  { ffmpeg }: FfmpegPrograms,
  video: string,
  size: Parameters<FillFinder>[1],
  { output, signal }: StepContext,
): Promise<void> {
  const { seconds } = size
  const times = talkingFaceTimes(seconds)
  const frames = await lookForFaces({ ffmpeg, video, size, seconds, times, line: FINDING_FACE_LINE, signal })
  await writeJson(join(dirname(output), 'faces.json'), {
    face: talkingFace(frames) ?? null,
    looked: frames.length,
    seen: frames.filter(({ faces }) => faces.length > 0).length,
  })
}

async function whisperHearing(job: Parameters<OtherHearing>[0]): ReturnType<OtherHearing> {
  const hearer = ownSongHearer()
  if (!hearer) return undefined
  try {
    await emptyFolder(job.work)
    await hearSong({ ...job, hearer, models: songHearerModels(), speech: true })
    // A clip without speech has no words, which is an answer.
    const words = readTranscript(await readTranscriptFile(join(job.work, TRANSCRIPT_FILE)), true)
    if (words.ok) return words.value
    throw new WordedError(
      sentence("Whisper's transcript cannot be used: {problems}", { problems: sentences(...words.problems) }),
    )
  } finally {
    showStepStatus(null)
    await discard(job.work)
  }
}

function ownSongHearer(): string | undefined {
  try {
    const program = transcriberProgram()
    return program.own ? songHearerIn(program.folder) : undefined
  } catch {
    return undefined
  }
}

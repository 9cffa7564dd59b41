import { asSentence, type Sentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { FFMPEG_PROGRESS_ARGS, type FfmpegProgress, watchFfmpeg } from './ffmpeg-progress.ts'
import {
  ProgramCouldNotStart,
  ProgramEndedWithError,
  ProgramTimedOut,
  stoppedError,
} from './program-failures.ts'
import { exitWording, lastWords, type ProgramRun, type ProgramRunOptions, runProgram } from './run-program.ts'

type RunToEndOptions = ProgramRunOptions & {
  /** For FFmpeg: its progress is read in place of its output. */
  readonly progress?: FfmpegProgress
  /** The words that a failure quotes in place of the last ones. */
  readonly reason?: (stderr: string, signal: string | null) => string | Sentence
}

/** FFmpeg says so of a file that `mediaInput` keeps it from opening. */
const NO_MEDIA = /Format not on whitelist/
const NO_MEDIA_WORDS =
  'One of the files is not the picture, sound or video that its name says, so Vellora did not open it. Put the real file in its place and make the Post again.'

/** Runs a program whose every end but a stop is an answer. `what` names the work: "Reading a picture". */
export async function runUnlessStopped(
  what: Wording,
  command: string,
  args: readonly string[],
  options: ProgramRunOptions,
): Promise<ProgramRun> {
  const run = await runProgram(command, args, options).catch((cause: Error) => {
    throw new ProgramCouldNotStart(
      sentence('{what} could not be started ({command}): {problem}', {
        what: asSentence(what),
        command,
        problem: cause.message,
      }),
      { cause },
    )
  })
  if (run.stopped === 'abort') throw stoppedError()
  if (run.stopped === 'timeout') {
    const minutes = Math.round(options.timeoutMs / 60_000)
    throw new ProgramTimedOut(
      sentence('{what} had not finished after {minutes} minutes, so Vellora stopped it.', {
        what: asSentence(what),
        minutes,
      }),
    )
  }
  return run
}

/** Runs a program that has to end well. */
export async function runToEnd(
  what: Wording,
  command: string,
  args: readonly string[],
  options: RunToEndOptions,
): Promise<ProgramRun> {
  const { progress, reason = lastWords, ...plain } = options
  const run = progress
    ? await runUnlessStopped(what, command, [...FFMPEG_PROGRESS_ARGS, ...args], {
        ...plain,
        onStdout: watchFfmpeg(progress),
      })
    : await runUnlessStopped(what, command, args, plain)
  const { code, signal, stderr } = run
  if (code === 0) return run
  if (NO_MEDIA.test(stderr)) throw new ProgramEndedWithError(NO_MEDIA_WORDS, run)
  const detail = reason(stderr, signal)
  throw new ProgramEndedWithError(
    sentence('{what} failed (ended with {code}): {detail}', {
      what: asSentence(what),
      code: exitWording(code, signal),
      detail,
    }),
    run,
  )
}

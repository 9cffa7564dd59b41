/*
 * Hears a sound file with the transcriber and leaves the transcript in the work folder. Vellora's
 * own transcriber first has its speech model made sure of, and its failures are worded here.
 * Another transcriber gets the plain arguments, and its failures are left to `runToEnd`.
 */
import { fieldsOf, isNotBlank } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { type TranscriberSettings, transcribeArguments } from '@vellora/records/timings/transcriber.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { ProgramEndedWithError } from '../../programs/program-failures.ts'
import { endedWith, lastWords, type ProgramRun } from '../../programs/run-program.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { speechModelIsThere } from './speech-model.ts'
import { languageName, type TranscriberProgram } from './transcriber.ts'
import { jsonAnswerOf, startedWith, startOwn } from './transcriber-environment.ts'
import { logTranscriber } from './transcriber-log.ts'

export type Transcription = {
  readonly program: TranscriberProgram
  /** The sound to hear. */
  readonly file: string
  readonly transcriber: TranscriberSettings
  /** The work folder, which gets the transcript. */
  readonly folder: string
  readonly signal: AbortSignal
}

/**
 * The song hearer writes its transcript under this name too, and shares the time limit below.
 */
export const TRANSCRIPT_FILE = 'transcript.json'
export const TRANSCRIBE_TIMEOUT_MS = 30 * 60_000

export async function runTranscriber({
  program,
  file,
  transcriber,
  folder,
  signal,
}: Transcription): Promise<void> {
  const env = startedWith(program.own)
  const args = [program.file, ...transcribeArguments(transcriber, file, folder)]
  const options = { env, signal, timeoutMs: TRANSCRIBE_TIMEOUT_MS }
  if (!program.own) {
    await runToEnd('The transcriber', process.execPath, args, options)
    return
  }
  // Waited for before the run starts, so that a long download takes nothing from the run's 30
  // minutes.
  await speechModelIsThere(program, env, signal)
  // With `--json` the program can give its error as an answer, which `lastWordsOf` looks for.
  const run = await startOwn('The transcriber', [...args, '--engine', 'parakeet', '--json'], options)
  if (run.code !== 0) throw failureOf(run, transcriber)
}

/**
 * A language that the transcriber refuses fails for good, since another try would be refused as
 * well. Any other end is logged and may be tried again.
 */
function failureOf(run: ProgramRun, { language }: TranscriberSettings): Error {
  const words = lastWordsOf(run)
  // Without a language in the settings there is none to name, so the general failure is told.
  if (language !== undefined && /does not transcribe --language/i.test(words)) {
    const name = languageName(language)
    return new PermanentStepFailure(
      sentence(
        "Vellora's built-in transcriber cannot hear {name} yet: it hears English and 24 other European languages. A voice in {name} cannot get its word timings here.",
        { name },
      ),
    )
  }
  logTranscriber(`The transcriber failed (it ended with ${endedWith(run.code, run.signal)}): ${words}`)
  return new ProgramEndedWithError(
    'The transcriber stopped before it had heard the voice. Making this step again usually fixes it.',
    run,
  )
}

/**
 * Prefers the `error` of the JSON answer. Where that is missing or blank, the end of the error
 * output has to do.
 */
function lastWordsOf(run: ProgramRun): string {
  const { error } = fieldsOf(jsonAnswerOf(run))
  return lastWords(isNotBlank(error) ? error : run.stderr)
}

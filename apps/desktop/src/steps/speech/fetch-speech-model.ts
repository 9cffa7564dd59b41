/*
 * Has the transcriber's own script download its speech model, and watches its error output for
 * progress. Each rise in the percentage is passed on and restarts a stall timer, which aborts the
 * process when it runs out. A failed run is explained from the program's last words, a stalled one
 * by how long nothing came, and a stop by the caller passes through as it is.
 */
import { stripVTControlCharacters } from 'node:util'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../base/worded-error.ts'
import { endedWith, lastWords, type ProgramRun } from '../../programs/run-program.ts'
import { startOwn } from './transcriber-environment.ts'
import { logTranscriber } from './transcriber-log.ts'

export type SpeechModelPlace = {
  /** The transcriber's entry script. */
  readonly cli: string
  readonly folder: string
  readonly home: string
  readonly environment: NodeJS.ProcessEnv
  readonly signal: AbortSignal
}

/** The amounts are as the transcriber writes them: "26.7 MB". */
export type FetchProgress = { readonly percent: number; readonly done: string; readonly total: string }

/**
 * The longest delay a Node timer accepts, nearly 25 days; a larger one would fire almost at once.
 * The stall timer is the real limit.
 */
const NO_TIME_LIMIT_MS = 2 ** 31 - 1
/**
 * Output arrives in pieces cut anywhere, so the last 1000 characters are kept to let a reading
 * split over two pieces be found whole.
 */
const PROGRESS_WINDOW = 1000
/**
 * Matches text such as "42% (268.8 MB / 640 MB)". `matchAll` throws without the `g` flag.
 */
const PROGRESS = /(\d{1,3})% \(([\d.]+ [KMGT]?B) \/ ([\d.]+ [KMGT]?B)\)/g

const MODEL_HOST = 'huggingface.co'
const MODEL = `the speech model its transcriber hears with (about 640 MB, fetched once from ${MODEL_HOST})`

/** The first whose pattern is in the transcriber's words tells why a fetch failed. */
const CAUSES: readonly (readonly [RegExp, string])[] = [
  [
    /ENOSPC|no space left|not enough space|disk full/i,
    'There is no room left on this computer to keep it. Free some space, then make this step again.',
  ],
  [
    /EACCES|EPERM|EBUSY|EROFS|permission denied|operation not permitted/i,
    'This computer would not let Vellora save it: a security program is the usual reason. Allow Vellora in it, then make this step again.',
  ],
  [
    /did not match|sha256|checksum|truncated/i,
    'What arrived was damaged, so Vellora threw it away. Make this step again to fetch it afresh.',
  ],
  [
    /certificate|CERT_|UNABLE_TO_VERIFY|SELF_SIGNED|SSL/i,
    `The connection failed a security check, which a company network that inspects traffic often causes. Ask whoever looks after the network to allow ${MODEL_HOST}, then make this step again.`,
  ],
  [
    /HTTP (?:401|403|407|451)\b|forbidden|proxy authentication/i,
    `The network refused the download: a company network or firewall is the usual reason. Ask whoever looks after it to allow ${MODEL_HOST}, then make this step again.`,
  ],
]
/**
 * Used when no pattern in `CAUSES` matches.
 */
const OFFLINE =
  'This computer could not reach the site, or the connection dropped. Check that it is online, then make this step again.'

/** It may take as long as it needs, but is stopped when it gets no further for `stallMs`. */
export async function fetchSpeechModel(
  { cli, environment, signal }: SpeechModelPlace,
  stallMs: number,
  onProgress: (progress: FetchProgress) => void,
): Promise<void> {
  // Kept apart from the caller's signal so that the `catch` can tell a stall from a stop.
  const stalled = new AbortController()
  // Starts before the process does, so a program that never reports anything is stopped as well.
  const stallTimer = setTimeout(() => stalled.abort(), stallMs)
  let window = ''
  let highest: number | undefined

  function onStderr(piece: string) {
    window = (window + piece).slice(-PROGRESS_WINDOW)
    const progress = readFetchProgress(window)
    // The window still holds old readings, so only a higher percentage counts; -1 lets a first 0%
    // through. After 12, 12, 13 the timer has restarted twice, not three times. Of about 640 MB,
    // some 6.4 MB must therefore arrive within each `stallMs`.
    if (!progress || progress.percent <= (highest ?? -1)) return
    highest = progress.percent
    stallTimer.refresh()
    onProgress(progress)
  }

  try {
    const run = await startOwn(
      "Getting the transcriber's speech model",
      [cli, 'models', 'install', 'parakeet'],
      {
        env: environment,
        signal: AbortSignal.any([signal, stalled.signal]),
        timeoutMs: NO_TIME_LIMIT_MS,
        onStderr,
      },
    )
    if (run.code !== 0) throw fetchFailure(run)
  } catch (error) {
    // Either signal ends the process alike. A stop by the caller wins over a stall, and a failure
    // from the exit code above passes unchanged unless the stall timer had fired.
    throw stalled.signal.aborted && !signal.aborted ? stallFailure(stallMs, highest) : error
  } finally {
    // A timer left running would keep the process alive until it fired.
    clearTimeout(stallTimer)
  }
}

/**
 * Control codes are stripped first, since a colour code inside a reading would break the match.
 * The last match is the newest, and without one the result is `undefined`.
 */
function readFetchProgress(output: string): FetchProgress | undefined {
  const [, percent, done, total] = [...stripVTControlCharacters(output).matchAll(PROGRESS)].at(-1) ?? []
  return done && total ? { percent: Number(percent), done, total } : undefined
}

function fetchFailure({ code, signal, stderr }: ProgramRun): Error {
  const words = lastWords(stripVTControlCharacters(stderr))
  logTranscriber(
    `The transcriber's speech model could not be fetched (it ended with ${endedWith(code, signal)}): ${words}`,
  )
  // The order of `CAUSES` decides: words holding both "EACCES" and "HTTP 403" are explained as a
  // file that could not be saved.
  const cause = CAUSES.find(([pattern]) => pattern.test(words))?.[1] ?? OFFLINE
  return new WordedError(
    sentence('Vellora could not get {model}. {cause}', {
      model: asSentence(MODEL),
      cause: asSentence(cause),
    }),
  )
}

/**
 * The log gets seconds and the user whole minutes, rounded: 90,000 ms reads as 90 s in one and 2
 * minutes in the other.
 */
function stallFailure(stallMs: number, percent: number | undefined): Error {
  const at = percent === undefined ? 'nothing yet' : `${percent}%`
  logTranscriber(
    `The transcriber's speech model stopped arriving: no progress for ${Math.round(stallMs / 1000)} s, at ${at}. It was stopped.`,
  )
  return new WordedError(
    sentence(
      'Vellora could not get {model}. It stopped arriving: nothing more came for {minutes} minutes, so Vellora stopped it. Check that this computer is online, then make this step again.',
      { model: asSentence(MODEL), minutes: Math.round(stallMs / 60_000) },
    ),
  )
}

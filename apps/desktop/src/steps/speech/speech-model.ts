import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { fieldsOf, recordsIn } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { withFileLock } from '../../files/folder-lock.ts'
import { bytesFreeOn } from '../../first-use/file-facts.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { endedWith, lastWords } from '../../programs/run-program.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { type FetchProgress, fetchSpeechModel, type SpeechModelPlace } from './fetch-speech-model.ts'
import { claimNote, isLive, readNote, removeNote } from './speech-model-note.ts'
import { type TranscriberProgram, transcriberHome, transcriberProgram } from './transcriber.ts'
import { jsonAnswerOf, startedWith, startOwn } from './transcriber-environment.ts'
import { logTranscriber } from './transcriber-log.ts'

export type SpeechModelTuning = {
  readonly stallMs?: number
  readonly pollMs?: number
  readonly bytesFree?: (folder: string) => Promise<number | undefined>
}

const MIB = 1024 * 1024
const GIB = 1024 * MIB
const ROOM_NEEDED_BYTES = 750 * MIB
const RUNTIME_PROBE_TIMEOUT_MS = 2 * 60_000
const LOOK_TIMEOUT_MS = 2 * 60_000
const SPEECH_MODEL_STALL_MS = 5 * 60_000
const NOTE_GRACE_MS = 30_000
const WAIT_POLL_MS = 2000

const RUNTIME_BINDING = join('node_modules', 'sherpa-onnx-node', 'sherpa-onnx.js')
const RUNTIME_PROBE = `try { require(process.env.VELLORA_RUNTIME_PATH) } catch (error) {
  console.error(String(error.message).replace(/\\s+/g, ' ')); process.exitCode = 1 }`

const GETTING_THE_MODEL = 'Getting the speech model the transcriber hears with (about 640 MB, once only)'

const ensured = new Map<string, Promise<void>>()

/** Fetches the speech model ahead of the first Post that needs it. */
export async function prepareTranscriber(signal: AbortSignal): Promise<void> {
  let program: TranscriberProgram
  try {
    program = transcriberProgram()
  } catch {
    // The step that needs it says so.
    return
  }
  if (program.own) await speechModelIsThere(program, startedWith(true), signal)
}

/** All callers of a process share one try, which runs under the first one's signal. */
export function speechModelIsThere(
  { file, folder }: Extract<TranscriberProgram, { own: true }>,
  environment: NodeJS.ProcessEnv,
  signal: AbortSignal,
): Promise<void> {
  const known = ensured.get(file)
  if (known) return known
  const ensuring = ensureSpeechModel({ cli: file, folder, home: transcriberHome(), environment, signal })
  ensured.set(file, ensuring)
  ensuring.catch(() => ensured.delete(file))
  return ensuring
}

export async function ensureSpeechModel(
  place: SpeechModelPlace,
  tuning: SpeechModelTuning = {},
): Promise<void> {
  await checkRuntime(place)
  if (await modelIsInstalled(place)) return
  const status = showEveryTenth()
  try {
    await fetchOrWait(place, tuning, status.show)
  } finally {
    status.end()
  }
}

async function checkRuntime({ folder, environment, signal }: SpeechModelPlace): Promise<void> {
  const run = await startOwn("Looking at the transcriber's listening part", ['-e', RUNTIME_PROBE], {
    env: { ...environment, VELLORA_RUNTIME_PATH: join(folder, RUNTIME_BINDING) },
    signal,
    timeoutMs: RUNTIME_PROBE_TIMEOUT_MS,
  })
  if (run.code === 0) return
  logTranscriber(
    `The transcriber's runtime did not load (it ended with ${endedWith(run.code, run.signal)}): ${lastWords(run.stderr)}`,
  )
  throw new PermanentStepFailure(
    "The part of Vellora's built-in transcriber that does the listening would not start on this computer, so it cannot hear the voice. A security program blocking it is the usual reason. Installing Vellora again puts it back.",
  )
}

async function modelIsInstalled({ cli, environment, signal }: SpeechModelPlace): Promise<boolean> {
  const run = await startOwn(
    "Looking for the transcriber's speech model",
    [cli, 'models', 'list', '--json'],
    {
      env: environment,
      signal,
      timeoutMs: LOOK_TIMEOUT_MS,
    },
  )
  const models = run.code === 0 ? recordsIn(fieldsOf(jsonAnswerOf(run)).models) : []
  return models.some(({ engine, installed }) => engine === 'parakeet' && installed === true)
}

/** Of all Vellora's processes, the one that holds the note fetches; the others show its progress. */
async function fetchOrWait(
  place: SpeechModelPlace,
  { stallMs = SPEECH_MODEL_STALL_MS, pollMs = WAIT_POLL_MS, bytesFree = bytesFreeOn }: SpeechModelTuning,
  show: (progress?: FetchProgress) => void,
): Promise<void> {
  const { home, signal } = place
  let hasWaited = false
  for (;;) {
    const note = await readNote(home)
    const found = isLiveNote(note) ? undefined : await withFileLock(join(home, 'speech-model.lock'), takeNote)
    if (found === 'installed') return
    if (found) {
      show()
      return fetchSpeechModel(place, stallMs, progress => {
        found.update(progress)
        show(progress)
      }).finally(found.release)
    }
    hasWaited = true
    show(note?.progress)
    await sleep(pollMs, undefined, { signal }).catch(() => Promise.reject(stoppedError()))
  }

  function isLiveNote(note: Awaited<ReturnType<typeof readNote>>) {
    return note !== undefined && isLive(note, stallMs + NOTE_GRACE_MS)
  }

  /** Only under the lock, or two processes could each take a dead one's note from the other, and both fetch. */
  async function takeNote() {
    const note = await readNote(home)
    if (isLiveNote(note)) return undefined
    if (hasWaited && (await modelIsInstalled(place))) return 'installed'
    checkRoom(await bytesFree(home))
    if (note) await removeNote(home)
    return claimNote(home)
  }
}

function checkRoom(free: number | undefined): void {
  if (free === undefined || free >= ROOM_NEEDED_BYTES) return
  throw new PermanentStepFailure(
    sentence(
      'There is not enough room on this computer to get the speech model its transcriber hears with: it needs about {needed} free on the drive Vellora keeps its files on, and {free} is free. Free some space, then make this step again.',
      { needed: sizeText(ROOM_NEEDED_BYTES), free: sizeText(free) },
    ),
  )
}

function sizeText(bytes: number): string {
  return bytes >= GIB ? `${(bytes / GIB).toFixed(1)} GB` : `${Math.floor(bytes / MIB)} MB`
}

function showEveryTenth() {
  let shown: number | undefined
  return {
    show(progress?: FetchProgress) {
      const percent = progress?.percent ?? 0
      if (shown !== undefined && percent < shown + 10 && !(percent === 100 && shown < 100)) return
      shown = percent
      const sofar = progress ? `: ${percent}% (${progress.done} of ${progress.total})` : ''
      showStepStatus(GETTING_THE_MODEL + sofar)
    },
    end() {
      if (shown !== undefined) showStepStatus(null)
    },
  }
}

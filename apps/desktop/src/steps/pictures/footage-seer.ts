import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { fieldsOf, isNumber } from '@vellora/records/core/parsed.ts'
import { LOOK_STEP_SECONDS } from '@vellora/records/timings/shots/shot-starts.ts'
import { discard } from '../../files/move-and-remove.ts'
import { FOOTAGE_SEER_KIT } from '../../first-use/script-kits.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { endedWith, lastWords } from '../../programs/run-program.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { ownScriptIn, scriptDownloadFailure, scriptProgress } from '../speech/own-scripts.ts'
import { transcriberHome } from '../speech/transcriber.ts'
import { startOwn, transcriberEnvironment } from '../speech/transcriber-environment.ts'
import { logTranscriber } from '../speech/transcriber-log.ts'

/** A vector of length 1: the closer two are, the more alike their pictures look. */
type Sight = readonly number[]

export type FootageToSee = {
  /** The footage seer's script. */
  readonly seer: string
  readonly ffmpeg: FfmpegPrograms
  readonly footage: string
  readonly work: string
  readonly models?: string
  readonly signal: AbortSignal
}

const SEEN_SIZE = 224
const SEER_TIMEOUT_MS = 15 * 60_000
const FFMPEG_TIMEOUT_MS = 5 * 60_000

export function footageSeerIn(transcriberFolder: string): string | undefined {
  return ownScriptIn(transcriberFolder, 'see-footage', FOOTAGE_SEER_KIT)
}

export function footageSeerModels(): string {
  return join(transcriberHome(), 'footage-seer')
}

/** One sight for every `LOOK_STEP_SECONDS` of the footage. */
export async function seeFootage(job: FootageToSee): Promise<readonly Sight[]> {
  const pictures = join(job.work, 'seen.rgb')
  const answer = join(job.work, 'sights.json')
  try {
    const filter = `fps=${1 / LOOK_STEP_SECONDS},scale=${SEEN_SIZE}:${SEEN_SIZE},format=rgb24`
    const args = argv`-y -v error ${mediaInput(job.footage)} -an -vf ${filter} -f rawvideo ${pictures}`
    const options = { signal: job.signal, timeoutMs: FFMPEG_TIMEOUT_MS }
    await runToEnd('Getting the footage ready to see', job.ffmpeg.ffmpeg, args, options)
    await runSeer(job, pictures, answer)
    const { sights } = fieldsOf(JSON.parse(await readFile(answer, 'utf8')))
    if (Array.isArray(sights) && sights.every(isSight)) return sights
    throw new Error('The footage seer wrote no sights.')
  } finally {
    showStepStatus(null)
    await discard(pictures, answer)
  }
}

async function runSeer(
  { seer, models, signal }: FootageToSee,
  pictures: string,
  answer: string,
): Promise<void> {
  const args = argv`${seer} ${pictures} ${SEEN_SIZE} ${SEEN_SIZE} ${answer} ${models ?? footageSeerModels()}`
  const run = await startOwn('The footage seer', args, {
    env: transcriberEnvironment(),
    signal,
    timeoutMs: SEER_TIMEOUT_MS,
    onStderr(piece) {
      const progress = scriptProgress(piece)
      if (progress && progress.name !== 'pictures') {
        showStepStatus(`Getting Vellora's footage seer ready (${progress.percent}%)`)
      }
    },
  })
  if (run.code === 0) return
  logTranscriber(
    `The footage seer failed (it ended with ${endedWith(run.code, run.signal)}): ${lastWords(run.stderr)}`,
  )
  throw (
    scriptDownloadFailure(run.stderr) ??
    new Error('Vellora stopped looking at the footage before it was done.')
  )
}

function isSight(value: unknown): value is Sight {
  return Array.isArray(value) && value.every(isNumber)
}

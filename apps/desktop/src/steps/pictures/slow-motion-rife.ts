/*
 * Slows a clip by doubling its pictures with RIFE. The clip is taken apart into numbered pictures,
 * the tool fills a second folder with twice as many, and those are encoded at the clip's own rate,
 * so they last twice as long. All of this happens in one temporary folder beside the output, which
 * the outer function removes whether the work ends well or throws.
 */
import { mkdir, mkdtemp } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { messageOf } from '../../base/error-message.ts'
import { remove } from '../../files/move-and-remove.ts'
import { logInstallerTool, runInstallerTool, toolFailure } from '../../programs/installer-tools.ts'
import {
  FRAME_WORK_TIMEOUT_MS,
  RIFE_TIMEOUT_MS,
  refuseTooShort,
  type SlowMotionJob,
  type SlowMotionResult,
} from './slow-motion-job.ts'
import { countFrames, encodeFrames, extractFrames, FRAME_PATTERN, frameRateOf } from './video-frames.ts'

const RIFE_MODEL = 'rife-v4.6'
const DOING = 'Slowing a clip down'

export async function slowMotionWithRife(job: SlowMotionJob): Promise<SlowMotionResult> {
  await mkdir(dirname(job.output), { recursive: true })
  // `mkdtemp` does not make missing parents, so the output's folder has to exist by now.
  const work = await mkdtemp(join(dirname(job.output), 'slow-motion-'))
  try {
    // The `await` matters: without it `finally` would remove the folder while the work still runs
    // in it.
    return await doubleIn(work, job)
  } finally {
    // A failed removal is only logged, because a throw from `finally` would replace the result or
    // the first error.
    await remove(work).catch(error =>
      logInstallerTool(`${DOING}: the pictures it worked on could not be removed (${messageOf(error)}).`),
    )
  }
}

export function rifeArguments(picturesIn: string, picturesOut: string): readonly string[] {
  return ['-i', picturesIn, '-o', picturesOut, '-m', RIFE_MODEL, '-g', '0', '-f', FRAME_PATTERN]
}

async function doubleIn(work: string, job: SlowMotionJob): Promise<SlowMotionResult> {
  const { input, output, ffmpeg, signal, timeoutMs = RIFE_TIMEOUT_MS } = job
  const options = { signal, timeoutMs: FRAME_WORK_TIMEOUT_MS }
  const picturesIn = join(work, 'in')
  const picturesOut = join(work, 'out')

  const rate = await frameRateOf(ffmpeg.ffprobe, input, options)
  await extractFrames(ffmpeg.ffmpeg, input, picturesIn, rate, options)
  const given = await countFrames(picturesIn)
  refuseTooShort(given)

  await mkdir(picturesOut)
  const run = await runInstallerTool('rife', rifeArguments(picturesIn, picturesOut), { signal, timeoutMs })
  if (run.code !== 0) throw toolFailure('rife', DOING, run)
  const frames = await countFrames(picturesOut)
  // An exit code of 0 is not enough: 30 pictures given must have become 60.
  if (frames !== 2 * given) {
    logInstallerTool(`${DOING}: RIFE was given ${given} pictures and made ${frames}, not ${2 * given}.`)
    throw new Error(
      "Vellora's built-in slow motion finished without making all the pictures of the slowed clip. Making this step again usually fixes it.",
    )
  }
  await encodeFrames(ffmpeg.ffmpeg, { folder: picturesOut, rate, output }, options)
  return { output, frames, way: 'rife' }
}

import { getCompileCacheDir } from 'node:module'
import { availableParallelism } from 'node:os'
import { clamp } from '@vellora/records/core/clamp.ts'
import { isText } from '@vellora/records/core/parsed.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { readRemotionProgress, remotionFailure } from './remotion-output.ts'
import type { RemotionVideoCode } from './video-code.ts'

export type RemotionJob = {
  readonly code: RemotionVideoCode
  /** Only for video code that is not a bundle. */
  readonly publicDir?: string
  readonly composition: string
  readonly output: string
  /** The JSON file of the composition's props. */
  readonly props: string
  /** The FFmpeg that decodes footage and encodes the frames. */
  readonly ffmpeg: string
  readonly browser?: string
  /** Frames drawn at once. */
  readonly concurrency?: number
  readonly parallelEncoding?: boolean
  readonly tabWaitMs?: number
  readonly maxBitsPerSecond?: number
  /** Of one try. */
  readonly timeoutMs: number
  /** With `false` there is one try, without the graphics card. */
  readonly onTheCard?: boolean
  readonly progress?: { readonly frames: number; readonly report: (progress: StepProgress) => void }
  readonly signal: AbortSignal
}

/** Leaves one processor thread to the rest of the application. */
export function defaultConcurrency(): number {
  return clamp(availableParallelism() - 1, 1, 8)
}

/** Draws a composition into a video without sound, with the renderer in compositions/film-renderer.ts. */
export async function renderWithRemotion(job: RemotionJob): Promise<void> {
  const { code, progress, signal, timeoutMs } = job
  if (progress && progress.frames > 0) {
    progress.report({ count: { unit: 'frames', done: 0, total: progress.frames }, fill: 0 })
  }
  const render = (...flags: string[]) =>
    runToEnd('The Remotion render', process.execPath, [...renderArguments(job), ...flags], {
      cwd: code.folder,
      // Without the cache, each of the renderer's threads compiles the compositions anew.
      env: { ...process.env, NODE_COMPILE_CACHE: getCompileCacheDir(), VELLORA_RENDER_FFMPEG: job.ffmpeg },
      signal,
      timeoutMs,
      reason: remotionFailure,
      onStdout: progress && readRemotionProgress(progress.report),
    })

  if (job.onTheCard === false) await render()
  else await render('--gl=angle').catch(error => (signal.aborted ? Promise.reject(error) : render()))
}

function renderArguments(job: RemotionJob): readonly string[] {
  const ceiling = job.maxBitsPerSecond && `${Math.floor(job.maxBitsPerSecond / 1000)}k`
  const browser = job.browser ?? process.env.REMOTION_BROWSER
  const flags = [
    `--props=${job.props}`,
    job.publicDir && `--public-dir=${job.publicDir}`,
    '--codec=h264',
    '--crf=18',
    ceiling && `--max-rate=${ceiling}`,
    ceiling && `--buffer-size=${ceiling}`,
    `--concurrency=${job.concurrency ?? defaultConcurrency()}`,
    `--log=${job.progress ? 'warn' : 'error'}`,
    job.tabWaitMs && `--timeout=${job.tabWaitMs}`,
    job.parallelEncoding === false && '--disallow-parallel-encoding',
    browser && `--browser-executable=${browser}`,
  ]
  return [
    job.code.remotionCli,
    'render',
    job.code.entry,
    job.composition,
    job.output,
    ...flags.filter(isText),
  ]
}

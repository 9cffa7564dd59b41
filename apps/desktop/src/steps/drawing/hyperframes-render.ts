import { dirname } from 'node:path'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { inScratchFolder } from '../../files/work-folders.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { endedWith, lastWords, type ProgramRun, type ProgramRunOptions } from '../../programs/run-program.ts'
import { runUnlessStopped } from '../../programs/run-to-end.ts'
import { type TranscriberProgram, transcriberProgram } from '../speech/transcriber.ts'
import { hyperframesEnvironment, startOwn } from '../speech/transcriber-environment.ts'
import { logTranscriber } from '../speech/transcriber-log.ts'
import { type DrawnPage, hyperframesLimits, limitsToFolders } from './hyperframes-limits.ts'
import { type RenderRefusal, readRenderProgress, renderRefusal } from './hyperframes-output.ts'
import { outputLines } from './output-lines.ts'
import { defaultConcurrency } from './remotion-render.ts'

type RenderSettings = {
  readonly project: string
  readonly output: string
  readonly fps: number
  readonly workers?: number
  readonly crf?: number
}

export type HyperframesRender = RenderSettings & {
  readonly ffmpeg: FfmpegPrograms
  readonly signal: AbortSignal
  /** Without one, HyperFrames looks for a browser itself. */
  readonly browser?: string
  /** Anybody may have written the page. */
  readonly isForeign?: boolean
  readonly timeoutMs?: number
  readonly onProgress?: (progress: StepProgress) => void
}

export const HYPERFRAMES_RENDER_TIMEOUT_MS = 90 * 60_000

const RENDERER = 'The film renderer'

export async function renderWithHyperframes(render: HyperframesRender): Promise<void> {
  const { ffmpeg, browser, signal, timeoutMs = HYPERFRAMES_RENDER_TIMEOUT_MS, onProgress } = render
  const folders = render.isForeign ? [render.project, dirname(render.output)] : undefined
  const onLine = (line: string) => {
    const progress = readRenderProgress(line)
    if (progress) onProgress?.(progress)
  }
  const output = { onStdout: outputLines(onLine), onStderr: outputLines(onLine) }
  const run = await startHyperframes(
    RENDERER,
    hyperframesRenderArgs(render),
    { ffmpeg, browser, folders },
    { signal, timeoutMs, ...output },
  )
  if (run.code === 0) return
  const { sentence, permanent } = loggedRefusal(RENDERER, run)
  throw permanent ? new PermanentStepFailure(sentence) : new Error(sentence)
}

export function hyperframesRenderArgs(settings: RenderSettings): readonly string[] {
  const { project, output, fps, workers = defaultConcurrency(), crf } = settings
  const quality = crf === undefined ? [] : ['--crf', String(crf)]
  return [
    'render',
    project,
    '--output',
    output,
    '--fps',
    String(fps),
    '--workers',
    String(workers),
    ...quality,
  ]
}

/** `what` names the run in failures: "The Storyboard". */
export async function startHyperframes(
  what: string,
  args: readonly string[],
  page: DrawnPage,
  options: Omit<ProgramRunOptions, 'env'>,
): Promise<ProgramRun> {
  const program = rendererProgram()
  const script = [program.file, ...args]
  async function start(home?: string) {
    const held = home === undefined ? undefined : await limitsToFolders(program, page, home)
    const env = hyperframesEnvironment(program.own, {
      HYPERFRAMES_FFMPEG_PATH: page.ffmpeg.ffmpeg,
      HYPERFRAMES_FFPROBE_PATH: page.ffmpeg.ffprobe,
      ...(page.browser && { HYPERFRAMES_BROWSER_PATH: page.browser }),
      ...(await hyperframesLimits(page, held)),
    })
    if (program.own) return startOwn(what, script, { ...options, env })
    return runUnlessStopped(what, process.execPath, script, { ...options, env })
  }
  return page.folders ? inScratchFolder('vellora-hyperframes-', start) : start()
}

/** Logs the last words of a failed run, and sorts it by them. */
export function loggedRefusal(what: string, { code, signal, stdout, stderr }: ProgramRun): RenderRefusal {
  const output = `${lastWords(stdout.toString())} ${lastWords(stderr)}`
  logTranscriber(`${what} failed (it ended with ${endedWith(code, signal)}): ${output}`)
  return renderRefusal(output)
}

function rendererProgram(): TranscriberProgram {
  try {
    return transcriberProgram()
  } catch (cause) {
    if (!(cause instanceof PermanentStepFailure)) throw cause
    throw new PermanentStepFailure(
      "Vellora's film renderer is missing from this computer, so it cannot draw the film. Installing Vellora again puts it back.",
      { cause },
    )
  }
}

import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { endedWith, lastWords, type ProgramRun, type ProgramRunOptions } from '../../programs/run-program.ts'
import { runUnlessStopped } from '../../programs/run-to-end.ts'
import { PermanentStepFailure } from '../../runner/step-failures.ts'
import { type TranscriberProgram, transcriberProgram } from '../speech/transcriber.ts'
import { hyperframesEnvironment, startOwn } from '../speech/transcriber-environment.ts'
import { logTranscriber } from '../speech/transcriber-log.ts'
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
  readonly timeoutMs?: number
  readonly onProgress?: (progress: StepProgress) => void
}

export const HYPERFRAMES_RENDER_TIMEOUT_MS = 90 * 60_000

const RENDERER = 'The film renderer'

export async function renderWithHyperframes(render: HyperframesRender): Promise<void> {
  const { ffmpeg, browser, signal, timeoutMs = HYPERFRAMES_RENDER_TIMEOUT_MS, onProgress } = render
  const { program, env } = hyperframesCommand(ffmpeg, browser)
  const onLine = (line: string) => {
    const progress = readRenderProgress(line)
    if (progress) onProgress?.(progress)
  }
  const run = await startHyperframes(RENDERER, program, hyperframesRenderArgs(render), {
    env,
    signal,
    timeoutMs,
    onStdout: outputLines(onLine),
    onStderr: outputLines(onLine),
  })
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

export function hyperframesCommand(
  { ffmpeg, ffprobe }: FfmpegPrograms,
  browser?: string,
): { readonly program: TranscriberProgram; readonly env: NodeJS.ProcessEnv } {
  const program = rendererProgram()
  const env = hyperframesEnvironment(program.own, {
    HYPERFRAMES_FFMPEG_PATH: ffmpeg,
    HYPERFRAMES_FFPROBE_PATH: ffprobe,
    ...(browser && { HYPERFRAMES_BROWSER_PATH: browser }),
  })
  return { program, env }
}

/** `what` names the run in failures: "The Storyboard". */
export function startHyperframes(
  what: string,
  { file, own }: TranscriberProgram,
  args: readonly string[],
  options: ProgramRunOptions,
): Promise<ProgramRun> {
  if (own) return startOwn(what, [file, ...args], options)
  return runUnlessStopped(what, process.execPath, [file, ...args], options)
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

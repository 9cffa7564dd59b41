/** Both sides of the look process, which vets a chosen video so that a stuck ffprobe never holds up the window. */
import { fileURLToPath } from 'node:url'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { createWarnings, type WarningLog } from '../../base/warnings.ts'
import type { ParentPort, ProcessCalls, UtilityProcess } from '../../runtime/runtime.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import type { MakingConfig } from './worker-protocol.ts'

const ENTRY = fileURLToPath(new URL('look-entry.ts', import.meta.url))

export type LookConfig = Pick<
  MakingConfig,
  'transcriberFolder' | 'transcriberHome' | 'storybookRender' | 'bundledFfmpeg'
>

export type LookDeps = {
  /** Starts a look process. Its `kill` ends all that the process started too. */
  readonly start: () => UtilityProcess
  readonly config: LookConfig
  readonly logger?: WarningLog
}

/** The sentence that refuses a video, or `undefined`, also when the look failed. Never rejects. */
export type VideoLook = (source: string, signal: AbortSignal) => Promise<string | undefined>

export function startLookProcess(processes: Pick<ProcessCalls, 'startUtility'>): UtilityProcess {
  return processes.startUtility(ENTRY, 'Vellora looking at a video')
}

/** The caller's signal is the only time limit. */
export function lookInOwnProcess({ start, config, logger }: LookDeps): VideoLook {
  const { warn } = createWarnings(logger)
  return async (source, signal) => {
    if (signal.aborted) return undefined
    let looker: UtilityProcess
    try {
      looker = start()
    } catch (error) {
      warn(`Vellora could not start a process to look at a video: ${describeFailure(error)}`)
      return undefined
    }
    const answer = firstAnswer(looker, signal)
    looker.post({ type: 'look', source, config })
    const { refusal, trouble } = await answer
    if (trouble) warn(trouble)
    try {
      looker.kill()
    } catch (error) {
      warn(
        `Vellora could not end the process that looked at a video, nor what it started: ${describeFailure(error)}`,
      )
    }
    return refusal
  }
}

export function serveLook(
  port: ParentPort,
  look: (source: string, config: LookConfig) => Promise<string | undefined>,
): void {
  port.onMessage(message => {
    const asked = readLook(message)
    if (!asked) return
    void look(asked.source, asked.config)
      .catch(() => undefined)
      .then(refusal => port.post({ type: 'looked', refusal: refusal ?? null }))
  })
}

function firstAnswer(looker: UtilityProcess, signal: AbortSignal) {
  const { promise, resolve } = Promise.withResolvers<{
    readonly refusal?: string
    readonly trouble?: string
  }>()
  const stop = () => resolve({ trouble: 'The look at a video was stopped before the process answered.' })
  signal.addEventListener('abort', stop)
  looker.onMessage(message => {
    const refusal = readLooked(message)
    if (refusal !== undefined) resolve(refusal === null ? {} : { refusal })
  })
  looker.onExit(code =>
    resolve({ trouble: `The process that looked at a video ended (exit code ${code}) before it answered.` }),
  )
  return promise.finally(() => signal.removeEventListener('abort', stop))
}

/** Null is an answer too: the video may be taken in. */
function readLooked(message: unknown): string | null | undefined {
  const { type, refusal } = fieldsOf(message)
  return type === 'looked' && (refusal === null || isString(refusal)) ? refusal : undefined
}

function readLook(message: unknown): { readonly source: string; readonly config: LookConfig } | undefined {
  const { type, source, config } = fieldsOf(message)
  const { transcriberFolder, transcriberHome, storybookRender, bundledFfmpeg: pair } = fieldsOf(config)
  const { ffmpeg, ffprobe } = fieldsOf(pair)
  const bundledFfmpeg = isString(ffmpeg) && isString(ffprobe) ? { ffmpeg, ffprobe } : undefined
  if (type !== 'look' || !isString(source)) return undefined
  if (!isString(transcriberFolder) || !isString(transcriberHome)) return undefined
  if (storybookRender !== undefined && !isString(storybookRender)) return undefined
  if (pair !== undefined && !bundledFfmpeg) return undefined
  return { source, config: { transcriberFolder, transcriberHome, storybookRender, bundledFfmpeg } }
}

import { clamp } from '@vellora/records/core/clamp.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'

/** Makes FFmpeg write its progress to its standard output. These arguments come first. */
export const FFMPEG_PROGRESS_ARGS = ['-progress', 'pipe:1', '-nostats'] as const

export type FfmpegProgress = {
  /** How long the written file is going to be. */
  readonly seconds: number
  /** Reports how much is written, from 0 to 1. */
  readonly report: (fill: number, note?: string) => void
  readonly note?: string
}

type ProgressBlock = { readonly seconds: number | undefined; readonly ended: boolean }

/** Reports a run's progress as its step's; `undefined` without a `report`. */
export function ffmpegProgress(
  report: ((progress: StepProgress) => void) | undefined,
  seconds: number,
  note: string,
): FfmpegProgress | undefined {
  return report && { seconds, report: fill => report({ fill, note }) }
}

/** A listener for FFmpeg's standard output that reports the progress it reads there. */
export function watchFfmpeg({ seconds, report, note }: FfmpegProgress): (piece: Uint8Array) => void {
  return readFfmpegProgress(block => {
    if (block.ended) report(1, note)
    else if (block.seconds !== undefined && seconds > 0) {
      report(clamp(block.seconds / seconds, 0, 1), note)
    }
  })
}

export function readFfmpegProgress(onBlock: (block: ProgressBlock) => void): (piece: Uint8Array) => void {
  const decoder = new TextDecoder()
  let unfinished = ''
  let fields = new Map<string, string>()
  return piece => {
    const lines = (unfinished + decoder.decode(piece, { stream: true })).split('\n')
    unfinished = lines.pop() ?? ''
    for (const line of lines) {
      const equals = line.indexOf('=')
      if (equals < 0) continue
      const key = line.slice(0, equals).trim()
      const value = line.slice(equals + 1).trim()
      fields.set(key, value)
      if (key !== 'progress') continue
      onBlock({ seconds: secondsOf(fields), ended: value === 'end' })
      fields = new Map()
    }
  }
}

/** FFmpeg's "00:01:02.5" in seconds. */
export function timeInSeconds(text: string): number | undefined {
  const [, sign, hours, minutes, seconds] = /^(-?)(\d+):(\d{2}):(\d{2}(?:\.\d*)?)$/.exec(text) ?? []
  if (hours === undefined) return undefined
  const length = Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)
  return sign === '-' ? -length : length
}

function secondsOf(fields: ReadonlyMap<string, string>): number | undefined {
  const microseconds = Number(fields.get('out_time_us') || Number.NaN)
  return Number.isFinite(microseconds)
    ? microseconds / 1_000_000
    : timeInSeconds(fields.get('out_time') ?? '')
}

import { mediaInput } from '../core/media-input.ts'
import { isNumber } from '../core/parsed.ts'
import { stretchesBetween, type TimeStretch } from '../timings/time-stretches.ts'
import { BLACK_AND_FREEZE_FILTERS, readBlackFrames, readFrozenFrames } from './black-and-freeze.ts'

/** The sounds that can be measured, by the words that name them. */
export const SOUND_NAMES = { voice: 'voice', music: 'music' } as const
export type SoundKind = keyof typeof SOUND_NAMES

/** The shortest silence that is heard as one. */
export const SILENCE_SECONDS: Readonly<Record<SoundKind, number>> = { voice: 1.5, music: 1 }

/** A frame whose peak is this loud hits full scale. */
export const CLIP_PEAK_DB = -0.1

/** Slack in every comparison of measures. */
export const EPSILON = 1e-9

const SILENCE_LEVEL_DB = -50
const BLUR_LIMIT = 10

/** What FFmpeg's filters noted about one frame. */
export type PrintedFrame = { readonly time: number; readonly keys: ReadonlyMap<string, string> }

export type SoundMeasure =
  | 'noSound'
  | {
      readonly seconds: number
      readonly silences: readonly TimeStretch[]
      /** At full scale. */
      readonly loud: readonly TimeStretch[]
    }

export type PictureMeasure =
  | 'noPicture'
  | {
      readonly seconds: number
      readonly black: readonly TimeStretch[]
      readonly frozen: readonly TimeStretch[]
      /** Blurred. */
      readonly soft: readonly TimeStretch[]
      /** When the scene changes. */
      readonly cuts: readonly number[]
    }

export function soundMeasureArguments(file: string, kind: SoundKind): readonly string[] {
  const filters = [
    `silencedetect=noise=${SILENCE_LEVEL_DB}dB:d=${SILENCE_SECONDS[kind]}`,
    'astats=metadata=1:reset=1:measure_perchannel=none:measure_overall=Peak_level',
    'ametadata=mode=print:file=-',
  ]
  return ['-v', 'error', '-nostats', ...mediaInput(file), '-vn', '-af', filters.join(','), '-f', 'null', '-']
}

export function pictureMeasureArguments(file: string): readonly string[] {
  const filters = [...BLACK_AND_FREEZE_FILTERS, 'blurdetect', 'scdet', 'metadata=mode=print:file=-']
  return ['-v', 'error', '-nostats', ...mediaInput(file), '-an', '-vf', filters.join(','), '-f', 'null', '-']
}

/** FFmpeg writes very short times as "2.08e-05". */
const FRAME_LINE = /^frame:\s*\d+\s+pts:\s*-?\d+\s+pts_time:(-?[\d.]+(?:e[-+]?\d+)?)/

/** Reads the metadata that FFmpeg prints frame by frame. */
export function printedFrames(output: string): readonly PrintedFrame[] {
  const frames: { readonly time: number; readonly keys: Map<string, string> }[] = []
  for (const line of output.split(/\r?\n/)) {
    const time = FRAME_LINE.exec(line)?.[1]
    if (time !== undefined) {
      frames.push({ time: Number(time), keys: new Map() })
      continue
    }
    const note = line.trim()
    const equals = note.indexOf('=')
    const isNote = note.startsWith('lavfi.') && equals > 'lavfi.'.length && equals < note.length - 1
    if (isNote) frames.at(-1)?.keys.set(note.slice(0, equals), note.slice(equals + 1))
  }
  return frames
}

/** The stretches whose frames (by index) pass a test; a frame lasts until the next, the last until the end. */
export function heldStretches(
  frames: readonly PrintedFrame[],
  holds: (place: number) => boolean,
  end: number,
): readonly TimeStretch[] {
  const stretches: TimeStretch[] = []
  let wasHeld = false
  for (const [place, { time }] of frames.entries()) {
    const isHeld = holds(place)
    if (isHeld) {
      const start = (wasHeld ? stretches.pop()?.start : undefined) ?? time
      stretches.push({ start, end: frames[place + 1]?.time ?? Math.max(time, end) })
    }
    wasHeld = isHeld
  }
  return stretches
}

/** Reads what FFmpeg printed about a sound. The probe's length may be missing as NaN. */
export function readSoundMeasure(output: string, probedSeconds: number): Exclude<SoundMeasure, 'noSound'> {
  const frames = printedFrames(output)
  const seconds = lengthOf(frames, probedSeconds)
  const isLoud = (place: number) =>
    noted(frames[place], 'lavfi.astats.Overall.Peak_level') >= CLIP_PEAK_DB - EPSILON
  return { seconds, silences: silencesOf(frames, seconds), loud: heldStretches(frames, isLoud, seconds) }
}

export function readPictureMeasure(
  output: string,
  probedSeconds: number,
): Exclude<PictureMeasure, 'noPicture'> {
  const frames = printedFrames(output)
  const seconds = lengthOf(frames, probedSeconds)
  const isSoft = (place: number) => {
    const blur = noted(frames[place], 'lavfi.blur')
    return isNumber(blur) && blur >= BLUR_LIMIT - EPSILON
  }
  return {
    seconds,
    black: readBlackFrames(output, probedSeconds),
    frozen: readFrozenFrames(output, probedSeconds),
    soft: heldStretches(frames, isSoft, seconds),
    cuts: frames.map(frame => noted(frame, 'lavfi.scd.time')).filter(isNumber),
  }
}

function silencesOf(frames: readonly PrintedFrame[], seconds: number): readonly TimeStretch[] {
  const marks = frames.map(frame => ({
    start: Math.max(0, noted(frame, 'lavfi.silence_start')),
    end: noted(frame, 'lavfi.silence_end'),
  }))
  return stretchesBetween(marks, seconds)
}

function lengthOf(frames: readonly PrintedFrame[], probedSeconds: number): number {
  return isNumber(probedSeconds) ? probedSeconds : (frames.at(-1)?.time ?? 0)
}

/** A number that a filter noted about a frame; NaN when there is none, and for "-inf". */
function noted(frame: PrintedFrame | undefined, key: string): number {
  return Number(frame?.keys.get(key))
}

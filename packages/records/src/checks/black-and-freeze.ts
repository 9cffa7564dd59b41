import { mediaInput } from '../core/media-input.ts'
import { stretchesBetween, type TimeStretch } from '../timings/time-stretches.ts'

/** The shortest black stretch, and how dark a pixel counts as black. */
export const BLACK_FRAME_SECONDS = 0.03
export const BLACK_FRAME_LEVEL = 0.06

/** The shortest frozen stretch, and how much noise counts as standing still. */
export const FREEZE_SECONDS = 0.5
export const FREEZE_NOISE = '-60dB'

const BLACK_MARK = /^lavfi\.black_(start|end)=([\d.]+)\s*$/
const FREEZE_MARK = /^lavfi\.freezedetect\.freeze_(start|end)=([\d.]+)\s*$/

/** FFmpeg's filters that find where a picture is black or stands still. */
export const BLACK_AND_FREEZE_FILTERS = [
  `blackdetect=d=${BLACK_FRAME_SECONDS}:pix_th=${BLACK_FRAME_LEVEL}`,
  `freezedetect=n=${FREEZE_NOISE}:d=${FREEZE_SECONDS}`,
]

export function blackFrameArguments(file: string): readonly string[] {
  const filters = [...BLACK_AND_FREEZE_FILTERS, 'metadata=mode=print:file=-']
  return ['-v', 'error', '-nostats', ...mediaInput(file), '-an', '-vf', filters.join(','), '-f', 'null', '-']
}

export function readBlackFrames(output: string, seconds: number): readonly TimeStretch[] {
  return readStretches(output, BLACK_MARK, seconds)
}

export function readFrozenFrames(output: string, seconds: number): readonly TimeStretch[] {
  return readStretches(output, FREEZE_MARK, seconds)
}

function readStretches(output: string, mark: RegExp, seconds: number): readonly TimeStretch[] {
  const marks = output.split('\n').flatMap(line => {
    const [, side, second] = mark.exec(line) ?? []
    return side === undefined ? [] : [{ [side]: Number(second) }]
  })
  return stretchesBetween(marks, seconds)
}

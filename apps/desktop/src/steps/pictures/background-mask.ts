import { clamp } from '@vellora/records/core/clamp.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { BackgroundModel } from '@vellora/records/steps/tools/remove-background-step.ts'
import { WordedError } from '../../base/worded-error.ts'
import { colourPlanes, imageNetLevel, MEAN } from './colour-planes.ts'

export const MODEL_SIDE = 1024

const PIXELS = MODEL_SIDE * MODEL_SIDE

/** A model's input, from the picture's RGB bytes. */
export function pictureNumbers(rgb: Uint8Array, model: BackgroundModel): Float32Array {
  if (rgb.length !== PIXELS * 3) {
    throw new WordedError(
      sentence(
        'The picture for the model is {length} bytes, and {expected} were expected (1024 by 1024, three colours).',
        { length: rgb.length, expected: PIXELS * 3 },
      ),
    )
  }
  if (model === 'birefnet_lite') return colourPlanes(rgb, imageNetLevel)
  const brightest = rgb.reduce((most, byte) => Math.max(most, byte), 1)
  return colourPlanes(rgb, (byte, colour) => byte / brightest - MEAN[colour])
}

/** One grey level a pixel, from a model's output; 255 keeps the pixel. */
export function maskBytes(values: Float32Array, model: BackgroundModel): Uint8Array {
  if (values.length !== PIXELS) {
    throw new WordedError(
      sentence('The model drew {length} values, and {expected} were expected (1024 by 1024).', {
        length: values.length,
        expected: PIXELS,
      }),
    )
  }
  if (!values.every(Number.isFinite)) throw new Error('The model drew a value that is not a number.')
  const shareOf = model === 'isnet' ? stretched(values) : (value: number) => 1 / (1 + Math.exp(-value))
  return Uint8Array.from(values, value => Math.round(clamp(shareOf(value), 0, 1) * 255))
}

function stretched(values: Float32Array): (value: number) => number {
  const lowest = values.reduce((least, value) => Math.min(least, value))
  const range = values.reduce((most, value) => Math.max(most, value)) - lowest
  return value => (range > 0.000001 ? (value - lowest) / range : value)
}

import { clamp } from '@vellora/records/core/clamp.ts'

const HEADER_BYTES = 44

/** A 16-bit mono WAV file of samples from -1 to 1. */
export function wavFile(samples: Float32Array, sampleRate: number): Buffer {
  const dataBytes = samples.length * 2
  const file = Buffer.alloc(HEADER_BYTES + dataBytes)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + dataBytes, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20) // PCM
  file.writeUInt16LE(1, 22) // channels
  file.writeUInt32LE(sampleRate, 24)
  file.writeUInt32LE(sampleRate * 2, 28)
  file.writeUInt16LE(2, 32) // bytes a frame
  file.writeUInt16LE(16, 34) // bits a sample
  file.write('data', 36)
  file.writeUInt32LE(dataBytes, 40)
  for (const [index, sample] of samples.entries()) {
    file.writeInt16LE(Math.round(clamp(sample, -1, 1) * 32_767), HEADER_BYTES + index * 2)
  }
  return file
}

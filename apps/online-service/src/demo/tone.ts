const RATE = 8000
const HEAD_BYTES = 44

/** A WAV file of one soft tone. */
export function plainTone(hertz: number, seconds: number): Buffer {
  const samples = RATE * seconds
  const file = Buffer.alloc(HEAD_BYTES + samples * 2)
  file.write('RIFF', 0, 'latin1')
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8, 'latin1')
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36, 'latin1')
  file.writeUInt32LE(samples * 2, 40)
  for (let place = 0; place < samples; place += 1) {
    const loudness = 6000 * Math.min(1, place / RATE, (samples - place) / RATE)
    const sample = loudness * Math.sin((2 * Math.PI * hertz * place) / RATE)
    file.writeInt16LE(Math.round(sample), HEAD_BYTES + place * 2)
  }
  return file
}

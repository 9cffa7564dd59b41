/*
 * Turns narration text into one waveform with the Kokoro model. The text is normalized and split
 * into words and punctuation, the words become phonemes, and the whole is cut into chunks, turned
 * into tokens and spoken chunk by chunk. The waveforms are then joined with short silences.
 * Everything the model needs is handed in through `Kokoro`, whose `phonemize` must answer with one
 * entry per text, in the same order.
 */
import type { OnnxModel, OnnxRuntime } from '../../programs/onnx-runtime.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { chunkSounds, STYLE_SIZE, tidySounds, tokenizeSounds, type Vocabulary } from './kokoro-sounds.ts'
import { narrationSections, normalizeText } from './kokoro-text.ts'

export type Kokoro = {
  readonly runtime: OnnxRuntime
  readonly model: OnnxModel
  readonly vocabulary: Vocabulary
  readonly voice: Float32Array
  readonly english: boolean
  /** Returns the phonemes of each text. */
  readonly phonemize: (texts: readonly string[]) => Promise<readonly string[]>
  readonly signal: AbortSignal
}

export const SAMPLE_RATE = 24_000

const MAX_TOKENS = 510
/**
 * 3600 samples at this rate.
 */
const PAUSE_SAMPLES = 0.15 * SAMPLE_RATE

export async function speakWithKokoro(text: string, speed: number, kokoro: Kokoro): Promise<Float32Array> {
  // Symbols the vocabulary lacks are dropped, and a chunk left with no token but 0 is skipped, as
  // it holds nothing to say.
  const chunks = chunkSounds(await soundsOf(text, kokoro))
    .map(chunk => tokenizeSounds(chunk, kokoro.vocabulary))
    .filter(tokens => tokens.some(token => token !== 0))
  if (chunks.length === 0) throw new Error('There is nothing in the narration that the voice can say.')
  const waveforms: Float32Array[] = []
  for (const tokens of chunks) {
    // The model isn't given the signal, so a stop takes effect between chunks.
    if (kokoro.signal.aborted) throw stoppedError()
    waveforms.push(await speakChunk(tokens.slice(0, MAX_TOKENS), speed, kokoro))
  }
  return joinedWithPauses(waveforms)
}

async function soundsOf(text: string, { english, phonemize }: Kokoro): Promise<string> {
  const sections = narrationSections(normalizeText(text, english))
  const words = sections.filter(({ isWords }) => isWords)
  const sounds = await phonemize(words.map(section => section.text.trim()))
  // With a differing count, sounds would be put in the place of other words.
  if (sounds.length !== words.length) {
    throw new Error('The sounds eSpeak NG gave do not match the words it was given.')
  }
  // `indexOf` compares the section objects, not their text, so a repeated phrase still gets its
  // own sounds. "Hello, world!" sends "Hello" and "world" and puts the comma and exclamation mark
  // back around their sounds.
  const spoken = sections.map(section => (section.isWords ? sounds[words.indexOf(section)] : section.text))
  return tidySounds(spoken.join(''), english)
}

async function speakChunk(tokens: readonly number[], speed: number, kokoro: Kokoro): Promise<Float32Array> {
  const { runtime, model, voice } = kokoro
  // The row is the token count without the two zeros added below, held to the last row: with 510
  // rows, 510 tokens use row 509.
  const row = Math.min(tokens.length, voice.length / STYLE_SIZE - 1)
  const inputs = {
    input_ids: new runtime.Tensor('int64', BigInt64Array.from([0, ...tokens, 0], BigInt), [
      1,
      tokens.length + 2,
    ]),
    style: new runtime.Tensor('float32', voice.slice(row * STYLE_SIZE, (row + 1) * STYLE_SIZE), [
      1,
      STYLE_SIZE,
    ]),
    speed: new runtime.Tensor('float32', Float32Array.of(speed), [1]),
  }
  const { waveform } = await model.run(inputs, ['waveform'])
  if (!(waveform?.data instanceof Float32Array)) throw new Error('The voice model gave no waveform.')
  return waveform.data
}

function joinedWithPauses(waveforms: readonly Float32Array[]): Float32Array {
  // Starting at minus one pause leaves none after the last waveform: 24,000 and 12,000 samples
  // give 39,600. An empty list would make the length negative, which the caller rules out.
  const speech = new Float32Array(
    waveforms.reduce((sum, { length }) => sum + length + PAUSE_SAMPLES, -PAUSE_SAMPLES),
  )
  let at = 0
  for (const waveform of waveforms) {
    // The gaps need no writing, since a new `Float32Array` is all zeros, which is silence.
    speech.set(waveform, at)
    at += waveform.length + PAUSE_SAMPLES
  }
  return speech
}

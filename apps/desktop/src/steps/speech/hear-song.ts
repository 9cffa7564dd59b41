/** The song hearer's own process: SAMPLES TRANSCRIPT MODELS [LANGUAGE [speech]]. */
import { readFile, writeFile } from 'node:fs/promises'
import { env, pipeline } from '@huggingface/transformers'
import { SONG_HEARER_KIT } from '../../first-use/script-kits.ts'
import { floatsOf } from './kokoro-sounds.ts'
import { modelFolder } from './own-scripts.ts'

const SAMPLE_RATE = 16_000
/** Whisper's marks for what is no word: "[Music]", "(applause)", "♪". */
const NO_WORD = /^[[(*]|[\])*]$|^[^\p{L}\p{N}]*$/u

const [samplesFile, transcriptFile, models, language, kind] = process.argv.slice(2)
if (!samplesFile || !transcriptFile || !models) {
  throw new Error('usage: <samples.f32> <transcript.json> <models> [language [speech]]')
}

env.allowRemoteModels = false
const folder = await modelFolder('the song hearer', SONG_HEARER_KIT, models)
const hear = await pipeline('automatic-speech-recognition', folder, { dtype: 'q8' })
const samples = floatsOf(await readFile(samplesFile))
const { chunks = [] } = await hear(samples, {
  return_timestamps: 'word',
  // At exactly 30 s, the model's whole window, the times of a chunk's last words come out wrong.
  chunk_length_s: 29,
  // Sung words are held, so the chunks of a song overlap further.
  stride_length_s: kind === 'speech' ? 3 : 5,
  ...(language && { language }),
})

let start = 0
const words = chunks
  .filter(({ text }) => !NO_WORD.test(text.trim()))
  .map(({ text, timestamp: [from, to] }, id) => {
    start = Math.max(start, from)
    const end = Math.max(start, to ?? samples.length / SAMPLE_RATE)
    return { id, text: text.trim(), start, end }
  })
await writeFile(transcriptFile, JSON.stringify(words))

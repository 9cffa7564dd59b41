import { fieldsOf, isNumber, isRecord } from '@vellora/records/core/parsed.ts'

/** The token of each phoneme symbol. */
export type Vocabulary = ReadonlyMap<string, number>

export const STYLE_SIZE = 256

const CHUNK_SOUNDS = 400
const SHORTEST_CHUNK = 40
const LANGUAGE_MARK = /\([a-z-]+\)/g
const SENTENCE_END = /(?<=[.!?…]"?)\s+/

/** From eSpeak NG's English to the one that Kokoro was trained on. */
const ENGLISH_SOUNDS: readonly (readonly [RegExp, string])[] = [
  [/kəkˈoːɹoʊ/g, 'kˈoʊkəɹoʊ'],
  [/kəkˈɔːɹəʊ/g, 'kˈəʊkəɹəʊ'],
  [/ʲ/g, 'j'],
  [/r/g, 'ɹ'],
  [/x/g, 'k'],
  [/ɬ/g, 'l'],
  [/(?<=[a-zɹː])(?=hˈʌndɹɪd)/g, ' '],
  [/ z(?=[;:,.!?¡¿—…"\s]|$)/g, 'z'],
  [/(?<=nˈaɪn)ti(?!ː)/g, 'di'],
]

export function tidySounds(sounds: string, isEnglish: boolean): string {
  return (isEnglish ? ENGLISH_SOUNDS : [])
    .reduce((text, [pattern, sound]) => text.replace(pattern, sound), sounds.replace(LANGUAGE_MARK, ''))
    .replace(/ +/g, ' ')
    .trim()
}

/** A chunk is a sentence, as far as that is neither too long for the model nor too short to sound right. */
export function chunkSounds(sounds: string): readonly string[] {
  const chunks: string[] = []
  for (const piece of sounds.split(SENTENCE_END).flatMap(cutToFit)) {
    const last = chunks.at(-1)
    const joined = `${last} ${piece}`
    const joins =
      last !== undefined && [...last].length < SHORTEST_CHUNK && [...joined].length <= CHUNK_SOUNDS
    if (joins) chunks[chunks.length - 1] = joined
    else chunks.push(piece)
  }
  return chunks
}

export function tokenizeSounds(sounds: string, vocabulary: Vocabulary): readonly number[] {
  return [...sounds].flatMap(symbol => vocabulary.get(symbol) ?? [])
}

export function readVocabulary(tokenizer: unknown): Vocabulary {
  const { vocab } = fieldsOf(fieldsOf(tokenizer).model)
  if (!isRecord(vocab)) throw new Error("The voice's vocabulary file has no vocabulary in it.")
  const tokens = Object.entries(vocab).flatMap(([symbol, token]) =>
    isNumber(token) ? [[symbol, token] as const] : [],
  )
  if (tokens.length === 0) throw new Error("The voice's vocabulary is empty.")
  return new Map(tokens)
}

/** Rows of `STYLE_SIZE` numbers; row n is the style of a chunk of n tokens. */
export function readVoice(bytes: Uint8Array): Float32Array {
  if (bytes.length === 0 || bytes.length % (STYLE_SIZE * 4) !== 0) {
    throw new Error('The voice file is not the size of a Kokoro voice.')
  }
  return floatsOf(bytes)
}

/** Copies, since a Buffer may start at any byte of its memory. */
export function floatsOf(bytes: Uint8Array): Float32Array {
  return new Float32Array(new Uint8Array(bytes).buffer)
}

function cutToFit(sentence: string): readonly string[] {
  const symbols = [...sentence.trim()]
  if (symbols.length <= CHUNK_SOUNDS) return symbols.length > 0 ? [symbols.join('')] : []
  const space = symbols.lastIndexOf(' ', CHUNK_SOUNDS - 1)
  const cut = space > 0 ? space : CHUNK_SOUNDS
  return [symbols.slice(0, cut).join('').trim(), ...cutToFit(symbols.slice(cut).join(''))]
}

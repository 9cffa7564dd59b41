/** Real hearing of English, by PocketSphinx. */
import { execFile } from 'node:child_process'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { inScratchFolder } from '../../../src/files/work-folders.ts'
import { argv } from '../../../src/programs/argv.ts'
import { recentlySpokenTexts } from './speaking.ts'

type Words = readonly string[]

const DICTIONARY = '/usr/share/pocketsphinx/model/en-us/cmudict-en-us.dict'
const TIMED_WORD = /^([a-z'][^\s(]*)\S* ([\d.]+) ([\d.]+) \S+$/gm
const FAMILIAR_AT_LEAST = 0.6
/** How digits in a text are spoken. */
const NUMBERS =
  `zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen
  seventeen eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand`.split(
    /\s+/,
  )

const run = promisify(execFile)

/**
 * It first expects the phrases that the stand-in voice has said lately, which is quick and also works under music.
 * Where the sound is not made of those, it hears with its model of all English.
 */
export function hear(file: string): Promise<readonly HeardWord[]> {
  return inScratchFolder('vellora-hearing-', async folder => {
    const sound = join(folder, 'sound.raw')
    await run('ffmpeg', argv`-v error -i ${file} -vn -ac 1 -ar 16000 -f s16le ${sound}`)
    const spoken = (await recentlySpokenTexts()).map(
      text => text.toLowerCase().match(/[a-z]+(?:'[a-z]+)?/g) ?? [],
    )
    const expected = spoken.length > 0 ? await decode(sound, await expecting(spoken, folder)) : []
    return isFamiliar(expected, spoken) ? expected : decode(sound, [])
  })
}

async function decode(sound: string, model: readonly string[]): Promise<readonly HeardWord[]> {
  // Leaving silences out would shift the times of the words after them.
  const args = argv`-infile ${sound} -time yes -remove_silence no -dither yes -seed 1 -logfn /dev/null ${model}`
  const { stdout } = await run('pocketsphinx_continuous', args)
  return Array.from(stdout.matchAll(TIMED_WORD), ([, word = '', start, end]) => ({
    word,
    start: Number(start),
    end: Number(end),
  }))
}

function isFamiliar(heard: readonly HeardWord[], spoken: readonly Words[]): boolean {
  const known = new Set(spoken.flatMap(words => phrases(words, 2)))
  const pairs = phrases(
    heard.map(({ word }) => word),
    2,
  )
  return pairs.length > 0 && pairs.filter(pair => known.has(pair)).length >= FAMILIAR_AT_LEAST * pairs.length
}

/** Writes a dictionary and a language model of the texts, and returns the arguments that name them. */
async function expecting(spoken: readonly Words[], folder: string): Promise<readonly string[]> {
  const wanted = new Set([...spoken.flat(), ...NUMBERS])
  const wordOf = (entry: string) => entry.slice(0, entry.search(/[ (]/))
  const entries = (await readFile(DICTIONARY, 'utf8')).split('\n').filter(entry => wanted.has(wordOf(entry)))
  const known = new Set(entries.map(wordOf))
  const texts = [...spoken, NUMBERS].map(words => ['<s>', ...words.filter(word => known.has(word)), '</s>'])
  const [dictionary, model] = [join(folder, 'words.dict'), join(folder, 'words.lm')]
  await writeFile(dictionary, `${entries.join('\n')}\n`)
  await writeFile(model, languageModel(texts))
  return argv`-dict ${dictionary} -lm ${model}`
}

/** In the ARPA format: a phrase that was said is likely, and any other step costs much. */
function languageModel(texts: readonly Words[]): string {
  const orders = [-2.5, -0.7, -0.1].map((likelihood, index) => {
    const distinct = [...new Set(texts.flatMap(words => phrases(words, index + 1)))].sort()
    return distinct.map(phrase => `${likelihood} ${phrase}${index < 2 ? ' -0.7' : ''}`)
  })
  const counts = orders.map((lines, index) => `ngram ${index + 1}=${lines.length}`)
  const sections = orders.flatMap((lines, index) => ['', `\\${index + 1}-grams:`, ...lines])
  return ['\\data\\', ...counts, ...sections, '', '\\end\\', ''].join('\n')
}

function phrases(words: Words, length: number): readonly string[] {
  return words.slice(length - 1).map((_, first) => words.slice(first, first + length).join(' '))
}

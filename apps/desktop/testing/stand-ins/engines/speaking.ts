/** Real English speech, by FFmpeg's Flite. What was said is noted, so that the hearing knows which words to expect. */
import { execFile } from 'node:child_process'
import { createHash } from 'node:crypto'
import { mkdir, readdir, readFile, stat } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { promisify } from 'node:util'
import { writeWhole } from '../../../src/files/write-atomically.ts'
import { argv } from '../../../src/programs/argv.ts'
import { floatsOf } from '../../../src/steps/speech/kokoro-sounds.ts'

export const STAND_INS_CACHE = join(import.meta.dirname, '../../../../../node_modules/.cache/vellora-engines')

const SPOKEN = join(STAND_INS_CACHE, 'said')
const REMEMBERED = 300

/** Writes a sound file of any kind that FFmpeg knows by its ending. */
export async function speak(text: string, file: string, speed = 1): Promise<void> {
  await flite(text, speed, [resolve(file)])
}

export async function spokenSamples(text: string, speed: number, rate: number): Promise<Float32Array> {
  return floatsOf(await flite(text, speed, argv`-ar ${rate} -f f32le -`))
}

export async function recentlySpokenTexts(): Promise<readonly string[]> {
  const names = (await readdir(SPOKEN).catch(() => [])).filter(name => name.endsWith('.txt'))
  const dated = names.map(async name => ({ name, at: (await stat(join(SPOKEN, name))).mtimeMs }))
  const newest = (await Promise.all(dated)).sort((one, other) => other.at - one.at).slice(0, REMEMBERED)
  return Promise.all(newest.map(({ name }) => readFile(join(SPOKEN, name), 'utf8')))
}

/** One text may be spoken twice at once, and writes of one file must not overlap. */
let writing = Promise.resolve()

async function flite(text: string, speed: number, output: readonly string[]): Promise<Buffer> {
  const name = `${createHash('sha256').update(text).digest('hex').slice(0, 16)}.txt`
  await mkdir(SPOKEN, { recursive: true })
  writing = writing.then(() => writeWhole(join(SPOKEN, name), text))
  await writing
  // Of Flite's voices, "rms" is heard best by far. The text's bare name needs no escaping in the filter.
  const args = argv`-y -v error -f lavfi -i flite=textfile=${name}:voice=rms -af atempo=${speed} -ac 1 ${output}`
  const options = { cwd: SPOKEN, encoding: 'buffer', maxBuffer: Infinity } as const
  return (await promisify(execFile)('ffmpeg', args, options)).stdout
}

/*
 * Tests the Kokoro voice from its text rules up to the whole step. The first tests call the pure
 * functions on written text, on sounds and on voice data. The last two run the step in a media
 * folder with a real ONNX runtime and the system's eSpeak NG, and are skipped where the system has
 * none. The imitated model gives back what it was fed as samples, so the WAV file itself shows
 * which sounds, style and speed reached it.
 */
import { mkdir, readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test, vi } from 'vitest'
import { NO_SYSTEM_ESPEAK, putFolderAt } from '../../../testing/system-gaps.ts'
import { ONNXRUNTIME_KIT } from '../../first-use/kits.ts'
import { builtInsThatCannotRun, whyStepsCannotRunHere } from '../../first-use/kits-of-steps.ts'
import { useFirstUse } from '../../first-use/step-kits.ts'
import { useEngineStandIns } from '../../runner/fixtures/test-engines.ts'
import { mediaFolder } from '../../runner/fixtures/test-media.ts'
import { chunkSounds, readVoice, tidySounds } from './kokoro-sounds.ts'
import { narrationSections, normalizeText } from './kokoro-text.ts'
import { kokoroVoiceStep } from './kokoro-voice-step.ts'

/**
 * Five folders up from `speech` is the root of the project, from which the fake fetch reads the
 * runtime's files.
 */
const PROJECT = join(import.meta.dirname, '../../../../..')

/**
 * The speed of 1.25 comes back as 125 in the samples of the imitated model.
 */
const voiceStep = (voice = 'af_heart'): Step => ({
  id: 'voice',
  name: 'Voice',
  kind: 'built_in',
  settings: { action: 'kokoro_voice', voice, speed: 1.25 },
  reads: ['script.json'],
  writes: 'voice/voice.wav',
})

// "Dr." is spelled out before a capitalized name but not in lower case, cents of 00 are dropped,
// and digits after a decimal point are read one by one.
test.each([
  ['Dr. Smith met dr. smith vs. us, e.g. here', 'Doctor Smith met dr. smith versus us, for example here'],
  ['$1,250.50 or £4.00 or $3.05', '1250 dollars and 50 cents or 4 pounds or 3 dollars and 5 cents'],
  ['$1.5 million, €2.25 billion', '1 point 5 million dollars, 2 point 2 5 billion euros'],
  ['3.14 is 10-20% & more', '3 point 1 4 is 10 to 20 percent and more'],
  ['Hello\n\nWorld!\r\nThere', 'Hello. World! There'],
  ['“Wait” (it’s late)... go - now', '"Wait", it\'s late… go — now'],
])('%j is read as %j', (written, read) => {
  expect(normalizeText(written)).toBe(read)
})

test('a voice of another language gets no English words, and its numbers whole', () => {
  // `false` stands for a language other than English: "%", "&" and "3,5" stay as written, and the
  // marks at both ends become sections of their own.
  const sections = narrationSections(normalizeText('¡Un 3,5 % & más!', false))
  expect(sections.map(({ text }) => text)).toEqual(['¡', 'Un 3,5 % & más', '!'])
})

test('sounds are tidied for English only, and cut into chunks that the model takes', () => {
  // English sounds are respelled, such as x to k and r to ɹ. For other languages just the language
  // marks in brackets go.
  expect(tidySounds('(en)nˈaɪnti tˈuːhˈʌndɹɪd ɹˈoʊ z, xr', true)).toBe('nˈaɪndi tˈuː hˈʌndɹɪd ɹˈoʊz, kɹ')
  expect(tidySounds('(en)xr(es)', false)).toBe('xr')
  const lengths = (sounds: string) => chunkSounds(sounds).map(chunk => chunk.length)
  // A chunk holds at most 400 sounds. A run without a break is cut hard, while a space or a
  // sentence's end is preferred where there is one: 4 + 398 sounds are too many and split after
  // "ab.", but 4 + 396 fit exactly.
  expect(lengths('a'.repeat(900))).toEqual([400, 400, 100])
  expect(lengths(`${'a'.repeat(300)} ${'b'.repeat(300)}`)).toEqual([300, 300])
  expect(lengths(`ab. ${'c'.repeat(398)}`)).toEqual([3, 398])
  expect(lengths(`ab. ${'c'.repeat(396)}`)).toEqual([400])
  expect(() => readVoice(new Uint8Array(1000))).toThrow('not the size of a Kokoro voice')
})

/** The runtime comes as its pinned kit, from npm's copy; eSpeak NG is the system's; only the model is imitated. */
async function withRealPrograms() {
  const media = await mediaFolder()
  const model = media.path('stand-ins/kokoro')
  await mkdir(dirname(model), { recursive: true })
  await putFolderAt(model, join(useEngineStandIns().standIns, 'kokoro'))
  // Answers from the project's own files, and lets a test see whether anything was fetched at all.
  const fetch = vi.fn<typeof globalThis.fetch>(async url => {
    const file = ONNXRUNTIME_KIT.files.find(pinned => pinned.url === url)
    return new Response(await readFile(join(PROJECT, file?.name ?? '')))
  })
  useFirstUse({ root: media.path('kits'), standIns: dirname(model), fetch })
  return { ...media, fetch }
}

test.skipIf(NO_SYSTEM_ESPEAK)(
  "the model gets each chunk's phonemes with its style and the speed, and the chunks are joined by a pause",
  async () => {
    const media = await withRealPrograms()
    await media.write('script.json', {
      narration: 'The quick brown fox jumps over the lazy dog again. Hello, you!',
    })
    await media.run(kokoroVoiceStep(), voiceStep())

    expect((await media.probe('voice/voice.wav')).audio).toMatchObject({ channels: 1, codec: 'pcm_s16le' })
    // The copy gets a buffer of its own that starts at the file's first byte, so that 44 skips
    // exactly the WAV header.
    const samples = new Int16Array(new Uint8Array(await readFile(media.path('voice/voice.wav'))).buffer, 44)
    const sounds = 'həlˈoʊ, jˈuː!'
    // A chunk comes back as its symbols between two zeros, then the speed times 100, then the row
    // of the style. That row follows the number of sounds, here 13.
    const lastChunk = [0, ...Array.from(sounds, symbol => symbol.codePointAt(0)), 0, 125, sounds.length]
    // The first chunk is longer than the voice has rows, so it takes the last.
    const ending = [0, 125, 31, ...Array(3600).fill(0), ...lastChunk]
    expect([...samples.slice(-ending.length)]).toEqual(ending)
  },
)

test.skipIf(NO_SYSTEM_ESPEAK)(
  'without eSpeak NG the voice is refused beforehand, counts as lacking, and fetches nothing',
  async () => {
    const media = await withRealPrograms()
    await media.write('script.json', { narration: 'Hello' })
    expect(await whyStepsCannotRunHere([voiceStep()])).toBeUndefined()
    // Hides the system's eSpeak NG. All else stays the same, so the refusals below come from this
    // alone.
    vi.stubEnv('PATH', '')
    expect(await whyStepsCannotRunHere([voiceStep()])).toMatch(/needs eSpeak NG/)
    expect(await builtInsThatCannotRun()).toEqual(['kokoro'])
    await expect(media.run(kokoroVoiceStep(), voiceStep())).rejects.toThrow(/needs eSpeak NG/)
    expect(media.fetch).not.toHaveBeenCalled()
  },
)

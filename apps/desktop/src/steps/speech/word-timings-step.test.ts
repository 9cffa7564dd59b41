import { readdir } from 'node:fs/promises'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { expect, test, vi } from 'vitest'
import { speak } from '../../../testing/stand-ins/engines/speaking.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { useEngineStandIns } from '../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, moving, signal, tone } from '../../runner/fixtures/test-media.ts'
import { kokoroVoiceStep } from './kokoro-voice-step.ts'
import { hearSong } from './song-hearer.ts'
import { wordTimingsStep } from './word-timings-step.ts'

const NARRATION = 'Every morning, the baker lights her oven before the town wakes. Good bread takes time!'
const script = (narration: string) => ({
  quote: 'Bread',
  narration,
  title: 'Bread',
  caption: 'Bread',
  hashtags: [],
})

const step = (id: string, settings: Step['settings'], reads: string[], writes: string): Step => ({
  id,
  name: id,
  kind: 'built_in',
  settings,
  reads,
  writes,
})
const VOICE = step(
  'voice',
  { action: 'kokoro_voice', voice: 'af_heart' },
  ['script/script.json'],
  'voice.wav',
)
const words = (...reads: string[]) =>
  step('words', { action: 'transcribe_words', model: 'small.en' }, reads, 'words/words.json')

test("a spoken narration is heard back as the narration's own words, each at its time", async () => {
  useEngineStandIns()
  const media = await mediaFolder()
  await media.write('script/script.json', script(NARRATION))
  await media.run(kokoroVoiceStep(), VOICE)
  await media.run(wordTimingsStep(), words('voice.wav'))

  const timed: HeardWord[] = await media.json('words/words.json')
  expect(timed.map(({ word }) => word).join(' ')).toBe(NARRATION)
  expect(timed.at(-1)?.end).toBeCloseTo((await media.probe('voice.wav')).audio?.seconds ?? 0, 0)
  expect(await readdir(media.path('words'))).toEqual(['words.json'])

  await media.write(
    'script/script.json',
    script('Nothing of this was ever said by anybody in that sound at all.'),
  )
  const other = media.run(wordTimingsStep(), words('voice.wav'))
  await expect(other).rejects.toThrow(/^The words do not match the script's narration: /)
  await expect(other).rejects.toThrow(PermanentStepFailure)
})

test('a composed Post has the words of its narration, and those that were heard where a few differ too much', async () => {
  useEngineStandIns()
  const media = await mediaFolder()
  await media.write('script/script.json', { narration: NARRATION })
  await speak(NARRATION, media.path('voice.wav'))
  await media.run(wordTimingsStep(), words('voice.wav'))
  const own: HeardWord[] = await media.json('words/words.json')
  expect(own.map(({ word }) => word).join(' ')).toBe(NARRATION)

  await media.write('script/script.json', { narration: 'Join Tavik!' })
  await media.run(wordTimingsStep(), words('voice.wav'))
  const heard: HeardWord[] = await media.json('words/words.json')
  expect(heard.length).toBeGreaterThan(own.length / 2)
})

test('with lyrics, also in a folder of files, their words are timed against the song, line by line', async () => {
  useEngineStandIns()
  const media = await mediaFolder()
  await media.write('lyrics/song.txt', '\uFEFFHold on to the river\nCarry me home tonight\n')
  await speak('hold on to the river, carry me home tonight', media.path('song.mp3'))
  await media.run(wordTimingsStep(), words('song.mp3', 'lyrics'))
  const timed: HeardWord[] = await media.json('words/words.json')
  expect(timed.map(({ word }) => word).join(' ')).toBe('Hold on to the river Carry me home tonight')
  expect(timed[5]?.start).toBeGreaterThan(1)
  expect(timed.map(({ line }) => line)).toEqual([1, 1, 1, 1, 1, 2, 2, 2, 2])
})

test.each([
  [undefined, 'voice.wav', 'wrote no transcript.json'],
  ['[{', 'voice.wav', 'The transcript is not JSON: '],
  ['[]', 'voice.wav', "The transcriber's transcript cannot be used: The transcript has no words"],
  ['\uFEFF[{"text":"hi","start":0,"end":1}]', 'mute.mp4', 'The voice (mute.mp4) has no sound'],
  ['[{"text":"hi","start":8,"end":9}]', 'voice.wav', 'The words do not match the voice: '],
])('the transcript %j of %s fails the step', async (transcript, file, sentence) => {
  useEngineStandIns()
  const media = await mediaFolder()
  await media.make(file, file.endsWith('.wav') ? tone(1) : moving(1))
  const write = `require('fs').writeFileSync(process.argv[5] + '/transcript.json', ${JSON.stringify(transcript)})`
  await media.write('transcriber.cjs', transcript === undefined ? '' : write)
  vi.stubEnv('VELLORA_HYPERFRAMES', media.path('transcriber.cjs'))
  await expect(media.run(wordTimingsStep(), words(file))).rejects.toThrow(sentence)
  expect(await readdir(media.path('words'))).toEqual([])
})

test('the song hearer gets the samples, shows its download, and fails in plain words', async () => {
  const { status, log } = useEngineStandIns()
  const media = await mediaFolder()
  await media.write(
    'hearer.cjs',
    `const [samples, , , ...how] = process.argv.slice(2)
     console.error(require('fs').statSync(samples).size, how.join(), '\\nprogress model.onnx 40')
     process.exitCode = 3`,
  )
  const song = await media.make('song.wav', tone(1))
  const job = { hearer: media.path('hearer.cjs'), ffmpeg, song, work: media.path('.'), models: 'm', signal }
  await expect(hearSong({ ...job, language: 'en', speech: true })).rejects.toMatchObject({ code: 3 })
  expect(status).toEqual(["Getting Vellora's speech hearer ready (40%)"])
  expect(log).toEqual([
    expect.stringContaining('The song hearer failed (it ended with code 3): 64000 en,speech'),
  ])
})

import { expect, test } from 'vitest'
import { checkAgainstSchema, parseStepSchema } from '../../recipes/answer-schema.ts'
import {
  parseReadingLook,
  readingLookAgainPrompt,
  readingLookPrompt,
  readingLookSchema,
} from './reading-look.ts'
import { readingMeasured } from './reading-measures.ts'
import { readReading, referenceReading } from './reference-reading.ts'

const style = {
  sit: ['lower', 'top', 'lower'],
  size: 'big',
  look: 'box',
  font: 'fun',
  arrive: 'cut',
  line: 'list',
}
const answer = {
  picture: 'talking',
  popups: false,
  wordsShown: true,
  ...style,
  sound: 'voice',
  colours: [' #FFFFFF', '#ffffff'],
}

test('an answer that fits its schema is read', () => {
  const schema = readingLookSchema({ sound: true })
  expect(parseStepSchema(schema).ok).toBe(true)
  expect(checkAgainstSchema({ ...answer, colours: ['#ffffff'] }, schema)).toEqual([])
  expect(parseReadingLook(answer, { sound: true })).toEqual({
    ok: true,
    value: {
      picture: 'talking',
      popups: false,
      words: { ...style, sit: ['lower', 'top'] },
      sound: 'voice',
      colours: ['#ffffff'],
    },
  })
})

test('without words and sound nothing is asked of them', () => {
  const { picture, popups, colours } = answer
  const read = parseReadingLook(
    { picture, popups, colours, wordsShown: false, sound: 'drums' },
    { sound: false },
  )
  expect(read).toMatchObject({ ok: true, value: { words: 'none', sound: 'none' } })
})

test('everything that is wrong with an answer is told to the AI', () => {
  const wrong = {
    ...answer,
    sound: 'none',
    colours: ['#111111', '#222222', '#333333', '#444444', 'red'],
    popups: 'no',
    sit: ['left'],
    font: 'comic',
  }
  const read = parseReadingLook(wrong, { sound: true })
  expect(read).toEqual({
    ok: false,
    problems: [
      'sound must be one of music, voice, voice_and_music.',
      'The colour "red" is not #rrggbb.',
      'colours has 4 colours; the most is 3.',
      'popups must be true or false.',
      'The place "left" is not one of top, upper, middle, lower.',
      'font must be one of bold, condensed, serif, script, hand, fun.',
    ],
  })
  expect(readingLookAgainPrompt('Look.\n', { answer: 1, problems: ['Bad.'] })).toBe(
    'Look.\nYou answered:\n1\nVellora could not use it:\n- Bad.\nAnswer again, every problem mended.\n',
  )
})

test.each([
  ['/tmp/shown/', '- /tmp/shown/frame-1.jpg: at 1.5 s'],
  ['C:\\shown\\', '- C:\\shown\\frame-1.jpg: at 1.5 s'],
  [undefined, '- frame-1.jpg: at 1.5 s'],
])('the stills are named inside %s', (folder, line) => {
  const shown = { seconds: 12, stills: [{ file: 'frame-1.jpg', second: 1.5 }], sound: false }
  const prompt = readingLookPrompt(shown, { folder }).split('\n')
  expect(prompt).toContain(line)
  expect(prompt.some(text => text.startsWith('- sound'))).toBe(false)
})

const measured = readingMeasured({
  seconds: 10,
  fps: 30,
  cuts: [4],
  motion: [],
  beat: { bpm: 90, beats: [4] },
})
const look = parseReadingLook(answer, { sound: true })
const reading = look.ok ? referenceReading(measured, look.value) : undefined
const zoom = { from: 1, to: 10.5, direction: 'in' }

test('a reading reads as it was kept, and an older one without its kind of picture', () => {
  expect(readReading(JSON.parse(JSON.stringify(reading)))).toEqual({ ok: true, value: reading })
  const older = {
    ...reading,
    looked: { words: 'none', sound: 'none', colours: [], picture: 'opera', popups: true },
  }
  expect(readReading(older)).toMatchObject({
    value: { looked: { words: 'none', sound: 'none', colours: [] } },
  })
})

test.each([
  [{ zooms: { count: 3, segments: [zoom, zoom] } }, "The reading's zooms are not as many as it counts."],
  [
    { zooms: { count: 0, segments: [{ ...zoom, to: 11.5 }] } },
    "The reading's zooms has a stretch that is not { from, to } in seconds inside the video.",
  ],
  [{ seconds: 182 }, "The reading's length is not a number of seconds from 0 to 180."],
  [
    { beat: { found: true, bpm: 0 } },
    "The reading's beat has no tempo, or a share of the cuts that is not from 0 to 1.",
  ],
])('a reading whose measures hold %j is refused', (changes, problem) => {
  expect(readReading({ ...reading, measured: { ...measured, ...changes } })).toEqual({
    ok: false,
    problems: [problem],
  })
})

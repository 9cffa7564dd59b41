import { expect, test } from 'vitest'
import { type CaptionCheckOptions, captionsBlame, checkCaptions } from './caption-checks.ts'
import { captionsFile, parseShownCaptions, type ShownCaptions, wordCloudFile } from './shown-captions.ts'

const RULES = { safe: { left: 100, right: 900, top: 200, bottom: 1500 } }
const BOX = { x: 100, y: 1000, w: 800, h: 100 }
const LINE = 'good bread takes a whole night and one hot oven'

/** A word a second. */
const spoken = (text: string, from = 0) =>
  text.split(' ').map((word, at) => ({ word, start: from + at, end: from + at + 0.8 }))
const shown = (text: string, box = BOX): ShownCaptions => ({
  drawn: true,
  captions: [{ text, start: 0, end: 10, ...box }],
})

test.each<[string, string, CaptionCheckOptions, string?, string?]>([
  ['case, accents and punctuation', 'Good bréad takes a whole night, and one hot oven!', {}],
  ['two misheard words', 'could bread takes a hole night and one hot oven', {}],
  [
    'three misheard words',
    'could bread takes a hole knight and one hot oven',
    {},
    '3 of 10 words differ between the narration and the captions.',
    '"good" is heard as "could" (0 s); "whole" is heard as "hole" (4 s); "night" is heard as "knight" (5 s)',
  ],
  ['two words missing in a row', 'good bread takes night and one hot oven', {}],
  [
    'three words missing in a row',
    'good bread night and one hot oven',
    {},
    '3 of 10 words differ between the narration and the captions.',
    '"takes" is shown but not heard (0 s); "a" is shown but not heard (0 s); "whole" is shown but not heard (0 s)',
  ],
  ['an outro', `${LINE} thanks for watching`, { narrationEnd: 10 }],
  [
    'narration without captions',
    `${LINE} every single day`,
    { narrationEnd: 13 },
    '3 of 13 words differ between the narration and the captions.',
  ],
  [
    'only a note',
    '[soft piano music].',
    {},
    'No narration can be heard in the video, but its captions show 10 words.',
  ],
  [
    'another script',
    LINE,
    { script: ['Good bread takes a long night', 'and one hot oven.'] },
    '1 of 10 words differ between the script and the captions.',
    '"whole" is shown where the script has "long" (0 s)',
  ],
])('%s', (_, heard, options, problem, where) => {
  const findings = checkCaptions(spoken(heard), shown(LINE), RULES, options)
  expect(findings).toMatchObject(problem ? [{ problem, ...(where && { where }) }] : [])
})

test('a bracket that is never closed stays a word', () => {
  expect(checkCaptions(spoken(`(${LINE}`), shown(LINE), RULES)).toEqual([])
})

test('a pixel outside the safe area is found beside words that come too late, unless nothing was drawn', () => {
  const captions = shown(LINE, { ...BOX, w: 801 })
  expect(checkCaptions(spoken(LINE, 4), captions, RULES)).toMatchObject([
    {
      owner: 'director',
      problem: '1 caption is outside the safe area.',
      where: '0 s "good bread takes a whole night"',
    },
    {
      problem: '3 words are said while their captions are not on screen.',
      where: '"one" at 11 s, "hot" at 12 s, "oven" at 13 s',
    },
  ])
  expect(checkCaptions(spoken(LINE), { ...captions, drawn: false }, RULES)).toEqual([])
})

test('a word cloud has to show each word from when it is said, also in a silent video', () => {
  const voice = spoken(LINE)
  const cloud = (late: number) =>
    wordCloudFile(voice.map(({ word, start }) => ({ text: word, start: start + late, end: 11, ...BOX })))
  expect(checkCaptions(undefined, cloud(0.05), RULES, { voice, script: [LINE] })).toEqual([])
  expect(checkCaptions(undefined, cloud(0.2), RULES, { voice })).toMatchObject([
    { problem: '10 spoken words are not on screen while they are said.' },
  ])
})

test.each([
  [LINE, undefined, 'director'],
  ['good bread takes a hole night and one hot oven', undefined, 'timings'],
  ['good bread takes and one hot oven', undefined, 'narration'],
  ['good bread takes and one hot oven', false, 'timings'],
  [LINE, true, 'narration'],
])('a voice that says "%s", with a hole that is quiet: %s, blames the %s', (said, quiet, owner) => {
  const holes = quiet === undefined ? [] : [{ from: 3, to: 6, words: ['a', 'whole', 'night'], quiet }]
  expect(captionsBlame({ voice: spoken(said), script: [LINE], holes })).toBe(owner)
})

test("a render's captions file is read back in seconds and without padding, and a bad one names its captions", () => {
  const file = captionsFile([{ text: 'Hi', from: 1, to: 50, x: 97, top: 1000, w: 806, h: 100 }], 30, true)
  expect(parseShownCaptions(file)).toEqual({
    ok: true,
    value: { drawn: true, captions: [{ text: 'Hi', start: 0.033, end: 1.667, ...BOX }] },
  })
  expect(parseShownCaptions([{ text: 'Hi', start: 2, end: 1, ...BOX }, null])).toMatchObject({
    problems: [
      expect.stringContaining('Caption 1 ("Hi") has a time'),
      expect.stringContaining('Caption 2 is not'),
    ],
  })
})

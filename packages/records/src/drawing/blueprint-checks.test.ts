import { expect, test } from 'vitest'
import { measureBlueprint } from '../blueprint/measure-blueprint.ts'
import type { MeasuredBlueprint, MeasuredPart } from '../blueprint/measured-blueprint.ts'
import { checkFreshLength, freeChecks, rowsOf, WORDS_FIT } from './blueprint-checks.ts'
import { lyricToBlueprint, OWN_LINE_PARTS } from './lyric-blueprint.ts'
import { motionPromoToBlueprint } from './motion-promo-blueprint.ts'
import { promoNarrationFit, storybookCaptionsFit } from './narration-fit.ts'
import { readStoryboard, storyboardStills } from './storyboard.ts'

type Times = readonly [from: number, to: number, text?: string]

const SAFE = { left: 119, right: 961, top: 230, bottom: 1459 }
const BOX = { ...SAFE, top: 1094, bottom: 1440 }
const VIDEO = { width: 1080, height: 1920, fps: 30, frames: 300 }
const FILES = { files: { 'linked:videos': [{ path: 'a.mp4', seconds: 10 }] } }

const post = (...parts: MeasuredPart[]): MeasuredBlueprint => ({
  size: [1080, 1920],
  fps: 30,
  frames: 300,
  safe: SAFE,
  parts,
})
const words = (lines: readonly Times[], box = BOX, id = 'w'): MeasuredPart => ({
  ...{ id, kind: 'words', from: 0, to: 300, box },
  items: lines.map(([from, to, text = 'Hi']) => ({
    from,
    to,
    text,
    dir: 'ltr',
    words: [{ text }],
    emphasis: [],
  })),
})
const footage = (shots: readonly Times[], sourceFrame = 0): MeasuredPart => ({
  ...{ id: 'f', kind: 'footage', sound: 'off', from: 0, to: 300 },
  items: shots.map(([from, to]) => ({ from, to, file: 'a.mp4', data: {}, sourceFrame })),
})
const sound = (role: 'music' | 'voice', to: number): MeasuredPart => ({
  id: 's',
  kind: 'sound',
  role,
  from: 0,
  to,
  fileStart: 0,
  items: [],
})

test.each<[string, MeasuredBlueprint, readonly string[]]>([
  [
    'a sound Post',
    post(
      footage([[0, 300]], 1),
      words([
        [0, 22],
        [30, 100],
        [80, 200],
      ]),
      sound('music', 300),
    ),
    [],
  ],
  [
    'items outside the Post',
    post(
      footage([
        [-10, 5],
        [5, 310],
        [320, 330],
      ]),
      sound('voice', 301),
    ),
    ['length f 1 0', 'length f 2 0.17', 'length f 3 10.67', 'length s - 10', 'footage f 2 0.17'],
  ],
  ['two frames more than the file', post(footage([[0, 300]], 2)), ['footage f 1 0']],
  [
    'gaps',
    post(
      footage([
        [30, 90],
        [0, 20],
      ]),
    ),
    ['back f - 0.67', 'back f - 3'],
  ],
  ['a box lower than a row', post(words([[0, 90]], { ...BOX, bottom: 1150 })), ['fit w 1 0']],
  [
    'a box past two sides',
    post(words([[0, 90]], { ...BOX, left: 100, bottom: 1500 })),
    ['safe w - 0', 'safe w - 0'],
  ],
  [
    'a hand-off of 21 frames',
    post(
      words([
        [0, 100],
        [79, 200],
      ]),
    ),
    ['together w 2 2.63'],
  ],
  [
    'lines together in other zones',
    post(words([[0, 90]]), words([[0, 90]], { ...BOX, top: 300, bottom: 600 }, 'x')),
    [],
  ],
  ['a line a frame too short', post(words([[0, 21]])), ['read w 1 0']],
  ['the same line with a voice', post(words([[0, 21]]), sound('voice', 300)), []],
  ['music a frame too short', post(sound('music', 299)), ['music s - 9.97']],
])('the findings of %s', (_, measured, expected) => {
  const found = freeChecks(measured, FILES).map(
    ({ rule, part, item = '-', seconds }) => `${rule} ${part} ${item} ${seconds}`,
  )
  expect(found).toEqual(expected)
})

test('a finding names its place and its times', () => {
  expect(
    freeChecks(post(words([[0, 21]]), words([[0, 90]], BOX, 'x'))).map(({ sentence }) => sentence),
  ).toEqual([
    'Part "x", item 1: is on screen with Part "w", item 1 from 0.00 s to 0.70 s, in the same place: start it after that one ends, or put one of them in another zone.',
    'Part "w", item 1: "Hi" is on screen for 0.70 s, and its 1 words need 0.77 s to read: keep it up longer, or use fewer words.',
  ])
})

test.each([
  ['', 1],
  ['x'.repeat(31), 1],
  [`a ${'x'.repeat(32)} b`, 4],
  [`${'x'.repeat(15)} ${'x'.repeat(15)} y\n\nz`, 4],
])('"%s" takes %i rows', (text, rows) => {
  expect(rowsOf(text, 842, WORDS_FIT)).toBe(rows)
})

test.each([
  [60, ['s']],
  [90, []],
  [2700, []],
  [2730, ['s']],
])('a fresh video of %i frames is told before its Checks refuse it: %j', (frames, parts) => {
  const measured = { ...post(footage([[0, frames]]), sound('voice', frames)), frames }
  expect(checkFreshLength(measured).map(({ part }) => part)).toEqual(parts)
})

test('a narration is judged before it has a voice', () => {
  const long = `Say ${'x'.repeat(200)}.`
  const reel = {
    captionStyle: 'sky',
    height: 1920,
    safe: SAFE,
    caption: { size: 60, line: 70, tracking: 1 },
  } as const
  const width = (text: string, size: number) => (text.length * size) / 2
  expect(promoNarrationFit('Warm bread, every morning.', VIDEO)).toEqual([])
  expect(promoNarrationFit(long, VIDEO)).toMatchObject([{ rule: 'fit', part: 'captions' }])
  expect(storybookCaptionsFit(`Once. ${long}`, reel, width)).toMatchObject([
    { item: 2, sentence: expect.stringContaining('xxx..."') },
  ])
})

test("a lyric video's and a promo's props come back from their Blueprints to the frame", () => {
  const word = (text: string, emphasis: boolean) => ({ text, at: 0, emphasis })
  const line = {
    n: 1,
    motion: 'rise',
    dir: 'ltr',
    from: 1,
    to: 62,
    y: 0,
    width: 0,
    size: 0,
    lineHeight: 1,
  } as const
  const lines = [{ ...line, words: [word('Still', false), word('warm', true)] }]
  const lyric = lyricToBlueprint({ ...VIDEO, accent: '#ffc83d', lines }, OWN_LINE_PARTS)
  const captions = [{ from: 2, frames: 29, words: [{ text: 'Hello', from: 2 }] }]
  const promo = motionPromoToBlueprint({ ...VIDEO, scenes: [], captions })
  const sounds = { song: { seconds: 10 }, voice: { seconds: 10 }, music: { seconds: 10 } }
  const [lyricWords, promoWords] = [lyric, promo].map(blueprint => {
    const measured = measureBlueprint(blueprint, { ...FILES, sounds })
    return measured.ok ? measured.value.parts[1] : measured.problems
  })
  expect(lyricWords).toMatchObject({
    id: 'line',
    accent: 'gold',
    items: [{ from: 1, to: 62, emphasis: [1] }],
  })
  expect(promoWords).toMatchObject({ id: 'captions', items: [{ text: 'Hello', from: 2, to: 31 }] })
})

test('a Storyboard has the start and middle of each Part in the video, and names no file outside its folder', () => {
  const stills = storyboardStills(
    post({ ...sound('music', 22), from: 1 }, { ...sound('voice', 400), from: 300 }),
  )
  expect(stills.map(({ frame, second, file }) => [frame, second, file])).toEqual([
    [1, 0.033334, 'still-00001.png'],
    [11, 0.366667, 'still-00011.png'],
  ])
  expect(
    readStoryboard({ storyboard: 1, fps: 30, stills: [stills[0], { ...stills[1], file: '../a.png' }] }),
  ).toEqual({
    ok: false,
    problems: ['The Storyboard: still 2 is not { part, at, frame, second, file }.'],
  })
})

import { expect, test } from 'vitest'
import { clipAss, clipCreditPlace, clipSubtitleLines } from './clip-subtitles.ts'

const said = (text: string, gap = 0) =>
  text.split(' ').map((word, at) => ({ word, start: at * (0.25 + gap), end: at * (0.25 + gap) + 0.25 }))

test.each([
  ['a fifth word', said('a b c d e'), ['a b c d', 'e']],
  ['a 21st letter', said('extraordinarily brave me'), ['extraordinarily', 'brave me']],
  ['the end of a sentence', said('why?" so; on'), ['why?"', 'so; on']],
  ['a pause', said('wait what', 0.75), ['wait', 'what']],
])('%s starts a new line', (_, words, lines) => {
  expect(clipSubtitleLines(words, 60).map(({ text }) => text)).toEqual(lines)
})

test('a line gives way to the next, lasts long enough to read, and ends with the Clip', () => {
  const words = [
    { word: 'No.', start: 0, end: 0.25 },
    { word: 'Oh', start: 0.3, end: 0.4 },
    { word: 'backwards', start: 2, end: 1 },
    { word: 'end', start: 4.75, end: 5.5 },
    { word: 'late', start: 5, end: 6 },
  ]
  expect(clipSubtitleLines(words, 5)).toEqual([
    { start: 0, end: 0.3, text: 'No.' },
    { start: 0.3, end: 0.75, text: 'Oh' },
    { start: 4.75, end: 5, text: 'end' },
  ])
})

test.each([
  ['stacked_found', 1080, 1920, 668],
  ['fitted', 1080, 1920, 190],
  ['fitted', 1080, 2400, 190],
  ['fitted', 1920, 1080, 685],
  ['fitted', 1440, 1920, 268],
] as const)('the credit of a %s Clip of %i by %i stands at y %i', (kind, width, height, y) => {
  expect(clipCreditPlace({ kind }, { width, height })).toEqual({ x: 56, y })
})

test('neither a heard word nor the Creator’s name can bring a tag or an event into the file', () => {
  const lines = clipAss({
    words: [
      { word: '{\\fs900}hi\nyou', start: 1, end: 2 },
      { word: 'מוכן 😀 כן!', start: 4, end: 5 },
    ],
    credit: { creator: '{\\p1}Mira', platform: 'kick', channelUrl: 'https://kick.example/mira' },
    framing: { kind: 'stacked_given' },
    size: { width: 1920, height: 1080 },
    seconds: 9,
    font: { name: 'Anton', bold: false },
  }).split('\n')
  expect(lines[9]).toBe(
    'Style: Words,Anton,70,&H00FFFFFF,&H00FFFFFF,&H00141414,&H00000000,0,0,0,0,100,100,0,0,1,7,0,2,70,70,540,-1',
  )
  expect(lines.slice(14)).toEqual([
    'Dialogue: 0,0:00:01.00,0:00:02.25,Words,,0,0,0,,fs900hi you',
    'Dialogue: 0,0:00:04.00,0:00:05.25,Words,,0,0,0,,{\\fnRubik\\b1}\u200fמוכן {\\fnNoto Emoji}😀{\\fnRubik} כן!',
    expect.stringContaining('Dialogue: 1,0:00:00.00,0:00:09.00,Credit,,0,0,0,,{\\an7\\pos(56,672)\\p1}m 0 6'),
    'Dialogue: 1,0:00:00.00,0:00:09.00,Credit,,0,0,0,,{\\an7\\pos(114,668)}p1Mira · Kick',
    '',
  ])
})

import { expect, test } from 'vitest'
import { TALKING_LOOKS, talkingLookOf } from '../footage/talking/talking-looks.ts'
import { talkingCaptionLines, talkingCaptionsPlace, talkingLineBreaks } from './talking-caption-lines.ts'
import { type TalkingCaptions, talkingCaptionsAss, talkingCoverSecond } from './talking-captions.ts'

/** Half a second a word; "|" marks a word that follows a cut. */
const said = (text: string) =>
  text.split(' ').map((word, n) => ({
    n: n + 10,
    word: word.replace('|', ''),
    start: n / 2,
    end: n / 2 + 0.5,
    ...(word.startsWith('|') && { breath: true as const }),
  }))

const captions = (text: string, more: Partial<TalkingCaptions> = {}): TalkingCaptions => ({
  words: said(text),
  key: [],
  hook: '',
  seconds: 60,
  look: 'lit_word',
  fonts: { latin: 'Latin', hebrew: 'Hebrew' },
  ...more,
})
const ass = (text: string, more?: Partial<TalkingCaptions>) => talkingCaptionsAss(captions(text, more))
const events = (file: string) => file.split('\n').filter(line => line.startsWith('Dialogue'))
const shown = (file: string) => events(file).map(line => line.replace(/^.*?,,{.*?}|{.*?}/g, ''))

test.each([
  ['rows come out even', 'we bake bread daily', ['we bake\\Nbread daily']],
  ['a cut ends a line, and its lone word stays alone', 'we bake |bread', ['we bake', 'bread']],
  [
    'a lone word takes the word before it',
    'fresh bread every early morning',
    ['fresh bread\\Nevery', 'early\\Nmorning'],
  ],
  ['a lone word after a sentence stays alone', 'we bake. Daily', ['we bake.', 'Daily']],
  ['tags in a word are not obeyed', '{\\fs900}hi', ['fs900hi']],
])('%s', (_, text, lines) => {
  expect(shown(ass(text))).toEqual(lines)
})

test('emoji name their own font, without what libass would draw beside them', () => {
  const file = ass('we bake', { hook: 'Ask 👩🏽‍🍳' })
  expect(events(file)[0]).toMatch(/}Ask \{\\fnNoto Emoji}👩\{\\fn}$/)
})

test('a word between two key words is one too', () => {
  const [line] = talkingCaptionLines(
    said('salt and rye go'),
    [10, 12],
    talkingLineBreaks(talkingLookOf('calm'), 2),
    60,
  )
  expect(line?.words.map(({ key }) => key)).toEqual([true, true, true, false])
})

test('a line rises whole, and its key word lights up in the brand’s colour when it is said', () => {
  const file = ass('warm rye', { key: [11], entrance: 'rise', brand: '#12AB34' })
  expect(events(file)).toEqual([
    'Dialogue: 0,0:00:00.00,0:00:01.30,Words,,0,0,0,,{\\an2\\move(540,1420,540,1380,0,300)\\fad(300,120)}{\\rWords}warm{\\rGap} {\\rKey\\1c&HFFFFFF&\\t(500,580,\\1c&H34AB12&)}rye',
  ])
  expect(file).toContain(
    'Style: KeyHe,Hebrew,125,&H0034AB12,&H0034AB12,&H00111111,&HFF000000,-1,0,0,0,100,100,0,0,1,6,0,2,120,120,0,-1',
  )
})

test('a line with a Hebrew word slides in from the right in the Hebrew face', () => {
  const file = ass('לחם rye', { look: 'capitals', entrance: 'slide' })
  expect(events(file)[0]).toContain(',WordsHe,,0,0,0,,{\\an2\\move(600,1380,540,1380,0,300)')
  expect(shown(file)).toEqual(['\u200fלחם RYE'])
})

test('a big key word gets a row of its own, unless it is too long to grow', () => {
  expect(shown(ass('a rye loaf', { look: 'big_key', key: [11] }))).toEqual(['a\\Nrye\\Nloaf'])
  expect(ass('a rye loaf', { look: 'big_key', key: [11] })).toContain('\\fscx200')
  expect(shown(ass('a extraordinary', { look: 'big_key', key: [11] }))).toEqual(['a', 'extraordinary'])
})

test('the typewriter spreads the letters over their word, and ends before the line fades', () => {
  const [line = ''] = events(ass('oats', { show: 'typewriter', entrance: 'scale_in', seconds: 0.56 }))
  expect(Array.from(line.matchAll(/\\t\((\d+),/g), ([, at]) => Number(at))).toEqual([0, 100, 200, 300])
})

test.each([
  ['no face', undefined, '\\pos(540,575)\\fad(250,250)}', 1380],
  ['a face with little room above it', { y: 540, height: 400 }, '\\pos(540,500)\\fad(250,250)\\fscx85', 1380],
  ['a face at the top', { y: 200, height: 400 }, '\\pos(540,915)\\fad(250,250)}', 1380],
  ['a face in the captions’ place', { y: 1000, height: 400 }, '\\pos(540,575)', 960],
  ['a face just above the captions’ place', { y: 580, height: 620 }, '\\pos(540,540)\\fad(250,250)}', 1380],
  ['a face low in the frame', { y: 840, height: 600 }, '\\pos(540,525)\\fad(250,250)\\fscx85', 800],
  ['a face that fills the frame', { y: 200, height: 1400 }, '\\pos(540,329)\\fad(250,250)\\fscx50', 1380],
])('with %s the hook and the captions find their places', (_, box, hookTags, bottom) => {
  const face = box && { ...box, x: 300, width: 400 }
  const [hook, line] = events(ass('hello', { hook: 'No {chilled} bread', face }))
  expect(hook).toContain(hookTags)
  expect(line).toContain(`\\pos(540,${bottom})`)
})

test.each([
  ['the middle', undefined, '\\pos(540,575)', 1098],
  ['a place right under the face', { y: 500, height: 450 }, '\\pos(540,399)', 1265],
  ['a place right under a face at the top, over the hook', { y: 200, height: 600 }, '\\pos(540,1380)', 1115],
  ['their usual place, for a face that reaches there', { y: 840, height: 600 }, '\\pos(540,525)', 800],
])('words that are asked for in the middle get %s', (_, box, hookTags, bottom) => {
  const face = box && { ...box, x: 300, width: 400 }
  const [hook, line] = events(ass('hello', { hook: 'No {chilled} bread', face, place: 'middle' }))
  expect([hook, line]).toEqual([
    expect.stringContaining(hookTags),
    expect.stringContaining(`\\pos(540,${bottom})`),
  ])
})

test('a long hook that a near face leaves no room takes the captions’ place, and they begin after it', () => {
  const hook = 'Stop buying expensive skincare products before watching this'
  const face = { x: 270, y: 480, width: 550, height: 540 }
  const [hookLine, ...lines] = events(ass('one two three four five six seven', { hook, face }))
  expect(hookLine).toContain('\\pos(540,1266)')
  expect(lines).toEqual([expect.stringMatching(/^Dialogue: 0,0:00:03.00,.*seven$/)])
})

test.each(TALKING_LOOKS.map(({ id }) => id))(
  'without a face, a long hook ends above the captions of "%s"',
  look => {
    const hook = 'Stop buying expensive skincare products before watching this'
    const [hookLine = ''] = events(ass('one', { hook, look }))
    const { bottom, height } = talkingCaptionsPlace(talkingLookOf(look))
    expect(Number(/pos\(540,(\d+)\)/.exec(hookLine)?.[1])).toBeLessThanOrEqual(bottom - height)
  },
)

test('a word that is longer than a row is set smaller', () => {
  expect(ass('Terminvereinbarung')).toContain('\\fscx67\\fscy67')
  // libass would leave letters that are only scaled outside their box.
  expect(ass('Terminvereinbarung', { look: 'brand_box' })).toMatch(/\\fs\d+\\bord\d+/)
})

test('words that find no room above a near face stay in one small row, off its mouth', () => {
  const near = { x: 240, y: 410, width: 640, height: 900 }
  const file = ass('never put it in the fridge', { face: near })
  expect(shown(file)).toEqual(['never put it in', 'the fridge'])
  expect(file).toContain('Style: Words,Latin,90,')
  expect(file).toContain('Style: Hook,Latin,125,')
})

test('a line’s box is one even shade, and is there before its last word', () => {
  const file = ass('warm rye', { look: 'typed', show: 'word_by_word' })
  expect(file).toContain('Style: Words,Latin,96,&H00FFFFFF,&H00FFFFFF,&HFF000000,&H73000000,')
  expect(file).not.toContain('\\4a&HFF&')
})

test('the cover shows a whole line in a pause, while the hook is there if one falls into that time', () => {
  const coverOf = (...startsOfWords: readonly number[]) =>
    talkingCoverSecond(
      captions('', {
        words: startsOfWords.map((start, n) => ({ n, word: 'bread.', start, end: start + 0.4 })),
        seconds: 9,
      }),
    )
  expect(coverOf(0, 0.4, 1, 5)).toBeCloseTo(1.49)
  expect(coverOf(0, 0.4, 0.8, 1.2, 1.6, 2, 2.4, 2.8)).toBeCloseTo(0.64)
  expect(coverOf(3, 3.4, 5)).toBeCloseTo(3.89)
  expect(coverOf()).toBeUndefined()
})

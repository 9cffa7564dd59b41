import { expect, test } from 'vitest'
import { drawnTextStyle } from '../compositions/drawn-text-style.ts'
import { contrastRatio } from './contrast.ts'
import { counterOf, readableLetters } from './text-look.ts'
import { checkTextStyle, DEFAULT_TEXT_STYLE, readPipelineTextStyle } from './text-style.ts'

test('letters keep a chosen colour only where it can be read', () => {
  expect(contrastRatio('#ffffff', '#000000')).toBeCloseTo(21)
  expect(readableLetters('#767676', '#ffffff', '#111111')).toBe('#767676')
  expect(readableLetters('#777777', '#ffffff', '#111111')).toBe('#111111')
  expect(readableLetters(null, '#ffffff', '#111111')).toBe('#111111')
})

test.each([
  ['#808080', '#111111'],
  ['#333333', '#ffffff'],
])('what stands out against %s is %s', (ink, counter) => {
  expect(counterOf(ink)).toBe(counter)
})

test('a style takes its usual values where nothing is named, and its colour in lower case', () => {
  expect(checkTextStyle({ font: null, animations: ['rise', 'whip'], colour: '#FFC83D' })).toEqual({
    ok: true,
    value: { ...DEFAULT_TEXT_STYLE, animations: ['rise', 'whip'], colour: '#ffc83d' },
  })
})

test.each([
  [{}, ['The font missing is not one Vellora has.', 'The animations are not a list.']],
  [{ font: null, animations: ['rise', 'rise'] }, ['An animation is named twice.']],
  [{ font: null, animations: ['spin'] }, ['The animation "spin" is not one Vellora has.']],
  [
    { font: null, animations: [], speed: 2 },
    ['The fonts and animations have "speed", which they do not take.'],
  ],
  [
    { font: null, animations: [], box: { x: 0, y: 0, width: 1, height: 1 } },
    ['The text box is not a box inside the safe part of the frame.'],
  ],
])('%j is refused', (typed, problems) => {
  expect(checkTextStyle(typed)).toEqual({ ok: false, problems })
})

test('an answer may hold more than the style', () => {
  const body = { pageId: 'page', pipelineId: 'p', font: null, animations: [], savedAt: 'now' }
  expect(readPipelineTextStyle(body, 'page', 'p')).toEqual({
    ok: true,
    value: { pageId: 'page', pipelineId: 'p', ...DEFAULT_TEXT_STYLE },
  })
})

test('a render moves its words as the style says, or freely when it names no move of that kind', () => {
  const style = { ...DEFAULT_TEXT_STYLE, animations: ['whip', 'type', 'rise'] }
  expect(drawnTextStyle('lyric', style).moves).toEqual(['rise', 'type'])
  expect(drawnTextStyle('lyric', { ...style, animations: ['whip'] }).moves).toHaveLength(5)
})

test('a render without choices of its own takes those of its kind', () => {
  expect(drawnTextStyle('kinetic').look).toEqual({ colour: null, scale: 1, look: 'plain', capitals: true })
  expect(drawnTextStyle('lyric', { ...DEFAULT_TEXT_STYLE, size: 'big' }).look).toMatchObject({
    scale: 1.16,
    look: 'shadow',
  })
})

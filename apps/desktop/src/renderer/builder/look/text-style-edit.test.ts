import { checkTextStyle, DEFAULT_TEXT_STYLE } from '@vellora/records/text-style/text-style.ts'
import { expect, test } from 'vitest'
import { changedTextStyle, RECIPE_BOXES } from './text-style-edit.ts'

const OWN = {
  ...DEFAULT_TEXT_STYLE,
  font: 'anton',
  look: 'box',
  animations: ['rise'],
  box: RECIPE_BOXES.promo,
} as const

test.each([
  [{ font: 'archivo' }, { font: null }],
  [{ look: 'shadow' }, { look: null }],
  [{ on: ['fade', 'slam', 'rise', 'type', 'sweep'] }, { animations: [] }],
  [{ on: ['fade', 'slam'] }, { animations: ['slam', 'fade'] }],
  [{ box: { ...RECIPE_BOXES.lyric } }, { box: null }],
  [{ capitals: true }, { capitals: true }],
] as const)("what equals the Recipe's own is stored as no choice: %j", (change, stored) => {
  expect(changedTextStyle('lyric', OWN, change)).toEqual({ ...OWN, ...stored })
})

test('kinetic words never store capitals', () => {
  expect(changedTextStyle('kinetic', DEFAULT_TEXT_STYLE, { capitals: true })).toEqual(DEFAULT_TEXT_STYLE)
})

test("each Recipe's own place is a box that can be saved", () => {
  for (const box of Object.values(RECIPE_BOXES))
    expect(checkTextStyle({ ...DEFAULT_TEXT_STYLE, box }).ok).toBe(true)
})

import { expect, test } from 'vitest'
import {
  COVER_PICTURE_MAX_BYTES,
  checkCoverPicture,
  coverChangeRefusalText,
  readCoverChangeRefused,
} from './cover-change.ts'
import { coverFrameTimes, readCoverPick } from './cover-pick.ts'
import { readChangedCover, readCoverFacts, readSheetCover } from './post-cover.ts'

const SPREAD = [625, 1875, 3125, 4375, 5625, 6875, 8125, 9375]

test.each([
  [10, null, SPREAD],
  [10, 3200, [3200, ...SPREAD.filter(moment => moment !== 3125)]],
  [10, 3700, [3700, ...SPREAD]],
  [10, 10_000, SPREAD],
  [10, -1, SPREAD],
  [0, 0, []],
  [Number.NaN, 0, []],
])('a video of %d s with its own moment at %s ms offers the frames %j', (lengthSeconds, renderMs, frames) => {
  expect(coverFrameTimes({ lengthSeconds, renderMs })).toEqual(frames)
})

test('a pick is a frame that was on the sheet', () => {
  expect(readCoverPick({ frame: 9 }, 9)).toEqual({ ok: true, value: { frame: 9, why: '' } })
  for (const frame of [0, 10, 2.5]) expect(readCoverPick({ frame }, 9).ok).toBe(false)
  expect(readCoverPick({ why: 1 }, 9)).toMatchObject({ problems: [{}, {}] })
})

test('a making reports its own covers only, the Post sheet shows all', () => {
  const cover = { ms: null, frames: [...SPREAD, 9999] }
  expect(readCoverFacts(cover)).toEqual({ ok: true, value: { ...cover, source: 'agent' } })
  expect(readCoverFacts(undefined)).toEqual({ ok: true, value: null })
  expect(readCoverFacts({ ms: 1.5, frames: [...SPREAD, 1, 2], source: 'frame' })).toEqual({
    ok: false,
    problems: [
      "The cover's moment is not a whole number of milliseconds.",
      "The cover's frames are not a list of at most 9 whole numbers of milliseconds.",
      "The cover's source is not agent or render.",
    ],
  })
  const shown = { ...cover, source: 'upload', bytes: 0 }
  expect([readSheetCover(shown), readSheetCover(null)]).toEqual([shown, undefined])
  expect([readSheetCover({ ...shown, bytes: -1 }), readSheetCover({ ...shown, ms: undefined })]).toEqual([
    undefined,
    undefined,
  ])
  expect(readChangedCover({ cover: null }).ok).toBe(false)
})

test('a cover is a JPEG or a PNG that YouTube takes', () => {
  const jpeg = (size: number) => {
    const bytes = new Uint8Array(size)
    bytes.set([0xff, 0xd8, 0xff])
    return checkCoverPicture(bytes)
  }
  expect(jpeg(COVER_PICTURE_MAX_BYTES)).toEqual({ ok: true, value: 'image/jpeg' })
  expect(jpeg(COVER_PICTURE_MAX_BYTES + 1)).toEqual({ ok: false, rule: 'too_large' })
  expect(checkCoverPicture(new TextEncoder().encode('GIF89a'))).toEqual({ ok: false, rule: 'not_a_picture' })
  expect(checkCoverPicture(new Uint8Array(), 0)).toEqual({ ok: false, rule: 'empty' })
})

test('a refused change says where the Post stands', () => {
  const refused = readCoverChangeRefused({ error: 'cannot_change', state: 'failed' })
  expect(refused && coverChangeRefusalText(refused.refusal, refused.state)).toBe(
    "This Post Failed, so its cover can't be changed.",
  )
  expect(readCoverChangeRefused({ error: 'cannot_change', state: 'constructor' })).toEqual({
    refusal: 'cannot_change',
    state: null,
  })
})

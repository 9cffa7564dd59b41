import { createHash } from 'node:crypto'
import {
  huggingFace,
  NEWEST_REVISION,
  wheelAddress,
} from '@vellora/records/addons/catalogue/pin-addresses.ts'
import { expect, test } from 'vitest'
import { createPinFinder } from './pins.ts'

const WEIGHTS = huggingFace('a/b', 'c0ffee', 'w.bin')
const wheel = (filename: string) => ({ filename, url: `https://files.example/${filename}`, size: 5 })
const SITE = new Map([
  ['https://huggingface.co/api/models/a/b/revision/main', '{"sha":"c0ffee"}'],
  [WEIGHTS, 'hello'],
  [
    wheelAddress('x', '1'),
    JSON.stringify({
      urls: ['x-1-py3-none-any.whl', 'x-1-cp313-cp313t-win_amd64.whl', 'x-1-cp313-cp313-win_amd64.whl'].map(
        wheel,
      ),
    }),
  ],
  ['https://files.example/x-1-cp313-cp313-win_amd64.whl', 'hello'],
])
const findPin = createPinFinder(
  async url => new Response(SITE.get(url), { status: SITE.has(url) ? 200 : 404 }),
)
const HELLO = { sha256: createHash('sha256').update('hello').digest('hex'), bytes: 5 }

test('a file is pinned at the commit that is newest, and a package by the wheel that pip would take', async () => {
  expect(await findPin({ url: huggingFace('a/b', NEWEST_REVISION, 'w.bin') })).toEqual({
    url: WEIGHTS,
    ...HELLO,
  })
  expect(await findPin({ url: wheelAddress('x', '1'), isWheel: true })).toMatchObject(HELLO)
})

test.each([
  [{ url: WEIGHTS, bytes: 6 }, 'It has 5 bytes, and should have 6.'],
  [{ url: 'https://files.example/gone' }, 'answered 404'],
])('%o stays unpinned', async (wanted, why) => {
  await expect(findPin(wanted)).rejects.toThrow(why)
})

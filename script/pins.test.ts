import { createHash } from 'node:crypto'
import {
  huggingFace,
  NEWEST_REVISION,
  wheelAddress,
} from '@vellora/records/addons/catalogue/pin-addresses.ts'
import { expect, test } from 'vitest'
import { zipOf } from '../apps/desktop/testing/stand-ins/zip-of.ts'
import { createPinFinder, findEntryPins } from './pins.ts'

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

test('a program inside a zip gets a fingerprint of its own, and a zip that is not the pinned one gives none', async () => {
  const zip = zipOf({ name: 'tool/run.exe', text: 'hello' })
  const pinned = { url: 'https://a.example/tool.zip', sha256: createHash('sha256').update(zip).digest('hex') }
  const find = (url: typeof pinned, bytes: number) =>
    findEntryPins(async () => new Response(new Uint8Array(zip)), url, [{ from: 'tool/run.exe', bytes }])
  expect(await find(pinned, 5)).toEqual([HELLO])
  await expect(find(pinned, 6)).rejects.toThrow('has 5 bytes')
  await expect(find({ ...pinned, sha256: HELLO.sha256 }, 5)).rejects.toThrow('not the pinned zip')
})

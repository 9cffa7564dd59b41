import { expect, test } from 'vitest'
import { parseShopPageStep, parseWebPageStep, webAddress } from './page-steps.ts'
import { parseRemoveBackgroundStep } from './tools/remove-background-step.ts'

test.each([
  ['https://Shop.Example.com/a?b#c', 'shop.example.com'],
  ['HTTP://user:secret@shop.example', 'shop.example'],
  ['http://localhost:3000/x', 'localhost'],
  ['http://127.0.0.1', '127.0.0.1'],
  ['shop.example.com', undefined],
  ['ftp://shop.example.com', undefined],
  ['https://shop.e', undefined],
  ['https://shop.example.com/a b', undefined],
  [`https://${'a.'.repeat(100_000)}`, undefined],
])('the host of %.40s is %s', (address, host) => {
  expect(webAddress(address)).toEqual(host && { address, host })
})

test('a page step says the first thing that is wrong', () => {
  const settings = { address: ' https://shop.example.com ', quality: 1 }
  expect(parseShopPageStep({ settings, reads: [] })).toEqual({
    ok: true,
    value: { address: 'https://shop.example.com' },
  })
  const problemsOf = (address: unknown) => {
    const read = parseWebPageStep({ settings: { address }, reads: ['a'] })
    return read.ok ? [] : read.problems
  }
  expect(problemsOf(' ')).toEqual(['has no address: the web address of the page the Member linked.'])
  expect(problemsOf(' shop')).toEqual(['has the address " shop", which is not a web page (https).'])
  expect(problemsOf('https://shop.example.com')).toEqual(['reads files, and it reads only the page.'])
})

test('a background is removed from one picture by a known model', () => {
  const action = 'remove_background'
  expect(
    parseRemoveBackgroundStep({ settings: { action, model: 'isnet' }, reads: ['a'], writes: 'b.PNG' }),
  ).toEqual({
    ok: true,
    value: { model: 'isnet' },
  })
  expect(
    parseRemoveBackgroundStep({
      settings: { action, model: 'ISNET', size: 1 },
      reads: ['a', 'b'],
      writes: 'b.jpg',
    }),
  ).toEqual({
    ok: false,
    problems: [
      'needs settings.model, one of birefnet_lite or isnet (it has "ISNET").',
      'has the setting "size", which background removal does not take (only model).',
      'reads exactly one file, the picture, and it reads 2.',
      'writes "b.jpg", but the picture without its background is a PNG file, so the file it writes must end in .png.',
    ],
  })
})

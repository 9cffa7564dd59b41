/*
 * Follows display adapters from the system's JSON to the chosen card, its class such as
 * "nvidia:4", and whether it runs an Add-on.
 */
import { expect, test } from 'vitest'
import {
  cardRunsEntry,
  graphicsCardClass,
  graphicsCardOf,
  NO_GRAPHICS_CARD,
  readGraphicsAdapters,
} from './graphics-card.ts'

const GB = 1024 ** 3

/**
 * The lowercase prefix makes the cases below also check that device ids match in either case.
 */
function adapter(vendorId: string, memorySize: number | null, adapterRam: number | null = null) {
  return { name: '', pnpDeviceId: `pci\\ven_${vendorId}&DEV_1`, adapterRam, memorySize }
}

test('a single adapter is read without a list around it', () => {
  const output = JSON.stringify({ pnpDeviceId: 'PCI\\VEN_10DE', adapterRam: -1, memorySize: GB })
  expect(readGraphicsAdapters(output)).toEqual([
    { name: '', pnpDeviceId: 'PCI\\VEN_10DE', adapterRam: null, memorySize: GB },
  ])
  // One adapter that cannot be read makes the whole list null, not a shorter list.
  expect(['', 'null', '[{}]'].map(readGraphicsAdapters)).toEqual([null, null, null])
})

// The tolerance is 3% of the nearest whole size, 0.36 GB for 12: 11.7 is 0.3 away and becomes 12,
// while 11.6 is 0.4 away and is rounded down to 11.
test.each([
  [
    'an NVIDIA card before a larger other one',
    [adapter('1002', 16 * GB), adapter('10DE', 4 * GB)],
    'nvidia:4',
  ],
  ['the larger of two alike', [adapter('8086', GB), adapter('1022', 2 * GB)], 'amd:2'],
  ['the size it is sold as', [adapter('10de', 4095 * 1024 ** 2)], 'nvidia:4'],
  ['the nearest size within 3%', [adapter('10de', 11.7 * GB)], 'nvidia:12'],
  ['no size above what it has', [adapter('10de', 11.6 * GB)], 'nvidia:11'],
  ['the second memory reading without the first', [adapter('abcd', null, 2 * GB)], 'other:2'],
  ['none among remote displays', [{ ...adapter('', null), pnpDeviceId: 'SWD\\REMOTE' }], 'none'],
])('the graphics card is %s', (_, adapters, expected) => {
  expect(graphicsCardClass(graphicsCardOf(adapters) ?? NO_GRAPHICS_CARD)).toBe(expected)
})

test('no adapters at all say nothing about the card', () => {
  // Null differs from the "none" that remote displays give: there adapters were listed, but none
  // was a PCI one.
  expect(graphicsCardOf([])).toBeNull()
})

// A card of unknown need runs on none, and 16 GB on an AMD card does not make up for the vendor.
test.each([
  [null, {}, true],
  [null, { need: 'card', vramGb: 4 }, false],
  [{ vendor: 'nvidia', memoryGb: 8 }, { need: 'card', vramGb: 8 }, true],
  [{ vendor: 'nvidia', memoryGb: 8 }, { need: 'card' }, false],
  [{ vendor: 'amd', memoryGb: 16 }, { need: 'card', vramGb: 8 }, false],
] as const)('the card %j runs an Add-on with %j: %s', (card, entry, expected) => {
  expect(cardRunsEntry(card, entry)).toBe(expected)
})

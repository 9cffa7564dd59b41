/*
 * Checks that `decodedText` recovers the expected text from bytes in Windows-1252, Windows-1255,
 * and UTF-8 and UTF-16 with a byte-order mark.
 */
import { expect, test } from 'vitest'
import { decodedText } from './decoded-text.ts'

// Byte 0x92 is the same apostrophe in both Windows code pages, so the first row passes with
// either.
test.each([
  ['I’m', [0x49, 0x92, 0x6d]],
  ['שיר', [0xf9, 0xe9, 0xf8]],
  ['בInstagram', [0xe1, ...Buffer.from('Instagram')]],
  ['Créée à Genève', [...Buffer.from('Créée à Genève', 'latin1')]],
  ['Für dich', [...Buffer.from('Für dich', 'latin1')]],
  ['À toi', [...Buffer.from('À toi', 'latin1')]],
  ['#CaféParis', [...Buffer.from('#CaféParis', 'latin1')]],
  ['Tu és', [...Buffer.from('Tu és', 'latin1')]],
  ['שיר', [...Buffer.from('\uFEFFשיר')]],
  ['שיר', [...Buffer.from('\uFEFFשיר', 'utf16le')]],
])('%s is read however its editor saved it (%#)', (text, bytes) => {
  expect(decodedText(Uint8Array.from(bytes))).toBe(text)
})

import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { createIconForDesktop, readPicture } from './pictures.ts'

const folder = mkdtempSync(join(tmpdir(), 'vellora-pictures-'))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

function file(name: string, bytes: Uint8Array): string {
  writeFileSync(join(folder, name), bytes)
  return join(folder, name)
}

const png = (text: string) => Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), Buffer.from(text)])

function ico(pictures: readonly (readonly [width: number, picture: Buffer])[]): Buffer {
  const head = Buffer.alloc(6 + pictures.length * 16)
  head.writeUInt16LE(1, 2)
  head.writeUInt16LE(pictures.length, 4)
  let place = head.length
  pictures.forEach(([width, picture], at) => {
    head.writeUInt8(width % 256, 6 + at * 16)
    head.writeUInt32LE(picture.length, 14 + at * 16)
    head.writeUInt32LE(place, 18 + at * 16)
    place += picture.length
  })
  return Buffer.concat([head, ...pictures.map(([, picture]) => picture)])
}

test('a desktop gets the largest PNG of an icon file, and any other file as it is', () => {
  const iconForDesktop = createIconForDesktop(() => join(folder, 'made'))
  const packed = ico([
    [16, png('small')],
    [256, png('large')],
    [48, Buffer.from('no png')],
  ])
  expect(readFileSync(iconForDesktop(file('icon.ico', packed)))).toEqual(png('large'))
  for (const plain of [file('icon.png', png('')), file('cut.ico', packed.subarray(0, 9)), '/nowhere.ico']) {
    expect(iconForDesktop(plain)).toBe(plain)
  }
})

test('a file that is missing or no picture is no icon', () => {
  expect(readPicture(file('a.png', png('')), true)).toMatchObject({ template: true })
  expect(readPicture(file('b.png', Buffer.from('<html>')))).toBeUndefined()
  expect(readPicture(join(folder, 'none.png'))).toBeUndefined()
})

import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { Picture } from './runtime.ts'

const PNG = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
const ICO = Buffer.from([0x00, 0x00, 0x01, 0x00])

export function readPicture(path: string, template = false): Picture | undefined {
  const bytes = readBytes(path)
  return bytes && (beginsWith(bytes, PNG) || beginsWith(bytes, ICO)) ? { path, bytes, template } : undefined
}

/** Gives the path of the same icon in a form that Linux desktops draw. Many draw no `.ico` that holds PNG pictures. */
export type IconForDesktop = (path: string) => string

export function createIconForDesktop(folder: () => string): IconForDesktop {
  const made = new Map<string, string>()
  return path => {
    const icon = made.get(path) ?? unpackedIcon(path, folder()) ?? path
    made.set(path, icon)
    return icon
  }
}

function unpackedIcon(path: string, folder: string): string | undefined {
  const bytes = readBytes(path)
  const png = bytes && beginsWith(bytes, ICO) ? largestPngIn(bytes) : undefined
  if (!png) return undefined
  const file = join(folder, `${basename(path)}.png`)
  try {
    mkdirSync(folder, { recursive: true })
    writeFileSync(file, png)
    return file
  } catch {
    return undefined
  }
}

/** An icon file begins with a list of 16 bytes a picture: its width first, where 0 stands for 256, its size and place last. */
function largestPngIn(icon: Buffer): Buffer | undefined {
  const count = Math.min(icon.readUInt16LE(4), Math.floor((icon.length - 6) / 16))
  return Array.from({ length: count }, (_, at) => 6 + at * 16)
    .map(entry => {
      const place = icon.readUInt32LE(entry + 12)
      return {
        width: icon.readUInt8(entry) || 256,
        picture: icon.subarray(place, place + icon.readUInt32LE(entry + 8)),
      }
    })
    .filter(({ picture }) => beginsWith(picture, PNG))
    .sort((one, other) => other.width - one.width)[0]?.picture
}

function beginsWith(bytes: Buffer, beginning: Buffer): boolean {
  return bytes.subarray(0, beginning.length).equals(beginning)
}

function readBytes(path: string): Buffer | undefined {
  try {
    return readFileSync(path)
  } catch {
    return undefined
  }
}

/*
 * Checks `jsonFile` and its synchronous reader on real files in temporary folders. Besides the
 * values returned, the tests list the folder to see what reads and writes leave beside the file.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { jsonFile, readJsonFileNow } from './json-file.ts'

async function newFolder() {
  const folder = await mkdtemp(join(tmpdir(), 'json-file-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  return folder
}

test('a value comes back as it was written, in a folder made for it', async () => {
  const folder = join(await newFolder(), 'not', 'there')
  const file = join(folder, 'guides.json')
  await jsonFile(file).write({ a: [1] })
  expect(await readFile(file, 'utf8')).toBe('{\n  "a": [\n    1\n  ]\n}\n')
  expect(await jsonFile(file).read()).toEqual({ a: [1] })
  // A temporary file left over from the write would show up in this listing.
  expect(await readdir(folder)).toEqual(['guides.json'])
})

test('a byte order mark is no part of the value, and a missing file has none', async () => {
  const file = join(await newFolder(), 'a.json')
  expect([await jsonFile(file).read(), readJsonFileNow(file)]).toEqual([undefined, undefined])
  // The escape takes exactly four hex digits, so the file holds a byte order mark followed by the
  // number 7.
  await writeFile(file, '\uFEFF7')
  expect([await jsonFile(file).read(), readJsonFileNow(file)]).toEqual([7, 7])
})

test('a damaged file is set aside, so that the next write does not replace it', async () => {
  const folder = await newFolder()
  const file = join(folder, 'guides.json')
  await writeFile(file, '{"half":')
  const lines: string[] = []
  const store = jsonFile(file)
  // The reads overlap, yet only one can rename the file; the others find it gone and log nothing,
  // hence the single line expected below.
  const reads = await Promise.all([1, 2, 3].map(() => store.read(line => lines.push(line))))
  await store.write({})

  expect(reads).toEqual([undefined, undefined, undefined])
  const aside = (await readdir(folder)).filter(name => name !== 'guides.json')
  expect(aside).toHaveLength(1)
  expect(await readFile(join(folder, String(aside[0])), 'utf8')).toBe('{"half":')
  expect(lines).toEqual([expect.stringContaining(String(aside[0]))])
})

test('a write that cannot be put in place fails and leaves no half of itself', async () => {
  const folder = await newFolder()
  const file = join(folder, 'taken.json')
  // A folder with something in it stands at the file's path, so a finished write cannot be renamed
  // over it.
  await mkdir(join(file, 'inside'), { recursive: true })
  await expect(jsonFile(file).write(1)).rejects.toThrow()
  // Only a missing file reads as `undefined`; this error is passed on.
  await expect(jsonFile(file).read()).rejects.toThrow(/EISDIR/)
  expect(await readdir(folder)).toEqual(['taken.json'])
})

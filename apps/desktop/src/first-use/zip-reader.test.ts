/*
 * Builds small zips in memory, some of them with false claims, and runs extractZip on them in a
 * temporary folder. unpack gives back the failure as a sentence and lists all that was written, so
 * a test can check both the refusal and what it left on the drive.
 */
import { mkdtemp, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, sep } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { type Packed, zipOf } from '../../testing/stand-ins/zip-of.ts'
import { NO_FILE_MODES } from '../../testing/system-gaps.ts'
import { extractZip } from './zip-reader.ts'

/** Unpacks into a folder below a new one, so that what gets out of it shows. */
async function unpack(zip: Buffer, onFile?: (name: string) => void, signal?: AbortSignal) {
  const around = await mkdtemp(join(tmpdir(), 'zip-'))
  onTestFinished(() => rm(around, { recursive: true, force: true }))
  const archive = join(around, 'a.zip')
  await writeFile(archive, zip)
  const folder = join(around, 'into')
  // The error becomes a value here, so the listing below is also made after a failure.
  const failure = await extractZip(archive, folder, {
    ...(onFile && { onFile }),
    ...(signal && { signal }),
  }).then(
    () => undefined,
    (error: Error) => error.message,
  )
  // Lists the outer folder, so a file that landed beside "into" would show. Separators are made
  // the same for every system, and the archive itself is left out.
  const written = (await readdir(around, { recursive: true }))
    .map(name => name.replaceAll(sep, '/'))
    .filter(name => name !== 'a.zip')
    .sort()
  return { folder, failure, written }
}

test('files, folders and permissions come out as they went in', async () => {
  const names: string[] = []
  // Each word with its space takes 9 bytes in UTF-8, so this is 450,000 bytes: at least seven
  // pieces of 64 KiB, which makes the checksum run across pieces.
  const long = 'שלום '.repeat(50_000)
  // The first "twice" is write-protected, so the second can only take its place if the old file is
  // removed first.
  const zip = zipOf(
    { name: 'empty/' },
    { name: 'bin/run', text: '#!', mode: 0o100755, method: 0 },
    { name: 'מילים.txt', text: long },
    { name: './a\\b//none.txt' },
    { name: 'twice', text: 'first', mode: 0o100444 },
    { name: 'twice', text: 'second' },
  )
  const { folder, failure, written } = await unpack(zip, name => names.push(name))
  expect([failure, written]).toEqual([
    undefined,
    [
      'into',
      'into/a',
      'into/a/b',
      'into/a/b/none.txt',
      'into/bin',
      'into/bin/run',
      'into/empty',
      'into/twice',
      'into/מילים.txt',
    ],
  ])
  expect(await readFile(join(folder, 'מילים.txt'), 'utf8')).toBe(long)
  expect(await readFile(join(folder, 'twice'), 'utf8')).toBe('second')
  if (!NO_FILE_MODES) expect((await stat(join(folder, 'bin/run'))).mode & 0o777).toBe(0o755)
  // Names are reported as the zip spells them, one for each file written, so "twice" comes two
  // times and the folder "empty/" not at all.
  expect(names).toEqual(['bin/run', 'מילים.txt', './a\\b//none.txt', 'twice', 'twice'])
})

const OUTSIDE = /not meant to go inside the folder/

// The last case claims 3,000 times 4,294,967,294 bytes, about 12.9 TB, so it needs a drive with
// less than that free.
test.each([
  ['a way up', { name: 'a/../../out' }, OUTSIDE],
  ['a way up for Windows', { name: 'a\\..\\..\\out' }, OUTSIDE],
  ['a way up that only Windows sees', { name: '.. /out' }, OUTSIDE],
  ['a place of its own', { name: '/tmp/out' }, OUTSIDE],
  ['a drive', { name: 'C:/out' }, OUTSIDE],
  ['a NUL', { name: 'a\0b' }, OUTSIDE],
  ['a link', { name: 'link', text: '/etc', mode: 0o120777 }, /holds a link/],
  ['a secret', { name: 'a', isEncrypted: true }, /is encrypted/],
  ['more than the drive holds', { name: 'a', claimed: { size: 0xfffffffe } }, /no space left/, 3_000],
] satisfies [string, Packed, RegExp, number?][])(
  'an entry with %s keeps all from being written',
  async (_, bad, sentence, copies = 1) => {
    // The good entry comes first, so it would be on the drive if entries were checked only as they
    // are reached.
    const zip = zipOf({ name: 'good', text: 'good' }, ...Array<Packed>(copies).fill(bad))
    const { failure, written } = await unpack(zip)
    expect(failure).toMatch(sentence)
    // The folder itself may be there, because it is made before the free space is looked at.
    expect(written.filter(name => name !== 'into')).toEqual([])
  },
)

// The claim of 5 bytes with nothing packed must not pass as an empty file; that shortcut asks for
// both sizes to be 0.
test.each([
  ['another fingerprint', { text: 'text', claimed: { crc: 1 } }],
  ['fewer bytes than it says', { text: 'text', claimed: { size: 5 } }],
  ['nothing where it says something', { claimed: { size: 5 } }],
  ['a cut in its middle', { text: 'a text of some length', claimed: { packedSize: 9 } }],
])('an entry with %s is damaged', async (_, entry: Omit<Packed, 'name'>) => {
  const { failure } = await unpack(zipOf({ name: 'x', ...entry }))
  expect(failure).toBe("The zip's file x is damaged: what came out is not what the zip says it holds.")
})

test('a file that grows past its size is stopped at once', async () => {
  const { folder, failure } = await unpack(
    zipOf({ name: 'bomb', text: '0'.repeat(5_000_000), claimed: { size: 100_000 } }),
  )
  expect(failure).toMatch(/is damaged/)
  // With pieces of 65,536 bytes, a second one would bring the sum to 131,072, past the 100,000
  // claimed, so it is not written.
  expect((await stat(join(folder, 'bomb'))).size).toBeLessThanOrEqual(100_000)
})

const whole = zipOf({ name: 'a', text: 'text' })
// The first text is 20 bytes, too short for the 22 of an end record. The zip without its list is 8
// + 31 = 39 bytes, while its end record still tells of a list of at least 47.
test.each([
  ['no zip', Buffer.from('PK, but not for long'), /^This is not a zip/],
  ['nothing', Buffer.alloc(0), /^This is not a zip/],
  ['one that lost its start', whole.subarray(20), /list of files is damaged|ends before it should/],
  [
    'one that lost its list',
    Buffer.concat([whole.subarray(0, 8), whole.subarray(-31)]),
    /ends before it should/,
  ],
  [
    'another way of packing',
    zipOf({ name: 'a', text: 'text', method: 12 }),
    /^The zip's file a is packed in a way/,
  ],
])('%s is refused with its sentence', async (_, bytes, sentence) => {
  expect((await unpack(bytes)).failure).toMatch(sentence)
})

test('a stop between two files leaves the second alone', async () => {
  const stop = new AbortController()
  const zip = zipOf({ name: 'a', text: 'text' }, { name: 'b', text: 'text' })
  // The stop comes from the callback for "a", and is seen by the check before "b" begins.
  const { failure, written } = await unpack(zip, () => stop.abort(), stop.signal)
  expect([failure, written]).toEqual(['This operation was aborted', ['into', 'into/a']])
})

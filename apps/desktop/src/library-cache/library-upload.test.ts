/*
 * Uploads real files to the online service of a fixture and checks what is sent, reported and left
 * behind when parts fail, files change or room runs out. `uploading` sets up one Library, a file
 * of upload notes and a watched `fetch` that records each part sent and lets a test answer for the
 * storage. Every `upload` builds a new client, so only the notes on the disk and the service carry
 * an upload from one call to the next.
 */
import { randomBytes } from 'node:crypto'
import { appendFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { assets, libraryRooms } from '@vellora/online-service/domain/library.ts'
import { testLibrary } from '@vellora/online-service/fixtures/test-library.ts'
import { UPLOAD_MIN_PART_BYTES } from '@vellora/records/library/upload.ts'
import { expect, test } from 'vitest'
import { jsonFile } from '../files/json-file.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { keptUploads } from './kept-uploads.ts'
import { DROP_WAITS_MS, type LibraryUploadDeps, onlineLibraryUpload } from './library-upload.ts'
import type { AssetUpload } from './upload-calls.ts'

/**
 * Ten bytes over the smallest part size: part 1 is full and part 2 holds the last 10 bytes.
 */
const TWO_PARTS = UPLOAD_MIN_PART_BYTES + 10

async function uploading() {
  const library = await testLibrary()
  const { service, address, token, pageId, root } = library
  mkdirSync(root)
  const notes = jsonFile(join(root, 'library-uploads.json'))
  const folderId = library.folder('Footage')
  const puts: number[] = []
  // Read anew at each PUT, so a test can change how the storage behaves between or during uploads.
  const storage: { answer?: (partNumber: number) => Response | undefined } = {}

  const watchedFetch: typeof fetch = async (url, init) => {
    // Only PUTs carry parts; the other requests pass unrecorded.
    if (init?.method !== 'PUT') return fetch(url, init)
    const partNumber = Number(new URL(String(url)).pathname.split('/').at(-1))
    // Recorded before the answer is chosen, so refused parts count as well, and an `answer` that
    // looks at `puts` already finds its own part there.
    puts.push(partNumber)
    // With `undefined` from `answer`, the part goes to the real storage of the fixture.
    return storage.answer?.(partNumber) ?? fetch(url, init)
  }

  return {
    ...library,
    puts,
    storage,
    notes: () => keptUploads(notes).ofPage(pageId),
    rows: () => service.store.list(assets, { pageId }, 'addedAt, rowid'),
    stored: (id: string) =>
      readFileSync(service.files.pathOf(service.store.find(assets, { id })?.fileId ?? '')),
    write(name: string, size = TWO_PARTS) {
      // The bytes are random, so writing the same name again also changes the content.
      writeFileSync(join(root, name), randomBytes(size))
      return join(root, name)
    },
    /** Each call is a new client, as after a restart. */
    upload: (file: string, more: Partial<AssetUpload> = {}, deps: Partial<LibraryUploadDeps> = {}) =>
      onlineLibraryUpload({
        ...signedInAt(address, token),
        fetch: watchedFetch,
        allowLoopback: address,
        kept: keptUploads(notes),
        ...deps,
      }).uploadAsset({ pageId, folderId, name: 'Rain.mp4', type: 'video', file, ...more }),
  }
}

const refusing = (refused: number) => (partNumber: number) =>
  partNumber === refused ? new Response(null, { status: 503 }) : undefined

test('an upload that was cut off goes on after a restart with the parts that are missing, where it is filed now', async () => {
  const { upload, write, storage, puts, notes, rows, stored, folder } = await uploading()
  const file = write('rain')
  storage.answer = refusing(2)
  await expect(upload(file)).rejects.toMatchObject({ retryable: true })
  // A failure that may be tried again keeps its note, which is what the next client goes on from.
  expect(await notes()).toHaveLength(1)

  storage.answer = undefined
  const folderId = folder('Weather')
  const progress: number[] = []
  const { assetId } = await upload(file, { folderId, onProgress: storedBytes => progress.push(storedBytes) })

  // The first client sent part 1 and was refused part 2; the second sends only part 2.
  expect(puts).toEqual([1, 2, 2])
  // Progress starts with the part already stored, not at 0, and ends at the whole size.
  expect(progress).toEqual([UPLOAD_MIN_PART_BYTES, TWO_PARTS])
  // The upload began for `Footage`, but the folder given last is the one that counts.
  expect(rows()).toMatchObject([{ id: assetId, folderId }])
  expect(stored(assetId).equals(readFileSync(file))).toBe(true)
  expect(await notes()).toEqual([])
})

test('an upload tells when it has to wait, and when it goes on', async () => {
  const { upload, write, storage, puts } = await uploading()
  // The refused part is itself the second entry in `puts`, so only the first try of part 2 fails.
  // The next try makes it three, and passes.
  storage.answer = partNumber => (puts.length === 2 ? refusing(2)(partNumber) : undefined)
  const told: (number | string)[] = []
  await upload(
    write('rain'),
    {
      onProgress: bytes => told.push(bytes),
      onWaiting: isWaiting => told.push(isWaiting ? 'waits' : 'goes on'),
    },
    { waitsMs: [0] },
  )
  // Progress tells stored bytes only: the refused try adds nothing between the two waiting calls.
  expect(told).toEqual([UPLOAD_MIN_PART_BYTES, 'waits', 'goes on', TWO_PARTS])
})

test('a file that changed since it was cut off is sent whole, and its old reservation goes', async () => {
  const { upload, write, storage, puts, rows } = await uploading()
  storage.answer = refusing(2)
  await expect(upload(write('rain'))).rejects.toThrow('busy')
  storage.answer = undefined
  await upload(write('rain', TWO_PARTS + 1))
  // Part 1 goes out again although the storage had it, because the file is now one byte longer and
  // the old part no longer belongs to it.
  expect(puts).toEqual([1, 2, 1, 2])
  expect(rows()).toHaveLength(1)
})

test('a file that grows while it is sent is not added cut off', async () => {
  const { upload, write, rows, notes } = await uploading()
  const file = write('rain')
  // The file grows as soon as progress is told, while the upload is still going on.
  await expect(upload(file, { onProgress: () => appendFileSync(file, 'more') })).rejects.toThrow(
    'changed while',
  )
  expect([rows(), await notes()]).toEqual([[], []])
})

test('a part that keeps failing is tried nine times; a file of one part then leaves nothing behind', async () => {
  const { upload, write, storage, puts, rows, notes } = await uploading()
  storage.answer = refusing(1)
  const waits: number[] = []
  // Writes the waits down instead of sleeping, so the real delays can be used without slowing the
  // test.
  const patient = { waitsMs: DROP_WAITS_MS, wait: async (ms: number) => void waits.push(ms) }
  await expect(upload(write('small', 5), {}, patient)).rejects.toThrow('busy')
  // One try comes first and one more after each wait, so nine parts sent go with eight waits.
  expect([puts.length, waits]).toEqual([9, DROP_WAITS_MS])
  // A file of two parts keeps its note after such a failure. With a single part there is nothing
  // stored to go on from, so nothing is kept.
  expect([rows(), await notes()]).toEqual([[], []])
})

test('an abort during a wait withdraws the reservation', async () => {
  const { upload, write, storage, rows, notes } = await uploading()
  const stop = new AbortController()
  storage.answer = refusing(2)
  // The wait itself aborts, so the abort surely falls between two tries.
  const stopping = { waitsMs: [1], wait: async () => stop.abort(new Error('stopped')) }
  await expect(upload(write('rain'), { signal: stop.signal }, stopping)).rejects.toThrow('stopped')
  // A caller who stops gives the upload up, unlike a busy storage, after which the note stays for
  // another try.
  expect([rows(), await notes()]).toEqual([[], []])
})

// The columns are how often part 2 is lost, the parts sent, and the Assets added. One loss is
// mended in the second round; three use up all rounds, and nothing is added.
test.each([
  [1, [1, 2, 2], 1],
  [3, [1, 2, 2, 2], 0],
])(
  'a part that the storage loses %i times is sent again, in at most three rounds',
  async (losses, sent, added) => {
    const { upload, write, storage, puts, rows } = await uploading()
    let lost = 0
    // The answer says the part was taken, but it never reaches the storage, so the loss shows only
    // later. `lost` is counted for part 2 alone, as the first condition stops the others.
    storage.answer = part =>
      part === 2 && lost++ < losses ? new Response(null, { headers: { etag: '"0"' } }) : undefined
    // With one loss nothing is thrown and this is skipped. If three losses threw nothing, the
    // count of rows below would show it.
    await upload(write('rain')).catch((error: Error) =>
      expect(error.message).toContain('did not take Rain.mp4 whole'),
    )
    expect([puts, rows().length]).toEqual([sent, added])
  },
)

test('a full Library first gets back the room that unfinished uploads hold, and else says how full it is', async () => {
  const { service, pageId, upload, write, storage, rows } = await uploading()
  // The room is exactly one file of two parts, so the unfinished upload below takes up all of it.
  service.store.insert(libraryRooms, { pageId, maxBytes: TWO_PARTS, overSince: null })
  storage.answer = refusing(1)
  await expect(upload(write('rain'))).rejects.toThrow('busy')
  storage.answer = undefined
  // These 100 bytes fit only once the room held by the upload that was cut off is given back.
  await upload(write('small', 100))
  expect(rows()).toMatchObject([{ size: 100 }])

  // With 100 bytes stored, a file as large as the whole room cannot fit, and now no unfinished
  // upload is left to give way.
  await expect(upload(write('rain'))).rejects.toThrow(/^The Page's Library is full \(it holds up to 8/)
  // A limit of 10 under the 100 bytes stored puts the Library over its room, so even one byte is
  // refused, and in other words than for a full one.
  service.store.change(libraryRooms, { pageId }, { maxBytes: 10 })
  await expect(upload(write('small', 1))).rejects.toThrow(
    /over its storage.* cannot add Rain.mp4 until it fits/,
  )
})

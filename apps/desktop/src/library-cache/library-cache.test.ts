/*
 * Runs the Library cache against the online service of a fixture, with real files on the disk, and
 * checks which copies are made, shared, resumed or cleared. `cacheOf` builds the cache around a
 * spy on `fetch`, so that a test can count downloads or answer in the storage's place. `aborted`
 * and `answered` make such answers end with the request's signal. Where order matters, a test
 * holds a download open or moves its own clock on.
 */
import { getEventListeners } from 'node:events'
import { mkdir, readdir, readFile, utimes, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { assets } from '@vellora/online-service/domain/library.ts'
import { testLibrary } from '@vellora/online-service/fixtures/test-library.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test, vi } from 'vitest'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { createLibraryCache, type LibraryCacheDeps } from './library-cache.ts'
import { onlineAssetLink, onlineLibrarySource, onlineLibraryView } from './library-source.ts'

test('what a Pipeline links is held as files, each downloaded once', async () => {
  const library = await testLibrary()
  const { pageId, brandId, address, token } = library
  const music = library.folder('MUSIC')
  // This name has no extension, so its copy is named by the bare id, while `Calm.MP3` gets its
  // ending in lower case.
  const logo = library.asset(brandId, 'Logo', 'image')
  const song = library.asset(music, 'Calm.MP3', 'audio')
  library.asset(library.folder('Other'), 'other.png', 'image')
  const { cache, fetched } = cacheOf(library)

  const prepared = await cache.prepare(pageId, [{ folderId: music }])
  const files = [logo, `${song}.mp3`].map(name => join(library.root, pageId, name))
  expect(prepared.assets.map(({ file }) => file)).toEqual(files)
  expect(prepared.musicTracks).toEqual([{ id: song, name: 'Calm.MP3', file: files[1] }])
  expect(await readFile(files[1] ?? '', 'utf8')).toBe('Calm.MP3')
  // The song was copied above, so the count of two still holds after this call. A link to an Asset
  // names no Music Folder, hence no `musicTracks`.
  expect(await cache.prepare(pageId, [{ assetId: song }])).toEqual({ assets: prepared.assets })
  expect(fetched).toHaveBeenCalledTimes(2)

  const links = onlineAssetLink(signedInAt(address, token))
  expect((await links.link(pageId, song))?.url).toMatch(/^http/)
  expect(await links.link(pageId, 'gone')).toBeUndefined()
  const screen = onlineLibraryView(signedInAt(address, token))
  const whole = await screen.view(pageId)
  // An Asset holds its own name as bytes unless the test gives others: 4 for `Logo`, 8 for
  // `Calm.MP3` and 9 for `other.png` make 21.
  expect(whole.room).toEqual({ usedBytes: 21, maxBytes: null })
  const { assets: newest, counts, ...rest } = await screen.view(pageId, 2)
  expect(newest).toHaveLength(2)
  expect(whole.assets).toEqual(expect.arrayContaining([...newest]))
  expect(counts).toHaveLength(3)
  expect(counts).toContainEqual({ folderId: music, type: 'audio', count: 1 })
  expect({ ...rest, assets: whole.assets }).toEqual(whole)
  // All three Assets fit in a limit of 3, so the list is whole and needs no counts beside it. With
  // a limit of 2 they were there.
  expect(await screen.view(pageId, 3)).not.toHaveProperty('counts')
})

test('a download that breaks off carries on from what is on the disk', async () => {
  const library = await testLibrary()
  // Two different halves make a wrong join visible: starting again from byte 0 after the first
  // 1500 would put x's behind y's.
  const id = library.asset(library.brandId, 'film.mov', 'video', 'x'.repeat(1000) + 'y'.repeat(1000))
  const { cache, fetched } = cacheOf(library)
  fetched.mockImplementationOnce(async (...asked) => {
    const whole = await (await fetch(...asked)).text()
    let sent = false
    const body = new ReadableStream({
      pull(controller) {
        // The error has to wait for the second pull, because erroring a stream throws away what is
        // still queued in it. In the first pull it would take the 1500 bytes along.
        if (sent) controller.error(new Error('The line went dead.'))
        else controller.enqueue(Buffer.from(whole.slice(0, 1500)))
        sent = true
      },
    })
    return new Response(body)
  })
  await expect(cache.prepare(library.pageId, [])).rejects.toMatchObject({
    retryable: true,
    message: expect.stringContaining('broke off after 1.5 KB of 2 KB.'),
  })
  const { assets: copies } = await cache.prepare(library.pageId, [])
  expect(fetched.mock.lastCall?.[1]?.headers).toEqual({ range: 'bytes=1500-' })
  expect(await readFile(copies[0]?.file ?? '', 'utf8')).toBe('x'.repeat(1000) + 'y'.repeat(1000))
  // Neither the `.part` file nor its resume note may stay once the copy is whole.
  expect(await readdir(join(library.root, library.pageId))).toEqual([`${id}.mov`])
})

test('a download is shared, and stops when nobody waits for it any more', async () => {
  const library = await testLibrary()
  library.asset(library.brandId, 'logo.png', 'image')
  const { cache, fetched } = cacheOf(library)
  // Holds the download open until the test resolves it, so both callers surely wait for the same
  // one.
  const line = Promise.withResolvers<void>()
  const stops: AbortSignal[] = []
  fetched.mockImplementation(async (address, options) => {
    if (options?.signal) stops.push(options.signal)
    // A real request rejects when its signal aborts; the race does the same for one that is still
    // held.
    await Promise.race([line.promise, aborted(options?.signal)])
    return fetch(address, options)
  })
  const leave = [new AbortController(), new AbortController()]
  const prepare = (stop?: AbortController) => cache.prepare(library.pageId, [], stop?.signal)
  const waits = leave.map(stop => prepare(stop).catch((error: unknown) => error))
  // A listener on a caller's signal shows that `orAborted` has begun for it, and so that it is
  // already counted as waiting. An abort before that would be thrown by an earlier check, or leave
  // the download with nobody waiting too soon.
  const waitsFor = ({ signal }: AbortController) => getEventListeners(signal, 'abort').length
  await vi.waitFor(() => expect(leave.map(waitsFor)).toEqual([1, 1]))
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(1))
  leave[0]?.abort('first')
  expect(await waits[0]).toBe('first')
  // One of two callers has left, so the count went from 2 to 1 and the shared request must go on.
  // The second abort takes it to 0.
  expect(stops[0]?.aborted).toBe(false)
  leave[1]?.abort('second')
  expect(await waits[1]).toBe('second')
  expect(stops[0]?.aborted).toBe(true)
  line.resolve()
  // The stopped download must not stand in the way of a new caller: this one starts its own, which
  // passes because `line` is resolved.
  expect((await prepare()).assets).toHaveLength(1)
})

test('a copy that cannot be written lets go of its download', async () => {
  const library = await testLibrary()
  const { pageId, brandId, root } = library
  const id = library.asset(brandId, 'logo.png', 'image')
  // A folder at the path of the `.part` file makes writing there fail.
  await mkdir(join(root, pageId, `${id}.png.part`), { recursive: true })
  const { cache, fetched } = cacheOf(library)
  await expect(cache.prepare(pageId, [])).rejects.toThrow('Vellora could not write logo.png')
  // This abort has to come from the download itself: `waitFor` stops nothing here, since the
  // failed download is already settled when its caller leaves.
  expect(fetched.mock.lastCall?.[1]?.signal?.aborted).toBe(true)
})

test('copies go a week after their Assets left the Library, and old parts of downloads', async () => {
  const library = await testLibrary()
  const { pageId, root, service } = library
  const [gone, kept] = ['gone.png', 'kept.png'].map(name => library.asset(library.brandId, name, 'image'))
  let now = Date.now()
  const { cache } = cacheOf(library, { now: () => now })
  await cache.prepare(pageId, [])
  const part = join(root, pageId, `${kept}.png.part`)
  await writeFile(part, 'half')
  // The file was written a little after `now` was read. With its time set back to `now`, it is
  // exactly seven days old at the last step and not some milliseconds short.
  await utimes(part, new Date(now), new Date(now))
  service.store.remove(assets, { id: gone ?? '' })
  const copiesAfter = async (days: number) => {
    now += days * DAY_MS
    await cache.prepare(pageId, [])
    return (await readdir(join(root, pageId))).length
  }
  // The days add up to 0, 6 and 7. At first there are the copies of both Assets and the half part;
  // on day 7 only the copy of the Asset still listed is left.
  expect([await copiesAfter(0), await copiesAfter(6), await copiesAfter(1)]).toEqual([3, 3, 1])
})

/**
 * One byte short of the Asset's 9, so the announced length alone gives the answer away. `too much`
 * announces none and is found out by its bytes.
 */
const EIGHT = { 'content-length': '8' }

// Each row gives the storage's answer, changed dependencies, the sentence expected and whether
// another try is allowed. Answers are functions because the body of a Response can be read only
// once.
test.each<[string, () => Response | Promise<Response>, Partial<LibraryCacheDeps>, RegExp, boolean]>([
  [
    'no room',
    () => new Response(),
    { freeBytes: async () => 7 },
    /^There is no room .* it has 7 B free/,
    false,
  ],
  [
    'an unsafe link',
    () => new Response(),
    { allowLoopback: false },
    /link to logo\.png is not an https/,
    false,
  ],
  ['a busy storage', () => new Response('', { status: 503 }), {}, /storage is busy/, true],
  ['an ended link', () => new Response('', { status: 403 }), {}, /did not accept that/, false],
  ['another length', () => new Response('12345678', { headers: EIGHT }), {}, /is sending 8 bytes/, false],
  ['too much', () => new Response('1234567890'), {}, /sent more than the 9 bytes/, false],
  ['too little', () => new Response('1234'), {}, /sent 4 bytes of logo\.png/, true],
  ['silence', () => new Response(new ReadableStream()), { stallMs: 20 }, /sent nothing for too long/, true],
  ['no storage', () => Promise.reject(new Error('no route')), {}, /^Vellora could not reach the Lib/, true],
])('%s is told with its right to another try', async (_, answer, given, sentence, retryable) => {
  const library = await testLibrary()
  library.asset(library.brandId, 'logo.png', 'image', '123456789')
  const { cache, fetched } = cacheOf(library, given)
  fetched.mockImplementation(async (...[, options]) =>
    Promise.race([aborted(options?.signal), answered(answer, options?.signal)]),
  )
  await expect(cache.prepare(library.pageId, [])).rejects.toMatchObject({
    retryable,
    message: expect.stringMatching(sentence),
  })
  // Failures that may be tried again leave no `.part` file here either.
  expect(await readdir(join(library.root, library.pageId))).toEqual([])
})

type Library = Awaited<ReturnType<typeof testLibrary>>

/**
 * The source is built without the spy, so `fetched` counts downloads of files and not the reads of
 * the Library. `given` is spread last and can replace any default, even the leave to use the test
 * server's loopback address.
 */
function cacheOf({ root, address, token }: Library, given: Partial<LibraryCacheDeps> = {}) {
  const fetched = vi.fn(globalThis.fetch)
  const source = onlineLibrarySource(signedInAt(address, token))
  const cache = createLibraryCache({
    root,
    source,
    fetch: fetched,
    allowLoopback: address,
    ...given,
  })
  return { cache, fetched }
}

/** An answer whose body ends with the request, as a real one does. */
async function answered(answer: () => Response | Promise<Response>, signal?: AbortSignal | null) {
  const response = await answer()
  const { status, headers } = response
  // An abort of the signal errors the piped stream, which frees a reader that hangs on a silent
  // body. A Response without a body stays without one.
  const body = response.body?.pipeThrough(new TransformStream(), signal ? { signal } : {})
  return new Response(body ?? null, { status, headers })
}

/**
 * Never resolves, so in a race it can only lose or reject with the abort's reason. It has to be
 * called before the abort, as an event that has already fired is not heard.
 */
function aborted(signal?: AbortSignal | null): Promise<never> {
  return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
}

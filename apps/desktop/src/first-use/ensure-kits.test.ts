/*
 * Runs ensureKits against a local file site and real temporary folders, and checks what ends up on
 * disk, what was asked of the site and which kind of failure is told. setUp makes a site, a root
 * and a kit for each test and removes them afterwards. A handler pushed to site.oddly answers one
 * request in its own way; later requests get the true file. site.asked lists the requests in
 * order, 'all' or the range, which is how the tests tell a resumed download from a fresh one. Some
 * tests use child processes, to show that the folder lock works between programs.
 */
import { execFileSync, spawn } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { appendFile, mkdir, mkdtemp, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { pinOf, startFileSite } from '../../testing/stand-ins/file-site.ts'
import { takeFolderLock } from '../files/folder-lock.ts'
import type { FirstUseDownloadError } from './download-failures.ts'
import { type EnsureKitsOptions, ensureKits, type KitProgress } from './ensure-kits.ts'
import { type FirstUseKit, kitFile, kitFolder, kitIsReady, UNKNOWN } from './kit-records.ts'
import { extractZip } from './zip-reader.ts'

/**
 * Random, so that a piece put in the wrong place cannot pass for the right one.
 */
const CONTENT = randomBytes(3_000_000)
const FILE = 'models/voice.bin'

async function setUp(options: Partial<EnsureKitsOptions> & { readonly kit?: Partial<FirstUseKit> } = {}) {
  const { kit: more, ...others } = options
  const root = others.root ?? (await mkdtemp(join(tmpdir(), 'kits-')))
  const site = await startFileSite(CONTENT)
  onTestFinished(async () => {
    await site.stop()
    await rm(root, { recursive: true, force: true })
  })
  const kit: FirstUseKit = { id: 'voice', version: '1', files: [pinOf(CONTENT, site.url)], ...more }
  const log: string[] = []
  const signal = new AbortController().signal
  // Turns each outcome into a value to compare: 'ready', the kind of the failure, or the error
  // itself if it has no kind, so that an unexpected one shows up in the test's output.
  const ensure = (kits = [kit]) =>
    ensureKits(kits, {
      root,
      what: 'the voice',
      signal,
      pollMs: 5,
      log: line => log.push(line),
      ...others,
    }).then(
      () => 'ready',
      (error: FirstUseDownloadError) => error.kind ?? error,
    )
  const place = kitFile(root, kit, FILE)
  // A missing part file counts as 0 bytes.
  const sizeOfPart = () =>
    stat(`${place}.part`).then(
      ({ size }) => size,
      () => 0,
    )
  return { root, site, kit, log, ensure, place, sizeOfPart }
}

/** Sends a part of the file, then drops the connection. */
function cutOff(_: unknown, response: ServerResponse) {
  response.writeHead(200, { 'content-length': CONTENT.length })
  // The header promises all 3,000,000 bytes, so the end comes too early. The 50 ms give the first
  // million time to arrive before the connection drops.
  response.write(CONTENT.subarray(0, 1_000_000), () => setTimeout(() => response.destroy(), 50))
}

test('a download that is cut off goes on from what it has, and is kept for good', async () => {
  const percents: (number | undefined)[] = []
  const onProgress = ({ percent }: KitProgress) => void percents.push(percent)
  const { site, ensure, place, sizeOfPart, root, kit } = await setUp({ onProgress })
  site.oddly.push(cutOff)
  expect(await ensure()).toBe('offline')
  const kept = await sizeOfPart()
  expect(kept).toBeGreaterThan(0)
  expect(await kitIsReady(root, kit)).toBe(false)

  // The second run is judged by its own progress, which starts at 0 again.
  percents.length = 0
  expect([await ensure(), await ensure()]).toEqual(['ready', 'ready'])
  // There are two requests for three runs: the last run found the kit ready and asked for nothing.
  expect(site.asked).toEqual(['all', `bytes=${kept}-`])
  expect(CONTENT.equals(await readFile(place))).toBe(true)
  // The set drops repeats and the sort puts the rest in order, so only strictly rising numbers
  // pass: 0, 33, 33 would fail.
  expect(percents).toEqual([...new Set(percents)].sort((a = 0, b = 0) => a - b))
  expect([percents[0], percents.at(-1)]).toEqual([0, 100])
  expect(await readdir(kitFolder(root, kit))).toEqual(['models', 'ready.json'])
})

test('a file that is not the one expected is never put in its place', async () => {
  const { site, ensure, place, sizeOfPart, log } = await setUp()
  // Of the same length as the true file, so that only the fingerprint can tell them apart.
  const other = randomBytes(CONTENT.length)
  site.oddly.push((_, response) => response.end(other))
  expect(await ensure()).toBe('swapped')
  expect([await readdir(dirname(place)), log.length]).toEqual([[], 1])

  // What an earlier time left may be of another file: the good one is fetched whole.
  await writeFile(`${place}.part`, other.subarray(0, 500))
  // One run makes both requests: it goes on from byte 500, finds that the whole does not match,
  // and starts afresh.
  expect([await ensure(), await sizeOfPart()]).toEqual(['ready', 0])
  expect(site.asked).toEqual(['all', 'bytes=500-', 'all'])
})

test('a file without an end is given up once it is too long', async () => {
  const { site, ensure } = await setUp()
  let sent = 0
  site.oddly.push((_, response) => {
    const more = () => {
      // A write that returns false has still taken its piece, which the next line counts. Sending
      // goes on at the next drain.
      while (!response.destroyed && response.write(CONTENT)) sent += CONTENT.length
      sent += CONTENT.length
    }
    response.on('drain', more)
    more()
  })
  expect(await ensure()).toBe('swapped')
  // The bound of 60,000,000 bytes is loose, because buffers on the way take in more than the
  // download reads.
  expect(sent).toBeLessThan(20 * CONTENT.length)
})

test.each([
  ['the rest from another place', 206, { 'content-range': 'bytes 0-9/10' }],
  ['no such rest', 416, {}],
])('a site that has %s is asked for the whole file', async (_, status, headers) => {
  const { site, ensure, place } = await setUp()
  await mkdir(dirname(place), { recursive: true })
  await writeFile(`${place}.part`, CONTENT.subarray(0, 500))
  // The 206 answer offers bytes 0 to 9, although those from 500 on were asked for, so it must not
  // be appended to the part file.
  site.oddly.push((_, response) => response.writeHead(status, headers).end())
  expect(await ensure()).toBe('ready')
  expect(site.asked).toEqual(['bytes=500-', 'all'])
})

// 418 stands for the 4xx codes without an entry of their own, and 429 for those with one.
test.each([
  [403, 'blocked'],
  [404, 'gone'],
  [429, 'server'],
  [503, 'server'],
  [418, 'gone'],
])('a site that answers %i is told of as %s', async (status, kind) => {
  const { site, ensure } = await setUp()
  site.oddly.push((_, response) => response.writeHead(status).end('sorry'))
  expect(await ensure()).toBe(kind)
})

test('a site that falls silent is given up, and a stop ends the wait at once', async () => {
  const stalling = await setUp({ stallMs: 1000 })
  // The response is never ended, so only the stall limit can finish this run. The 1,000 bytes stay
  // for the next.
  stalling.site.oddly.push((_, response) => response.write(CONTENT.subarray(0, 1000)))
  expect([await stalling.ensure(), await stalling.sizeOfPart()]).toEqual(['stalled', 1000])

  const stop = new AbortController()
  const stopped = await setUp({ signal: stop.signal })
  stopped.site.oddly.push(() => stop.abort())
  expect(await stopped.ensure()).toBe('stopped')
})

test('a stop ends the wait for another process that works on the kit', async () => {
  const stop = new AbortController()
  const { site, ensure, root, kit } = await setUp({
    signal: stop.signal,
    pollMs: 60_000,
    // Stops once the lock has been looked at, so that the stop falls into the wait. With a minute
    // between looks, a stop noticed only at the next one would outlast the test.
    afterLookingAtLock: () => stop.abort(),
  })
  await mkdir(kitFolder(root, kit), { recursive: true })
  const release = await takeFolderLock(join(kitFolder(root, kit), '.lock'), { staleMs: 60_000, pollMs: 5 })
  expect([await ensure(), site.asked]).toEqual(['stopped', []])
  await release()
})

test('a kit that cannot be checked, or is not for this system, is never asked for', async () => {
  const { site, ensure, kit } = await setUp()
  const [file] = kit.files.map(good => ({ ...good, sha256: UNKNOWN }))
  const unpinned = { ...kit, id: 'other', files: file ? [file] : [] }
  // The good kit comes first, yet nothing is asked for: all kits are checked before the first
  // download.
  expect(await ensure([kit, unpinned])).toBe('not-pinned')
  expect(await ensure([kit, { ...kit, system: 'another system' }])).toBe('other-system')
  expect(site.asked).toEqual([])
})

test('a drive without enough room is told of before anything is fetched', async () => {
  // The download, what it unpacks to and 64 MiB to spare: 3,000,000 + 1,000 + 67,108,864 =
  // 70,109,864 bytes. Exactly that much is enough, and one byte less is refused.
  const needed = CONTENT.length + 1000 + 64 * 1024 * 1024
  const kit = { unpackedBytes: 1000, unpack: async () => {} }
  const { site, ensure } = await setUp({ kit, bytesFree: async () => needed - 1 })
  expect([await ensure(), site.asked]).toEqual(['room', []])
  expect(await (await setUp({ kit, bytesFree: async () => needed })).ensure()).toBe('ready')
})

test.skipIf(!mayMount())(
  'a drive that fills up keeps what arrived, and the download goes on once there is room',
  async () => {
    const drive = await mkdtemp(join(tmpdir(), 'small-'))
    execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=1m', 'tmpfs', drive])
    onTestFinished(() => {
      execFileSync('umount', ['-l', drive])
      return rm(drive, { recursive: true })
    })
    const root = join(drive, 'kits')
    // With the free space unknown, the check beforehand cannot refuse, so the 1 MiB drive fills up
    // during the download itself.
    const { site, ensure, sizeOfPart } = await setUp({ root, bytesFree: async () => undefined })
    expect(await ensure()).toBe('room')
    const kept = await sizeOfPart()
    expect(kept).toBeGreaterThan(500_000)

    execFileSync('mount', ['-o', 'remount,size=8m', drive])
    expect([await ensure(), site.asked]).toEqual(['ready', ['all', `bytes=${kept}-`]])
  },
)

test('a kit is ready only once it is unpacked, and what unpacking used up may be gone', async () => {
  let isBroken = true
  const { site, ensure, place, root, kit, log } = await setUp({
    kit: {
      spent: [FILE],
      async unpack(folder) {
        // What arrived is no zip.
        if (isBroken) await extractZip(join(folder, FILE), join(folder, 'program'))
        // Unpacking removes its own input. The kit still counts as ready because `spent` names
        // that file.
        await rm(join(folder, FILE))
      },
    },
  })
  expect([await ensure(), await kitIsReady(root, kit)]).toEqual(['unpack', false])
  expect(log).toEqual([
    'First-use download of voice: setting it up failed: This is not a zip: its list of files is missing.',
  ])
  isBroken = false
  // A single request in all: neither the failed unpacking nor the missing file leads to another
  // download.
  expect([await ensure(), await ensure(), site.asked]).toEqual(['ready', 'ready', ['all']])
  await expect(stat(place)).rejects.toThrow()
})

test('a kit that has to be unpacked again is not ready meanwhile', async () => {
  const readyMeanwhile: boolean[] = []
  const { ensure, place, root, kit } = await setUp({
    kit: { unpack: async () => void readyMeanwhile.push(await kitIsReady(root, kit)) },
  })
  await ensure()
  // One byte too many spoils the file, so the kit has to be made again, and the record of the
  // first time must not count during the second unpacking.
  await appendFile(place, 'x')
  expect([await ensure(), readyMeanwhile]).toEqual(['ready', [false, false]])
})

/** Another process that makes the kit ready, and notes that it unpacked it. */
function ensureElsewhere(root: string, kit: FirstUseKit) {
  // JSON leaves out functions, so `unpack` is written into the script by hand.
  const script = `
    import { appendFileSync } from 'node:fs'
    import { ensureKits } from ${JSON.stringify(new URL('ensure-kits.ts', import.meta.url))}
    const kit = { ...${JSON.stringify(kit)}, unpack: async () => appendFileSync(${JSON.stringify(join(root, 'unpacked'))}, 'x') }
    await ensureKits([kit], { root: ${JSON.stringify(root)}, what: 'it', signal: new AbortController().signal, pollMs: 5 })`
  const child = spawn(process.execPath, ['--input-type=module', '--eval', script], { stdio: 'inherit' })
  onTestFinished(() => void child.kill('SIGKILL'))
  return child
}

test('processes that need a kit at once fetch it once', async () => {
  const { site, root, kit } = await setUp()
  const ends = [1, 2, 3].map(() => once(ensureElsewhere(root, kit), 'exit'))
  expect(await Promise.all(ends)).toEqual([
    [0, null],
    [0, null],
    [0, null],
  ])
  // A single 'x' shows that one of the three processes unpacked the kit and the others took over
  // its result.
  expect([site.asked, await readFile(join(root, 'unpacked'), 'utf8')]).toEqual([['all'], 'x'])
})

test('what a killed process had is taken up by the next', async () => {
  const { site, root, kit, ensure, sizeOfPart, place } = await setUp()
  site.oddly.push((_, response) => {
    response.writeHead(200, { 'content-length': CONTENT.length })
    response.write(CONTENT.subarray(0, 1_000_000))
  })
  const child = ensureElsewhere(root, kit)
  // Waits until the whole million is on disk, as the range asked for later depends on it.
  await expect.poll(sizeOfPart).toBe(1_000_000)
  // SIGKILL cannot be caught, so the child tidies up nothing, and the next run has to cope with
  // what it left.
  child.kill('SIGKILL')
  await once(child, 'exit')
  expect([await ensure(), site.asked]).toEqual(['ready', ['all', 'bytes=1000000-']])
  expect(CONTENT.equals(await readFile(place))).toBe(true)
})

function mayMount(): boolean {
  try {
    // Finds out by trying: a new mount namespace needs rights much like those for mounting. Where
    // the command is missing or refused, the test is skipped.
    execFileSync('unshare', ['--mount', 'true'], { stdio: 'ignore' })
    return true
  } catch {
    return false
  }
}

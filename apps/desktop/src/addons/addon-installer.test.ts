/*
 * Runs the Add-on installer against a local site that serves the downloads and can spoil them on
 * request. Each test sets up its own data folder with `computer`, makes one or more installers on
 * it with `start`, and sends jobs through `done`, which waits until the queue is empty. A second
 * `start` on the same folder plays a restart, so what it knows comes from the disk. The site is
 * shared by all tests here, and its list of requests is emptied whenever a computer is set up.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { CHATTERBOX_WEIGHTS, startAddonSite, testEntry } from '../../testing/stand-ins/addons/addon-site.ts'
import { SMALL_CHATTERBOX } from '../../testing/stand-ins/addons/small-python.ts'
import { zipOf } from '../../testing/stand-ins/zip-of.ts'
import { NO_PYTHON, NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { jsonFile } from '../files/json-file.ts'
import { pin } from '../first-use/kit-records.ts'
import { type AddonInstaller, type AddonInstallerDeps, createAddonInstaller } from './addon-installer.ts'
import { COMFYUI_KIT, comfyUiBase } from './comfyui-base.ts'
import { addonFolderOf, nameOfFile } from './install-plan.ts'
import { playedComputer } from './played-computer.ts'
import { PRIVATE_PYTHON } from './private-python.ts'
import { addonSelfChecks } from './run/self-checks.ts'

/**
 * Started once, before the tests, since the entries below need its addresses and fingerprints.
 */
const site = await startAddonSite()
afterAll(site.stop)

const blender = testEntry('blender', {
  files: [site.file('blender.zip', zipOf({ name: 'blender-5/blender.exe', text: 'program' }))],
})
/**
 * Its 200,000 bytes make a half download easy to recognise: 100,000 bytes, or a fraction of 0.5.
 */
const earshot = testEntry('earshot', { files: [site.file('earshot.bin', Buffer.alloc(200_000, 1))] })

/** A data folder, on which `start` makes an installer as each start of Vellora does. */
async function computer(...entries: AddonEntry[]) {
  const folder = await mkdtemp(join(tmpdir(), 'addons-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const root = join(folder, 'Addons')
  const store = jsonFile(join(folder, 'installed-addons.json'))
  // `more` is spread last, so a test can replace any of the usual dependencies, such as the store
  // or the checks.
  const start = (more: Partial<AddonInstallerDeps> = {}) =>
    createAddonInstaller({
      ...{ root, store, bases: {}, checks: addonSelfChecks(root), download: { fetch: site.fetch } },
      // The installer gets this very array. A test that replaces `entries[0]` has thereby put a
      // new version into the catalogue, without a new installer.
      entries: async () => entries,
      log: () => {},
      ...playedComputer(false, site.environment),
      ...more,
    })
  // The site outlives a single test. Without this, the counts of requests would include those of
  // earlier tests.
  site.asked.length = 0
  return { root, store, entries, start }
}

/**
 * A request answers before its job has run, so the state is read only after `settled`. A refused
 * request fails the test right here.
 */
async function done(installer: AddonInstaller, job: 'install' | 'update' | 'remove', id: string) {
  expect(await installer[job](id)).toEqual({ began: true })
  await installer.settled()
  return installer.state()
}

test.skipIf(NO_PYTHON)(
  'a Python Add-on comes with the private Python and its packages, proves that it starts, and takes the Python along when it goes',
  async () => {
    const { root, start } = await computer(site.chatterbox)
    const installer = start()
    const labels = new Set<string>()
    // Once the job is over, its id is missing from `working`, which is noted as "ended". The set
    // keeps each label once, however often progress is told.
    installer.onChange(({ working }) => labels.add(working.chatterbox?.label ?? 'ended'))

    const installed = await done(installer, 'install', 'chatterbox')
    expect(installed).toMatchObject({ failed: {}, pythonReady: true, news: { seq: 1, kind: 'installed' } })
    // Further labels may come in between, and the order is not checked: how often progress is told
    // depends on the speed of the download.
    expect([...labels]).toEqual(
      expect.arrayContaining([
        "Getting Vellora's Python ready",
        'Downloading · 4 MB',
        'Downloading · 0 of 4 MB',
        'Installing Python packages · 2 of 3',
        'Checking that Chatterbox starts',
      ]),
    )
    expect(await readdir(addonFolderOf(root, site.chatterbox))).not.toContain('pip-cache')

    // A fresh installer removes it, so the removal has to work from the stored list and not from
    // what the first one remembers.
    const { news } = await done(start(), 'remove', 'chatterbox')
    expect(news?.words).toMatch(
      /^Chatterbox removed\. \d+ MB freed, with Vellora's Python, which nothing else needed\.$/,
    )
    // An empty root shows that the private Python went too, not just the Add-on's folder.
    expect(await readdir(root)).toEqual([])
  },
)

test.skipIf(NO_PYTHON)(
  'a package with another fingerprint, or libraries that do not load, leave the Add-on not installed',
  async () => {
    // Only torch is offered. The self-check's import of perth must therefore fail even when pip
    // has installed all it was given.
    const pip = site.packages({ torch: SMALL_CHATTERBOX.torch })
    const { start } = await computer(testEntry('chatterbox', { python: true, pip }))
    const installer = start()
    // This spoils the first try only. The second one gets the right wheel, passes pip and then
    // stops at the self-check.
    site.spoil('torch-1.0-py3-none-any.whl', 'swapped')
    expect((await done(installer, 'install', 'chatterbox')).failed.chatterbox).toContain('so pip refused it')
    expect(await done(installer, 'install', 'chatterbox')).toMatchObject({
      installed: [],
      failed: {
        chatterbox:
          "Chatterbox was installed but can't start: ModuleNotFoundError: No module named 'perth'. Vellora will offer a fix in an update.",
      },
    })
  },
)

// The last column is what the next try asks for. After a cut, the first 100,000 of 200,000 bytes
// were kept, so it asks from byte 100000 on. A file that is too long or has other content is
// thrown away, so the whole of it is asked for again.
test.each([
  [
    'cut',
    'the connection dropped. Check that it is online, then press Install again.',
    'earshot.bin bytes=100000-',
  ],
  ['too_long', 'kept nothing of it. Press Install again', 'earshot.bin'],
  ['swapped', 'kept nothing of it. Press Install again', 'earshot.bin'],
] as const)(
  'a download that is %s installs nothing, and the next try works',
  async (fault, words, askedNext) => {
    const { start } = await computer(earshot)
    site.spoil('earshot.bin', fault)
    const failed = await done(start(), 'install', 'earshot')
    expect(failed.failed.earshot).toContain(words)
    expect(failed.news).toMatchObject({ kind: 'failed', title: 'earshot was not installed' })

    // A new installer has no memory of the failed try, so going on from byte 100000 relies on what
    // lies on the disk.
    const again = start()
    expect((await again.state()).installed).toEqual([])
    expect((await done(again, 'install', 'earshot')).installed).toHaveLength(1)
    expect(site.asked.at(-1)).toBe(askedNext)
  },
)

test('a zip is unpacked beside itself and deleted; one that points outside its folder is not unpacked', async () => {
  // It borrows the id `earshot`, because an id that Vellora does not know would be refused before
  // the zip is fetched.
  const evil = testEntry('earshot', {
    files: [site.file('evil.zip', zipOf({ name: '../../evil.txt', text: '!' }))],
  })
  const { root, start } = await computer(blender, evil)
  const installer = start()
  await done(installer, 'install', 'blender')
  // The folder is named after the zip, and the zip itself is gone.
  expect(await readdir(addonFolderOf(root, blender))).toEqual(['blender', 'ready.json'])

  const { installed, failed } = await done(installer, 'install', 'earshot')
  // The one installed Add-on is Blender: the failure of another job leaves it alone.
  expect([installed.length, failed.earshot]).toEqual([1, expect.stringContaining('could not set it up')])
  // Two folders up from the place of unpacking is the root, so the search covers the root and all
  // below it.
  expect((await readdir(root, { recursive: true })).join()).not.toContain('evil.txt')
})

test('jobs wait their turn, a second press is refused, and a cancelled job leaves no words', async () => {
  const { start } = await computer(earshot, blender)
  const installer = start()
  // The stalled download holds the queue, which gives the test time to look at a waiting job.
  site.spoil('earshot.bin', 'stalled')
  // Both presses are made before either is answered. The first one enters its job, and the second
  // finds it there.
  expect(await Promise.all([installer.install('earshot'), installer.install('earshot')])).toEqual([
    { began: true },
    { began: false, words: 'earshot is already on its way.' },
  ])
  // The site stops halfway, so the fraction settles at 0.5. Polling is needed because the request
  // answers before the download begins.
  await expect.poll(async () => (await installer.state()).working.earshot?.fraction).toBe(0.5)
  await installer.install('blender')
  expect((await installer.state()).working.blender).toEqual({
    label: 'Waiting for earshot',
    fraction: null,
    canStop: true,
  })
  expect(await installer.remove('blender')).toMatchObject({
    words: expect.stringContaining('still being installed'),
  })

  // Blender is only waiting, so cancelling takes it out at once and a second cancel finds nothing.
  // Earshot is running and can be stopped once.
  expect(['blender', 'blender', 'earshot'].map(installer.cancel)).toEqual([true, false, true])
  expect((await installer.state()).working).not.toHaveProperty('blender')
  await installer.settled()
  const { installed, working, failed, news } = await installer.state()
  // A cancelled job is neither a failure nor news, so all four are as they were before the first
  // press.
  expect([installed, working, failed, news]).toEqual([[], {}, {}, null])
  // Blender's turn came after it was cancelled, and nothing of it was asked for.
  expect(site.asked).toEqual(['earshot.bin'])
})

test('an update that fails keeps the old version, and one that works deletes it', async () => {
  const { root, entries, start } = await computer(earshot)
  const installer = start()
  await done(installer, 'install', 'earshot')
  expect(await installer.update('earshot')).toMatchObject({
    words: expect.stringContaining('already at the version'),
  })

  // The catalogue now names a newer version, while 0.4.0 is what is installed.
  entries[0] = { ...earshot, version: '0.5.0' }
  site.spoil('earshot.bin', 'swapped')
  const failed = await done(installer, 'update', 'earshot')
  expect(failed.failed.earshot).toMatch(/Press Update again .* earshot stays at 0\.4\.0 and still works\.$/)
  // After the failed update, the heartbeat still tells the version that works.
  expect(installer.installedForHeartbeat()).toEqual([{ id: 'earshot', version: '0.4.0' }])

  expect(await done(installer, 'update', 'earshot')).toMatchObject({ installed: [{ version: '0.5.0' }] })
  // The folder of 0.4.0 is deleted only now that 0.5.0 has taken its place.
  expect(await readdir(root)).toEqual(['earshot-0.5.0'])
})

test.skipIf(NO_SHELL_SCRIPTS)(
  'ComfyUI is unpacked once, and goes with the last Add-on that stands on it',
  async () => {
    // Both stand on ComfyUI and share one small download, so that only the base makes a
    // difference.
    const entries = ['wan', 'flux'].map(id =>
      testEntry(id, { base: 'comfyui', files: earshot.download?.files }),
    )
    const { root, start } = await computer(...entries)
    // Lies there already, since a download does not make a program executable here.
    const sevenZip = Buffer.from(
      '#!/bin/sh\ncd "$(echo "$5" | cut -c3-)" && mkdir ComfyUI_windows_portable && cd Comfy*/ && mkdir python_embeded ComfyUI && touch python_embeded/python.exe ComfyUI/main.py\n',
    )
    const folder = join(root, 'comfyui-0.43.0-nvidia')
    await mkdir(folder, { recursive: true })
    await writeFile(join(folder, '7zr.exe'), sevenZip, { mode: 0o755 })
    // Every file of the kit gets the script's bytes and fingerprint, so the `7zr.exe` that lies
    // there already fits its pin.
    const files = COMFYUI_KIT.files.map(({ name }) => {
      const { url, sha256, bytes } = site.file(name, sevenZip)
      return pin(name, url ?? '', sha256 ?? '', bytes)
    })
    const installer = start({
      bases: { comfyui: comfyUiBase(root, { ...COMFYUI_KIT, files, unpackedBytes: 0 }) },
    })

    await done(installer, 'install', 'wan')
    await done(installer, 'install', 'flux')
    // The second Add-on finds the base ready and does not fetch the archive again.
    expect(site.asked.filter(path => path.endsWith('.7z'))).toHaveLength(1)
    expect(await readdir(folder)).toEqual(['7zr.exe', 'ComfyUI_windows_portable', 'ready.json'])
    // Flux still needs the base after Wan has gone, so it stays until the next removal.
    expect((await done(installer, 'remove', 'wan')).basesReady).toEqual(['comfyui'])
    expect((await done(installer, 'remove', 'flux')).news?.words).toContain(
      'with ComfyUI, which nothing else needed',
    )
    expect(await readdir(root)).toEqual([])
  },
)

test('a start forgets what has no files, deletes leftovers inside the root only, and checks again under a new mark', async () => {
  const { root, store, start } = await computer(earshot, blender)
  const run = vi.fn(async () => ({ ok: true }) as const)
  // Installing runs the check too, and that is the one call that `run` is expected to have had by
  // the end of the next start.
  const first = start({ checks: { earshot: { mark: 'a', run } } })
  await done(first, 'install', 'earshot')
  const { installed } = await done(first, 'install', 'blender')
  // Without `ready.json`, the folder no longer counts as an installed Add-on, although the list
  // still names it.
  await rm(join(addonFolderOf(root, blender), 'ready.json'))
  // The 7 is no record and must be dropped. Of the leftovers, `..` lies outside the root and
  // `earshot-0.4.0` is in use, so only the Blender folder may be deleted.
  await store.write({
    addons: [...installed, 7],
    leftovers: ['..', 'earshot-0.4.0', 'blender-5.2.3-with-mcp-for-blender-2.2.6'],
  })

  // The mark is still `a`, so the result from the install counts and the check does not run again.
  await start({ checks: { earshot: { mark: 'a', run } } }).checked()
  expect(run).toHaveBeenCalledOnce()
  expect(await readdir(root)).toEqual(['earshot-0.4.0'])
  expect(await store.read()).toEqual({ version: 1, addons: [installed[0]] })

  // Another mark makes the earlier good result void: the check runs again, and its cause reaches
  // the state.
  const changed = start({
    checks: { earshot: { mark: 'b', run: async () => ({ ok: false, cause: 'no torch' }) } },
  })
  await changed.checked()
  expect((await changed.state()).cannotStart).toEqual({ earshot: 'no torch' })
})

test('a list that could not be read is not written over', async () => {
  const { root, store, start } = await computer(earshot, blender)
  await done(start(), 'install', 'earshot')
  // Each read fails until the mock is changed below, as if another program held the file.
  const read = vi.fn<typeof store.read>().mockRejectedValue(new Error('EBUSY'))
  const installer = start({ store: { ...store, read } })
  expect(await installer.install('blender')).toMatchObject({ began: false })
  // `undefined` says that the list is unknown; an empty list would say that nothing is installed.
  expect(installer.installedForHeartbeat()).toBeUndefined()

  // The same installer goes on. It has to read the list again at the next request, or Earshot
  // would be missing from what it writes.
  read.mockImplementation(store.read)
  await done(installer, 'install', 'blender')
  expect(await readFile(join(root, '../installed-addons.json'), 'utf8')).toMatch(/earshot.*blender/s)
})

// In order: a name that is no id because of its capital letter, a known id that this catalogue
// lacks, another system, a Python whose file has no fingerprint, and a base that `bases` does not
// hold.
test.each<[string, Partial<AddonInstallerDeps>, string]>([
  ['Chatterbox', {}, 'That is not an Add-on Vellora knows.'],
  ['wan', {}, 'does not have that Add-on in its list'],
  ['chatterbox', { system: 'darwin-arm64' }, 'it only comes for 64-bit Windows so far'],
  [
    'chatterbox',
    { python: { ...PRIVATE_PYTHON, kit: { id: 'python', version: '3', files: [pin('a', '', '')] } } },
    'not pinned',
  ],
  ['flux', {}, 'the ComfyUI it comes with is not part of it yet'],
])('installing %s is refused before anything is fetched (%#)', async (id, more, words) => {
  const { start } = await computer(
    site.chatterbox,
    testEntry('flux', { ...earshot.download, base: 'comfyui' }),
  )
  expect(await start(more).install(id)).toEqual({ began: false, words: expect.stringContaining(words) })
  expect(site.asked).not.toContain(CHATTERBOX_WEIGHTS)
})

test('an installed copy plays no other computer', () => {
  expect(playedComputer(true, site.environment)).toBeUndefined()
})

// The file is the second of its Add-on, at index 1, which gives the 2 in `2-Taken.bin` and
// `file-2`. Names are compared without regard to case: `Taken.bin` clashes with `taken.bin`, and
// `Ready.JSON` with the installer's own `ready.json`. An encoded slash is decoded first, so only
// `up` is left of the second address.
test.each([
  ['https://a.example/x/My%20Model.bin/', 'My-Model.bin'],
  ['https://a.example/..%2F..%2Fup', 'up'],
  ['https://a.example/Taken.bin', '2-Taken.bin'],
  ['https://a.example/a.part', 'file-2'],
  ['https://a.example/%E0%A4%A', 'file-2'],
  ['https://a.example/Ready.JSON', 'file-2'],
])('the file at %s is kept as %s', (url, name) => {
  expect(nameOfFile({ url }, 1, ['taken.bin'])).toBe(name)
})

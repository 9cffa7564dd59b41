/*
 * Checks the pinned facts of the kits and the rules that judge them, the downloads named on a
 * receipt, the environment handed to programs and a failing eSpeak NG unpacking. Nothing is
 * downloaded: the tests work on the records themselves, on fresh temporary folders and on a small
 * script that takes the installer's place.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { COMFYUI_KIT } from '../addons/comfyui-base.ts'
import { PRIVATE_PYTHON } from '../addons/private-python.ts'
import { ESPEAK_NG_KIT, unpackEspeakNg } from './espeak-ng-kit.ts'
import { firstUseDownloadsOf } from './first-use-downloads.ts'
import { type FirstUseKit, kitBytes, kitProblems, pin } from './kit-records.ts'
import {
  BIREFNET_LITE_KIT,
  FLUENT_ICONS_KIT,
  ISNET_KIT,
  KOKORO_KIT,
  ONNXRUNTIME_KIT,
  onnxRuntimeKit,
  polyHavenModelFile,
  polyHavenModelKit,
  YUNET_KIT,
} from './kits.ts'
import { programEnvironment } from './program-environment.ts'
import { FOOTAGE_SEER_KIT, SONG_HEARER_KIT } from './script-kits.ts'

/**
 * Passes the fingerprint check, so that each refused file below trips over its name or its address
 * alone.
 */
const FINGERPRINT = 'a'.repeat(64)

const step = (settings: Record<string, unknown>, kind: 'built_in' | 'tool' = 'built_in') => ({
  kind,
  settings,
})

async function folder() {
  const path = await mkdtemp(join(tmpdir(), 'kits-'))
  onTestFinished(() => rm(path, { recursive: true, force: true }))
  return path
}

test('the kits are what they should be', () => {
  // The runtime is asked for by system, so these sizes hold wherever the test runs.
  expect([onnxRuntimeKit('win32', 'x64'), KOKORO_KIT, ESPEAK_NG_KIT].map(kitBytes)).toEqual([
    68_690_290, 121_089_861, 12_765_862,
  ])
  const pinned = [
    ONNXRUNTIME_KIT,
    KOKORO_KIT,
    ESPEAK_NG_KIT,
    BIREFNET_LITE_KIT,
    ISNET_KIT,
    YUNET_KIT,
    FLUENT_ICONS_KIT,
    SONG_HEARER_KIT,
    FOOTAGE_SEER_KIT,
    PRIVATE_PYTHON.kit,
    COMFYUI_KIT,
  ]
  expect(pinned.flatMap(kitProblems)).toEqual([])
  // A system without a runtime of its own gets the Windows kit, which `runsOnThisSystem` then
  // turns down.
  expect(onnxRuntimeKit('darwin', 'x64').system).toBe('win32-x64')
  expect(ONNXRUNTIME_KIT.files[0]?.url).toMatch(/\/onnxruntime-node@1\.31\.1\/bin\//)
  const camera = polyHavenModelKit('Camera_01')
  expect([camera?.id, camera && polyHavenModelFile(camera)]).toEqual([
    'poly-haven-camera-01',
    'Camera_01_1k.gltf',
  ])
  // Plain objects inherit this name, so a careless lookup would find something.
  expect(polyHavenModelKit('constructor')).toBeUndefined()
})

// Each row breaks one rule and must give exactly one problem. A host that merely begins with
// "localhost" does not count as this computer.
test.each([
  ['../out', 'https://a.example/b', /not a plain relative path/],
  ['a\\b', 'https://a.example/b', /not a plain relative path/],
  ['a//b', 'https://a.example/b', /not a plain relative path/],
  ['a.part', 'https://a.example/b', /not a plain relative path/],
  ['a', 'http://a.example/b', /is not https/],
  ['a', 'http://localhost.a.example/b', /is not https/],
  ['a', 'file:///etc/passwd', /is not https/],
  ['a', 'a.example', /is not an address/],
])('a file %s from %s is refused', (name, url, problem) => {
  const kit: FirstUseKit = { id: 'x', version: '1', files: [pin(name, url, FINGERPRINT)] }
  expect(kitProblems(kit)).toEqual([expect.stringMatching(problem)])
})

// The first step is no built-in one and adds nothing; otherwise the voice would come before the
// background model. The runtime is shared by both models and the voice, yet is named once. The two
// models share a name but are different kits, so both are listed; a step that names no model gets
// the larger one.
test('the receipt names each download once, in the order of its first use', async () => {
  const steps = [
    step({ action: 'kokoro_voice' }, 'tool'),
    step({ action: 'remove_background', model: 'isnet' }),
    step({ action: 'kokoro_voice' }),
    step({ action: 'kokoro_voice' }),
    step({ action: 'remove_background' }),
  ]
  expect(await firstUseDownloadsOf(await folder(), steps)).toEqual([
    { name: 'AI runtime', bytes: kitBytes(ONNXRUNTIME_KIT) },
    { name: 'background removal model', bytes: 178_648_008 },
    { name: 'Kokoro voice', bytes: 121_089_861 },
    // Elsewhere it is the system's own.
    ...(process.platform === 'win32' ? [{ name: 'eSpeak NG', bytes: 12_765_862 }] : []),
    { name: 'background removal model', bytes: 224_005_088 },
  ])
})

test('a Talking Post downloads its icons, unless its 3D pictures are off', async () => {
  const root = await folder()
  const downloads = (pictures: string) =>
    firstUseDownloadsOf(root, [step({ action: 'talking_icons', pictures })])
  // Made pictures need the icons too, for topics that get no picture.
  expect(await downloads('made')).toEqual([{ name: '3D pictures', bytes: kitBytes(FLUENT_ICONS_KIT) }])
  expect(await downloads('off')).toEqual([])
})

test('a program hears nothing of this process but what it needs', () => {
  const environment = {
    Path: '/bin',
    HOME: '/me',
    VELLORA_TOKEN: 'secret',
    HTTPS_PROXY: 'p',
    LANG: undefined,
  }
  // `Path` keeps its spelling, and a variable without a value is dropped like the unlisted ones.
  expect(programEnvironment(environment)).toEqual({ Path: '/bin', HOME: '/me' })
  // The program's own `PATH` replaces `Path` despite the different case, so that the two never
  // stand side by side.
  expect(programEnvironment(environment, { PATH: '/own', ADDON: 'x' })).toEqual({
    PATH: '/own',
    HOME: '/me',
    ADDON: 'x',
  })
})

test.skipIf(NO_SHELL_SCRIPTS)('an installer that does not unpack fails with its last words', async () => {
  const path = await folder()
  const msiexec = join(path, 'msiexec')
  await mkdir(join(path, 'program'))
  // Repeats its arguments on stderr and ends with code 3, so the error message shows both the exit
  // code and the command line, quotes included.
  await writeFile(msiexec, '#!/bin/sh\necho "$@" >&2\nexit 3\n', { mode: 0o755 })
  const context = { signal: new AbortController().signal, log: () => {} }
  await expect(unpackEspeakNg(path, context, msiexec)).rejects.toThrow(
    `msiexec ended with code 3: /a "${path}/espeak-ng.msi" /qn TARGETDIR="${path}/program"`,
  )
})

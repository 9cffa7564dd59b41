/*
 * Describes the shared ComfyUI download as a kit: the 7-Zip program, the portable archive, and the
 * function that unpacks the one with the other. `comfyUiBase` ties the kit to a root folder.
 * `comfyUiPython` and `comfyUiMain` give paths inside the unpacked folder, and `unpackComfyUi`
 * looks for those same two files before it counts the unpacking as good.
 */
import { join, relative } from 'node:path'
import { isFileOnDisk } from '../files/is-file.ts'
import { remove } from '../files/move-and-remove.ts'
import { type FirstUseKit, pin, UNKNOWN, type UnpackContext } from '../first-use/kit-records.ts'
import { programEnvironment } from '../first-use/program-environment.ts'
import { endedWith, lastWords, runProgram } from '../programs/run-program.ts'
import type { BaseSpec } from './install-plan.ts'

const COMFYUI_VERSION = '0.43.0'
const SEVEN_ZIP_VERSION = '26.05'
const SEVEN_ZIP = '7zr.exe'
const ARCHIVE = 'ComfyUI_windows_portable_nvidia.7z'
const COMFYUI_PORTABLE_FOLDER = 'ComfyUI_windows_portable'
const COMFYUI_UNPACKED_BYTES = 4_487_647_194
const UNPACK_TIMEOUT_MS = 60 * 60_000

const SEVEN_ZIP_RELEASE = `https://github.com/ip7z/7zip/releases/download/${SEVEN_ZIP_VERSION}`
const COMFYUI_RELEASE = `https://github.com/Comfy-Org/ComfyUI/releases/download/v${COMFYUI_VERSION}`

/** The download that the Add-ons for graphics cards share. */
export const COMFYUI_KIT: FirstUseKit = {
  id: 'comfyui',
  version: `${COMFYUI_VERSION}-nvidia`,
  files: [
    pin(SEVEN_ZIP, `${SEVEN_ZIP_RELEASE}/${SEVEN_ZIP}`, UNKNOWN, 602_624),
    pin(ARCHIVE, `${COMFYUI_RELEASE}/${ARCHIVE}`, UNKNOWN, 2_039_673_203),
  ],
  unpackedBytes: COMFYUI_UNPACKED_BYTES,
  spent: [ARCHIVE],
  unpack: unpackComfyUi,
}

export function comfyUiBase(root: string, kit = COMFYUI_KIT): BaseSpec {
  return { root, kit, removeWhenUnused: true }
}

export function comfyUiPython(folder: string): string {
  return join(folder, COMFYUI_PORTABLE_FOLDER, 'python_embeded', 'python.exe')
}

export function comfyUiMain(folder: string): string {
  return join(folder, COMFYUI_PORTABLE_FOLDER, 'ComfyUI', 'main.py')
}

/** The archive goes only after a good unpacking, so that a failed one is not fetched again. */
async function unpackComfyUi(folder: string, { signal, log }: UnpackContext): Promise<void> {
  const archive = join(folder, ARCHIVE)
  // Clears what a broken-off unpacking left, so that its files cannot pass for new ones in the
  // check below.
  await remove(join(folder, COMFYUI_PORTABLE_FOLDER))
  // Nobody is there to answer questions, so `-y` says yes to all of them. The two `-bs` switches
  // silence normal output and progress, and error text still reaches `stderr` for the message
  // below.
  const run = await runProgram(
    join(folder, SEVEN_ZIP),
    ['x', '-y', '-bso0', '-bsp0', `-o${folder}`, archive],
    {
      cwd: folder,
      env: programEnvironment(),
      signal,
      timeoutMs: UNPACK_TIMEOUT_MS,
    },
  )
  // Asked before the exit code, so that a stopped run is reported as stopped and not as a failure
  // of 7zr itself.
  if (run.stopped) throw new Error(`7zr was stopped (${run.stopped}).`)
  if (run.code !== 0) {
    throw new Error(`7zr ended with ${endedWith(run.code, run.signal)}: ${lastWords(run.stderr)}`)
  }
  // An exit code of 0 does not prove that the archive had the expected layout, so both files are
  // looked for while the archive is still there.
  for (const file of [comfyUiPython(folder), comfyUiMain(folder)]) {
    if (await isFileOnDisk(file)) continue
    throw new Error(`ComfyUI's ${relative(folder, file)} is not in the unpacked folder.`)
  }
  await remove(archive)
  log(`ComfyUI ${COMFYUI_VERSION} unpacked into ${folder}.`)
}

import { join } from 'node:path'
import { findProgram } from '../programs/find-program.ts'
import { endedWith, lastWords, runProgram } from '../programs/run-program.ts'
import { type FirstUseKit, pin, type UnpackContext } from './kit-records.ts'
import { programEnvironment } from './program-environment.ts'

export const ESPEAK_NG_INSTALLER = 'espeak-ng.msi'
/** The folder of the kit in which the program lies once it is unpacked. */
export const ESPEAK_NG_PROGRAM_FOLDER = 'program'

const VERSION = '1.52.0'
const ADDRESS = `https://github.com/espeak-ng/espeak-ng/releases/download/${VERSION}/${ESPEAK_NG_INSTALLER}`
// As other projects pin it; not checked against the file.
const FINGERPRINT = '7f673c709ea5dd579d3b5ebb98688cc575328a6ab7438d2bc405b88cedaeafb9'
/** An application that is started from the Dock has Homebrew's folders in no search path. */
const INSTALL_FOLDERS = ['/opt/homebrew/bin', '/usr/local/bin']
const UNPACK_TIMEOUT_MS = 5 * 60_000

export const ESPEAK_NG_KIT = espeakNgKit()

export function espeakNgKit({ msiexec }: { readonly msiexec?: string } = {}): FirstUseKit {
  return {
    id: 'espeak-ng',
    version: VERSION,
    system: 'win32-x64',
    files: [pin(ESPEAK_NG_INSTALLER, ADDRESS, FINGERPRINT, 12_765_862)],
    unpack: (folder, context) => unpackEspeakNg(folder, context, msiexec),
  }
}

/** Where the kit does not run, the system's own copy serves. */
export async function systemEspeakNg(): Promise<string | undefined> {
  const found = await findProgram('espeak-ng', { path: process.env.PATH, installFolders: INSTALL_FOLDERS })
  return found.ok ? found.file : undefined
}

/** Takes the program out of its installer, without installing it. */
export async function unpackEspeakNg(
  folder: string,
  { signal, log }: UnpackContext,
  msiexec = join(process.env.SystemRoot || 'C:\\Windows', 'System32', 'msiexec.exe'),
): Promise<void> {
  const target = join(folder, ESPEAK_NG_PROGRAM_FOLDER)
  // msiexec reads its command line itself, with the quotes just so.
  const args = ['/a', `"${join(folder, ESPEAK_NG_INSTALLER)}"`, '/qn', `TARGETDIR="${target}"`]
  const run = await runProgram(msiexec, args, {
    env: programEnvironment(),
    signal,
    timeoutMs: UNPACK_TIMEOUT_MS,
    verbatimArguments: true,
  })
  if (run.stopped) throw new Error(`msiexec was stopped (${run.stopped}).`)
  if (run.code !== 0) {
    throw new Error(`msiexec ended with ${endedWith(run.code, run.signal)}: ${lastWords(run.stderr)}`)
  }
  log(`eSpeak NG unpacked into ${target}.`)
}

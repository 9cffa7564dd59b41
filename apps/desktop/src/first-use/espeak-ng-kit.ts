import { join } from 'node:path'
import { endedWith, lastWords, runProgram } from '../runner/programs/run-program.ts'
import { type FirstUseKit, pin, UNKNOWN, type UnpackContext } from './kit-records.ts'
import { programEnvironment } from './program-environment.ts'

export const ESPEAK_NG_INSTALLER = 'espeak-ng.msi'
/** The folder of the kit in which the program lies once it is unpacked. */
export const ESPEAK_NG_PROGRAM_FOLDER = 'program'

const VERSION = '1.52.0'
const ADDRESS = `https://github.com/espeak-ng/espeak-ng/releases/download/${VERSION}/${ESPEAK_NG_INSTALLER}`
const UNPACK_TIMEOUT_MS = 5 * 60_000

export const ESPEAK_NG_KIT = espeakNgKit()

export function espeakNgKit({ msiexec }: { readonly msiexec?: string } = {}): FirstUseKit {
  return {
    id: 'espeak-ng',
    version: VERSION,
    system: 'win32-x64',
    files: [pin(ESPEAK_NG_INSTALLER, ADDRESS, UNKNOWN, 12_765_862)],
    unpack: (folder, context) => unpackEspeakNg(folder, context, msiexec),
  }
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

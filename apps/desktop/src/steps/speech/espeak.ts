/*
 * Finds an unpacked eSpeak NG and runs it to turn text into IPA phonemes. `findEspeakNg` searches
 * the kit folder for the program and its data, and `phonemize` feeds it text on standard input and
 * reads lines back. All sections go through one process where the lines can be matched to them,
 * else through one process each. Failures that another try won't cure are thrown as
 * `PermanentStepFailure`, the others as plain errors.
 */
import { readdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { messageOf } from '../../base/error-message.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { ESPEAK_NG_PROGRAM_FOLDER } from '../../first-use/espeak-ng-kit.ts'
import { programEnvironment } from '../../first-use/program-environment.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { endedWith, lastWords, runProgram } from '../../programs/run-program.ts'

/** The system's own copy knows where its data is; an unpacked one is told the folder above it. */
export type EspeakNg = { readonly exe: string; readonly dataParent?: string }

type Run = { readonly signal: AbortSignal; readonly log: (line: string) => void }

export const ESPEAK_WOULD_NOT_START =
  "The part of Vellora's voice that turns words into sounds (eSpeak NG, a small separate program) would not start on this computer. A security program blocking it is the usual reason, or this computer missing Microsoft's Visual C++ runtime (a free download from Microsoft). Allow it in the security program or install the runtime, then make this step again."

const ESPEAK_TIMEOUT_MS = 2 * 60_000
/**
 * Limits how deep `look` goes; passed as its starting depth, it confines the search to a single
 * folder.
 */
const MAX_DEPTH = 5
const DATA_FOLDER = 'espeak-ng-data'

export async function findEspeakNg(
  kitFolder: string,
  platform = process.platform,
): Promise<EspeakNg | undefined> {
  const unpacked = join(kitFolder, ESPEAK_NG_PROGRAM_FOLDER)
  const exe = await look(unpacked, platform === 'win32' ? 'espeak-ng.exe' : 'espeak-ng', 'file')
  if (exe === undefined) return undefined
  // Data beside the program wins; only then is the whole unpacked folder searched. A program
  // without data counts as not found.
  const data =
    (await look(dirname(exe), DATA_FOLDER, 'folder', MAX_DEPTH)) ??
    (await look(unpacked, DATA_FOLDER, 'folder'))
  return data === undefined ? undefined : { exe, dataParent: dirname(data) }
}

/** The IPA phonemes of each section. */
export async function phonemize(
  espeak: EspeakNg,
  language: string,
  sections: readonly string[],
  run: Run,
): Promise<readonly string[]> {
  if (sections.length === 0) return []
  const lines = await runEspeak(espeak, language, sections.join('\n'), run)
  // Lines are matched to sections by position, which holds only while the counts agree. Three
  // sections that give four lines cannot be told apart, so each is then run alone.
  if (lines.length === sections.length) return lines.map(line => line.trim())
  run.log(
    `eSpeak NG gave ${lines.length} lines for ${sections.length} pieces of text; hearing them one by one.`,
  )
  // Joining a run's lines gives exactly one entry per section, an empty one if it made no sound.
  const sounds: string[] = []
  for (const section of sections)
    sounds.push((await runEspeak(espeak, language, section, run)).join(' ').trim())
  return sounds
}

async function runEspeak(
  { exe, dataParent }: EspeakNg,
  language: string,
  input: string,
  { signal, log }: Run,
) {
  const args = ['-q', '--ipa', '-v', language, ...(dataParent === undefined ? [] : [`--path=${dataParent}`])]
  const options = { input, env: programEnvironment(), signal, timeoutMs: ESPEAK_TIMEOUT_MS }
  // This `catch` sees only a rejected `runProgram`; a program that ran and failed is handled by
  // its exit code below.
  const run = await runProgram(exe, args, options).catch((cause: unknown) => {
    log(`eSpeak NG could not be started (${exe}): ${messageOf(cause)}`)
    throw new PermanentStepFailure(ESPEAK_WOULD_NOT_START, { cause })
  })
  // Stops are sorted out before the exit code, or a stopped run would be reported as a failure of
  // eSpeak NG.
  if (run.stopped === 'abort') throw stoppedError()
  if (run.stopped === 'timeout')
    throw new Error('eSpeak NG had not finished after 2 minutes, so Vellora stopped it.')
  // A `null` code also lands here; `?? 0` then keeps it among the failures worth another try. A
  // missing DLL on Windows gives 3221225781, far above 255.
  if (run.code !== 0) {
    log(`eSpeak NG ended with ${endedWith(run.code, run.signal)}: ${lastWords(run.stderr)}`)
    // Codes above 255 are Windows' own, as for a library that is missing.
    if ((run.code ?? 0) > 255) throw new PermanentStepFailure(ESPEAK_WOULD_NOT_START)
    throw new Error(
      'eSpeak NG could not turn the words into sounds. Making this step again usually fixes it.',
    )
  }
  // Dropping blank lines removes the one after the last line break, but also that of a silent
  // section, which `phonemize` notices as a count that is off.
  return run.stdout
    .toString('utf8')
    .split(/\r?\n/)
    .filter(line => line.trim() !== '')
}

/**
 * Searches a folder before its subfolders, down to `MAX_DEPTH` levels below the start. `name` must
 * be in lower case, as only the entry's name is lowered.
 */
async function look(
  folder: string,
  name: string,
  kind: 'file' | 'folder',
  depth = 0,
): Promise<string | undefined> {
  // A folder that is missing or can't be read counts as empty, so the search goes on elsewhere.
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  const folders = entries.filter(entry => entry.isDirectory())
  const ofKind = kind === 'folder' ? folders : entries.filter(entry => entry.isFile())
  const hit = ofKind.find(entry => entry.name.toLowerCase() === name)
  if (hit) return join(folder, hit.name)
  for (const inner of depth < MAX_DEPTH ? folders : []) {
    const found = await look(join(folder, inner.name), name, kind, depth + 1)
    if (found) return found
  }
  return undefined
}

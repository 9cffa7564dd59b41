/** What the song hearer and the footage seer share: scripts in the transcriber folder that fetch their own models. */
import { join } from 'node:path'
import { fieldsOf, isString, parsedJson } from '@vellora/records/core/parsed.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import { FirstUseDownloadError } from '../../first-use/download-failures.ts'
import { ensureKits } from '../../first-use/ensure-kits.ts'
import { type FirstUseKit, kitFolder, kitProblems } from '../../first-use/kit-records.ts'

const PROGRESS = /progress (\S+) (\d+)$/
const NOT_FETCHED = /^not fetched (.+)$/m

/** A script whose model has no fingerprints yet could only fail, so it counts as not there. */
export function ownScriptIn(folder: string, name: string, model: FirstUseKit): string | undefined {
  const script = join(folder, `${name}.mjs`)
  return isFile(script) && kitProblems(model).length === 0 ? script : undefined
}

/** The progress line with which a piece of a script's error output ends. */
export function scriptProgress(
  piece: string,
): { readonly name: string; readonly percent: number } | undefined {
  const [, name, percent] = PROGRESS.exec(piece.trim()) ?? []
  return name === undefined ? undefined : { name, percent: Number(percent) }
}

/** Why a script could not fetch its model, where that is what it failed of. */
export function scriptDownloadFailure(stderr: string): Error | undefined {
  const { message, permanent } = fieldsOf(parsedJson(NOT_FETCHED.exec(stderr)?.[1] ?? ''))
  if (!isString(message)) return undefined
  return permanent === true ? new PermanentStepFailure(message) : new Error(message)
}

/** In the script: prints its progress for the process that started it. */
export function printProgress(name: string, percent: number): void {
  process.stderr.write(`progress ${name} ${Math.floor(percent)}\n`)
}

/** In the script: fetches its model the first time, and returns the model's folder. */
export async function modelFolder(what: string, model: FirstUseKit, root: string): Promise<string> {
  await ensureKits([model], {
    root,
    what,
    signal: new AbortController().signal,
    onProgress: ({ kit, file, percent = 0 }) => printProgress(file || kit, percent),
  }).catch(tellWhyNotFetched)
  return kitFolder(root, model)
}

async function tellWhyNotFetched(error: unknown): Promise<never> {
  if (error instanceof FirstUseDownloadError) {
    const { message, permanent } = error
    const line = `\nnot fetched ${JSON.stringify({ message, permanent })}\n`
    // The process ends with the error, on Windows before a line that nobody waits for.
    await new Promise(written => process.stderr.write(line, written))
  }
  throw error
}

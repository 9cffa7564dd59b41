import { capitalised } from '@vellora/records/core/capitalised.ts'
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { messageOf } from '../base/error-message.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { writeWhole } from '../files/write-atomically.ts'
import { readJsonFile } from './read-json-file.ts'
import { inPostFolder } from './run-step.ts'

/** The value that was read; problems fail the step for good, in one sentence after `lead`. */
export function usable<Value>(read: ReadResult<Value>, lead?: string): Value {
  if (read.ok) return read.value
  throw new PermanentStepFailure([...(lead === undefined ? [] : [lead]), ...read.problems].join(' '))
}

/** A step's settings; wrong ones fail it for good. */
export function settingsOf<Settings>(step: Step, parse: (step: Step) => ReadResult<Settings>): Settings {
  return usable(parse(step), `Step "${step.id}"`)
}

/** Reads a JSON file that an earlier step wrote and that this step can't do without. `what` is "the quote". */
export async function readMade<Value>(
  postFolder: string,
  path: string,
  what: string,
  read: (value: unknown) => ReadResult<Value>,
  verb: 'used' | 'checked' = 'used',
): Promise<Value> {
  const made = read(await readJsonFile(inPostFolder(postFolder, path), what))
  return usable(made, `${capitalised(what)} (${path}) cannot be ${verb}:`)
}

/** Writes a step's JSON result atomically, indented and with a final line break. */
export function writeJson(file: string, value: unknown): Promise<void> {
  return writeWhole(file, `${JSON.stringify(value, null, 2)}\n`)
}

/** For pure work that throws sentences: it would throw the same again, so the step fails for good. */
export function failingForGood<Value>(work: () => Value, lead = ''): Value {
  try {
    return work()
  } catch (cause) {
    throw new PermanentStepFailure(`${lead}${messageOf(cause)}`, { cause })
  }
}

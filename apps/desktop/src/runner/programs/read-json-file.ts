import { readFile } from 'node:fs/promises'
import { hasCode } from '../../error-code.ts'
import { PermanentStepFailure } from '../run/step-failures.ts'
import { withoutMark } from './json-file.ts'

/** The codes of a file that is busy for now. */
const BUSY = ['EBUSY', 'EPERM', 'EACCES', 'EAGAIN', 'EMFILE', 'ENFILE']

/** Reads what an earlier step wrote. `what` names the file for the Member: "the beat sheet". */
export async function readJsonFile(file: string, what: string): Promise<unknown> {
  const text = await readFile(file, 'utf8').catch((cause: unknown) => {
    const message = `Cannot read ${what} (${file}): ${messageOf(cause)}`
    // A plain error has the step tried again.
    throw hasCode(cause, ...BUSY)
      ? new Error(message, { cause })
      : new PermanentStepFailure(message, { cause })
  })
  try {
    return JSON.parse(withoutMark(text))
  } catch (cause) {
    throw new PermanentStepFailure(`${upperFirst(what)} is not JSON: ${messageOf(cause)}`, { cause })
  }
}

export function upperFirst(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}

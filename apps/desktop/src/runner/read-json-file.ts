import { readFile } from 'node:fs/promises'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { hasCode } from '../base/error-code.ts'
import { messageOf } from '../base/error-message.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { withoutBom } from '../files/json-file.ts'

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
    return JSON.parse(withoutBom(text))
  } catch (cause) {
    throw new PermanentStepFailure(`${capitalised(what)} is not JSON: ${messageOf(cause)}`, { cause })
  }
}

import { readFile } from 'node:fs/promises'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { hasCode } from '../base/error-code.ts'
import { messageOf } from '../base/error-message.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { WordedError, wordingOf } from '../base/worded-error.ts'
import { withoutBom } from '../files/json-file.ts'

/** The codes of a file that is busy for now. */
const BUSY = ['EBUSY', 'EPERM', 'EACCES', 'EAGAIN', 'EMFILE', 'ENFILE']

/** Reads what an earlier step wrote. `what` names the file for the Member: "the beat sheet". */
export async function readJsonFile(file: string, what: string): Promise<unknown> {
  const text = await readFile(file, 'utf8').catch((cause: unknown) => {
    const wording = sentence('Cannot read {what} ({file}): {problem}', {
      what: asSentence(what),
      file,
      problem: messageOf(cause),
    })
    // A plain error has the step tried again.
    throw hasCode(cause, ...BUSY)
      ? new WordedError(wording, { cause })
      : new PermanentStepFailure(wording, { cause })
  })
  try {
    return JSON.parse(withoutBom(text))
  } catch (cause) {
    throw new PermanentStepFailure(
      sentence('{name} is not JSON: {problem}', {
        name: asSentence(capitalised(what)),
        problem: asSentence(wordingOf(cause)),
      }),
      { cause },
    )
  }
}

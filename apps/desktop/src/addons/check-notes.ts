import { join } from 'node:path'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { messageOf } from '../base/error-message.ts'
import { tryReadJson } from '../files/json-file.ts'
import { writeWhole } from '../files/write-atomically.ts'
import { SCRIPTS_FOLDER } from './run/addon-python.ts'
import type { AddonSelfCheck, SelfCheckAnswer } from './run/self-checks.ts'

/** What an Add-on's self-check answered, kept in its folder. */
export type CheckNote = { readonly mark: string; readonly ok: boolean; readonly cause?: string }

type CheckJob = {
  readonly id: string
  readonly folder: string
  readonly check: AddonSelfCheck
  readonly signal: AbortSignal
  readonly log: (line: string) => void
}

const NO_CAUSE = 'it did not say why'

/** Why an installed Add-on cannot start, if so. The check runs only when there is no note under its present mark. */
export async function knownCause(job: CheckJob): Promise<string | undefined> {
  const note = await readCheckNote(job.folder)
  if (note?.mark !== job.check.mark) return selfCheck(job)
  return note.ok ? undefined : note.cause || NO_CAUSE
}

/** Runs the check and keeps a definite answer. Returns why the Add-on cannot start; `undefined` for a stopped check. */
export async function selfCheck({ id, folder, check, signal, log }: CheckJob): Promise<string | undefined> {
  const answer = await check
    .run(folder, signal)
    .catch((error): SelfCheckAnswer => ({ ok: false, cause: messageOf(error), transient: true }))
  if (signal.aborted) return undefined
  const cause = answer.ok ? undefined : answer.cause || NO_CAUSE
  if (!answer.ok && answer.transient) {
    log(
      `${id} could not be checked on this Computer (it is checked again when Vellora next starts): ${cause}`,
    )
    return cause
  }
  const note: CheckNote = { mark: check.mark, ok: answer.ok, ...(cause && { cause }) }
  await writeWhole(noteFile(folder), JSON.stringify(note)).catch(error =>
    log(`What the check of ${id} said could not be kept: ${messageOf(error)}`),
  )
  if (cause) log(`${id} cannot start on this Computer: ${cause}`)
  return cause
}

export async function readCheckNote(folder: string): Promise<CheckNote | undefined> {
  const { mark, ok, cause } = fieldsOf(await tryReadJson(noteFile(folder)))
  if (!isString(mark) || typeof ok !== 'boolean') return undefined
  return { mark, ok, ...(isString(cause) && { cause }) }
}

function noteFile(folder: string): string {
  return join(folder, SCRIPTS_FOLDER, 'check.json')
}

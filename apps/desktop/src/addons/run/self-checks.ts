import { createHash } from 'node:crypto'
import { type Fields, isRecord, parsedJson } from '@vellora/records/core/parsed.ts'
import { CHATTERBOX_ADDON } from '@vellora/records/steps/tools/chatterbox-voice-step.ts'
import { messageOf } from '../../base/error-message.ts'
import { endedWith, lastWords, type ProgramRun, runProgram } from '../../programs/run-program.ts'
import { type AddonCommand, CHATTERBOX_VOICE_PY, chatterboxCheckCommand } from './chatterbox-check.ts'

/** `transient` means that the check itself could not be carried out, which says nothing about the Add-on. */
export type SelfCheckAnswer =
  { readonly ok: true } | { readonly ok: false; readonly cause: string; readonly transient?: boolean }

/** Proves that an installed Add-on starts on this Computer. */
export type AddonSelfCheck = {
  /** Changes with the program that runs the Add-on; an answer kept under another mark no longer counts. */
  readonly mark: string
  readonly run: (folder: string, signal: AbortSignal) => Promise<SelfCheckAnswer>
}

export const ADDON_CHECK_TIMEOUT_MS = 5 * 60_000
const CAUSE_LENGTH = 300

export function addonSelfChecks(
  root: string,
  { environment = process.env, timeoutMs = ADDON_CHECK_TIMEOUT_MS } = {},
): Readonly<Record<string, AddonSelfCheck>> {
  return {
    [CHATTERBOX_ADDON]: {
      mark: fingerprint(CHATTERBOX_VOICE_PY),
      run: async (folder, signal) =>
        runCheck(await chatterboxCheckCommand({ root, folder, environment }), signal, timeoutMs),
    },
  }
}

export async function runCheck(
  { program, args, cwd, env }: AddonCommand,
  signal: AbortSignal,
  timeoutMs: number,
): Promise<SelfCheckAnswer> {
  try {
    const run = await runProgram(program, args, { cwd, env, signal, timeoutMs })
    if (run.stopped !== 'timeout') return checkAnswer({ ...run, stdout: run.stdout.toString() })
    return notCarriedOut(`it did not answer within ${Math.round(timeoutMs / 60_000)} minutes`)
  } catch (error) {
    return notCarriedOut(`Vellora's Python could not be started (${messageOf(error)})`)
  }
}

export function checkAnswer({
  code,
  signal,
  stdout,
  stderr,
}: Pick<ProgramRun, 'code' | 'signal' | 'stderr'> & { readonly stdout: string }): SelfCheckAnswer {
  if (code === 0 && jsonLines(stdout).some(({ ok }) => ok === true)) return { ok: true }
  const error = jsonLines(stderr)
    .map(line => line.error)
    .findLast(text => typeof text === 'string')
  const cause =
    error?.replace(/^RuntimeError: /, '') ?? (lastWords(stderr) || `it ended with ${endedWith(code, signal)}`)
  return { ok: false, cause: cause.slice(0, CAUSE_LENGTH) }
}

function notCarriedOut(cause: string): SelfCheckAnswer {
  return { ok: false, transient: true, cause: cause.slice(0, CAUSE_LENGTH) }
}

function jsonLines(output: string): readonly Fields[] {
  return output
    .split(/\r?\n/)
    .map(line => parsedJson(line))
    .filter(isRecord)
}

function fingerprint(text: string): string {
  return createHash('sha256').update(text).digest('hex').slice(0, 16)
}

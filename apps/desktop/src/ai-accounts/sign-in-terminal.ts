import { spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, win32 } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { Environment } from '@vellora/records/making/ai/ai-cli.ts'
import { startForPerson } from '../base/umask.ts'
import { WordedError } from '../base/worded-error.ts'
import { endedWith } from '../programs/run-program.ts'

export type TerminalLaunch = {
  readonly file: string
  readonly args: readonly string[]
  /** Windows only: the arguments go onto the command line exactly as written. */
  readonly verbatim?: boolean
  /** The start waits for the program, and only exit code 0 counts as opened. */
  readonly checked?: boolean
}

const UNSAFE_IN_LINE = /["%\r\n&|<>^]/
const VARIABLE_NAME = /^[A-Za-z_][A-Za-z0-9_]*$/
const DONE = 'Done. You can close this window and go back to Vellora.'
const NOT_FINISHED = 'The sign in did not finish. You can close this window and try again in Vellora.'

/** A console window that runs the program and stays open afterwards. */
export function windowsTerminal(
  title: string,
  program: string,
  args: readonly string[],
  systemRoot = process.env.SystemRoot || 'C:\\Windows',
): TerminalLaunch {
  // By its full path: Windows looks for a bare name in the working folder first.
  const cmd = win32.join(systemRoot, 'System32', 'cmd.exe')
  if ([program, title, cmd, ...args].some(text => UNSAFE_IN_LINE.test(text))) throw unsafeProgram(program)
  const line = [`"${program}"`, ...args].join(' ')
  return {
    file: cmd,
    args: ['/d', '/c', 'start', `"${title}"`, cmd, '/s', '/k', `"${line}"`],
    verbatim: true,
  }
}

/** A script for Terminal, which starts from its own environment: so the billing variables are unset here. */
export function macTerminalScript(
  title: string,
  program: string,
  args: readonly string[],
  unset: readonly string[],
): string {
  if ([title, program, ...args].some(text => text.includes('\0'))) {
    throw unsafeProgram(program.replaceAll('\0', ''))
  }
  const badName = unset.find(name => !VARIABLE_NAME.test(name))
  if (badName !== undefined) {
    throw new Error(
      `Vellora cannot open the sign in because ${JSON.stringify(badName)} is not the name of a variable.`,
    )
  }
  return [
    '#!/bin/sh',
    'rm -f -- "$0"',
    ...(unset.length > 0 ? [`unset ${unset.join(' ')}`] : []),
    `printf '\\033]0;%s\\007' ${shellQuote(title)}`,
    'cd "$HOME"',
    [program, ...args].map(shellQuote).join(' '),
    'status=$?',
    'echo',
    `if [ "$status" -eq 0 ]; then printf '${DONE}\\n'; else printf '${NOT_FINISHED}\\n'; fi`,
    "printf 'Press Return to close this window. '",
    'read -r _',
    'exit "$status"',
    '',
  ].join('\n')
}

export async function writeCommandFile(script: string): Promise<string> {
  const file = join(tmpdir(), `vellora-sign-in-${randomUUID()}.command`)
  await writeFile(file, script, { mode: 0o700, flag: 'wx' })
  return file
}

/** Starts a program that outlives the application and whose window is shown. */
export async function startDetached(launch: TerminalLaunch, env: Environment): Promise<void> {
  const child = startForPerson(() =>
    spawn(launch.file, launch.args, {
      env,
      detached: true,
      stdio: 'ignore',
      windowsHide: false,
      windowsVerbatimArguments: launch.verbatim === true,
    }),
  )
  if (!launch.checked) {
    await once(child, 'spawn')
    child.unref()
    return
  }
  await once(child, 'exit')
  if (child.exitCode !== 0) {
    throw new Error(`${launch.file} ended with ${endedWith(child.exitCode, child.signalCode)}.`)
  }
}

function unsafeProgram(program: string): WordedError {
  const why =
    'Vellora cannot open the sign in because the path to the program has a character it cannot pass on safely ({program}). Run the sign in yourself in a terminal, then check again.'
  return new WordedError(sentence(why, { program }))
}

function shellQuote(text: string): string {
  return `'${text.replaceAll("'", "'\\''")}'`
}

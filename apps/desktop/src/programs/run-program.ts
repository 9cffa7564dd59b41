import { spawn } from 'node:child_process'
import { StringDecoder } from 'node:string_decoder'
import { englishText, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import { endingWithUs } from './end-with-us.ts'
import { killTree } from './kill-tree.ts'

export type ProgramRunOptions = {
  readonly cwd?: string
  readonly env?: NodeJS.ProcessEnv
  readonly input?: string | Uint8Array
  readonly signal: AbortSignal
  /** At most 2,147,483,647, which stands for no limit. */
  readonly timeoutMs: number
  readonly onStdout?: (piece: Buffer) => void
  readonly onStderr?: (piece: string) => void
  /** On Windows the arguments go as they are, without quoting. */
  readonly verbatimArguments?: boolean
}

export type ProgramRun = {
  readonly code: number | null
  readonly signal: NodeJS.Signals | null
  readonly stdout: Buffer
  /** The end of what the program said of its errors. */
  readonly stderr: string
  readonly stopped?: 'abort' | 'timeout'
}

const STDERR_KEPT = 64 * 1024
const LAST_WORDS = 500
/** How long a program that has ended may leave its pipes open to something it started. */
const EXIT_GRACE_MS = 3000
/** How long a killed program may take to be gone. */
const KILL_GRACE_MS = 5000

/** Runs a program without a shell. Only one that can't be started rejects; a stop ends all that it started. */
export function runProgram(
  command: string,
  args: readonly string[],
  options: ProgramRunOptions,
): Promise<ProgramRun> {
  return new Promise((resolve, reject) => {
    const child = spawn(command, args, {
      cwd: options.cwd,
      env: endingWithUs(options.env),
      stdio: 'pipe',
      windowsHide: true,
      windowsVerbatimArguments: options.verbatimArguments === true,
      detached: process.platform !== 'win32',
    })
    const output: Buffer[] = []
    const errorText = new StringDecoder('utf8')
    let stderr = ''
    let stopped: ProgramRun['stopped']
    let grace: NodeJS.Timeout | undefined
    let isSettled = false

    const timer = setTimeout(() => stop('timeout'), options.timeoutMs)
    const onAbort = () => stop('abort')

    child.on('error', error => settle(() => reject(error)))
    // A program that did not start may have no pipes at all.
    if (child.pid === undefined) return

    child.stdout.on('data', (piece: Buffer) => {
      output.push(piece)
      notify(options.onStdout, piece)
    })
    child.stderr.on('data', (piece: Buffer) => {
      const text = errorText.write(piece)
      stderr = (stderr + text).slice(-STDERR_KEPT)
      notify(options.onStderr, text)
    })
    // A program may end without reading what it is given.
    child.stdin.on('error', () => {})
    child.stdin.end(options.input)

    child.on('exit', () => {
      if (stopped) endOutput()
      else grace = setTimeout(endOutput, EXIT_GRACE_MS)
    })
    child.on('close', (code, signal) => settle(() => resolve(result(code, signal))))
    if (options.signal.aborted) onAbort()
    else options.signal.addEventListener('abort', onAbort, { once: true })

    function stop(reason: NonNullable<ProgramRun['stopped']>) {
      if (stopped || isSettled) return
      stopped = reason
      if (child.exitCode !== null || child.signalCode !== null) {
        endOutput()
        return
      }
      killTree(child)
      grace = setTimeout(endOutput, KILL_GRACE_MS)
    }

    function endOutput() {
      child.stdout.destroy()
      child.stderr.destroy()
      settle(() => resolve(result(child.exitCode, child.signalCode)))
    }

    function settle(answer: () => void) {
      if (isSettled) return
      isSettled = true
      clearTimeout(timer)
      clearTimeout(grace)
      options.signal.removeEventListener('abort', onAbort)
      answer()
    }

    function result(code: number | null, signal: NodeJS.Signals | null): ProgramRun {
      return { code, signal, stdout: Buffer.concat(output), stderr, ...(stopped && { stopped }) }
    }
  })
}

/** The end of an error output, as failures quote it. */
export function lastWords(stderr: string): string {
  return stderr.trim().slice(-LAST_WORDS)
}

/** How a program ended, for a log: "code 1", "signal SIGKILL". */
export function endedWith(code: number | null, signal: string | null): string {
  return englishText(exitWording(code, signal))
}

/** `endedWith` for a failure's sentence. */
export function exitWording(code: number | null, signal: string | null): Sentence {
  return code === null
    ? sentence('signal {name}', { name: `${signal}` })
    : sentence('code {number}', { number: code })
}

function notify<Piece>(listener: ((piece: Piece) => void) | undefined, piece: Piece): void {
  try {
    listener?.(piece)
  } catch {
    // A listener's fault is none of the program's.
  }
}

import { spawn } from 'node:child_process'
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Duplex } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Fields, givenText } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../base/worded-error.ts'
import { discard } from '../../files/move-and-remove.ts'
import { hasSandbox } from '../../programs/browser-sandbox.ts'
import { closedNetwork } from '../../programs/closed-network.ts'
import { endingWithUs } from '../../programs/end-with-us.ts'
import { killTree } from '../../programs/kill-tree.ts'
import { BROWSER_CLOSED, type DevtoolsPipe, devtoolsPipe } from './devtools-pipe.ts'

export type FilmBrowser = {
  readonly send: DevtoolsPipe['send']
  /** Why the browser is gone, once it is. */
  readonly ended: Promise<Error>
  readonly close: () => Promise<void>
}

type Size = { readonly width: number; readonly height: number }

const CLOSE_WAIT_MS = 3000
/** A browser that dies breaks its pipes first; how it ended says more, if it comes this soon. */
const EXIT_WAIT_MS = 500
const STDERR_KEPT = 2000
const LONGEST_LINE = 240

/** Starts a headless browser without a network, with a fresh profile that goes when the browser is closed. */
export async function startFilmBrowser(
  program: string,
  size: Size,
  onEvent: (method: string, params: Fields) => void,
): Promise<FilmBrowser> {
  const profile = await mkdtemp(join(tmpdir(), 'vellora-film-'))
  const removeProfile = () => discard(profile)
  const child = spawn(program, browserArguments(profile, size, await hasSandbox(program)), {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    env: endingWithUs(),
    detached: process.platform !== 'win32',
    windowsHide: true,
  })
  const [, , , toBrowser, fromBrowser] = child.stdio ?? []
  if (child.pid === undefined || !(toBrowser instanceof Duplex && fromBrowser instanceof Duplex)) {
    const cause = await new Promise<Error>(resolve => child.once('error', resolve))
    await removeProfile()
    throw new WordedError(sentence('The browser could not be started: {said}', { said: cause.message }), {
      cause,
    })
  }

  const pipe = devtoolsPipe(toBrowser, fromBrowser, onEvent)
  const ended = Promise.withResolvers<Error>()
  let stderr = ''
  let closing: Promise<void> | undefined

  function end(reason: Error) {
    if (!pipe.isOpen()) return
    pipe.close(reason)
    ended.resolve(reason)
    killTree(child)
  }

  async function close() {
    await Promise.race([pipe.send('Browser.close').catch(() => {}), sleep(CLOSE_WAIT_MS, 0, { ref: false })])
    end(new Error(BROWSER_CLOSED))
    await removeProfile()
  }

  child.stderr?.setEncoding('utf8').on('data', (text: string) => {
    stderr = (stderr + text).slice(-STDERR_KEPT)
  })
  child.on('exit', code => end(closing ? new Error(BROWSER_CLOSED) : endedEarly(code, stderr)))
  for (const stream of [toBrowser, fromBrowser]) {
    stream.on('error', ({ message }) => {
      setTimeout(
        () => end(new WordedError(sentence('The pipe to the browser broke: {said}', { said: message }))),
        EXIT_WAIT_MS,
      )
    })
  }
  return { send: pipe.send, ended: ended.promise, close: () => (closing ??= close()) }
}

/** Anything that a page or a browser said, as one short line. */
export function errorLine(words: unknown): string {
  const text = typeof words === 'string' ? words : givenText(words)
  return text.replace(/\s+/g, ' ').trim().slice(0, LONGEST_LINE)
}

function browserArguments(profile: string, { width, height }: Size, isSandboxed: boolean): readonly string[] {
  return [
    '--headless',
    '--remote-debugging-pipe',
    `--user-data-dir=${profile}`,
    `--window-size=${width},${height}`,
    '--hide-scrollbars',
    '--mute-audio',
    '--disable-gpu',
    '--no-first-run',
    '--no-default-browser-check',
    '--disable-extensions',
    ...closedNetwork(),
    ...(process.platform === 'win32' ? ['--do-not-de-elevate'] : []),
    ...(isSandboxed ? [] : ['--no-sandbox']),
    'about:blank',
  ]
}

function endedEarly(code: number | null, stderr: string): Error {
  const lines = stderr.split('\n').filter(line => line.trim())
  const lastLine = errorLine(lines.slice(-3).join(' '))
  return new Error(
    `The browser ended (${code ?? 'stopped'}) before the page was looked at. ${lastLine}`.trimEnd(),
  )
}

import { spawn } from 'node:child_process'
import { dirname } from 'node:path'
import { pathToFileURL } from 'node:url'
import { startForPerson } from '../base/umask.ts'
import { createLeadingPages } from './leading-page.ts'
import type { AddressCalls, OperatingSystem } from './runtime.ts'
import type { BusObject, SessionBus } from './session-bus.ts'

type Command = readonly [string, ...string[]]

const OPENERS: Record<OperatingSystem, Command> = {
  linux: ['xdg-open'],
  win32: ['rundll32.exe', 'url.dll,FileProtocolHandler'],
  darwin: ['open'],
}
const FILE_MANAGER: BusObject = {
  name: 'org.freedesktop.FileManager1',
  path: '/org/freedesktop/FileManager1',
  interface: 'org.freedesktop.FileManager1',
}
/** What lets in whoever has it stands behind a "?" or "#", or is a long part of the path. */
const MAY_HOLD_SECRET = /^https?:.*(?:[?#]|[\w-]{43})/i
/** An opener such as xdg-open that runs longer than this has become the browser, and counts as a success. */
const OPENED_AFTER_MS = 3_000

export function createAddresses(
  platform: OperatingSystem,
  joinBus: () => Promise<SessionBus | undefined>,
  dataFolder: () => string,
): AddressCalls {
  const leadingPage = createLeadingPages(dataFolder)

  /** On Linux and macOS every account can read the command lines of all others. */
  async function open(address: string) {
    const othersMaySee = platform === 'win32' || !MAY_HOLD_SECRET.test(address)
    if (othersMaySee) return run([...OPENERS[platform], address])
    if (platform === 'linux') return openByPage(address)
    const script = `open location ${JSON.stringify(new URL(address).href)}`
    return run(['osascript'], script)
  }

  async function openByPage(address: string) {
    const { page, browser } = await leadingPage(address)
    if (!browser) return run([...OPENERS.linux, page])
    // Not every desktop has it. A sign-in that others may see is better than none.
    await run(['gtk-launch', browser, page]).catch(() => run([...OPENERS.linux, address]))
  }

  async function showInFolder(path: string) {
    if (platform === 'darwin') return run(['open', '-R', path])
    if (platform === 'win32') return selectInExplorer(path)
    const bus = await joinBus()
    const isShown = await bus?.call(FILE_MANAGER, 'ShowItems', 'ass', [[pathToFileURL(path).href], '']).then(
      () => true,
      () => false,
    )
    if (!isShown) await open(dirname(path))
  }

  return {
    open,
    showInFolder(path) {
      showInFolder(path).catch(error => console.error(error))
    },
  }
}

/** Explorer wants the quotes around the path alone, and ends with 1 when all went well. */
function selectInExplorer(path: string): void {
  spawn('explorer.exe', [`/select,"${path}"`], {
    detached: true,
    stdio: 'ignore',
    windowsVerbatimArguments: true,
  }).on('error', error => console.error(error))
}

/** Rejects with the program's error output. The program may become the browser and outlive us. */
function run([program, ...args]: Command, input = ''): Promise<void> {
  return new Promise((done, fail) => {
    const child = startForPerson(() =>
      spawn(program, args, { detached: true, stdio: ['pipe', 'ignore', 'pipe'] }),
    )
    // One that reads nothing may end first.
    child.stdin.on('error', () => {}).end(input)
    let words = ''
    child.stderr.setEncoding('utf8').on('data', text => {
      if (words.length < 1_000) words += text
    })
    const opened = setTimeout(done, OPENED_AFTER_MS)
    child.on('error', fail)
    child.on('close', code => {
      clearTimeout(opened)
      if (code === 0) done()
      else fail(new Error(words.trim() || `${program} ended with ${code}.`))
    })
  })
}

/**
 * Starts Linux's programs for those that play them under Wine (linux-program.c), and says when it is ready to.
 *   relay.ts FOLDER      the folder that is Z: there
 */
import { type ChildProcess, type StdioOptions, spawn } from 'node:child_process'
import { once } from 'node:events'
import { rmSync, writeFileSync } from 'node:fs'
import { createServer, Socket } from 'node:net'
import { win32 } from 'node:path'

const [, , place = ''] = process.argv
const driveC = `${place}/root/.wine/drive_c`

const server = createServer({ allowHalfOpen: true }, socket => {
  // A program may be killed while it is written to.
  socket.on('error', () => socket.destroy())
  serve(socket).catch(() => socket.destroy())
})
await once(server.listen(0, '127.0.0.1'), 'listening')
const address = server.address()
if (typeof address === 'object') writeFileSync(`${driveC}/relay-port`, String(address?.port))
console.log('Ready.')

async function serve(socket: Socket): Promise<void> {
  const texts = textsFrom(socket)
  const next = async () => (await texts.next()).value ?? ''
  const count = Number(await next())
  const cwd = onLinux(await next())
  const { name } = win32.parse(await next())
  const args: string[] = []
  while (args.length < count) args.push(onLinux(await next()))
  if (name !== 'chrome')
    return runProgram(spawn(name, args, { cwd, stdio: ['ignore', 'pipe', 'ignore'] }), socket, texts)
  // Root may start it only so.
  args.push('--no-sandbox', '--test-type')
  if (args.includes('--remote-debugging-pipe')) return runBrowser(args, socket, texts)
  return runProgram(startBrowser(args, ['ignore', 'ignore', 'pipe']), socket, texts)
}

function startBrowser(args: readonly string[], stdio: StdioOptions): ChildProcess {
  const browser = spawn('chromium', args, { stdio })
  const profile = args.find(argument => argument.startsWith('--user-data-dir='))?.replace(/^.*?=/, '')
  // It may leave these links. Wine does not see them, and could not remove their folder.
  browser.on('exit', () => {
    for (const name of ['Lock', 'Socket', 'Cookie']) rmSync(`${profile}/Singleton${name}`, { force: true })
  })
  return browser
}

async function runBrowser(args: readonly string[], socket: Socket, messages: AsyncIterable<string>) {
  const browser = startBrowser(args, ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'])
  const [, , , input, output] = browser.stdio
  if (!(input instanceof Socket && output instanceof Socket)) throw new Error('It has no pipe for DevTools.')
  input.on('error', () => {})
  output.pipe(socket)
  for await (const message of messages) input.write(`${pagesOnLinux(message)}\0`)
  // It ends by itself then.
  input.end()
}

async function runProgram(program: ChildProcess, socket: Socket, messages: AsyncIterator<string>) {
  program.on('error', () => socket.end())
  const output = program.stdout ?? program.stderr
  output?.pipe(socket)
  // There are none, so that this waits for its end, also when it is killed.
  await messages.next().catch(() => {})
  program.kill()
}

/** Each ended by a zero, as DevTools has its messages too. */
async function* textsFrom(socket: Socket): AsyncGenerator<string, undefined> {
  let text = ''
  for await (const data of socket.setEncoding('utf8').iterator({ destroyOnReturn: false })) {
    const [more = '', ...others] = String(data).split('\0')
    text += more
    for (const other of others) {
      yield text
      text = other
    }
  }
}

/** For `C:\file`, `--name=C:\folder` and `file:///C:/page.html`. */
function onLinux(argument: string): string {
  const [, name = '', drive = '', path = ''] = /^(--[\w-]+=)?([cz]):[\\/](.*)$/is.exec(argument) ?? []
  return drive ? `${name}${folderOf(drive)}/${path.replaceAll('\\', '/')}` : pagesOnLinux(argument)
}

function pagesOnLinux(text: string): string {
  return text.replace(/file:\/\/\/([cz]):/gi, (_, drive) => `file://${folderOf(drive)}`)
}

function folderOf(drive: string): string {
  return drive.toLowerCase() === 'c' ? driveC : place
}

/**
 * Node loads this into HyperFrames before its own code. HyperFrames trusts whoever wrote a page: it starts the browser
 * without a sandbox, fetches every address that the page names, and lets FFmpeg follow a playlist, whatever its name, to
 * any file of the computer. It also trusts all accounts of the computer: its browser obeys whoever finds its port, and its
 * server shows them the page. It has no settings for that.
 */
import childProcess from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { subscribe } from 'node:diagnostics_channel'
import fs from 'node:fs'
import { Server as WebServer } from 'node:http'
import { registerHooks, syncBuiltinESMExports } from 'node:module'
import { Server } from 'node:net'
import { parse } from 'node:path'
import { MEDIA_LIMITS, withMediaLimits } from '@vellora/records/core/media-input.ts'
import { closedNetwork } from '../../programs/closed-network.ts'
import { isGsapAddress } from '../launch-film/shipped-gsap.ts'

/** HyperFrames looks here for the fonts that a page names. */
const FONT_HOSTS = ['fonts.googleapis.com', 'fonts.gstatic.com']
const WITHOUT_SANDBOX = ['--no-sandbox', '--disable-setuid-sandbox', '--no-zygote']

/** The browser alone is told it, and the page's server answers to nothing else. */
const SECRET = randomBytes(32).toString('base64url')
const COOKIES = ['localhost', '127.0.0.1'].map(domain => ({
  name: 'secret',
  value: SECRET,
  domain,
  path: '/',
  httpOnly: true,
}))

/** Added to the module with which Puppeteer starts browsers: through a pipe, and not a port. */
const THROUGH_A_PIPE = `
BrowserLauncher.prototype.launch = new Proxy(BrowserLauncher.prototype.launch, {
  async apply(launch, self, [options]) {
    const browser = await launch.call(self, { ...options, pipe: true })
    await browser.setCookie(...${JSON.stringify(COOKIES)})
    return browser
  },
})`

const { existsSync } = fs
const { fetch } = globalThis

/** What this process opened itself: it serves the page from there. */
const servers = new Set<Server>()
subscribe('tracing:net.server.listen:asyncEnd', message => {
  if (message instanceof Object && 'server' in message && message.server instanceof Server) {
    servers.add(message.server)
  }
})

Object.assign(WebServer.prototype, {
  emit: new Proxy(WebServer.prototype.emit, {
    apply(emit, self, [event, ...about]) {
      const [asked, answer] = about
      if (event !== 'request' || asked.headers.cookie?.includes(SECRET)) {
        return Reflect.apply(emit, self, [event, ...about])
      }
      answer.writeHead(403).end()
      return true
    },
  }),
})

const { ChildProcess, execFileSync, spawnSync } = childProcess
// What starts a program without waiting for it comes to this method. Its first argument is the program's name.
Object.assign(ChildProcess.prototype, {
  spawn: new Proxy(Reflect.get(ChildProcess.prototype, 'spawn'), {
    apply(spawn, self, [options]) {
      const [name, ...args] = options.args
      return Reflect.apply(spawn, self, [{ ...options, args: [name, ...limited(options.file, args)] }])
    },
  }),
})
Object.assign(childProcess, { execFileSync: withLimits(execFileSync), spawnSync: withLimits(spawnSync) })
Object.assign(fs, {
  /** HyperFrames expects no refusal. What it may not see isn't there for it. */
  existsSync(path: string) {
    try {
      return existsSync(path)
    } catch {
      return false
    }
  },
})
syncBuiltinESMExports()

registerHooks({
  load(url, context, nextLoad) {
    const loaded = nextLoad(url, context)
    const startsBrowsers = url.endsWith('/puppeteer/node/BrowserLauncher.js')
    return startsBrowsers ? { ...loaded, source: `${loaded.source}${THROUGH_A_PIPE}` } : loaded
  },
})

globalThis.fetch = async (input, init) => {
  const { href, host, hostname } = new URL(input instanceof Request ? input.url : input)
  if (ownHosts().includes(host)) {
    const asked = new Request(input, init)
    asked.headers.set('cookie', SECRET)
    return fetch(asked)
  }
  if (FONT_HOSTS.includes(host) || isGsapAddress(href)) return fetch(input, init)
  throw new TypeError(`A page can't have anything fetched from ${hostname}.`)
}

function withLimits<Start extends typeof execFileSync | typeof spawnSync>(start: Start): Start {
  return new Proxy(start, {
    apply: (_, self, [program, args, ...more]) =>
      Reflect.apply(start, self, [program, Array.isArray(args) ? limited(program, args) : args, ...more]),
  })
}

function limited(program: string, args: readonly string[]): readonly string[] {
  const { name } = parse(program)
  if (name === 'ffprobe') return [...MEDIA_LIMITS, ...args]
  if (name === 'ffmpeg') return withMediaLimits(args)
  return args.some(arg => arg.startsWith('--remote-debugging-')) ? closed(args) : args
}

function closed(args: readonly string[]): readonly string[] {
  const kept = process.env.VELLORA_NO_SANDBOX ? args : args.filter(arg => !WITHOUT_SANDBOX.includes(arg))
  // Started with an administrator's rights, it would start itself anew without them, out of HyperFrames' hands.
  const own = process.platform === 'win32' ? ['--do-not-de-elevate'] : []
  return [...closedNetwork(ownHosts()), ...own, ...kept]
}

function ownHosts(): readonly string[] {
  return [...servers].flatMap(server => {
    const address = server.address()
    return address instanceof Object ? [`localhost:${address.port}`, `127.0.0.1:${address.port}`] : []
  })
}

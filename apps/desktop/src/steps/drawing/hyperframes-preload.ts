/**
 * Node loads this into HyperFrames before its own code. HyperFrames trusts whoever wrote a page: it starts the browser
 * without a sandbox, and fetches every address that the page names. It has no settings for either.
 */
import childProcess from 'node:child_process'
import { subscribe } from 'node:diagnostics_channel'
import fs from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { Server } from 'node:net'
import { closedNetwork } from '../../programs/closed-network.ts'
import { isGsapAddress } from '../launch-film/shipped-gsap.ts'

/** HyperFrames looks here for the fonts that a page names. */
const FONT_HOSTS = ['fonts.googleapis.com', 'fonts.gstatic.com']
const WITHOUT_SANDBOX = ['--no-sandbox', '--disable-setuid-sandbox', '--no-zygote']

const { existsSync } = fs
const { fetch } = globalThis

/** What this process opened itself: it serves the page from there. */
const servers = new Set<Server>()
subscribe('tracing:net.server.listen:asyncEnd', message => {
  if (message instanceof Object && 'server' in message && message.server instanceof Server) {
    servers.add(message.server)
  }
})

Object.assign(childProcess, {
  spawn: new Proxy(childProcess.spawn, {
    apply: (spawn, self, [program, args, ...more]) =>
      Reflect.apply(spawn, self, [program, isOfBrowser(args) ? closed(args) : args, ...more]),
  }),
})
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

globalThis.fetch = async (input, init) => {
  const { href, host, hostname } = new URL(input instanceof Request ? input.url : input)
  if ([...ownHosts(), ...FONT_HOSTS].includes(host) || isGsapAddress(href)) return fetch(input, init)
  throw new TypeError(`A page can't have anything fetched from ${hostname}.`)
}

function isOfBrowser(args: unknown): args is readonly string[] {
  return Array.isArray(args) && args.some(arg => String(arg).startsWith('--remote-debugging-'))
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

import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { basename, join } from 'node:path'
import type { Service } from '@vellora/online-service/base/service-context.ts'
import { listedAddons } from '@vellora/online-service/domain/addons.ts'
import type { AddonFile } from '@vellora/records/addons/addon-download.ts'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { signedDownload } from '../../../src/addons/trusted-download.ts'
import { NO_PYTHON } from '../../system-gaps.ts'
import { embeddablePython, pipWheel, SMALL_CHATTERBOX, wheelOf } from './small-python.ts'

/** With `stalled`, half of the file is sent, and the rest at `release`. */
export type SiteFault = 'cut' | 'too_long' | 'swapped' | 'stalled'

export type AddonSite = Awaited<ReturnType<typeof startAddonSite>>

/** With its key, for 127.0.0.1 and a hundred years. Only the tests trust it. */
const CERTIFICATE = join(import.meta.dirname, 'site-certificate.pem')

export const CHATTERBOX_WEIGHTS = 'weights/ve.pt'

/** Where test Add-ons, their Python packages and the private Python come from, on this computer. */
export async function startAddonSite() {
  const files = new Map<string, Buffer>()
  const faults = new Map<string, SiteFault>()
  const waiting: (() => void)[] = []
  /** Each request's path, and its range when it has one. */
  const asked: string[] = []

  function answer({ url = '', headers: { range } }: IncomingMessage, response: ServerResponse) {
    const path = url.slice(1)
    const fault = faults.get(path)
    const start = Number(/^bytes=(\d+)-$/.exec(range ?? '')?.[1] ?? 0)
    const whole = files.get(path)
    faults.delete(path)
    asked.push(range ? `${path} ${range}` : path)
    if (!whole) return void response.writeHead(404).end()
    const rest = whole.subarray(start)
    const half = rest.length >> 1
    response.writeHead(range ? 206 : 200, {
      'content-type': path.endsWith('/') ? 'text/html' : 'application/octet-stream',
      ...(range && { 'content-range': `bytes ${start}-${whole.length - 1}/${whole.length}` }),
    })
    if (fault === 'stalled') {
      response.write(rest.subarray(0, half))
      waiting.push(() => response.end(rest.subarray(half)))
    } else if (fault === 'cut') response.end(rest.subarray(0, half))
    else if (fault === 'too_long') response.end(Buffer.concat([rest, rest]))
    else response.end(fault === 'swapped' ? randomBytes(rest.length) : rest)
  }

  // The catalogue takes only https addresses; pip is given plain http.
  const pem = readFileSync(CERTIFICATE)
  const servers = {
    plain: createServer(answer),
    secure: createSecureServer({ key: pem, cert: pem }, answer),
  }
  const plain = `http://${await listen(servers.plain)}`
  const secure = `https://${await listen(servers.secure)}`

  /** Serves a file, and returns it as an entry's download lists it. */
  function file(path: string, content: Buffer): AddonFile {
    files.set(path, content)
    const bytes = content.length
    return {
      name: basename(path),
      mb: bytes / 1e6,
      url: `${secure}/${path}`,
      sha256: sha256(content),
      bytes,
      path,
    }
  }

  /** Puts packages into the index, and returns the requirements that pin them. */
  function packages(modules: Readonly<Record<string, Readonly<Record<string, string>>>>) {
    const lines = Object.entries(modules).map(([name, sources]) => {
      const wheel = `${name}-1.0-py3-none-any.whl`
      files.set(`simple/${name}/`, Buffer.from(`<a href="/${wheel}">${wheel}</a>`))
      return `${name}==1.0 --hash=sha256:${file(wheel, wheelOf(name, sources)).sha256}\n`
    })
    return { requirements: lines.join('') }
  }

  const pythonFiles = NO_PYTHON
    ? []
    : [file('python.zip', embeddablePython(`${plain}/simple`)), file('pip.whl', pipWheel())]
  const weights = file(CHATTERBOX_WEIGHTS, randomBytes(4_000_000))
  const updates = generateKeyPairSync('ed25519')
  files.set('updates.json', Buffer.from('{}'))

  /** An entry that a Vellora in this site's `environment` trusts. */
  function signed({ download, ...entry }: AddonEntry): AddonEntry {
    if (!download) return { ...entry, download }
    const text = signedDownload(entry.id, entry.version, download)
    return { ...entry, download, signature: sign(null, text, updates.privateKey).toString('base64') }
  }

  return {
    asked,
    file,
    packages,
    signed,
    /** A real install, 4 MB small, that passes its self-check and speaks. */
    chatterbox: signed(
      testEntry('chatterbox', {
        mb: 4,
        python: true,
        files: [weights],
        pip: packages(SMALL_CHATTERBOX),
      }),
    ),
    /** Makes a Vellora play Windows x64, take its Python from here, and trust this site and its key. */
    environment: {
      VELLORA_PLAYED_COMPUTER: JSON.stringify({ system: 'win32-x64', pythonFiles }),
      NODE_EXTRA_CA_CERTS: CERTIFICATE,
      VELLORA_UPDATE_FEED: `${plain}/updates.json`,
      VELLORA_UPDATE_KEY: String(updates.publicKey.export({ type: 'spki', format: 'pem' })),
    },
    /** For an installer in the test's own process, which does not trust the certificate. */
    fetch: ((url, options) => fetch(String(url).replace(secure, plain), options)) satisfies typeof fetch,
    /** Spoils the next answer for a path. */
    spoil: (path: string, fault: SiteFault) => void faults.set(path, fault),
    release() {
      for (const sendRest of waiting.splice(0)) sendRest()
    },
    async stop() {
      for (const server of Object.values(servers)) {
        server.closeAllConnections()
        await once(server.close(), 'close')
      }
    },
  }
}

/** One of the catalogue's first entries, with another download. */
export function testEntry(id: string, download: Partial<NonNullable<AddonEntry['download']>>): AddonEntry {
  const entry = DAY_ONE_ADDONS.find(seed => seed.id === id)
  if (!entry) throw new Error(`The catalogue has no "${id}".`)
  return { ...entry, download: { when: 'install', mb: 1, python: false, base: null, files: [], ...download } }
}

/** Lists an entry in a service's catalogue, in place of the one with its id. */
export function listAddon({ store, now }: Service, entry: AddonEntry): void {
  store.remove(listedAddons, { id: entry.id })
  store.insert(listedAddons, { id: entry.id, entry, changedAt: new Date(now()).toISOString() })
}

async function listen(server: Server): Promise<string> {
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return `127.0.0.1:${Object(server.address()).port}`
}

function sha256(content: Buffer): string {
  return createHash('sha256').update(content).digest('hex')
}

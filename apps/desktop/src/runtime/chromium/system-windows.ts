import type { Client } from 'x11'
import type { SystemName } from './browser.ts'

/** What the X server does with a browser's window and the browser itself does not offer. */
export type SystemWindows = {
  /** Takes a window off the screen and the task bar. */
  readonly withdraw: (name: SystemName) => Promise<void>
  readonly putBack: (name: SystemName) => Promise<void>
  /** Keeps a window above another one. */
  readonly keepAbove: (name: SystemName, below: SystemName) => Promise<void>
}

const UNMAP_NOTIFY = 18
const SUBSTRUCTURE_NOTIFY_AND_REDIRECT = 0x180000
const ANY_TYPE = 0
const REPLACE = 0
const MOST_WORDS = 4096

/** Each call connects anew: they are rare, and nothing stays open between them. */
export function createSystemWindows(): SystemWindows {
  /** A withdrawn window is in no list any more. */
  const known = new Map<string, number>()

  async function find(server: Server, name: SystemName): Promise<number | undefined> {
    const mark = `${name.pid} ${name.mark}`
    const found = known.get(mark) ?? (await findWindow(server, name))
    if (found !== undefined) known.set(mark, found)
    return found
  }

  return {
    withdraw: name =>
      withServer(async server => {
        const window = await find(server, name)
        if (window === undefined) return
        server.client.UnmapWindow(window)
        server.client.SendEvent(
          server.root,
          false,
          SUBSTRUCTURE_NOTIFY_AND_REDIRECT,
          unmapNotice(server.root, window),
        )
      }),
    putBack: name =>
      withServer(async server => {
        const window = await find(server, name)
        if (window !== undefined) server.client.MapWindow(window)
      }),
    keepAbove: (name, below) =>
      withServer(async server => {
        const [above, owner] = [await find(server, name), await find(server, below)]
        if (above === undefined || owner === undefined) return
        const { WM_TRANSIENT_FOR = 0, WINDOW = 0 } = server.client.atoms
        server.client.ChangeProperty(REPLACE, above, WM_TRANSIENT_FOR, WINDOW, 32, [owner])
      }),
  }
}

type Server = { readonly client: Client; readonly root: number }

async function withServer(work: (server: Server) => Promise<void>): Promise<void> {
  const { default: x11 } = await import('x11')
  const server = await new Promise<Server>((resolve, reject) => {
    x11.createClient((error, display) => {
      if (error) reject(error)
      else resolve({ client: display.client, root: display.screen[0].root })
    })
  })
  // A window may go at any moment; what was asked of it then fails, and nothing is lost.
  server.client.on('error', () => {})
  await work(server).finally(() => new Promise<void>(resolve => server.client.close(() => resolve())))
}

async function findWindow({ client, root }: Server, { pid, mark }: SystemName): Promise<number | undefined> {
  const { WM_CLASS = 0 } = client.atoms
  const [windowList, processId] = await Promise.all([
    atom(client, '_NET_CLIENT_LIST'),
    atom(client, '_NET_WM_PID'),
  ])
  const windows = numbers(await property(client, root, windowList))
  const checked = windows.map(async window => {
    const [owner] = numbers(await property(client, window, processId))
    const isIt = owner === pid && (await property(client, window, WM_CLASS)).includes(`${mark}-`)
    return isIt ? window : undefined
  })
  return (await Promise.all(checked)).find(window => window !== undefined)
}

function atom(client: Client, name: string): Promise<number> {
  return new Promise((resolve, reject) => {
    client.InternAtom(false, name, (error, value) => (error ? reject(error) : resolve(value)))
  })
}

function property(client: Client, window: number, name: number): Promise<Buffer> {
  return new Promise(resolve => {
    client.GetProperty(0, window, name, ANY_TYPE, 0, MOST_WORDS, (error, value) =>
      resolve(error ? Buffer.alloc(0) : value.data),
    )
  })
}

function numbers(data: Buffer): readonly number[] {
  return Array.from({ length: Math.floor(data.length / 4) }, (_, place) => data.readUInt32LE(place * 4))
}

/** What a window manager waits for before it forgets a window. */
function unmapNotice(root: number, window: number): Buffer {
  const event = Buffer.alloc(32)
  event.writeUInt8(UNMAP_NOTIFY, 0)
  event.writeUInt32LE(root, 4)
  event.writeUInt32LE(window, 8)
  return event
}

import type { Client } from 'x11'

export type XServer = { readonly client: Client; readonly root: number }

const SUBSTRUCTURE_NOTIFY_AND_REDIRECT = 0x180000
const ANY_TYPE = 0
const MOST_WORDS = 4096

/** Opens a connection to the X server for one task and closes it again; such tasks are rare. */
export async function withXServer<Result>(work: (server: XServer) => Promise<Result>): Promise<Result> {
  const { default: x11 } = await import('x11')
  const server = await new Promise<XServer>((resolve, reject) => {
    const client = x11.createClient((error, display) => {
      if (error) reject(error)
      else resolve({ client: display.client, root: display.screen[0].root })
    })
    // Later errors are ignored on purpose: a window may close at any moment, which fails requests about it.
    client.on('error', reject)
  })
  return work(server).finally(() => new Promise<void>(resolve => server.client.close(() => resolve())))
}

/** The windows that the desktop manages, minimised ones too. */
export async function managedWindows({ client, root }: XServer): Promise<readonly number[]> {
  return readNumbers(client, root, await nameNumber(client, '_NET_CLIENT_LIST'))
}

export function nameNumber(client: Client, name: string): Promise<number> {
  return new Promise((resolve, reject) => {
    client.InternAtom(false, name, (error, value) => (error ? reject(error) : resolve(value)))
  })
}

/** Empty where a window has no such property. */
export function readProperty(client: Client, window: number, name: number): Promise<Buffer> {
  return new Promise(resolve => {
    client.GetProperty(0, window, name, ANY_TYPE, 0, MOST_WORDS, (error, value) =>
      resolve(error ? Buffer.alloc(0) : value.data),
    )
  })
}

export async function readNumbers(client: Client, window: number, name: number): Promise<readonly number[]> {
  const data = await readProperty(client, window, name)
  return Array.from({ length: Math.floor(data.length / 4) }, (_, place) => data.readUInt32LE(place * 4))
}

/** Tells the window manager something about a window: the event's kind and format, then its numbers. */
export function sendToManager(
  { client, root }: XServer,
  kind: number,
  format: number,
  ...values: readonly number[]
) {
  const event = Buffer.alloc(32)
  event.writeUInt8(kind, 0)
  event.writeUInt8(format, 1)
  for (const [place, value] of values.entries()) event.writeUInt32LE(value, 4 + place * 4)
  client.SendEvent(root, false, SUBSTRUCTURE_NOTIFY_AND_REDIRECT, event)
}

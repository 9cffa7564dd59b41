import type { SystemName } from './browser.ts'
import {
  managedWindows,
  nameNumber,
  readNumbers,
  readProperty,
  sendToManager,
  withXServer,
  type XServer,
} from './x-server.ts'

/** What the system does with a browser's window and the browser itself does not offer. */
export type SystemWindows = {
  /** Takes a window off the screen and the task bar, unless there is no tray to bring it back from. */
  readonly withdraw: (name: SystemName) => Promise<void>
  readonly putBack: (name: SystemName) => Promise<void>
  /** Keeps a window above another one. */
  readonly keepAbove?: (name: SystemName, below: SystemName) => Promise<void>
}

const UNMAP_NOTIFY = 18
const REPLACE = 0

export function createSystemWindows(hasTray: () => boolean): SystemWindows {
  /** The window manager no longer lists a withdrawn window, so its id is kept here. */
  const known = new Map<string, number>()

  async function find(server: XServer, name: SystemName): Promise<number | undefined> {
    const key = `${name.pid} ${name.mark}`
    const found = known.get(key) ?? (await findWindow(server, name))
    if (found !== undefined) known.set(key, found)
    return found
  }

  return {
    withdraw: name =>
      withXServer(async server => {
        if (!hasTray()) return
        const window = await find(server, name)
        if (window === undefined) return
        server.client.UnmapWindow(window)
        sendToManager(server, UNMAP_NOTIFY, 0, server.root, window)
      }),
    putBack: name =>
      withXServer(async server => {
        const window = await find(server, name)
        if (window !== undefined) server.client.MapWindow(window)
      }),
    keepAbove: (name, below) =>
      withXServer(async server => {
        const above = await find(server, name)
        const owner = await find(server, below)
        if (above === undefined || owner === undefined) return
        const { WM_TRANSIENT_FOR = 0, WINDOW = 0 } = server.client.atoms
        server.client.ChangeProperty(REPLACE, above, WM_TRANSIENT_FOR, WINDOW, 32, [owner])
      }),
  }
}

async function findWindow(server: XServer, { pid, mark }: SystemName): Promise<number | undefined> {
  const { client } = server
  const { WM_CLASS = 0 } = client.atoms
  const processId = await nameNumber(client, '_NET_WM_PID')
  for (const window of await managedWindows(server)) {
    const [owner] = await readNumbers(client, window, processId)
    if (owner === pid && (await readProperty(client, window, WM_CLASS)).includes(`${mark}-`)) return window
  }
  return undefined
}

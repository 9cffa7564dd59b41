import type { LoginCalls, LoginItem } from './runtime.ts'

export type Registry = {
  readonly read: (key: string, name: string) => Buffer | undefined
  readonly write: (key: string, name: string, type: 'text' | 'bytes', data: Buffer) => void
  readonly remove: (key: string, name: string) => void
}

const EXPLORER = 'Software\\Microsoft\\Windows\\CurrentVersion'
const RUN = `${EXPLORER}\\Run`
/** What the person switched off in the Task Manager or in Settings. */
const APPROVED = `${EXPLORER}\\Explorer\\StartupApproved\\Run`
const SWITCHED_OFF = Buffer.from([3, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0])

/** Windows starts what has a value under the person's Run key. */
export function registryLogin(registry: Registry): Pick<LoginCalls, 'read' | 'write'> {
  return {
    async read({ name }) {
      const command = registry.read(RUN, name)?.toString('utf16le').replace(/\0+$/, '')
      const [path, ...args] = command ? wordsOf(command) : []
      if (!path) return { items: [], openedAtLogin: false }
      const enabled = !isOdd(registry.read(APPROVED, name)?.[0])
      return {
        items: [{ name, path, args: args.filter(argument => !argument.startsWith('-')), enabled }],
        openedAtLogin: false,
      }
    },
    async write({ openAtLogin, ...item }) {
      if (openAtLogin) registry.write(RUN, item.name, 'text', Buffer.from(`${commandOf(item)}\0`, 'utf16le'))
      else registry.remove(RUN, item.name)
      if (openAtLogin && !item.enabled) registry.write(APPROVED, item.name, 'bytes', SWITCHED_OFF)
      else registry.remove(APPROVED, item.name)
    },
  }
}

/** Paths hold no quotes on Windows. */
function commandOf({ path, args }: LoginItem): string {
  return [path, ...args].map(word => `"${word}"`).join(' ')
}

function wordsOf(command: string): readonly string[] {
  return [...command.matchAll(/"([^"]*)"|\S+/g)].map(([word, quoted]) => quoted ?? word)
}

function isOdd(byte = 0): boolean {
  return byte % 2 === 1
}

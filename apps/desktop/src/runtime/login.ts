import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { remove } from '../files/move-and-remove.ts'
import { appDataFolder } from './paths.ts'
import type { LoginCalls, LoginItem, OperatingSystem } from './runtime.ts'

/** Linux desktops start what has an entry in the autostart folder. On macOS Vellora has no item yet. */
export function createLogin(platform: OperatingSystem): LoginCalls {
  if (platform === 'linux') return autostartLogin()
  return {
    read: async () => ({ items: [], openedAtLogin: false }),
    // Not thrown: the other settings that are applied along with this one must still take effect.
    async write({ openAtLogin }) {
      if (openAtLogin) console.warn('Vellora cannot start with this computer on this system yet.')
    },
  }
}

function autostartLogin(): LoginCalls {
  const fileOf = (name: string) => join(appDataFolder('linux'), 'autostart', `${name}.desktop`)
  return {
    async read({ name }) {
      const text = await readFile(fileOf(name), 'utf8').catch(() => undefined)
      const item = text === undefined ? undefined : readAutostartEntry(name, text)
      return { items: item ? [item] : [], openedAtLogin: false }
    },
    async write(item) {
      const file = fileOf(item.name)
      if (!item.openAtLogin) return remove(file)
      await mkdir(dirname(file), { recursive: true })
      await writeFile(file, autostartEntry(item))
    },
  }
}

export function autostartEntry({ name, path, args, enabled }: LoginItem): string {
  return `${[
    '[Desktop Entry]',
    'Type=Application',
    `Name=${name}`,
    `Exec=${[path, ...args].map(quoted).join(' ')}`,
    `X-GNOME-Autostart-enabled=${enabled}`,
  ].join('\n')}\n`
}

/** Leaves out the switches among the arguments, as Windows does when it lists login items. */
export function readAutostartEntry(name: string, text: string): LoginItem | undefined {
  const command = /^Exec=(.+)$/m.exec(text)?.[1]
  const [path, ...args] = command ? unquoted(command) : []
  if (!path) return undefined
  const isOff = /^(Hidden=true|X-GNOME-Autostart-enabled=false)\s*$/m.test(text)
  return { name, path, args: args.filter(argument => !argument.startsWith('-')), enabled: !isOff }
}

/** Escaped twice, as a word of a command and as a value of the file; "%" would begin a field code. */
function quoted(word: string): string {
  const inCommand = word.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')
  return `"${inCommand.replaceAll('\\', '\\\\')}"`
}

function unquoted(command: string): string[] {
  const words = command.replaceAll('\\\\', '\\').match(/"(?:\\.|[^"\\])*"|[^\s"]+/g) ?? []
  return words.map(word =>
    word
      .replace(/^"(.*)"$/s, '$1')
      .replace(/\\(.)/g, '$1')
      .replaceAll('%%', '%'),
  )
}

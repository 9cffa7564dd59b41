import { posix, win32 } from 'node:path'
import { AI_ACCOUNTS, type AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { areStrings, fieldsOf, isText, parsedJson } from '@vellora/records/core/parsed.ts'
import type { GivenEnvironment } from '@vellora/records/making/ai/ai-cli.ts'
import type { AppFolder, FindOptions } from './find-program.ts'

/** A program to start in an AI tool's place, and the arguments that go before the tool's own. */
export type CliLaunch = { readonly command: string; readonly args: readonly string[] }
export type CliLaunches = Readonly<Partial<Record<AiAccount, CliLaunch>>>

/** Where an AI tool's installers put it. */
export type CliPlaces = {
  readonly command: string
  readonly installFolders: (env: GivenEnvironment, platform: NodeJS.Platform) => readonly string[]
  readonly appFolders: (env: GivenEnvironment, platform: NodeJS.Platform) => readonly AppFolder[]
  /** From the folder of an npm script shim to the folder of the native program behind it. */
  readonly npmProgramFolder?: (folder: string) => string
  /** How to get a startable program when only a shim was found. */
  readonly installNative: (command: string) => string
}

export const AI_CLI_PLACES: Readonly<Record<AiAccount, CliPlaces>> = {
  claude: {
    command: 'claude',
    installFolders: claudeInstallFolders,
    appFolders: claudeAppFolders,
    npmProgramFolder: claudeInNpm,
    installNative: command =>
      `Install the native Claude Code with "claude install", which puts ${command}.exe on the PATH.`,
  },
  codex: {
    command: 'codex',
    installFolders: codexInstallFolders,
    appFolders: codexAppFolders,
    installNative: command =>
      `Vellora starts ${command}.exe itself, and a script from npm cannot be started that way.`,
  },
}

/** The programs that `VELLORA_FAKE_AI_CLIS` names. A packaged build ignores it. */
export function cliLaunches(run: {
  readonly isPackaged: boolean
  readonly env: GivenEnvironment
}): CliLaunches {
  if (run.isPackaged) return {}
  const named = fieldsOf(parsedJson(run.env.VELLORA_FAKE_AI_CLIS ?? ''))
  return Object.fromEntries(
    AI_ACCOUNTS.flatMap(account => {
      const { command, args } = fieldsOf(named[account])
      return isText(command) ? [[account, { command, args: areStrings(args) ? args : [] }]] : []
    }),
  )
}

/** What `findProgram` needs to search the path and every place of a tool. */
export function searchOptionsOf(
  places: CliPlaces,
  env: GivenEnvironment,
  platform: NodeJS.Platform,
): FindOptions {
  return {
    path: Object.entries(env).find(([name]) => name.toUpperCase() === 'PATH')?.[1] ?? '',
    platform,
    installFolders: places.installFolders(env, platform),
    appFolders: places.appFolders(env, platform),
    ...(places.npmProgramFolder && { shimProgramFolder: places.npmProgramFolder }),
  }
}

/** Where macOS programs are installed that an application started from the Dock has not on its PATH. */
export function macPlaces(home: string | undefined): readonly string[] {
  return [...under(posix, home, '.local', 'bin'), '/opt/homebrew/bin', '/usr/local/bin']
}

function claudeInstallFolders(env: GivenEnvironment, platform: NodeJS.Platform): readonly string[] {
  const home = env.USERPROFILE || env.HOME
  if (platform === 'darwin') return macPlaces(home)
  if (platform !== 'win32') return under(posix, home, '.local', 'bin')
  return [
    ...under(win32, home, '.local', 'bin'),
    ...under(win32, env.LOCALAPPDATA, 'Microsoft', 'WinGet', 'Links'),
    ...under(win32, env.APPDATA, 'npm').map(claudeInNpm),
  ]
}

function codexInstallFolders(env: GivenEnvironment, platform: NodeJS.Platform): readonly string[] {
  return platform === 'darwin' ? macPlaces(env.HOME) : []
}

function claudeAppFolders(env: GivenEnvironment, platform: NodeJS.Platform): readonly AppFolder[] {
  if (platform === 'darwin') {
    const roots = under(posix, env.HOME, 'Library', 'Application Support', 'Claude', 'claude-code')
    return roots.map(root => ({ root, under: ['*'] }))
  }
  if (platform !== 'win32') return []
  return under(win32, env.LOCALAPPDATA, 'Claude-Data').map(root => ({
    root,
    under: ['*', 'claude-code', '*', '*'],
  }))
}

function codexAppFolders(env: GivenEnvironment, platform: NodeJS.Platform): readonly AppFolder[] {
  if (platform === 'darwin') return [{ root: '/Applications/Codex.app/Contents/Resources', under: [] }]
  if (platform !== 'win32') return []
  return under(win32, env.LOCALAPPDATA, 'OpenAI', 'Codex', 'bin').map(root => ({ root, under: ['*'] }))
}

function claudeInNpm(folder: string): string {
  return win32.join(folder, 'node_modules', '@anthropic-ai', 'claude-code', 'bin')
}

/** The folder under a base, or none when the variable that names the base is not set. */
function under(
  paths: typeof posix,
  base: string | undefined,
  ...steps: readonly string[]
): readonly string[] {
  return base ? [paths.join(base, ...steps)] : []
}

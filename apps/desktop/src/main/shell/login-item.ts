import { join } from 'node:path'
import type { DesktopRuntime, LoginCalls, LoginItem } from '../../runtime/runtime.ts'
import { windowsStart } from './windows-registration.ts'

/** On the command line of a start at login: the window stays closed. */
export const START_HIDDEN_ARG = '--hidden'

/** A run from source needs the online service that this starts with it. */
const START_SCRIPT = '../../script/start'

type LoginDeps = Pick<DesktopRuntime, 'application' | 'login' | 'paths'>
type WantedItem = Omit<LoginItem, 'enabled'>
type LoginStatus = Awaited<ReturnType<LoginCalls['read']>>['status']

export type StartChoice = {
  readonly startWithWindows: boolean
  /** The person chose just now, not at an earlier start. */
  readonly justChosen: boolean
}

/** The login item that this copy of Vellora wants. */
export function loginItemOptions({
  application,
  paths,
}: Pick<LoginDeps, 'application' | 'paths'>): WantedItem {
  if (application.isPackaged) return { name: 'Vellora', path: paths.program, args: [START_HIDDEN_ARG] }
  const name = 'VelloraDev'
  if (application.platform === 'win32') {
    const { program, args } = windowsStart(paths)
    return { name, path: program, args: [...args, START_HIDDEN_ARG] }
  }
  return { name, path: join(paths.folder('application'), START_SCRIPT), args: [START_HIDDEN_ARG] }
}

export async function startedAtLogin(runtime: LoginDeps): Promise<boolean> {
  if (runtime.application.arguments.includes(START_HIDDEN_ARG)) return true
  if (runtime.application.platform !== 'darwin') return false
  return (await runtime.login.read(loginItemOptions(runtime))).openedAtLogin
}

/** Has the system start Vellora with the computer, or not, and writes only what differs. */
export async function putLoginItemIntoEffect(
  { application, paths, login }: LoginDeps,
  choice: StartChoice,
  warn: (line: string) => void,
): Promise<void> {
  if (isSideRun(application)) return
  const wanted = loginItemOptions({ application, paths })
  if (application.platform !== 'darwin') {
    const item = loginItemToWrite(wanted, (await login.read(wanted)).items, choice)
    if (item) await login.write(item)
    return
  }
  if (!application.isPackaged) return
  const openAtLogin = macLoginItemToWrite((await login.read(wanted)).status, choice.startWithWindows)
  if (openAtLogin === undefined) return
  await login.write({ ...wanted, enabled: openAtLogin, openAtLogin })
  if (!openAtLogin) return
  const { status } = await login.read(wanted)
  if (status !== 'enabled' && status !== 'requires-approval') {
    warn(`macOS did not register Vellora as a login item (it answered ${status ?? 'nothing'}).`)
  }
}

export async function takeLoginItemAway(runtime: LoginDeps): Promise<void> {
  if (isSideRun(runtime.application)) return
  await runtime.login.write({ ...loginItemOptions(runtime), enabled: false, openAtLogin: false })
}

/** The login item to write for a choice, or `undefined` when the system's items match it already. */
export function loginItemToWrite(
  wanted: WantedItem,
  registered: readonly LoginItem[],
  { startWithWindows, justChosen }: StartChoice,
): (LoginItem & { readonly openAtLogin: boolean }) | undefined {
  if (!startWithWindows) return { ...wanted, enabled: false, openAtLogin: false }
  const existing = justChosen ? undefined : registered.find(item => item.name === wanted.name)
  if (existing && startsTheSame(existing, wanted)) return undefined
  // A person who switched the item off in the system's own settings is not overruled.
  return { ...wanted, enabled: existing?.enabled ?? true, openAtLogin: true }
}

/** Whether to open at login from now on, or `undefined` when macOS has that setting already. */
export function macLoginItemToWrite(
  status: LoginStatus = 'not-registered',
  wanted: boolean,
): boolean | undefined {
  const isRegistered = status === 'enabled' || status === 'requires-approval'
  return isRegistered === wanted ? undefined : wanted
}

/** Whether macOS keeps the login item until the person allows it. */
export async function loginItemNeedsApproval(runtime: LoginDeps): Promise<boolean> {
  const { platform, isPackaged } = runtime.application
  if (platform !== 'darwin' || !isPackaged) return false
  return (await runtime.login.read(loginItemOptions(runtime))).status === 'requires-approval'
}

/** The demo, a test, or another run on a data folder of its own: the login item would not start it. */
function isSideRun({ isPackaged, hasSwitch }: LoginDeps['application']): boolean {
  return !isPackaged && hasSwitch('user-data-dir')
}

/** The system leaves the switches out when it lists an item's arguments. */
function startsTheSame(registered: LoginItem, wanted: WantedItem): boolean {
  const args = wanted.args.filter(argument => !argument.startsWith('-'))
  return (
    registered.path.toLowerCase() === wanted.path.toLowerCase() &&
    registered.args.length === args.length &&
    registered.args.every((argument, index) => argument === args[index])
  )
}

import type { DesktopRuntime, Picture } from '../../runtime/runtime.ts'
import { DIALOG_WORDS, inWindowsWords, said } from '../window-calls/window-words.ts'
import { appMenuTemplate, trayMenuTemplate, type UpdateItem } from './menus.ts'

export type ShellMenusDeps = {
  readonly runtime: Pick<DesktopRuntime, 'addresses' | 'application' | 'dialogs' | 'shell'>
  readonly icon: Picture
  readonly open: () => void
  readonly openSettings: () => void
}

/** What a look for a newer version found. */
export type LookAnswer = 'found' | 'none' | 'failed'

/** What both menus say of updates. */
export type StatusItem = Omit<UpdateItem, 'look'> & { readonly look?: () => Promise<LookAnswer> }

/** Puts Vellora into the tray and, on macOS, into the menu bar. Gives what changes the item about updates. */
export function showShellMenus({
  runtime,
  icon,
  open,
  openSettings,
}: ShellMenusDeps): (item: StatusItem) => void {
  const { addresses, application, shell } = runtime
  const { platform, version } = application
  // On macOS a click opens the menu.
  const press = platform === 'darwin' ? undefined : open
  const tray = shell.makeTray({ icon, tooltip: 'Vellora', press })

  function setStatusItem({ look, ...item }: StatusItem) {
    const update: UpdateItem = { ...item, look: look && (() => void lookAndSay(runtime, look)) }
    const actions = {
      open,
      openSettings,
      openAddress: (address: string) => void addresses.open(address).catch(() => {}),
      quit: application.quit,
    }
    inWindowsWords(() => {
      tray.setMenu(trayMenuTemplate(platform, update, actions))
      shell.setApplicationMenu(appMenuTemplate(platform, update, actions))
    })
  }

  setStatusItem({ label: `Version ${version}` })
  return setStatusItem
}

/** A version that was found says so itself, in the menu. */
async function lookAndSay(
  { application, dialogs }: Pick<DesktopRuntime, 'application' | 'dialogs'>,
  look: () => Promise<LookAnswer>,
) {
  const answer = await look()
  if (answer === 'found') return
  const box =
    answer === 'none'
      ? { message: said(DIALOG_WORDS.upToDate, { version: application.version }) }
      : { message: said(DIALOG_WORDS.noLook), detail: said(DIALOG_WORDS.checkOnline) }
  await dialogs.ask({ kind: 'info', ...box, buttons: [said(DIALOG_WORDS.ok)], usual: 0, closed: 0 })
}

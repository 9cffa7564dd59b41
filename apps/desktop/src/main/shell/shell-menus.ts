/*
 * Makes the tray icon and fills the tray menu and the application menu from one updates item. The
 * item begins as the plain version, and each call of the returned setter rebuilds both menus
 * whole. A press that looks for an update opens a box only when none was found or the look did not
 * succeed.
 */
import type { LookAnswer } from '@vellora/records/core/update-offer.ts'
import type { Language } from '@vellora/records/core/words.ts'
import type { DesktopRuntime, Picture } from '../../runtime/runtime.ts'
import { DIALOG_WORDS, said } from '../window-calls/window-words.ts'
import { appMenuTemplate, menuInLanguage, trayMenuTemplate, type UpdateItem } from './menus.ts'

export type ShellMenusDeps = {
  readonly runtime: Pick<DesktopRuntime, 'addresses' | 'application' | 'dialogs' | 'shell'>
  readonly icon: Picture
  readonly language: Language
  readonly open: () => void
  readonly openSettings: () => void
}

/** What both menus say of updates. */
export type StatusItem = Omit<UpdateItem, 'look'> & { readonly look?: () => Promise<LookAnswer> }

/** Puts Vellora into the tray and, on macOS, into the menu bar. Returns a function that sets the updates item. */
export function showShellMenus({
  runtime,
  icon,
  language,
  open,
  openSettings,
}: ShellMenusDeps): (item: StatusItem) => void {
  const { addresses, application, shell } = runtime
  const { platform, version } = application
  // On macOS a click opens the menu.
  const press = platform === 'darwin' ? undefined : open
  const tray = shell.makeTray({ icon, tooltip: 'Vellora', press })

  function setStatusItem({ look, ...item }: StatusItem) {
    // `look` stays undefined when the item has none, and the menu bar then shows the plain label
    // instead of an entry that checks for updates.
    const update: UpdateItem = { ...item, look: look && (() => void checkForUpdate(runtime, look)) }
    const actions = {
      open,
      openSettings,
      // A failed opening is dropped here, because a menu press has nobody to hand the rejection
      // to.
      openAddress: (address: string) => void addresses.open(address).catch(() => {}),
      quit: application.quit,
    }
    // The template is built inside the callback, so that its labels are looked up while the
    // language is in force.
    tray.setMenu(menuInLanguage(language, () => trayMenuTemplate(platform, update, actions)))
    shell.setApplicationMenu(menuInLanguage(language, () => appMenuTemplate(platform, update, actions)))
  }

  // Both menus exist before anything is known of updates. With neither `restart` nor `look`, the
  // item cannot be pressed.
  setStatusItem({ label: `Version ${version}` })
  return setStatusItem
}

/** A found update needs no box: the menu item shows it. */
async function checkForUpdate(
  { application, dialogs }: Pick<DesktopRuntime, 'application' | 'dialogs'>,
  look: () => Promise<LookAnswer>,
) {
  const answer = await look()
  if (answer === 'found') return
  const box =
    answer === 'none'
      ? { message: said(DIALOG_WORDS.upToDate, { version: application.version }) }
      : { message: said(DIALOG_WORDS.noLook), detail: said(DIALOG_WORDS.checkOnline) }
  // The only button has index 0, so closing the box counts the same as pressing it.
  await dialogs.ask({ kind: 'info', ...box, buttons: [said(DIALOG_WORDS.ok)], usual: 0, closed: 0 })
}

import { type Language, spokenIn, t } from '@vellora/records/core/words.ts'
import { SITE_ADDRESS } from '@vellora/records/help/site.ts'
import type { MenuItem, OperatingSystem } from '../../runtime/runtime.ts'

/** What both menus say of updates: the version that runs, one on its way, or a restart into it. */
export type UpdateItem = {
  readonly label: string
  readonly restart?: () => void
  /** While no update is known. */
  readonly look?: () => void
}

const SEPARATOR: MenuItem = { separator: true }

const PRODUCT_SITE = `${SITE_ADDRESS}/`

/** The tray's menu in the language in force. */
export function trayMenuTemplate(
  platform: OperatingSystem,
  { label, restart }: UpdateItem,
  actions: { readonly open: () => void; readonly quit: () => void },
): readonly MenuItem[] {
  return [
    { label, enabled: restart !== undefined, press: restart },
    SEPARATOR,
    { label: t('Open Vellora'), press: actions.open },
    SEPARATOR,
    {
      label: t('Quit Vellora'),
      press: actions.quit,
      ...(platform === 'darwin' && { shortcut: 'Command+Q' }),
    },
  ]
}

/** The menu bar of macOS in the language in force. No other system has one. */
export function appMenuTemplate(
  platform: OperatingSystem,
  update: UpdateItem,
  actions: { readonly openSettings: () => void; readonly openAddress: (address: string) => void },
): readonly MenuItem[] | undefined {
  if (platform !== 'darwin') return undefined
  return [
    {
      label: 'Vellora',
      items: [
        { label: t('About Vellora'), role: 'about' },
        updateItem(update),
        SEPARATOR,
        { label: t('Settings'), shortcut: 'Command+,', press: actions.openSettings },
        SEPARATOR,
        { label: t('Hide Vellora'), role: 'hide' },
        { label: t('Hide others'), role: 'hide-others' },
        { label: t('Show all'), role: 'show-all' },
        SEPARATOR,
        { label: t('Quit Vellora'), role: 'quit' },
      ],
    },
    {
      label: t('Edit'),
      items: [
        { label: t('Undo'), role: 'undo' },
        { label: t('Redo', { sense: 'menu' }), role: 'redo' },
        SEPARATOR,
        { label: t('Cut'), role: 'cut' },
        { label: t('Copy'), role: 'copy' },
        { label: t('Paste'), role: 'paste' },
        { label: t('Select all'), role: 'select-all' },
      ],
    },
    {
      label: t('Window'),
      items: [
        { label: t('Minimise'), role: 'minimise' },
        { label: t('Zoom'), role: 'zoom' },
        { label: t('Close'), role: 'close' },
      ],
    },
    {
      label: t('Help'),
      role: 'help',
      items: [
        {
          label: `Open ${new URL(PRODUCT_SITE).hostname}`,
          press: () => actions.openAddress(PRODUCT_SITE),
        },
      ],
    },
  ]
}

/** Builds a template with its labels in a language. Those that carry a version stay English. */
export function menuInLanguage<Template>(language: Language, template: () => Template): Template {
  return spokenIn(language, template)
}

function updateItem({ label, restart, look }: UpdateItem): MenuItem {
  if (restart) return { label, press: restart }
  return look ? { label: t('Check for updates'), press: look } : { label, enabled: false }
}

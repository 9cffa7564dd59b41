import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { tokens } from '@vellora/design-system/tokens.ts'

const NAME = 'Vellora'

/** What each version of GTK calls the theme that it brings. */
const BUILT_IN = { 'gtk-3.0': 'Adwaita', 'gtk-4.0': 'Default' }

/** Where GTK looks for themes when nothing else is named. */
const SYSTEM_FOLDERS = '/usr/local/share:/usr/share'

const { light, dark } = tokens.color.canvas ?? { light: 'white', dark: 'black' }
const SHEETS = { light: { name: 'gtk.css', canvas: light }, dark: { name: 'gtk-dark.css', canvas: dark } }

/**
 * On Linux, a theme of GTK fills the browser's window before there is a page in it. This one does so in our colour.
 * Returns the environment that names it.
 */
export function gtkThemeIn(folder: string, look: 'light' | 'dark') {
  const { name, canvas } = SHEETS[look]
  for (const [version, builtIn] of Object.entries(BUILT_IN)) {
    const place = join(folder, 'themes', NAME, version)
    mkdirSync(place, { recursive: true })
    const sheet = `@import url("resource:///org/gtk/libgtk/theme/${builtIn}/${name}");
.background, .view { background-color: ${canvas}; }
`
    writeFileSync(join(place, 'gtk.css'), sheet)
  }
  return { GTK_THEME: NAME, XDG_DATA_DIRS: `${folder}:${process.env.XDG_DATA_DIRS || SYSTEM_FOLDERS}` }
}

import { tokens } from '@vellora/design-system/tokens.ts'
import type { Language } from '@vellora/records/core/words.ts'
import type { OperatingSystem, TitleBar } from '../../runtime/runtime.ts'

/** The page's own top bar, over which the system draws the window's buttons. */
const TITLE_BAR_HEIGHT = 55

const WINDOW_LANGUAGE = 'en-GB'

/** The browser's name for a language. */
export function windowLanguage(language: Language): string {
  return language === 'he' ? 'he' : WINDOW_LANGUAGE
}

export type IconFiles = {
  readonly tray: string
  /** A macOS template image, which the system tints itself. */
  readonly trayIsTemplate: boolean
  readonly windowAndPopUp?: string
}

/** The icons of the "resources" folder that a system shows. */
export function iconFiles(platform: OperatingSystem): IconFiles {
  return platform === 'darwin'
    ? { tray: 'iconTemplate.png', trayIsTemplate: true }
    : { tray: 'icon.ico', trayIsTemplate: false, windowAndPopUp: 'icon.ico' }
}

export function windowChrome(
  platform: OperatingSystem,
  isDark: boolean,
): { readonly background: string; readonly titleBar: TitleBar } {
  const theme = isDark ? 'dark' : 'light'
  const background = colour('canvas')[theme]
  return {
    background,
    titleBar:
      platform === 'darwin'
        ? 'plain'
        : { height: TITLE_BAR_HEIGHT, color: background, symbolColor: colour('ink')[theme] },
  }
}

function colour(name: string) {
  const token = tokens.color[name]
  if (!token) throw new Error(`design/system/tokens.json has no colour token "${name}"`)
  return token
}

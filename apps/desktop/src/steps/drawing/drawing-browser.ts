import { filmBrowserIfAny } from '../launch-film/find-film-browser.ts'
import { installedBrowser } from './video-code.ts'

/** The browser that pages are drawn in: the installer's, else one of this computer's. */
export function drawingBrowser(): string | undefined {
  return installedBrowser() ?? filmBrowserIfAny(process.env.VELLORA_CHROMIUM)
}

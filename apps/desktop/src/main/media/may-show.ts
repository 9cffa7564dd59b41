import { isTrialMadePage } from '@vellora/records/window/made-media.ts'
import { isAppPage } from '../window-calls/app-page.ts'

/** The main frame shows only the application's page, an inner frame only a test Post's drawing page. */
export function mayShow(
  { address, isMainFrame }: { readonly address: string; readonly isMainFrame: boolean },
  pageUrl: string,
): boolean {
  return isMainFrame ? isAppPage(address, pageUrl) : isTrialMadePage(address)
}

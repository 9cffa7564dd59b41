import type { Language } from '@vellora/records/core/words.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { LANGUAGE_ARGUMENT } from '../settings/channels.ts'
import { agentChatApi } from './agent.ts'
import { firstRunApi, guidesApi, pageChoiceApi } from './first-run.ts'
import { homeApi } from './home.ts'
import { libraryApi } from './library.ts'
import { menuApi } from './menu.ts'
import { notificationsApi } from './notifications.ts'
import { sessionApi } from './session.ts'
import { settingsApi } from './settings.ts'
import { macAccessApi, unsavedApi } from './unsaved.ts'
import { updatesApi } from './updates.ts'

/** The page's only way out of itself: one record, a family of operations for each area. */
export const api = (host: BridgeHost) => ({
  language: languageIn(host.pageArguments),
  platform: host.platform,
  session: sessionApi(host),
  home: homeApi(host),
  notifications: notificationsApi(host),
  library: libraryApi(host),
  menu: menuApi(host),
  updates: updatesApi(host),
  firstRun: firstRunApi(host),
  pageChoice: pageChoiceApi(host),
  guides: guidesApi(host),
  agentChat: agentChatApi(host),
  settings: settingsApi(host),
  macAccess: macAccessApi(host),
  unsaved: unsavedApi(host),
})

export type VelloraApi = Readonly<ReturnType<typeof api>>

declare global {
  interface Window {
    readonly vellora: VelloraApi
  }
}

function languageIn(pageArguments: readonly string[]): Language {
  return pageArguments.includes(`${LANGUAGE_ARGUMENT}he`) ? 'he' : 'en'
}

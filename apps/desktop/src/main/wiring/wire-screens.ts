import type { WarningLog } from '../../base/warnings.ts'
import type { JsonFile } from '../../files/json-file.ts'
import { createHomeKeeper } from '../../home/home-keeper.ts'
import { openLiveSocket } from '../../home/live-socket.ts'
import {
  createFirstRunKeeper,
  createGuidesKeeper,
  createPageChoiceKeeper,
} from '../../home/person-records.ts'
import { onlineMyPages } from '../../library/my-pages-source.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import type { SessionKeeper } from '../../session/session-keeper.ts'
import type { ComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import { serveAgentChat } from '../handlers/agent-chat.ts'
import { serveForgotPassword } from '../handlers/forgot-password.ts'
import { serveHome } from '../handlers/home.ts'
import { serveLibrary } from '../handlers/library.ts'
import { serveMacAccess } from '../handlers/mac-access.ts'
import { serveFirstRun, serveGuides, servePageChoice } from '../handlers/person-records.ts'
import { serveSession } from '../handlers/session.ts'
import { serveSettings } from '../handlers/settings.ts'
import type { AtQuit } from '../shell/quit-work.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import type { FromOnline } from './online-sources.ts'
import { wireBell } from './wire-bell.ts'

/** What the window's areas are made from. */
export type ScreenDeps = {
  readonly runtime: DesktopRuntime
  readonly link: WindowLink
  readonly session: SessionKeeper
  readonly computer: ComputerSettingsKeeper
  readonly onlineOrigin: string | undefined
  readonly fromOnline: FromOnline
  /** A file of the data folder. */
  readonly dataFile: (name: string) => JsonFile
  readonly logger: WarningLog
  readonly atQuit: AtQuit
  readonly restartForLanguage: () => void
  readonly openWindow: () => void
  /** The window stays unseen, and so does all else. */
  readonly unseen: boolean
}

/** Answers the window, area by area. */
export function wireScreens(deps: ScreenDeps): void {
  const { runtime, link, session, computer, fromOnline, dataFile, logger } = deps
  const { open: openAddress } = runtime.addresses
  const personRecord = (file: string) => ({ session, store: dataFile(file), logger })

  /** For what follows the signed-in person's Pages: Home and the bell. */
  const live = {
    baseUrl: deps.onlineOrigin,
    session,
    listen: openLiveSocket,
    fetch: runtime.network.fetch,
    logger,
  }
  const home = createHomeKeeper(live)
  deps.atQuit(home.stop)

  serveSession(link, session)
  serveHome(link, home)
  wireBell(deps, { ...live, onJoinedPage: home.refresh })
  serveForgotPassword(link, deps.onlineOrigin, openAddress)
  serveLibrary(link, fromOnline(onlineMyPages))
  serveSettings(link, { computer, onLanguageChanged: deps.restartForLanguage })
  serveMacAccess(link, runtime)
  servePageChoice(link, createPageChoiceKeeper(personRecord('page-choices.json')))
  serveGuides(link, createGuidesKeeper(personRecord('guides.json')))
  serveFirstRun(link, createFirstRunKeeper(personRecord('first-runs.json')))
  serveAgentChat(link, openAddress)
}

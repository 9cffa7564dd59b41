import { join } from 'node:path'
import { createBellSeenKeeper } from '../../home/person-records.ts'
import { NOTIFICATIONS_CHANNELS } from '../../notifications/channels.ts'
import {
  createNotificationsKeeper,
  type NotificationsKeeperDeps,
} from '../../notifications/notifications-keeper.ts'
import { createPopUpKeeper, type PopUp } from '../../notifications/pop-up-keeper.ts'
import { createPopUpPresses } from '../../notifications/pop-up-presses.ts'
import { serveNotifications } from '../handlers/notifications.ts'
import { systemPopUp } from '../shell/system-pop-up.ts'
import { iconFiles } from '../shell/window-chrome.ts'
import { windowsLanguage } from '../window-calls/window-words.ts'
import type { ScreenDeps } from './wire-screens.ts'

/** The bell in the window, and what it pops up on the desktop. */
export function wireBell(deps: ScreenDeps, live: NotificationsKeeperDeps): void {
  const { runtime, link, session, dataFile, logger, atQuit } = deps
  const bell = createNotificationsKeeper(live)
  const presses = createPopUpPresses(() => link.tellEveryWindow(NOTIFICATIONS_CHANNELS.popUpPressed, null))
  bell.onChange(({ phase }) => {
    // The next person has no use for it.
    if (phase === 'idle') presses.take()
  })
  const bellSeen = createBellSeenKeeper({ session, store: dataFile('bell-seen.json'), logger })
  serveNotifications(link, { bell, bellSeen, presses })

  const show = systemPopUp<PopUp>(runtime.notifications, popUpIcon(runtime), popUp => {
    presses.press(popUp)
    deps.openWindow()
  })
  const popUps = createPopUpKeeper({
    ...live,
    bell,
    show: deps.unseen ? () => {} : show,
    language: windowsLanguage,
  })
  atQuit(popUps.stop)
  atQuit(bell.stop)
}

function popUpIcon({ application, paths }: ScreenDeps['runtime']): string | undefined {
  const { windowAndPopUp } = iconFiles(application.platform)
  return windowAndPopUp && join(paths.folder('resources'), windowAndPopUp)
}

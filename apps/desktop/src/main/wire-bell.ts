import { join } from 'node:path'
import { createBellSeenKeeper } from '../home/person-records.ts'
import { NOTIFICATIONS_CHANNELS } from '../notifications/channels.ts'
import {
  createNotificationsKeeper,
  type NotificationsKeeperParts,
} from '../notifications/notifications-keeper.ts'
import { createPopUpKeeper, type PopUp } from '../notifications/pop-up-keeper.ts'
import { createPopUpPresses } from '../notifications/pop-up-presses.ts'
import { serveNotifications } from './handlers/notifications.ts'
import { systemPopUp } from './system-pop-up.ts'
import { iconFiles } from './window-chrome.ts'
import { windowsLanguage } from './window-words.ts'
import type { ScreenParts } from './wire-screens.ts'

/** The bell in the window, and what it pops up on the desktop. */
export function wireBell(parts: ScreenParts, live: NotificationsKeeperParts): void {
  const { runtime, link, session, dataFile, logger, atQuit } = parts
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
    parts.openWindow()
  })
  const popUps = createPopUpKeeper({
    ...live,
    bell,
    show: parts.unseen ? () => {} : show,
    language: windowsLanguage,
  })
  atQuit(popUps.stop)
  atQuit(bell.stop)
}

function popUpIcon({ application, paths }: ScreenParts['runtime']): string | undefined {
  const { windowAndPopUp } = iconFiles(application.platform)
  return windowAndPopUp && join(paths.folder('resources'), windowAndPopUp)
}

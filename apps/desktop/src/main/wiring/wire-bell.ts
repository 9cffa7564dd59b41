import { join } from 'node:path'
import { createBellSeenKeeper } from '../../home/person-records.ts'
import { createNotificationsKeeper } from '../../notifications/notifications-keeper.ts'
import { createPopUpKeeper, type PopUp } from '../../notifications/pop-up-keeper.ts'
import { createPopUpPresses } from '../../notifications/pop-up-presses.ts'
import { NOTIFICATIONS_CHANNELS } from '../../notifications/window-calls.ts'
import { serveNotifications } from '../handlers/notifications.ts'
import { systemPopUp } from '../shell/system-pop-up.ts'
import { iconFiles } from '../shell/window-chrome.ts'
import { windowsLanguage } from '../window-calls/window-words.ts'
import type { WiringContext } from './context.ts'

/** The bell in the window, and what it pops up on the desktop. */
export function wireBell(context: WiringContext): void {
  const { runtime, link, session, home, fetch, listen, dataFile, atQuit } = context
  const logger = context.log('session')
  const online = { baseUrl: context.onlineOrigin, session, fetch, logger }
  const bell = createNotificationsKeeper({ ...online, listen, onJoinedPage: home.refresh })
  const presses = createPopUpPresses(() => link.tellEveryWindow(NOTIFICATIONS_CHANNELS.popUpPressed, null))
  bell.onChange(({ phase }) => {
    if (phase === 'idle') presses.forget()
  })
  const bellSeen = createBellSeenKeeper({ session, store: dataFile('bell-seen.json'), logger })
  serveNotifications(link, { bell, bellSeen, presses })

  type Pressable = PopUp & { readonly press: () => void }
  const show = systemPopUp<Pressable>(runtime.notifications, popUpIcon(runtime), ({ press }) => {
    press()
    context.shell.openWindow()
  })
  const popUps = createPopUpKeeper({
    ...online,
    bell,
    show(popUp) {
      if (!context.unseen) show({ ...popUp, press: presses.of(popUp) })
    },
    language: windowsLanguage,
  })
  atQuit(popUps.stop)
  atQuit(bell.stop)
}

function popUpIcon({ application, paths }: WiringContext['runtime']): string | undefined {
  const { windowAndPopUp } = iconFiles(application.platform)
  return windowAndPopUp && join(paths.folder('resources'), windowAndPopUp)
}

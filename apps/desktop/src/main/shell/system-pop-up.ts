import type { NotificationCalls } from '../../runtime/runtime.ts'

type Shown = { readonly title: string; readonly body: string }

/** Returns a function that shows a desktop notification. Where those are unsupported, only the bell has the news. */
export function systemPopUp<PopUp extends Shown>(
  notifications: NotificationCalls,
  icon: string | undefined,
  onPress: (popUp: PopUp) => void,
): (popUp: PopUp) => void {
  return popUp => {
    if (!notifications.areSupported()) return
    const { title, body } = popUp
    notifications.show({ title, body, icon }, { press: () => onPress(popUp), gone: () => {} })
  }
}

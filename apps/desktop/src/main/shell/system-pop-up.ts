import type { NotificationCalls } from '../../runtime/runtime.ts'

type Shown = { readonly title: string; readonly body: string }

/** Makes what shows one pop-up on the desktop. Where there are none, the bell still holds what it would say. */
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

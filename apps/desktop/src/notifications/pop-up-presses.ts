import type { PopUp } from './pop-up-keeper.ts'
import type { PressedPopUp } from './window-calls.ts'

/** Keeps the pop-up pressed last until a window takes it, so that only one window opens what it is about. */
export type PopUpPresses = {
  /** Returns the press handler of a pop-up that is shown now. After the person's sign-out it does nothing. */
  readonly of: (popUp: PopUp) => () => void
  readonly take: () => PressedPopUp | null
  /** For the sign-out: the desktop may go on showing the person's pop-ups to the next one. */
  readonly forget: () => void
}

export function createPopUpPresses(onPress: () => void): PopUpPresses {
  let pressed: PressedPopUp | null = null
  let person = Symbol()
  return {
    of({ id, pageId, postId }) {
      const theirs = person
      return () => {
        if (theirs !== person) return
        pressed = { notificationId: id, pageId, postId }
        onPress()
      }
    },
    take() {
      const taken = pressed
      pressed = null
      return taken
    },
    forget() {
      pressed = null
      person = Symbol()
    },
  }
}

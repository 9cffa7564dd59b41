import type { PressedPopUp } from './channels.ts'
import type { PopUp } from './pop-up-keeper.ts'

/** Holds the pop-up pressed last until a window takes it, so that only one window opens what it is about. */
export type PopUpPresses = {
  /** Gives the press of a pop-up that is shown now. It does nothing once the person has gone. */
  readonly of: (popUp: PopUp) => () => void
  readonly take: () => PressedPopUp | null
  /** The person goes. The desktop may go on showing their pop-ups to the next one. */
  readonly forget: () => void
}

export function createPopUpPresses(told: () => void): PopUpPresses {
  let pressed: PressedPopUp | null = null
  let person = Symbol()
  return {
    of({ id, pageId, postId }) {
      const theirs = person
      return () => {
        if (theirs !== person) return
        pressed = { notificationId: id, pageId, postId }
        told()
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

import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import { tryCall } from '@vellora/records/core/window-call.ts'

export const SETTINGS_CHANNELS = {
  computer: tryCall<[], ComputerSettings>('settings:computer'),
  /** A new language takes effect by a restart, a moment after the answer. */
  changeComputer: tryCall<[change: Partial<ComputerSettings>], ComputerSettings>('settings:change-computer'),
}

/** With a language behind it, the page argument that tells the window which language it speaks. */
export const LANGUAGE_ARGUMENT = '--vellora-language='

export const USER_PHOTO_CHANNELS = {
  /** Answers the photo as a `data:` address. */
  read: tryCall<[userId: string, photoId: string], string>('user-photo:read'),
  /** Answers the new photo's id. */
  set: tryCall<[png: Uint8Array | ArrayBuffer], string>('user-photo:set'),
  remove: tryCall<[], null>('user-photo:remove'),
}

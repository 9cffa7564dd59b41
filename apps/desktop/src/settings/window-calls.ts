import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import type { ClipPipeline, HandoffChange, HandoffView } from '@vellora/records/footage/clip/handoff.ts'
import type { NotificationChoice } from '@vellora/records/notifications/notification-choices.ts'
import type { PhoneCode } from '@vellora/records/people/phone.ts'
import type { PasswordChange } from '@vellora/records/people/profile.ts'
import { call, callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { SettingsSource } from './settings-source.ts'

type OwnAnswers = 'chooseNotification' | 'changePassword' | 'newPhoneCode' | 'removePhone' | 'signOutComputer'

/** The calls of the Settings screen. */
export const SETTINGS_CHANNELS = {
  ...callsTo<Omit<SettingsSource, OwnAnswers>>({
    notificationChoices: 'settings:notification-choices',
    changeDisplayName: 'settings:change-display-name',
    changeUsername: 'settings:change-username',
    changeEmail: 'settings:change-email',
    sendConfirmationAgain: 'settings:send-confirmation-again',
    phones: 'settings:phones',
    otherComputers: 'settings:other-computers',
  }),
  chooseNotification: tryCall<
    [event: string, choice: Omit<NotificationChoice, 'event'>],
    { readonly event: string }
  >('settings:choose-notification'),
  changePassword: tryCall<[change: PasswordChange], { readonly changed: true }>('settings:change-password'),
  /** The person's earlier code stops working. */
  phoneCode: tryCall<[], PhoneCode>('settings:phone-code'),
  removePhone: tryCall<[id: string], { readonly removed: true }>('settings:remove-phone'),
  signOutComputer: tryCall<[id: string], { readonly signedOut: true }>('settings:sign-out-computer'),
  computer: tryCall<[], ComputerSettings>('settings:computer'),
  /** A new language takes effect by a restart, a moment after the answer. */
  changeComputer: tryCall<[change: Partial<ComputerSettings>], ComputerSettings>('settings:change-computer'),
  /** Where this Computer's settings were set aside, if they were damaged; answered once. */
  takeDamaged: call<[], string | undefined>('settings:take-damaged'),
  /** Where there is none, closing the window ends Vellora. */
  hasTray: tryCall<[], boolean>('settings:has-tray'),
}

/** The Settings screen's calls about Clips from Snipwell. */
export const HANDOFF_CHANNELS = {
  handoff: tryCall<[], HandoffView>('settings:handoff'),
  handoffChoices: tryCall<[], readonly ClipPipeline[]>('settings:handoff-choices'),
  /** Answers null when the picker was closed. */
  chooseHandoffFolder: tryCall<[startAt?: string], { readonly folder: string | null }>(
    'settings:choose-handoff-folder',
  ),
  /** Null stops taking Clips. */
  changeHandoff: tryCall<[change: HandoffChange | null], HandoffView>('settings:change-handoff'),
}

/** The page argument that sets the window's language, which stands right behind it. */
export const LANGUAGE_ARGUMENT = '--vellora-language='

/** The window's calls about people's photos. */
export const USER_PHOTO_CHANNELS = {
  /** Answers the photo as a `data:` address. */
  read: tryCall<[userId: string, photoId: string], string>('user-photo:read'),
  /** Answers the new photo's id. */
  set: tryCall<[png: Uint8Array | ArrayBuffer], string>('user-photo:set'),
  remove: tryCall<[], null>('user-photo:remove'),
}

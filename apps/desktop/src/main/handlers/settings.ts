import { checkComputerSettingsChange } from '@vellora/records/accounts/computer-settings.ts'
import {
  notificationChoice,
  notificationChoiceRefusalText,
} from '@vellora/records/notifications/notification-choices.ts'
import {
  checkDisplayNameChange,
  checkEmailChange,
  checkPasswordChange,
  checkUsernameChange,
  profileProblemText,
  type SavedProfile,
} from '@vellora/records/people/profile.ts'
import { siteHere } from '../../session/online-address.ts'
import type { ComputerSettingsKeeper } from '../../settings/computer-settings-keeper.ts'
import type { SettingsSource } from '../../settings/settings-source.ts'
import { SETTINGS_CHANNELS } from '../../settings/window-calls.ts'
import { argument, checked, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answering, answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const PHONE_ID_MAX = 100

const eventOf = argument(value => typeof value === 'string', 'That is not a kind of Notification.')
const phoneIdOf = argument(isDeviceId, 'That is not one of your phones.')
const computerIdOf = argument(isDeviceId, 'That is not one of your computers.')

export type SettingsDeps = {
  readonly source: SettingsSource | undefined
  readonly onlineOrigin: string | undefined
  readonly onPhoneAddress: ((address: string) => void) | undefined
  readonly hasTray: () => boolean
  /** Has the session read again, so that the new profile shows everywhere. */
  readonly onProfileChanged: () => Promise<unknown>
  readonly computer: Pick<ComputerSettingsKeeper, 'read' | 'change' | 'takeDamaged'>
  /** Called once another language has been saved. */
  readonly onLanguageChanged: () => void
}

export function serveSettings(link: WindowLink, deps: SettingsDeps): void {
  link.handleWindowCalls(settingsHandlers(deps))
}

export function settingsHandlers({
  source,
  computer,
  onProfileChanged,
  onLanguageChanged,
  onlineOrigin,
  onPhoneAddress,
  hasTray,
}: SettingsDeps): WindowHandlers {
  const online = answeringFrom(source)

  async function announced(saving: Promise<SavedProfile>): Promise<SavedProfile> {
    const saved = await saving
    onProfileChanged().catch(() => {})
    return saved
  }

  return handlersOf(SETTINGS_CHANNELS, {
    ...passingOnTo(source)({
      notificationChoices: ['read your Notification settings'],
      phones: ['read your phones'],
      otherComputers: ['read your computers'],
    }),
    chooseNotification: online('save your Notification settings', async (account, kind, asked) => {
      const check = notificationChoice(eventOf(kind), asked)
      const { event, ...choice } = check.ok ? check.value : refuse(notificationChoiceRefusalText(check.rule))
      await account.chooseNotification(event, choice)
      return { event }
    }),
    changeDisplayName: online('save your name', (account, typed) =>
      announced(
        account.changeDisplayName(checked(checkDisplayNameChange(typed), profileProblemText).displayName),
      ),
    ),
    changeUsername: online('save your username', (account, typed) =>
      announced(account.changeUsername(checked(checkUsernameChange(typed), profileProblemText).username)),
    ),
    changeEmail: online('change your email', (account, typed) =>
      announced(account.changeEmail(checked(checkEmailChange(typed), profileProblemText))),
    ),
    sendConfirmationAgain: online('send the link again', account =>
      announced(account.sendConfirmationAgain()),
    ),
    changePassword: online('change your password', async (account, typed) => {
      await account.changePassword(checked(checkPasswordChange(typed), profileProblemText))
      return { changed: true } as const
    }),
    computer: answering("read this computer's settings", computer.read),
    changeComputer: answering("save this computer's settings", async asked => {
      const change = checked(checkComputerSettingsChange(asked), 'That is not a setting of this computer.')
      const before = await computer.read()
      const settings = await computer.change(change)
      if (settings.language !== before.language) onLanguageChanged()
      return settings
    }),
    takeDamaged: async () => computer.takeDamaged(),
    hasTray: answering('look for a tray', async () => hasTray()),
    phoneCode: online('make a code for your phone', async account => {
      const code = await account.newPhoneCode()
      onPhoneAddress?.(code.address)
      return { ...code, address: siteHere(code.address, onlineOrigin) }
    }),
    removePhone: online('remove your phone', async (account, id) => {
      await account.removePhone(phoneIdOf(id))
      return { removed: true } as const
    }),
    signOutComputer: online('sign out your computer', async (account, id) => {
      await account.signOutComputer(computerIdOf(id))
      return { signedOut: true } as const
    }),
  })
}

function isDeviceId(value: unknown): value is string {
  return typeof value === 'string' && value !== '' && value.length <= PHONE_ID_MAX
}

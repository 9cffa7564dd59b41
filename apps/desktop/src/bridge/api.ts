import type { Language } from '@vellora/records/core/words.ts'
import { AGENT_CHANGES_CHANNELS } from '../agent-changes/window-calls.ts'
import { AGENT_CHAT_CHANNELS } from '../agent-chat/window-calls.ts'
import { AI_ACCOUNT_CHANNELS } from '../ai-accounts/window-calls.ts'
import { AUTOPILOT_CHANNELS } from '../autopilot/window-calls.ts'
import {
  BUILD_CHANGE_CHANNELS,
  BUILD_CHANNELS,
  BUILD_RESULT_CHANNELS,
  BUILD_TAKES_CHANNELS,
} from '../build/window-calls.ts'
import { CALENDAR_CHANNELS } from '../calendar/window-calls.ts'
import { COMPUTERS_CHANNELS } from '../computers/window-calls.ts'
import { COST_OK_CHANNELS } from '../cost-ok/window-calls.ts'
import { DEMO_SIGN_IN_CHANNELS } from '../demo-sign-in/window-calls.ts'
import {
  FIRST_RUN_CHANNELS,
  GUIDES_CHANNELS,
  HOME_CHANNELS,
  PAGE_CHOICE_CHANNELS,
  TIPS_CHANNELS,
  TYPED_WORDS_CHANNELS,
} from '../home/window-calls.ts'
import { ASSET_ACTIONS_CHANNELS } from '../library/window-calls.ts'
import { MAC_ACCESS_CHANNELS } from '../main/window-calls.ts'
import {
  MAKING_CHANNELS,
  MAKING_PROGRESS_CHANNELS,
  POST_MAKING_CHANNELS,
  STAND_IN_CHANNELS,
  STEP_TIMES_CHANNELS,
} from '../making/window-calls.ts'
import { MANUAL_MAKING_CHANNELS } from '../manual-making/window-calls.ts'
import { MEMBERS_CHANNELS, OPERATOR_INVITATIONS_CHANNELS } from '../members/window-calls.ts'
import {
  CHANNELS_SCREEN_CHANNELS,
  PAGE_LOGO_CHANNELS,
  PAGE_SETTINGS_CHANNELS,
} from '../page-settings/window-calls.ts'
import {
  CHANNEL_PICKER_CHANNELS,
  LESSONS_CHANNELS,
  PIPELINE_SETTINGS_CHANNELS,
  PIPELINES_CHANNELS,
  RULES_LOOK_CHANNELS,
  TEXT_STYLE_CHANNELS,
} from '../pipelines/window-calls.ts'
import { POST_DOWNLOAD_CHANNELS } from '../post-media/window-calls.ts'
import { POST_SHEET_CHANNELS } from '../post-sheet/window-calls.ts'
import { RECIPE_START_CHANNELS } from '../recipe-start/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { FORGOT_PASSWORD_CHANNEL, SESSION_CHANNELS } from '../session/window-calls.ts'
import {
  HANDOFF_CHANNELS,
  LANGUAGE_ARGUMENT,
  SETTINGS_CHANNELS,
  USER_PHOTO_CHANNELS,
} from '../settings/window-calls.ts'
import { STATS_EXPORT_CHANNELS } from '../stats-export/window-calls.ts'
import { TOOL_ACCOUNT_CHANNELS } from '../tool-accounts/window-calls.ts'
import { addonsApi } from './addons.ts'
import { family } from './frame.ts'
import { libraryApi, libraryFilingApi } from './library.ts'
import { menuApi } from './menu.ts'
import { notificationsApi } from './notifications.ts'
import { statsApi } from './stats.ts'
import { unsavedApi } from './unsaved.ts'
import { updatesApi } from './updates.ts'

/** The page's only way to the main process. A family has a module of its own only when it has rules of its own. */
export const api = (host: BridgeHost) => ({
  language: languageIn(host.pageArguments),
  platform: host.platform,
  session: family(
    host,
    { ...SESSION_CHANNELS, forgotPassword: FORGOT_PASSWORD_CHANNEL },
    { onChange: SESSION_CHANNELS.changed },
  ),
  home: family(host, HOME_CHANNELS, { onChange: HOME_CHANNELS.changed }),
  notifications: notificationsApi(host),
  library: libraryApi(host),
  assets: family(host, ASSET_ACTIONS_CHANNELS),
  postDownload: family(host, POST_DOWNLOAD_CHANNELS, { onProgress: POST_DOWNLOAD_CHANNELS.progress }),
  libraryFiling: libraryFilingApi(host),
  menu: menuApi(host),
  updates: updatesApi(host),
  firstRun: family(host, FIRST_RUN_CHANNELS),
  pageChoice: family(host, PAGE_CHOICE_CHANNELS),
  guides: family(host, GUIDES_CHANNELS),
  tips: family(host, TIPS_CHANNELS),
  typedWords: family(host, TYPED_WORDS_CHANNELS),
  agentChat: family(host, AGENT_CHAT_CHANNELS, {
    onChange: AGENT_CHAT_CHANNELS.changed,
    onOpenScreen: AGENT_CHAT_CHANNELS.openScreen,
  }),
  agentChanges: family(host, AGENT_CHANGES_CHANNELS, { onChange: AGENT_CHANGES_CHANNELS.changed }),
  builds: family(host, BUILD_CHANNELS, { onChange: BUILD_CHANNELS.changed }),
  buildResult: family(host, BUILD_RESULT_CHANNELS, { onEnded: BUILD_RESULT_CHANNELS.ended }),
  buildTakes: family(host, BUILD_TAKES_CHANNELS, { onChange: BUILD_TAKES_CHANNELS.changed }),
  buildChange: family(host, BUILD_CHANGE_CHANNELS),
  aiAccounts: family(host, AI_ACCOUNT_CHANNELS, { onChange: AI_ACCOUNT_CHANNELS.changed }),
  toolAccounts: family(host, TOOL_ACCOUNT_CHANNELS, { onChange: TOOL_ACCOUNT_CHANNELS.changed }),
  computers: family(host, COMPUTERS_CHANNELS),
  addons: addonsApi(host),
  settings: family(host, { ...SETTINGS_CHANNELS, ...HANDOFF_CHANNELS }),
  pipelines: family(host, PIPELINES_CHANNELS),
  recipeStart: family(host, RECIPE_START_CHANNELS),
  pipelineSettings: family(host, PIPELINE_SETTINGS_CHANNELS),
  channelPicker: family(host, CHANNEL_PICKER_CHANNELS),
  rulesLook: family(host, RULES_LOOK_CHANNELS),
  textStyle: family(host, TEXT_STYLE_CHANNELS),
  lessons: family(host, LESSONS_CHANNELS),
  postSheet: family(host, POST_SHEET_CHANNELS),
  calendar: family(host, CALENDAR_CHANNELS, { onChanged: CALENDAR_CHANNELS.changed }),
  stats: statsApi(host),
  statsExport: family(host, STATS_EXPORT_CHANNELS),
  members: family(host, MEMBERS_CHANNELS),
  operatorInvitations: family(host, OPERATOR_INVITATIONS_CHANNELS),
  channelsScreen: family(host, CHANNELS_SCREEN_CHANNELS),
  demoSignIn: family(host, DEMO_SIGN_IN_CHANNELS),
  pageSettings: family(host, PAGE_SETTINGS_CHANNELS),
  pageLogo: family(host, PAGE_LOGO_CHANNELS),
  userPhoto: family(host, USER_PHOTO_CHANNELS),
  autopilot: family(host, AUTOPILOT_CHANNELS, { onAsksChange: AUTOPILOT_CHANNELS.asksChanged }),
  costOk: family(host, COST_OK_CHANNELS),
  standIn: family(host, STAND_IN_CHANNELS),
  making: family(host, MAKING_CHANNELS),
  manualMaking: family(host, MANUAL_MAKING_CHANNELS, { onChange: MANUAL_MAKING_CHANNELS.changed }),
  makingProgress: family(host, MAKING_PROGRESS_CHANNELS, { onChange: MAKING_PROGRESS_CHANNELS.changed }),
  postMaking: family(host, POST_MAKING_CHANNELS),
  stepTimes: family(host, STEP_TIMES_CHANNELS),
  macAccess: family(host, MAC_ACCESS_CHANNELS),
  unsaved: unsavedApi(host),
})

export type VelloraApi = Readonly<ReturnType<typeof api>>

declare global {
  interface Window {
    readonly vellora: VelloraApi
  }
}

function languageIn(pageArguments: readonly string[]): Language {
  return pageArguments.includes(`${LANGUAGE_ARGUMENT}he`) ? 'he' : 'en'
}

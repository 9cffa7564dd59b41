import type { WordTable } from '@vellora/records/core/words.ts'
import { ADDON_CATALOGUE_WORDS } from './addon-catalogue.ts'
import { ADDON_INSTALLER_WORDS } from './addon-installer.ts'
import { ADDONS_PAGE_WORDS } from './addons.ts'
import { AGENT_CHAT_REFUSAL_WORDS } from './agent-chat-refusals.ts'
import { AGENT_PANEL_WORDS } from './agent-panel.ts'
import { BELL_PANEL_WORDS } from './bell.ts'
import { BUILD_SCREEN_WORDS } from './build.ts'
import { BUILDER_TAB_WORDS } from './builder-tabs.ts'
import { CALENDAR_SCREEN_WORDS } from './calendar.ts'
import { CHANGE_CARD_WORDS } from './change-cards.ts'
import { CHANNELS_WORDS } from './channels.ts'
import { CLIPS_AND_PHONE_WORDS } from './clips-and-phone.ts'
import { COST_OK_REFUSAL_WORDS } from './cost-ok-refusals.ts'
import { DEMO_SIGN_IN_WORDS } from './demo-sign-in.ts'
import { FIRST_RUN_WORDS } from './first-run.ts'
import { GUIDE_WORDS } from './guides.ts'
import { HOME_SCREEN_WORDS } from './home.ts'
import { LIBRARY_SCREEN_WORDS } from './library.ts'
import { LIBRARY_REFUSAL_WORDS } from './library-refusals.ts'
import { MAKING_PROGRESS_WORDS } from './making-progress.ts'
import { MANUAL_MAKING_REFUSAL_WORDS, MANUAL_MAKING_WORDS } from './manual-making.ts'
import { MEMBERS_WORDS } from './members.ts'
import { PAGE_SETTINGS_WORDS } from './page-settings.ts'
import { PIPELINES_SCREEN_WORDS } from './pipelines.ts'
import { POST_FONT_WORDS } from './post-fonts.ts'
import { POST_SHEET_SCREEN_WORDS } from './post-sheet.ts'
import { POST_SHEET_REFUSAL_WORDS } from './post-sheet-refusals.ts'
import { POST_SHEET_SECTION_WORDS } from './post-sheet-sections.ts'
import { RECIPE_TAB_WORDS } from './recipe-tab.ts'
import { SECTION_WORDS } from './sections.ts'
import { SETTINGS_SCREEN_WORDS } from './settings.ts'
import { SHARED_PIECE_WORDS } from './shared-pieces.ts'
import { STATS_WORDS } from './stats.ts'
import { TOOL_ACCOUNT_WORDS } from './tool-accounts.ts'
import { VIEWER_WORDS } from './viewer.ts'

/** The words of the signed-in screens, one table for each. */
export const SCREEN_WORDS: WordTable = {
  ...ADDONS_PAGE_WORDS,
  ...ADDON_INSTALLER_WORDS,
  ...ADDON_CATALOGUE_WORDS,
  ...PIPELINES_SCREEN_WORDS,
  ...STATS_WORDS,
  ...TOOL_ACCOUNT_WORDS,
  ...RECIPE_TAB_WORDS,
  ...GUIDE_WORDS,
  ...HOME_SCREEN_WORDS,
  ...BELL_PANEL_WORDS,
  ...VIEWER_WORDS,
  ...SECTION_WORDS,
  ...SHARED_PIECE_WORDS,
  ...SETTINGS_SCREEN_WORDS,
  ...DEMO_SIGN_IN_WORDS,
  ...PAGE_SETTINGS_WORDS,
  ...MANUAL_MAKING_REFUSAL_WORDS,
  ...MANUAL_MAKING_WORDS,
  ...MEMBERS_WORDS,
  ...BUILDER_TAB_WORDS,
  ...BUILD_SCREEN_WORDS,
  ...POST_FONT_WORDS,
  ...MAKING_PROGRESS_WORDS,
  ...LIBRARY_SCREEN_WORDS,
  ...LIBRARY_REFUSAL_WORDS,
  ...CALENDAR_SCREEN_WORDS,
  ...CHANGE_CARD_WORDS,
  ...CHANNELS_WORDS,
  ...CLIPS_AND_PHONE_WORDS,
  ...FIRST_RUN_WORDS,
  ...COST_OK_REFUSAL_WORDS,
  ...AGENT_CHAT_REFUSAL_WORDS,
  ...AGENT_PANEL_WORDS,
  ...POST_SHEET_REFUSAL_WORDS,
  ...POST_SHEET_SCREEN_WORDS,
  ...POST_SHEET_SECTION_WORDS,
}

import type { WordTable } from '@vellora/records/core/words.ts'
import { HEBREW_ADDON_CATALOGUE } from './addon-catalogue.ts'
import { HEBREW_ADDON_INSTALLER } from './addon-installer.ts'
import { HEBREW_ADDONS } from './addons.ts'
import { HEBREW_AGENT_CHANGES } from './agent-changes.ts'
import { HEBREW_AGENT_CHAT } from './agent-chat.ts'
import { HEBREW_AI_ACCOUNTS } from './ai-accounts.ts'
import { HEBREW_AI_STEP_FAILURES } from './ai-step-failures.ts'
import { HEBREW_BLUEPRINT } from './blueprint.ts'
import { HEBREW_BUILDER_TABS } from './builder-tabs.ts'
import { HEBREW_BUILDS } from './builds.ts'
import { HEBREW_CALENDAR } from './calendar.ts'
import { HEBREW_CHANNELS } from './channels.ts'
import { HEBREW_CHECK_STEPS } from './check-steps.ts'
import { HEBREW_CHECKS } from './checks.ts'
import { HEBREW_CLIPS } from './clips.ts'
import { HEBREW_COMPOSITIONS } from './compositions.ts'
import { HEBREW_COMPUTERS } from './computers.ts'
import { HEBREW_COSTS } from './costs.ts'
import { HEBREW_EMAILS } from './emails.ts'
import { HEBREW_FIRST_RUN } from './first-run.ts'
import { HEBREW_FOOTAGE } from './footage.ts'
import { HEBREW_FRAME } from './frame.ts'
import { HEBREW_GUIDES } from './guides.ts'
import { HEBREW_HOME } from './home.ts'
import { HEBREW_LAUNCH_FILM } from './launch-film.ts'
import { HEBREW_LIBRARY } from './library.ts'
import { HEBREW_LIBRARY_REFUSALS } from './library-refusals.ts'
import { HEBREW_MAIN } from './main.ts'
import { HEBREW_MAKING } from './making.ts'
import { HEBREW_MAKING_PROGRESS } from './making-progress.ts'
import { HEBREW_MAKING_WORK } from './making-work.ts'
import { HEBREW_MANUAL_MAKING } from './manual-making.ts'
import { HEBREW_MEDIA_FAILURES } from './media-failures.ts'
import { HEBREW_MEMBERS } from './members.ts'
import { HEBREW_NOTIFICATIONS } from './notifications.ts'
import { HEBREW_NUMBERS } from './numbers.ts'
import { HEBREW_PAGES } from './pages.ts'
import { HEBREW_PAID_STEPS } from './paid-steps.ts'
import { HEBREW_PHONE } from './phone.ts'
import { HEBREW_PHOTOS } from './photos.ts'
import { HEBREW_PIPELINE_OVERVIEW } from './pipeline-overview.ts'
import { HEBREW_PIPELINES } from './pipelines.ts'
import { HEBREW_PLANNING } from './planning.ts'
import { HEBREW_POST_FONTS } from './post-fonts.ts'
import { HEBREW_POST_REFUSALS } from './post-refusals.ts'
import { HEBREW_POST_SHEET } from './post-sheet.ts'
import { HEBREW_POSTS } from './posts.ts'
import { HEBREW_RECIPE_CHART } from './recipe-chart.ts'
import { HEBREW_RECIPE_STEPS } from './recipe-steps.ts'
import { HEBREW_RECIPE_TAB } from './recipe-tab.ts'
import { HEBREW_RECIPES } from './recipes.ts'
import { HEBREW_REFERENCE_VIDEO } from './reference-video.ts'
import { HEBREW_SETTINGS } from './settings.ts'
import { HEBREW_SIGN_IN } from './sign-in.ts'
import { HEBREW_STATS } from './stats.ts'
import { HEBREW_STEP_FAILURES } from './step-failures.ts'
import { HEBREW_STEP_NOTES } from './step-notes.ts'
import { HEBREW_STEPS } from './steps.ts'
import { HEBREW_TALKING } from './talking.ts'
import { HEBREW_TIMINGS } from './timings.ts'
import { HEBREW_TOOL_ACCOUNTS } from './tool-accounts.ts'
import { HEBREW_VIEWER } from './viewer.ts'

/** A table for each subject. `script/missing-hebrew` names a text that stands in two of them. */
export const HEBREW_TABLES: readonly WordTable[] = [
  HEBREW_ADDON_CATALOGUE,
  HEBREW_ADDON_INSTALLER,
  HEBREW_ADDONS,
  HEBREW_AGENT_CHANGES,
  HEBREW_AGENT_CHAT,
  HEBREW_AI_ACCOUNTS,
  HEBREW_BLUEPRINT,
  HEBREW_BUILDER_TABS,
  HEBREW_BUILDS,
  HEBREW_CALENDAR,
  HEBREW_CHANNELS,
  HEBREW_CHECK_STEPS,
  HEBREW_CHECKS,
  HEBREW_CLIPS,
  HEBREW_COMPOSITIONS,
  HEBREW_COMPUTERS,
  HEBREW_COSTS,
  HEBREW_EMAILS,
  HEBREW_FIRST_RUN,
  HEBREW_FOOTAGE,
  HEBREW_FRAME,
  HEBREW_GUIDES,
  HEBREW_HOME,
  HEBREW_LAUNCH_FILM,
  HEBREW_LIBRARY,
  HEBREW_LIBRARY_REFUSALS,
  HEBREW_MAIN,
  HEBREW_MAKING,
  HEBREW_MAKING_PROGRESS,
  HEBREW_MANUAL_MAKING,
  HEBREW_MEMBERS,
  HEBREW_NOTIFICATIONS,
  HEBREW_NUMBERS,
  HEBREW_PAGES,
  HEBREW_PAID_STEPS,
  HEBREW_PHONE,
  HEBREW_PHOTOS,
  HEBREW_PIPELINE_OVERVIEW,
  HEBREW_PIPELINES,
  HEBREW_PLANNING,
  HEBREW_POST_FONTS,
  HEBREW_POST_REFUSALS,
  HEBREW_POST_SHEET,
  HEBREW_POSTS,
  HEBREW_RECIPE_CHART,
  HEBREW_RECIPE_STEPS,
  HEBREW_RECIPE_TAB,
  HEBREW_RECIPES,
  HEBREW_REFERENCE_VIDEO,
  HEBREW_SETTINGS,
  HEBREW_SIGN_IN,
  HEBREW_STATS,
  HEBREW_STEP_FAILURES,
  HEBREW_STEP_NOTES,
  HEBREW_STEPS,
  HEBREW_TALKING,
  HEBREW_TIMINGS,
  HEBREW_TOOL_ACCOUNTS,
  HEBREW_MAKING_WORK,
  HEBREW_MEDIA_FAILURES,
  HEBREW_VIEWER,
  HEBREW_AI_STEP_FAILURES,
]

/** Every Hebrew text. */
export const HEBREW: WordTable = Object.fromEntries(HEBREW_TABLES.flatMap(table => Object.entries(table)))

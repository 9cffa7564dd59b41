import { POST_STATS_DAYS } from '@vellora/records/agent/tools/agent-page-reads.ts'
import type { ReadRun } from '@vellora/records/agent/tools/agent-tool-calls.ts'
import { daysWindow } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, recordsIn } from '@vellora/records/core/parsed.ts'
import type { AnyCall, Call } from '@vellora/records/window/window-call.ts'
import { ADDON_INSTALLS_CHANNELS, ADDONS_CHANNELS } from '../../addons/window-calls.ts'
import { AGENT_CHANGES_CHANNELS } from '../../agent-changes/window-calls.ts'
import type { ReadCall } from '../../agent-tools/reads.ts'
import { AI_ACCOUNT_CHANNELS } from '../../ai-accounts/window-calls.ts'
import { AUTOPILOT_CHANNELS } from '../../autopilot/window-calls.ts'
import { BUILD_CHANNELS } from '../../build/window-calls.ts'
import { CALENDAR_CHANNELS } from '../../calendar/window-calls.ts'
import { COMPUTERS_CHANNELS } from '../../computers/window-calls.ts'
import { HOME_CHANNELS } from '../../home/window-calls.ts'
import { LIBRARY_CHANNELS } from '../../library/window-calls.ts'
import { MAKING_PROGRESS_CHANNELS } from '../../making/window-calls.ts'
import { MANUAL_MAKING_CHANNELS } from '../../manual-making/window-calls.ts'
import { MEMBERS_CHANNELS } from '../../members/window-calls.ts'
import { NOTIFICATIONS_CHANNELS } from '../../notifications/window-calls.ts'
import { CHANNELS_SCREEN_CHANNELS, PAGE_SETTINGS_CHANNELS } from '../../page-settings/window-calls.ts'
import {
  LESSONS_CHANNELS,
  PIPELINE_SETTINGS_CHANNELS,
  PIPELINES_CHANNELS,
} from '../../pipelines/window-calls.ts'
import { POST_SHEET_CHANNELS } from '../../post-sheet/window-calls.ts'
import { SESSION_CHANNELS } from '../../session/window-calls.ts'
import { HANDOFF_CHANNELS, SETTINGS_CHANNELS } from '../../settings/window-calls.ts'
import { STATS_CHANNELS } from '../../stats/window-calls.ts'
import { TOOL_ACCOUNT_CHANNELS } from '../../tool-accounts/window-calls.ts'
import { UPDATES_CHANNELS } from '../window-calls.ts'

const ofPage = ({ page }: ReadRun) => [page?.id] as const
const ofPipeline = ({ page, pipeline }: ReadRun) => [page?.id, pipeline] as const
const ofPost = ({ page, post }: ReadRun) => [page?.id, post] as const
const ofPeriod = ({ page, days }: ReadRun) => [page?.id, days, 'all', null, 'all'] as const
const ofPostStats = (run: ReadRun) => ofPeriod({ ...run, days: POST_STATS_DAYS })
const ofSpan = ({ from, until }: ReadRun) => {
  const span = from && until ? daysWindow(from, until) : undefined
  return [span?.from, span?.until] as const
}
const ofPictures: ReadCall['args'] = ({ page, post }, { 'postSheet.read': sheet }) => {
  const newest = recordsIn(fieldsOf(fieldsOf(sheet).value).versions).at(-1)
  return newest?.pictureCount ? [page?.id, post, newest.number] : undefined
}

/** The call refuses what the agent left out. */
type Given<Args extends readonly unknown[]> = { readonly [Place in keyof Args]: Args[Place] | undefined }

function asks(key: string, channel: Call<[], unknown>): ReadCall
function asks<Args extends readonly unknown[]>(
  key: string,
  channel: Call<Args, unknown>,
  args: (run: ReadRun) => Given<Args>,
): ReadCall
function asks(key: string, channel: AnyCall, args: ReadCall['args'] = () => []): ReadCall {
  return { key, channel, args }
}

/** The window calls of each read that the agent may make, in order. */
export const READ_RUNS: ReadonlyMap<string, readonly ReadCall[]> = new Map(
  Object.entries({
    list_pages: [asks('library.pages', LIBRARY_CHANNELS.pages)],
    read_library: [asks('library.view', LIBRARY_CHANNELS.view, ofPage)],
    read_calendar: [asks('calendar.read', CALENDAR_CHANNELS.read, ofSpan)],
    read_stats: [
      asks('stats.headline', STATS_CHANNELS.headline, ofPeriod),
      asks('stats.posts', STATS_CHANNELS.posts, ofPeriod),
    ],
    read_pipelines: [asks('pipelines.list', PIPELINES_CHANNELS.list, ofPage)],
    read_ideas: [asks('pipelines.ideas', PIPELINES_CHANNELS.ideas, ofPipeline)],
    read_pipeline_settings: [asks('pipelineSettings.read', PIPELINE_SETTINGS_CHANNELS.read, ofPipeline)],
    read_recipe: [
      asks('pipelines.recipe', PIPELINES_CHANNELS.recipe, ofPipeline),
      asks('lessons.read', LESSONS_CHANNELS.read, ofPipeline),
    ],
    read_channels: [asks('channelsScreen.read', CHANNELS_SCREEN_CHANNELS.read, ofPage)],
    read_page: [asks('pageSettings.read', PAGE_SETTINGS_CHANNELS.read, ofPage)],
    read_members: [asks('members.read', MEMBERS_CHANNELS.read, ofPage)],
    read_computers: [asks('computers.read', COMPUTERS_CHANNELS.read, ofPage)],
    read_home: [asks('home.state', HOME_CHANNELS.state)],
    read_post: [
      asks('postSheet.read', POST_SHEET_CHANNELS.read, ofPost),
      { key: 'postSheet.readPictures', channel: POST_SHEET_CHANNELS.readPictures, args: ofPictures },
      asks('stats.posts', STATS_CHANNELS.posts, ofPostStats),
    ],
    read_making_here: [
      asks('makingProgress.current', MAKING_PROGRESS_CHANNELS.current),
      asks('builds.current', BUILD_CHANNELS.current),
    ],
    read_autopilot_asks: [asks('autopilot.asks', AUTOPILOT_CHANNELS.asks)],
    read_manual_making: [asks('manualMaking.state', MANUAL_MAKING_CHANNELS.state)],
    read_addons: [
      asks('addons.catalogue', ADDONS_CHANNELS.catalogue),
      asks('addons.installs.state', ADDON_INSTALLS_CHANNELS.state),
      asks('computers.graphicsCard', COMPUTERS_CHANNELS.graphicsCard),
    ],
    read_ai_accounts: [asks('aiAccounts.state', AI_ACCOUNT_CHANNELS.state)],
    read_tool_accounts: [asks('toolAccounts.state', TOOL_ACCOUNT_CHANNELS.state)],
    read_computer_settings: [
      asks('settings.computer', SETTINGS_CHANNELS.computer),
      asks('settings.handoff', HANDOFF_CHANNELS.handoff),
      asks('settings.handoffChoices', HANDOFF_CHANNELS.handoffChoices),
    ],
    read_updates: [asks('updates.read', UPDATES_CHANNELS.read)],
    read_notification_settings: [asks('settings.notificationChoices', SETTINGS_CHANNELS.notificationChoices)],
    read_phones_and_computers: [
      asks('settings.phones', SETTINGS_CHANNELS.phones),
      asks('settings.otherComputers', SETTINGS_CHANNELS.otherComputers),
    ],
    read_signed_in: [asks('session.state', SESSION_CHANNELS.state)],
    read_bell: [asks('notifications.state', NOTIFICATIONS_CHANNELS.state)],
    read_changes: [asks('agentChanges.record', AGENT_CHANGES_CHANNELS.record)],
  }),
)

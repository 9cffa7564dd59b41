/*
 * Pairs each read's name with the window calls that fetch its material, and with small functions
 * that turn a `ReadRun` into the positional arguments of those calls. `makeRead` in reads.ts works
 * through a table of this shape: it finds the list by the read's name, makes the calls one after
 * another and files each answer under its `key`. The table holds no state, so supporting another
 * read means adding an entry here whose keys match what `agentReadAnswer` looks up.
 */
import { POST_STATS_DAYS } from '@vellora/records/agent/tools/agent-page-reads.ts'
import type { ReadRun } from '@vellora/records/agent/tools/agent-tool-calls.ts'
import { daysWindow } from '@vellora/records/core/calendar-days.ts'
import { type AnyCall, call } from '@vellora/records/core/window-call.ts'

/**
 * The returned array is spread into the call, so the position of a value is what gives it its
 * meaning to the handler. A missing value has to keep its place as `undefined`.
 */
type Arguments = (run: ReadRun) => readonly unknown[]

/** One window call of a read. `key` is the name under which `agentReadAnswer` looks for its answer. */
type ReadCall = { readonly key: string; readonly channel: AnyCall; readonly args: Arguments }

/**
 * An empty array still counts as arguments: `makeRead` leaves a call out only when it is given
 * `undefined`, so these calls are made, with nothing passed.
 */
const none: Arguments = () => []
const ofPage: Arguments = ({ page }) => [page?.id]
const ofPipeline: Arguments = ({ page, pipeline }) => [page?.id, pipeline]
const ofPost: Arguments = ({ page, post }) => [page?.id, post]
/**
 * Only the Page and the number of days vary with the run. The last three values are fixed and hold
 * the third to fifth places that the stats channels are called with.
 */
const ofPeriod: Arguments = ({ page, days }) => [page?.id, days, 'all', null, 'all']
/**
 * The spread comes first, so the fixed number of days replaces whatever the run carried, and the
 * run itself stays unchanged. That is why `stats:posts` follows the run's days in `read_stats` but
 * not in `read_post`.
 */
const ofPostStats: Arguments = run => ofPeriod({ ...run, days: POST_STATS_DAYS })
/**
 * Both ends are needed to make a window. With one of them missing or empty, the handler gets two
 * `undefined` arguments and no half-open span.
 */
const ofSpan: Arguments = ({ from, until }) => {
  const span = from && until ? daysWindow(from, until) : undefined
  return [span?.from, span?.until]
}

/**
 * The key is written out because it cannot be worked out from the channel: `addons.installs.state`
 * is asked of `addons:installs`. A key has to be unique within its own read only, since `makeRead`
 * starts a new record of answers for each one.
 */
const asks = (key: string, channel: string, args = none): ReadCall => ({ key, channel: call(channel), args })

/** The window calls of each read that the agent may make, in order. */
export const READ_RUNS: ReadonlyMap<string, readonly ReadCall[]> = new Map(
  Object.entries({
    list_pages: [asks('library.pages', 'library:pages')],
    read_library: [asks('library.view', 'library:view', ofPage)],
    read_calendar: [asks('calendar.read', 'calendar:read', ofSpan)],
    read_stats: [
      asks('stats.headline', 'stats:headline', ofPeriod),
      asks('stats.posts', 'stats:posts', ofPeriod),
    ],
    read_pipelines: [asks('pipelines.list', 'pipelines:list', ofPage)],
    read_ideas: [asks('pipelines.ideas', 'pipelines:ideas', ofPipeline)],
    read_pipeline_settings: [asks('pipelineSettings.read', 'pipeline-settings:read', ofPipeline)],
    read_recipe: [
      asks('pipelines.recipe', 'pipelines:recipe', ofPipeline),
      asks('lessons.read', 'lessons:read', ofPipeline),
    ],
    read_channels: [asks('channelsScreen.read', 'channels-screen:read', ofPage)],
    read_page: [asks('pageSettings.read', 'page-settings:read', ofPage)],
    read_members: [asks('members.read', 'members:read', ofPage)],
    read_computers: [asks('computers.read', 'computers:read', ofPage)],
    read_post: [
      asks('postSheet.read', 'post-sheet:read', ofPost),
      asks('stats.posts', 'stats:posts', ofPostStats),
    ],
    read_making_here: [
      asks('makingProgress.current', 'making-progress:current'),
      asks('builds.current', 'builds:current'),
    ],
    read_autopilot_asks: [asks('autopilot.asks', 'autopilot:asks')],
    read_manual_making: [asks('manualMaking.state', 'manual-making:state')],
    read_addons: [
      asks('addons.catalogue', 'addons:catalogue'),
      asks('addons.installs.state', 'addons:installs'),
      asks('computers.graphicsCard', 'computers:graphics-card'),
    ],
    read_ai_accounts: [asks('aiAccounts.state', 'ai-accounts:state')],
    read_tool_accounts: [asks('toolAccounts.state', 'tool-accounts:state')],
    read_computer_settings: [
      asks('settings.computer', 'settings:computer'),
      asks('settings.handoff', 'settings:handoff'),
      asks('settings.handoffChoices', 'settings:handoff-choices'),
    ],
    read_updates: [asks('updates.read', 'updates:read')],
    read_notification_settings: [asks('settings.notificationChoices', 'settings:notification-choices')],
    read_phones_and_computers: [
      asks('settings.phones', 'settings:phones'),
      asks('settings.otherComputers', 'settings:other-computers'),
    ],
    read_signed_in: [asks('session.state', 'session:state')],
    read_bell: [asks('notifications.state', 'notifications:state')],
    read_changes: [asks('agentChanges.record', 'agent-changes:record')],
  }),
)

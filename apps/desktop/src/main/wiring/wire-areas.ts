import type { SessionKeeper } from '../../session/session-keeper.ts'
import { serveLeave } from '../handlers/leave.ts'
import { createWiringContext, type EarlyContext } from './context.ts'
import { wireAccounts } from './wire-accounts.ts'
import { wireAddons } from './wire-addons.ts'
import { wireAgent } from './wire-agent.ts'
import { wireAgentChanges } from './wire-agent-changes.ts'
import { wireAutopilot, wirePhoneStarts } from './wire-autopilot.ts'
import { wireBell } from './wire-bell.ts'
import { wireDemoSignIn } from './wire-demo-sign-in.ts'
import { wireHandoff } from './wire-handoff.ts'
import { wireHome } from './wire-home.ts'
import { wireLibrary } from './wire-library.ts'
import { wireMaking } from './wire-making.ts'
import { wireManualMaking } from './wire-manual-making.ts'
import { wireMedia } from './wire-media.ts'
import { wireMembers } from './wire-members.ts'
import { wirePageSettings } from './wire-page-settings.ts'
import { wirePipelines } from './wire-pipelines.ts'
import { wirePostSheet } from './wire-post-sheet.ts'
import { wireRecipeStart } from './wire-recipe-start.ts'
import { wireReferenceVideos } from './wire-reference-videos.ts'
import { wireSession } from './wire-session.ts'
import { wireSettings } from './wire-settings.ts'
import { wireSourceRun } from './wire-source-run.ts'
import { wireStats } from './wire-stats.ts'
import { wireUpdates } from './wire-updates.ts'

/**
 * Wires every area, without waiting in between: no request or timer runs before all of them exist. Returns the session,
 * which is being looked up.
 */
export function wireAreas(early: EarlyContext, pageUrl: string): SessionKeeper {
  const context = createWiringContext(early, pageUrl)

  wireSession(context)
  const media = wireMedia(context)
  const accounts = wireAccounts(context, () => addons.installer.installedForHeartbeat())
  const addons = wireAddons(context, accounts)
  const videos = wireReferenceVideos(context, accounts, wireLibrary(context, accounts))
  wireMembers(context)
  wirePageSettings(context)
  const handoff = wireHandoff(context)
  wireSettings(context, restart => updates.restartApp(restart))
  wirePipelines(context, videos.whenPipelineDeleted)
  wireRecipeStart(context, accounts, addons)
  wireHome(context)
  wireStats(context)
  wireDemoSignIn(context)
  wireBell(context)
  const builds = wireAgent(
    context,
    accounts,
    wireAgentChanges(context, { manual: () => manual, onAddonInstalls: addons.installer.onChange }),
    addons.world,
    videos,
  )
  const making = wireMaking(context, {
    account: async () => (await accounts.aiAccounts.defaults()).account,
    addons: addons.folders,
    lacking: addons.lacking,
    balances: accounts.tools.balances,
    toolSignedIn: accounts.tools.toolSignedIn,
    toolSignedOut: accounts.tools.toolSignedOut,
    seedFromBuild: builds.seedFromBuild,
    keptForTrial: builds.keptForTrial,
    copyClipAgain: handoff.copyClipAgain,
  })
  wirePostSheet(context, making)
  builds.makeWith(making)
  accounts.tools.keeper.onChange(() => void making.keeper?.toolsChanged())
  wirePhoneStarts(context, making, accounts)
  wireAutopilot(context, making)
  const manual = wireManualMaking(context, media, accounts, making)
  serveLeave(context.link, context.shell.leaving)
  const updates = wireUpdates(context, () => making.keeper?.postsBeingMade() ?? 0)

  // Last, so that every keeper that follows the session gets its first state.
  wireSourceRun(context, context.session.start())
  return context.session
}

import type { AgentChatDeps, PlanningPort } from '../../agent-chat/chat-deps.ts'
import { createAgentChatKeeper } from '../../agent-chat/chat-keeper.ts'
import { createChatStore } from '../../agent-chat/chat-store.ts'
import { askClaude } from '../../agent-chat/claude-turn.ts'
import { onlineHelpUnmet } from '../../agent-chat/help-unmet-source.ts'
import { AGENT_CHAT_CHANNELS } from '../../agent-chat/window-calls.ts'
import { pipelineFixFacts } from '../../agent-tools/fix-facts.ts'
import { agentToolAnswers, memberPageAccess, type ToolAnswerDeps } from '../../agent-tools/reads.ts'
import { agentToolServer } from '../../agent-tools/tool-server.ts'
import { onlineRulesLook, plannedLookSaver } from '../../pipelines/rules-look-source.ts'
import { onlineTextStyle } from '../../pipelines/text-style-source.ts'
import { onlinePlanning } from '../../planning/planning-source.ts'
import { loadExampleRecipe } from '../../recipe-start/example-maker.ts'
import { postsOfFormat } from '../../recipe-start/example-posts.ts'
import { fitAsker } from '../../recipe-start/fit-asker.ts'
import { serveAgentChat } from '../handlers/agent-chat.ts'
import { READ_RUNS } from './agent-read-calls.ts'
import type { WiringContext } from './context.ts'
import type { WiredAccounts } from './wire-accounts.ts'
import type { WiredChanges } from './wire-agent-changes.ts'
import { type WiredBuilds, wireBuilds } from './wire-builds.ts'
import type { WiredReferenceVideos } from './wire-reference-videos.ts'

type Askers = AgentChatDeps['ask']

/** The agent's tool server, its chat, and the Builds that the chat starts. */
export function wireAgent(
  context: WiringContext,
  accounts: WiredAccounts,
  changes: WiredChanges,
  world: PlanningPort['routerWorld'],
  videos: WiredReferenceVideos,
): WiredBuilds {
  const { runtime, link, session, home, language, fromOnline, dataPath, atQuit } = context
  const { aiAccounts, graphicsCard } = accounts
  const logger = context.log('agent-chat')
  const ask = agentAskers(context, accounts, changes)
  const builds = wireBuilds(context, accounts, ask, videos.store)
  videos.sweep(builds.results)

  const keeper = createAgentChatKeeper({
    // Not the whole keeper: the chat has no use for the session's token.
    session: { state: session.state, onChange: session.onChange },
    store: createChatStore(dataPath('agent-chats'), logger),
    ask,
    aiDefaults: aiAccounts,
    language,
    logger,
    planning: fromOnline(online => ({
      ...onlinePlanning({ ...online, exampleRecipes: loadExampleRecipe }),
      routerWorld: world,
      graphicsCard: graphicsCard.kept,
      saveTextStyle: onlineTextStyle(online).save,
      saveLook: plannedLookSaver(onlineRulesLook(online)),
    })),
    home,
    fit: fitAsker({ ask, defaults: aiAccounts.defaults, logger }),
    postsOfFormat: async format => postsOfFormat(format, await world?.().catch(() => undefined)),
    helpUnmet: fromOnline(onlineHelpUnmet),
    pageAccess: memberPageAccess(link.callAsWindow),
    fixFacts: pipelineFixFacts(link.callAsWindow),
    videos: videos.forChat(ask),
    ...changes.chat,
    ...builds.chat,
  })
  serveAgentChat(link, keeper, runtime.addresses.open)
  atQuit(keeper.close)
  return builds
}

/** Claude Code with Vellora's tools. A question with a system text of its own gets none. */
function agentAskers(context: WiringContext, { programs }: WiredAccounts, changes: WiredChanges): Askers {
  const { runtime, link, language, dataPath, atQuit } = context
  const openScreen: ToolAnswerDeps['openScreen'] = (screen, pageId) =>
    link.tellEveryWindow(AGENT_CHAT_CHANNELS.openScreen, { screen, ...(pageId && { pageId }) })
  const tools = agentToolServer({
    answer: agentToolAnswers({
      call: link.callAsWindow,
      reads: READ_RUNS,
      language,
      openScreen,
      ...changes.tools(openScreen),
    }),
    folder: dataPath('agent-tools'),
    logger: context.log('agent-chat'),
    version: runtime.application.version,
  })
  const claude = askClaude({ workFolder: dataPath('agent-work'), programs, tools, language })
  // One-shot questions have only a time-out, and would outlive the application.
  const quitting = new AbortController()
  atQuit(() => {
    quitting.abort()
    return tools.close()
  })
  return {
    claude: request => claude({ ...request, signal: AbortSignal.any([request.signal, quitting.signal]) }),
  }
}

import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import {
  type AiAccountKeeper,
  aiDefaultsFile,
  createAiAccountKeeper,
} from '../../ai-accounts/ai-account-keeper.ts'
import { type CliPrograms, cliPrograms } from '../../ai-accounts/cli-programs.ts'
import { detectAiAccount } from '../../ai-accounts/detect-ai-account.ts'
import { signInOpener } from '../../ai-accounts/sign-in-opener.ts'
import { accountsReport } from '../../computers/accounts-report.ts'
import { onlineComputers } from '../../computers/computers-source.ts'
import { createGraphicsCardKeeper, type GraphicsCardKeeper } from '../../computers/graphics-card-keeper.ts'
import { readGraphicsCard } from '../../computers/graphics-report.ts'
import {
  createHeartbeatKeeper,
  type HeartbeatKeeper,
  type HeartbeatKeeperDeps,
} from '../../computers/heartbeat-keeper.ts'
import { cliLaunches } from '../../programs/ai-cli-places.ts'
import { readVulkanAnswer, VULKAN_ANSWER_FILE } from '../../programs/vulkan-answer.ts'
import { serveAiAccounts } from '../handlers/accounts.ts'
import { serveComputers, serveGraphicsCard } from '../handlers/computers.ts'
import type { WiringContext } from './context.ts'
import { type WiredToolAccounts, wireToolAccounts } from './wire-tool-accounts.ts'

export type WiredAccounts = {
  readonly programs: CliPrograms
  readonly aiAccounts: AiAccountKeeper
  readonly tools: WiredToolAccounts
  readonly graphicsCard: GraphicsCardKeeper
  /** `undefined` in a build without an online service. */
  readonly heartbeat: HeartbeatKeeper | undefined
}

/** What this Computer has to make Posts with, and the heartbeat that tells the online service of it. */
export function wireAccounts(context: WiringContext, addons: HeartbeatKeeperDeps['addons']): WiredAccounts {
  const { runtime, shell, link, session, home, computer, fromOnline, dataPath, atQuit } = context
  const logger = context.log('session')
  const launches = cliLaunches({ isPackaged: runtime.application.isPackaged, env: process.env })
  const programs = cliPrograms({ env: process.env, launches })
  const detect = (account: AiAccount) => detectAiAccount(account, programs)
  const defaults = aiDefaultsFile(runtime.paths.folder('data'))
  const openSignIn = signInOpener({ programs, isStandIn: account => account in launches })
  const aiAccounts = createAiAccountKeeper({ detect, store: defaults, openSignIn, logger })
  serveAiAccounts(link, aiAccounts)
  const tools = wireToolAccounts(context)

  const graphicsCard = createGraphicsCardKeeper({ read: readGraphicsCard, logger })
  serveGraphicsCard(link, graphicsCard)

  const computers = fromOnline(onlineComputers)
  serveComputers(link, computers, home.refresh)
  const heartbeat =
    computers &&
    createHeartbeatKeeper({
      session,
      appVersion: runtime.application.version,
      graphicsCard: graphicsCard.kept,
      vulkan: () => readVulkanAnswer(dataPath(VULKAN_ANSWER_FILE)),
      accounts: accountsReport({ detect, defaults, lookAtTool: tools.lookAtTool, logger }),
      addons,
      language: () => computer.current().language,
      send: computers.heartbeat,
      logger,
    })
  if (heartbeat) atQuit(heartbeat.stop)
  // Both start several programs, which would take the processor from the window that somebody waits for.
  void shell.whenSettled.then(() => {
    graphicsCard.start()
    heartbeat?.start()
  })
  return { programs, aiAccounts, tools, graphicsCard, heartbeat }
}

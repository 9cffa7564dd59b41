import { type AiAccount, parseAiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { platformName } from '@vellora/records/channels/channel.ts'
import { parseConnectablePlatform } from '@vellora/records/channels/connectable-platforms.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { checkNewPage, normalizeTimeZone } from '@vellora/records/people/page.ts'
import { pageEditProblemText } from '@vellora/records/people/page-settings.ts'
import { checkFirstPipelineGoal } from '@vellora/records/pipelines/first-pipeline.ts'
import type { FirstRunSource } from '../../home/first-run-source.ts'
import type { createFirstRunKeeper } from '../../home/person-records.ts'
import { FIRST_RUN_CHANNELS } from '../../home/window-calls.ts'
import { checked, pageIdOf, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answering, answeringFrom, NOT_SET_UP } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export type FirstRunDeps = {
  readonly keeper: ReturnType<typeof createFirstRunKeeper>
  readonly source: FirstRunSource | undefined
  readonly openExternal: (address: string) => Promise<void>
  /** This Computer's time zone. */
  readonly timeZone: () => string
  readonly onPageMade?: () => void
  /** The one origin whose login page may be opened over plain http: the online service on this machine. */
  readonly loopback?: string | false
}

/** Where each AI Account's command-line tool is downloaded. */
export const AI_APP_ADDRESSES: Readonly<Record<AiAccount, string>> = {
  claude: 'https://claude.com/product/claude-code',
  codex: 'https://developers.openai.com/codex/cli',
}

const GOAL_PROBLEMS = {
  required: 'Say what the Page should post.',
  too_long: 'That goal is too long. Keep it to a sentence or two.',
}

export function serveFirstRun(link: WindowLink, deps: FirstRunDeps): void {
  link.handleWindowCalls(firstRunHandlers(deps))
}

export function firstRunHandlers(deps: FirstRunDeps): WindowHandlers {
  const { keeper, source, openExternal } = deps
  const online = answeringFrom(source)
  return handlersOf(FIRST_RUN_CHANNELS, {
    read: keeper.read,
    keep: keeper.keep,
    makePage: online('make the Page', async (firstRun, typed) => {
      const { name, colour } = fieldsOf(typed)
      const timeZone = normalizeTimeZone(deps.timeZone()) ?? 'UTC'
      const page = await firstRun.makePage(
        checked(checkNewPage({ name, colour, timeZone }), pageEditProblemText),
      )
      deps.onPageMade?.()
      return page
    }),
    ...passingOnTo(source)({ channels: ["read the Page's Channels", pageIdOf] }),
    connectChannel: answering('connect the Channel', async (page, asked) => {
      const pageId = pageIdOf(page)
      const platform = parseConnectablePlatform(asked) ?? refuse('Vellora cannot connect that platform yet.')
      if (!source) throw NOT_SET_UP(sentence('connect {name}', { name: platformName(platform) }))
      await openExternal(loginAddress(await source.startChannelConnect(pageId, platform), deps.loopback))
      return null
    }),
    makePipeline: online('make the Pipeline', async (firstRun, page, typed) => {
      const pageId = pageIdOf(page)
      const goal = checkFirstPipelineGoal(fieldsOf(typed).goal)
      if (!goal.ok) refuse(GOAL_PROBLEMS[goal.rule])
      const connected = (await firstRun.channels(pageId)).filter(channel => channel.connected)
      return firstRun.makePipeline(pageId, { ...goal.value, channelIds: connected.map(({ id }) => id) })
    }),
    getAiApp: answering('open the download page', async account => {
      await openExternal(AI_APP_ADDRESSES[checked(parseAiAccount(account), 'That is not an AI Account.')])
      return null
    }),
  })
}

function loginAddress(sent: string, loopback: FirstRunDeps['loopback']): string {
  const address = URL.parse(sent)
  return address && (address.protocol === 'https:' || address.origin === loopback)
    ? address.href
    : refuse('The online service sent an address that Vellora does not open.')
}

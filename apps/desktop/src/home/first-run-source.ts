import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { readWizardChannels, type WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { type MyPage, readMyPages } from '@vellora/records/people/my-pages.ts'
import type { NewPage } from '@vellora/records/people/page.ts'
import {
  type FirstPipeline,
  type MadePipeline,
  readMadePipeline,
} from '@vellora/records/pipelines/first-pipeline.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { checkStatus, onlineCalls, PAGE_GONE_REFUSALS } from '../session/online-calls.ts'
import { readValue, unreadableAnswer } from '../session/unreadable-answer.ts'

export type FirstRunSource = {
  readonly makePage: (page: NewPage) => Promise<MyPage>
  readonly channels: (pageId: string) => Promise<readonly WizardChannel[]>
  /** Returns the address at which the person logs in to the platform. */
  readonly startChannelConnect: (pageId: string, platform: Platform) => Promise<string>
  readonly makePipeline: (
    pageId: string,
    pipeline: FirstPipeline & { readonly channelIds: readonly string[] },
  ) => Promise<MadePipeline>
}

export function onlineFirstRun(deps: SourceDependencies): FirstRunSource {
  const online = onlineCalls(deps)
  return {
    async makePage(page) {
      const answer = await online.send({
        method: 'POST',
        path: '/pages',
        json: page,
        success: [201],
        what: 'make the Page',
        forbidden: 'Vellora may not make Pages for you',
      })
      const [made] = readValue(answer, readMyPages({ pages: [answer.body] }), 'the Page')
      if (!made) throw new Error('A list of one Page was read as empty.')
      return made
    },
    async channels(pageId) {
      const answer = await online.send({
        method: 'GET',
        path: `/pages/${pageId}/channels`,
        what: "read the Page's Channels",
        forbidden: 'Only a Member of the Page can see its Channels',
        refusals: PAGE_GONE_REFUSALS,
      })
      return readValue(answer, readWizardChannels(answer.body, pageId), "the Page's Channels")
    },
    async startChannelConnect(pageId, platform) {
      const name = platformName(platform)
      const call = {
        method: 'POST',
        path: `/pages/${pageId}/channels/${platform}`,
        success: [201],
        what: sentence('connect {name}', { name }),
        forbidden: 'Only a Manager of the Page can connect its Channels',
        refusals: PAGE_GONE_REFUSALS,
      }
      const { body } = checkStatus(await online.ask(call), {
        ...call,
        what: sentence('start connecting {name}', { name }),
      })
      const { authorizationUrl } = fieldsOf(body)
      if (isText(authorizationUrl)) return authorizationUrl
      throw unreadableAnswer(
        body,
        'it has no address to log in at',
        sentence('the way to log in to {name}', { name }),
      )
    },
    async makePipeline(pageId, pipeline) {
      const answer = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/pipelines`,
        json: { ...pipeline, cadence: [] },
        success: [201],
        what: 'make the Pipeline',
        forbidden: 'Only an Editor or a Manager of the Page can make a Pipeline',
        refusals: PAGE_GONE_REFUSALS,
      })
      return readValue(answer, readMadePipeline(answer.body, pageId), 'the Pipeline')
    },
  }
}

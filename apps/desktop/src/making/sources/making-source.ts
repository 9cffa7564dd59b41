import { isOneOf, isRecord } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { type CarryOnPreview, readCarryOnPreview } from '@vellora/records/making/carry-on.ts'
import { type MakingList, readMakingList } from '@vellora/records/making/making-post.ts'
import { readResumedMaking } from '@vellora/records/making/paid/tool-pause.ts'
import {
  type PickedUp,
  pickUpRefusalText,
  readPickedUp,
  readPickUpRefused,
} from '@vellora/records/making/pick-up.ts'
import {
  readTakeOverRefused,
  type TakeOverWay,
  takeOverRefusalText,
} from '@vellora/records/making/take-over.ts'
import { readWorkingFilesDue, type WorkingFilesDue } from '@vellora/records/making/working-files.ts'
import {
  MAKE_TRIAL_REFUSALS,
  makeTrialProblemText,
  readTrialStarted,
  readTrialStopped,
  type TrialStarted,
} from '@vellora/records/pipelines/trial-post.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { type OnlineAsk, onlineAsker, type SourceDependencies } from '../../session/online-asker.ts'
import { PIPELINE_GONE, POST_GONE, readable } from '../../session/online-calls.ts'
import { type MakingReports, makingReports, type PostRef } from '../job/making-reports.ts'

type PickUpBy = { readonly byHand?: boolean; readonly byAutopilot?: boolean; readonly byEvening?: boolean }

/** The online service's routes for the Posts that this Computer makes. */
export type MakingSource = MakingReports & {
  readonly list: () => Promise<MakingList>
  readonly pickUp: (pageId: string, postId: string, by?: PickUpBy) => Promise<PickedUp>
  readonly makeTrial: (pageId: string, pipelineId: string, format?: PipelineFormat) => Promise<TrialStarted>
  readonly stopTrial: (
    pageId: string,
    pipelineId: string,
    format?: PipelineFormat,
  ) => Promise<{ readonly postId: string }>
  readonly carryOnPreview: (pageId: string, postId: string) => Promise<CarryOnPreview>
  readonly takeOver: (pageId: string, postId: string, way: TakeOverWay) => Promise<PickedUp>
  /** False when the Post does not wait for that sign-in any more. */
  readonly continueMaking: (post: PostRef) => Promise<boolean>
  readonly workingFilesDue: () => Promise<readonly WorkingFilesDue[]>
}

const TAKE_OVER = 'Only an Editor or a Manager of the Page can take a Post over'

/** Every failure is thrown as a sentence for a person, marked whether the same call may work later. */
export function onlineMaking(dependencies: SourceDependencies): MakingSource {
  const ask = onlineAsker(dependencies)

  return {
    ...makingReports(ask),

    async list() {
      const what = 'read the Posts this computer makes'
      const forbidden = 'This sign-in may not make Posts'
      const { status, body } = await ask({ method: 'GET', path: '/computer/making', what, forbidden })
      if (status === 409) throw notAComputer('read the Posts it makes')
      if (status !== 200) throw onlineAnswered(status, what)
      return readable(
        readMakingList(body),
        'The online service sent something that is not a list of Posts to make: {problem}',
      )
    },

    async pickUp(pageId, postId, by = {}) {
      const words = {
        what: 'pick the Post up',
        forbidden: 'Only an Editor or a Manager of the Page can pick a Post up',
        readsForbidden: pickUpRefusal,
        startsMaking: true,
      }
      const path = `/pages/${pageId}/posts/${postId}/pick-up${pickUpQuery(by)}`
      const { status, body } = await ask({ method: 'POST', path, ...words })
      if (status === 404) throw final(POST_GONE)
      if (status === 409) {
        throw final(
          sentenceBy(() => pickUpRefusal(body)) ?? 'That Post is not waiting to be picked up any more.',
        )
      }
      if (status !== 200) throw onlineAnswered(status, words.what)
      return readable(
        readPickedUp(body, postId),
        'The online service did not say the Post was picked up: {problem}',
      )
    },

    async makeTrial(pageId, pipelineId, format) {
      const test = { test: asSentence(testPostName(format)) }
      const refusal = (body: unknown) => trialRefusal(body, format)
      const words = {
        what: sentence('make the {test}', test),
        forbidden: sentence('Only an Editor or a Manager of the Page can make its {test}', test),
        readsForbidden: refusal,
        startsMaking: true,
      }
      const path = `/pages/${pageId}/pipelines/${pipelineId}/trial-post`
      const { status, body } = await ask({ method: 'POST', path, ...words })
      if (status === 404) throw final(PIPELINE_GONE)
      if (status === 409)
        throw final(sentenceBy(() => refusal(body)) ?? sentence('The {test} cannot be made now.', test))
      if (status !== 200 && status !== 201) throw onlineAnswered(status, words.what)
      return readable(
        readTrialStarted(body, status === 200),
        sentence('The online service did not say the {test} was made: {problem}', test),
      )
    },

    async stopTrial(pageId, pipelineId, format) {
      const test = { test: asSentence(testPostName(format)) }
      const words = {
        what: sentence('stop the {test}', test),
        forbidden: sentence('Only an Editor or a Manager of the Page can stop its {test}', test),
      }
      const path = `/pages/${pageId}/pipelines/${pipelineId}/trial-post/stop`
      const { status, body } = await ask({ method: 'POST', path, ...words })
      if (status === 404) throw final(PIPELINE_GONE)
      if (status === 409) throw final(sentence('The {test} is not being made any more.', test))
      if (status !== 200) throw onlineAnswered(status, words.what)
      return readable(
        readTrialStopped(body),
        sentence('The online service did not say the {test} was stopped: {problem}', test),
      )
    },

    async carryOnPreview(pageId, postId) {
      const what = 'read what Carry on would keep of the Post'
      const path = `/pages/${pageId}/posts/${postId}/take-over`
      const { status, body } = await ask({ method: 'GET', path, what, forbidden: TAKE_OVER })
      if (status === 404) throw final(POST_GONE)
      if (status !== 200) throw onlineAnswered(status, what)
      return readable(
        readCarryOnPreview(body),
        'The online service did not say what Carry on would keep: {problem}',
      )
    },

    async takeOver(pageId, postId, way) {
      const words = {
        what: 'take the Post over',
        forbidden: TAKE_OVER,
        readsForbidden: takeOverRefusal,
        startsMaking: true,
      }
      const path = `/pages/${pageId}/posts/${postId}/take-over`
      const { status, body } = await ask({ method: 'POST', path, json: { way }, ...words })
      if (status === 404) throw final(POST_GONE)
      if (status === 409)
        throw final(sentenceBy(() => takeOverRefusal(body)) ?? 'That Post cannot be taken over any more.')
      if (status !== 200) throw onlineAnswered(status, words.what)
      return readable(
        readPickedUp(body, postId),
        'The online service did not say the Post was taken over: {problem}',
      )
    },

    async continueMaking({ pageId, postId }) {
      const words = {
        what: 'say that the sign-in a Post waits for is back',
        forbidden: "Only the Post's Maker's computer can carry it on",
      }
      const path = `/pages/${pageId}/posts/${postId}/making/continue`
      const { status, body } = await ask({ method: 'POST', path, json: {}, ...words })
      if (status === 409) return false
      if (status !== 200) {
        const what = 'carry a Post on after its Tool Account was signed in again'
        throw onlineAnswered(status, what, status !== 404)
      }
      readable(
        readResumedMaking(body, postId),
        'The online service did not say the Post was being made again: {problem}',
      )
      return true
    },

    async workingFilesDue() {
      const cleanup: OnlineAsk = {
        method: 'GET',
        path: '/computer/making/cleanup',
        what: "read which Posts' working files are due to go",
        forbidden: 'This sign-in may not clean up Posts',
      }
      const { status, body } = await ask(cleanup)
      const what = 'read which working files are due to go'
      if (status === 409) throw notAComputer(what)
      if (status !== 200) throw onlineAnswered(status, what, true)
      return readable(
        readWorkingFilesDue(body),
        'The online service sent something that is not a list of Posts: {problem}',
      )
    },
  }
}

function final(wording: Wording): LibraryCacheError {
  return new LibraryCacheError(wording, false)
}

function notAComputer(what: string): LibraryCacheError {
  const form = "This sign-in is not a computer's, so Vellora cannot {what}. Sign in again."
  return final(sentence(form, { what: asSentence(what) }))
}

function pickUpQuery({ byHand, byAutopilot, byEvening }: PickUpBy): string {
  if (byHand) return '?by=hand'
  if (byAutopilot) return '?by=autopilot'
  return byEvening ? '?by=evening' : ''
}

function pickUpRefusal(body: unknown): string | undefined {
  const refused = readPickUpRefused(body)
  return refused ? pickUpRefusalText(refused.refusal, refused.state, refused.maker) : undefined
}

function takeOverRefusal(body: unknown): string | undefined {
  const refused = readTakeOverRefused(body)
  return refused ? takeOverRefusalText(refused.refusal, refused.state) : undefined
}

/** The online service names a rule of its own beside the code "invalid". */
function trialRefusal(body: unknown, format?: PipelineFormat): string | undefined {
  if (!isRecord(body)) return undefined
  const code = body.error === 'invalid' ? body.rule : body.error
  return isOneOf(MAKE_TRIAL_REFUSALS, code) ? makeTrialProblemText(code, format) : undefined
}

import { isOneOf, isRecord } from '@vellora/records/core/parsed.ts'
import { asSentence, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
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
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls, PIPELINE_GONE, POST_GONE, refusalSentence } from '../../session/online-calls.ts'
import { readValue, unreadableAs } from '../../session/unreadable-answer.ts'
import { type MakingReports, makingReports, type PostRef } from '../job/making-reports.ts'

type PickUpBy = { readonly byHand?: boolean; readonly byAutopilot?: boolean; readonly byEvening?: boolean }

/** The online service's routes for the Posts that this Computer makes. */
export type MakingSource = MakingReports & {
  readonly list: () => Promise<MakingList>
  readonly pickUp: (pageId: string, postId: string, by?: PickUpBy) => Promise<PickedUp>
  /** `thenLive` has the Pipeline turned on as soon as its test Post is made. */
  readonly makeTrial: (
    pageId: string,
    pipelineId: string,
    format?: PipelineFormat,
    thenLive?: boolean,
  ) => Promise<TrialStarted>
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

const pickUpRefusal = refusalSentence(readPickUpRefused, ({ refusal, state, maker }) =>
  pickUpRefusalText(refusal, state, maker),
)
const takeOverRefusal = refusalSentence(readTakeOverRefused, ({ refusal, state }) =>
  takeOverRefusalText(refusal, state),
)

/** Every failure is thrown as a sentence for a person, marked whether the same call may work later. */
export function onlineMaking(dependencies: SourceDependencies): MakingSource {
  const online = onlineCalls(dependencies)

  return {
    ...makingReports(online),

    list: () =>
      online.read(
        {
          method: 'GET',
          path: '/computer/making',
          what: 'read the Posts this computer makes',
          forbidden: 'This sign-in may not make Posts',
          refusals: { 409: notAComputer('read the Posts it makes') },
        },
        readMakingList,
        unreadableAs('The online service sent something that is not a list of Posts to make: {problem}'),
      ),

    pickUp: (pageId, postId, by = {}) =>
      online.read(
        {
          method: 'POST',
          path: `/pages/${pageId}/posts/${postId}/pick-up${pickUpQuery(by)}`,
          startsMaking: true,
          what: 'pick the Post up',
          forbidden: 'Only an Editor or a Manager of the Page can pick a Post up',
          refusals: {
            403: pickUpRefusal,
            404: POST_GONE,
            409: body => pickUpRefusal(body) ?? 'That Post is not waiting to be picked up any more.',
          },
        },
        body => readPickedUp(body, postId),
        unreadableAs('The online service did not say the Post was picked up: {problem}'),
      ),

    async makeTrial(pageId, pipelineId, format, thenLive) {
      const test = { test: asSentence(testPostName(format)) }
      const refusal = (body: unknown) => trialRefusal(body, format)
      const answer = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/pipelines/${pipelineId}/trial-post`,
        json: { thenLive },
        startsMaking: true,
        what: sentence('make the {test}', test),
        forbidden: sentence('Only an Editor or a Manager of the Page can make its {test}', test),
        success: [200, 201],
        refusals: {
          403: refusal,
          404: PIPELINE_GONE,
          409: body => refusal(body) ?? sentence('The {test} cannot be made now.', test),
        },
      })
      return readValue(
        answer,
        readTrialStarted(answer.body, answer.status === 200),
        unreadableAs(sentence('The online service did not say the {test} was made: {problem}', test)),
      )
    },

    stopTrial(pageId, pipelineId, format) {
      const test = { test: asSentence(testPostName(format)) }
      return online.read(
        {
          method: 'POST',
          path: `/pages/${pageId}/pipelines/${pipelineId}/trial-post/stop`,
          what: sentence('stop the {test}', test),
          forbidden: sentence('Only an Editor or a Manager of the Page can stop its {test}', test),
          refusals: {
            404: PIPELINE_GONE,
            409: sentence('The {test} is not being made any more.', test),
          },
        },
        readTrialStopped,
        unreadableAs(sentence('The online service did not say the {test} was stopped: {problem}', test)),
      )
    },

    carryOnPreview: (pageId, postId) =>
      online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/posts/${postId}/take-over`,
          what: 'read what Carry on would keep of the Post',
          forbidden: TAKE_OVER,
          refusals: { 404: POST_GONE },
        },
        readCarryOnPreview,
        unreadableAs('The online service did not say what Carry on would keep: {problem}'),
      ),

    takeOver: (pageId, postId, way) =>
      online.read(
        {
          method: 'POST',
          path: `/pages/${pageId}/posts/${postId}/take-over`,
          json: { way },
          startsMaking: true,
          what: 'take the Post over',
          forbidden: TAKE_OVER,
          refusals: {
            403: takeOverRefusal,
            404: POST_GONE,
            409: body => takeOverRefusal(body) ?? 'That Post cannot be taken over any more.',
          },
        },
        body => readPickedUp(body, postId),
        unreadableAs('The online service did not say the Post was taken over: {problem}'),
      ),

    async continueMaking({ pageId, postId }) {
      const answer = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/posts/${postId}/making/continue`,
        json: {},
        what: 'say that the sign-in a Post waits for is back',
        forbidden: "Only the Post's Maker's computer can carry it on",
        reads: [409],
        otherwise: (_, { status }) =>
          onlineAnswered(
            status,
            'carry a Post on after its Tool Account was signed in again',
            status !== 404,
          ),
      })
      if (answer.status === 409) return false
      readValue(
        answer,
        readResumedMaking(answer.body, postId),
        unreadableAs('The online service did not say the Post was being made again: {problem}'),
      )
      return true
    },

    workingFilesDue() {
      const what = 'read which working files are due to go'
      return online.read(
        {
          method: 'GET',
          path: '/computer/making/cleanup',
          what: "read which Posts' working files are due to go",
          forbidden: 'This sign-in may not clean up Posts',
          refusals: { 409: notAComputer(what) },
          otherwise: (_, { status }) => onlineAnswered(status, what, true),
        },
        readWorkingFilesDue,
        unreadableAs('The online service sent something that is not a list of Posts: {problem}'),
      )
    },
  }
}

function notAComputer(what: string): Sentence {
  const form = "This sign-in is not a computer's, so Vellora cannot {what}. Sign in again."
  return sentence(form, { what: asSentence(what) })
}

function pickUpQuery({ byHand, byAutopilot, byEvening }: PickUpBy): string {
  if (byHand) return '?by=hand'
  if (byAutopilot) return '?by=autopilot'
  return byEvening ? '?by=evening' : ''
}

/** The online service names a rule of its own beside the code "invalid". */
function trialRefusal(body: unknown, format?: PipelineFormat): string | undefined {
  if (!isRecord(body)) return undefined
  const code = body.error === 'invalid' ? body.rule : body.error
  return isOneOf(MAKE_TRIAL_REFUSALS, code) ? makeTrialProblemText(code, format) : undefined
}

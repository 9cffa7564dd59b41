import { isOneOf, isRecord, type ReadResult } from '@vellora/records/core/parsed.ts'
import { AI_USAGE_REFUSALS, aiUsageRefusalText } from '@vellora/records/making/ai-usage-limits.ts'
import { type CarryOnPreview, readCarryOnPreview } from '@vellora/records/making/carry-on.ts'
import type { CostWait } from '@vellora/records/making/cost-wait.ts'
import type { MakingFailure } from '@vellora/records/making/making-failure.ts'
import { type MakingList, type MakingPost, readMakingList } from '@vellora/records/making/making-post.ts'
import {
  type PickedUp,
  pickUpRefusalText,
  readPickedUp,
  readPickUpRefused,
} from '@vellora/records/making/pick-up.ts'
import type { RedoWaits } from '@vellora/records/making/redo-waits.ts'
import type { StepBoundary } from '@vellora/records/making/step-boundary.ts'
import {
  readTakeOverRefused,
  type TakeOverWay,
  takeOverRefusalText,
} from '@vellora/records/making/take-over.ts'
import { readResumedMaking, type ToolPause } from '@vellora/records/making/tool-pause.ts'
import { readWorkingFilesDue, type WorkingFilesDue } from '@vellora/records/making/working-files.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/pipelines/pipeline-format.ts'
import {
  MAKE_TRIAL_REFUSALS,
  makeTrialProblemText,
  readTrialStarted,
  readTrialStopped,
  type TrialMadeFile,
  type TrialStarted,
} from '@vellora/records/pipelines/trial-post.ts'
import { isPostState } from '@vellora/records/posts/post-states.ts'
import { LibraryCacheError } from '../library-cache/library-cache-error.ts'
import { type OnlineAsk, onlineAsker, type SourceDependencies } from '../library-cache/online-asker.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

/** What was made of a Post is not online any more; it may still be started over. */
export class CarryOnUnavailableError extends LibraryCacheError {
  override name = 'CarryOnUnavailableError'
}

type PostRef = Pick<MakingPost, 'pageId' | 'postId'>
type RedoRef = PostRef & Pick<MakingPost, 'version'> & { readonly redoId: string }
type PickUpBy = { readonly byHand?: boolean; readonly byAutopilot?: boolean; readonly byEvening?: boolean }

/** What this Computer asks and tells the online service about the Posts that it makes. */
export type MakingSource = {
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
  readonly redoWaits: (post: RedoRef, waits: RedoWaits) => Promise<void>
  readonly costWait: (post: PostRef & { readonly costOks?: number }, wait: CostWait) => Promise<void>
  readonly redoRecipe: (post: RedoRef, why: string) => Promise<void>
  readonly aiUsageWaits: (post: PostRef) => Promise<void>
  readonly aiUsageOver: (post: PostRef) => Promise<void>
  readonly pause: (post: PostRef, pause: ToolPause) => Promise<void>
  readonly step: (post: PostRef & Pick<MakingPost, 'version'>, report: StepBoundary) => Promise<void>
  /** False when the Post does not wait for that sign-in any more. */
  readonly continueMaking: (post: PostRef) => Promise<boolean>
  readonly fail: (post: PostRef, failure: MakingFailure) => Promise<void>
  readonly trialMade: (
    post: PostRef,
    version: number,
    files: readonly TrialMadeFile[],
    creditsSpent: number,
  ) => Promise<void>
  readonly workingFilesDue: () => Promise<readonly WorkingFilesDue[]>
}

const TAKE_OVER = 'Only an Editor or a Manager of the Page can take a Post over'
const POST_GONE = 'That Post is not there any more.'
const PIPELINE_GONE = 'That Pipeline is not there any more.'

/** A report of a making. Where a 409 counts as done, nobody wants to know any more. */
type Report = {
  readonly route: string
  readonly what: string
  readonly forbidden: string
  readonly doneOn: readonly number[]
  readonly retryable: (status: number) => boolean
}

const never = () => false
const unlessMalformed = (status: number) => status !== 400

const REPORTS = {
  redoWaits: {
    route: 'redo/waits',
    what: "say that a Redo waits for the Maker's OK",
    forbidden: "Only the Post's Maker's computer can say what a Redo waits for",
    doneOn: [200],
    retryable: status => status !== 409,
  },
  costWait: {
    route: 'cost-approval/waits',
    what: "say that a Post waits for the Maker's OK to an extra cost",
    forbidden: "Only the Post's Maker's computer can say what a Post waits for",
    doneOn: [200, 409],
    retryable: never,
  },
  redoRecipe: {
    route: 'redo/recipe',
    what: "say that a Redo's note needs a Recipe change",
    forbidden: "Only the Post's Maker's computer can say that a Redo's note needs a Recipe change",
    doneOn: [200, 409],
    retryable: never,
  },
  pause: {
    route: 'making/pause',
    what: 'say that a Post waits for a Tool Account',
    forbidden: "Only the Post's Maker's computer can say that it waits for a Tool Account",
    doneOn: [200, 409],
    retryable: unlessMalformed,
  },
  step: {
    route: 'making/step',
    what: 'say which step the Post is at',
    forbidden: "Only the Post's Maker's computer can say which step it is at",
    doneOn: [200, 409],
    retryable: unlessMalformed,
  },
  fail: {
    route: 'making/fail',
    what: 'say that making stopped',
    forbidden: "Only the Post's Maker's computer can say that making stopped",
    doneOn: [200, 409],
    retryable: unlessMalformed,
  },
  trialMade: {
    route: 'making/trial-made',
    what: 'say that the test Post is made',
    forbidden: "Only the Post's Maker's computer can say that the test Post is made",
    doneOn: [200, 409],
    retryable: unlessMalformed,
  },
} satisfies Record<string, Report>

const AI_USAGE = {
  waits: {
    what: 'say that the Post is Waiting for AI usage',
    forbidden: "Only the Post's Maker's computer can say that its AI usage ran out",
  },
  over: {
    what: "say that the Post's AI usage is back",
    forbidden: "Only the Post's Maker's computer can say that its AI usage is back",
  },
}

/** Every failure is thrown as a sentence for a person, marked whether the same call may work later. */
export function onlineMaking(dependencies: SourceDependencies): MakingSource {
  const ask = onlineAsker(dependencies)

  async function report(
    { pageId, postId }: PostRef,
    { route, what, forbidden, doneOn, retryable }: Report,
    json: unknown,
  ) {
    const path = `/pages/${pageId}/posts/${postId}/${route}`
    const { status } = await ask({ method: 'POST', path, json, what, forbidden })
    if (!doneOn.includes(status)) throw onlineAnswered(status, what, retryable(status))
  }

  async function tellAiUsage({ pageId, postId }: PostRef, news: keyof typeof AI_USAGE) {
    const words = AI_USAGE[news]
    const path = `/pages/${pageId}/posts/${postId}/ai-usage/${news}`
    const answer = await ask({ method: 'POST', path, ...words })
    if (answer.status !== 200) throw aiUsageRefusal(answer, words.what)
  }

  return {
    async list() {
      const what = 'read the Posts this computer makes'
      const forbidden = 'This sign-in may not make Posts'
      const { status, body } = await ask({ method: 'GET', path: '/computer/making', what, forbidden })
      if (status === 409) throw notAComputer('read the Posts it makes')
      if (status !== 200) throw onlineAnswered(status, what)
      return readable(
        readMakingList(body),
        'The online service sent something that is not a list of Posts to make',
      )
    },

    async pickUp(pageId, postId, by = {}) {
      const words = {
        what: 'pick the Post up',
        forbidden: 'Only an Editor or a Manager of the Page can pick a Post up',
        readsForbidden: pickUpRefusal,
      }
      const path = `/pages/${pageId}/posts/${postId}/pick-up${pickUpQuery(by)}`
      const { status, body } = await ask({ method: 'POST', path, ...words })
      if (status === 404) throw final(POST_GONE)
      if (status === 409) {
        throw final(pickUpRefusal(body) ?? 'That Post is not waiting to be picked up any more.')
      }
      if (status !== 200) throw onlineAnswered(status, words.what)
      return readable(readPickedUp(body, postId), 'The online service did not say the Post was picked up')
    },

    async makeTrial(pageId, pipelineId, format) {
      const test = testPostName(format)
      const refusal = (body: unknown) => trialRefusal(body, format)
      const words = {
        what: `make the ${test}`,
        forbidden: `Only an Editor or a Manager of the Page can make its ${test}`,
        readsForbidden: refusal,
      }
      const path = `/pages/${pageId}/pipelines/${pipelineId}/trial-post`
      const { status, body } = await ask({ method: 'POST', path, ...words })
      if (status === 404) throw final(PIPELINE_GONE)
      if (status === 409) throw final(refusal(body) ?? `The ${test} cannot be made now.`)
      if (status !== 200 && status !== 201) throw onlineAnswered(status, words.what)
      return readable(
        readTrialStarted(body, status === 200),
        `The online service did not say the ${test} was made`,
      )
    },

    async stopTrial(pageId, pipelineId, format) {
      const test = testPostName(format)
      const words = {
        what: `stop the ${test}`,
        forbidden: `Only an Editor or a Manager of the Page can stop its ${test}`,
      }
      const path = `/pages/${pageId}/pipelines/${pipelineId}/trial-post/stop`
      const { status, body } = await ask({ method: 'POST', path, ...words })
      if (status === 404) throw final(PIPELINE_GONE)
      if (status === 409) throw final(`The ${test} is not being made any more.`)
      if (status !== 200) throw onlineAnswered(status, words.what)
      return readable(readTrialStopped(body), `The online service did not say the ${test} was stopped`)
    },

    async carryOnPreview(pageId, postId) {
      const what = 'read what Carry on would keep of the Post'
      const path = `/pages/${pageId}/posts/${postId}/take-over`
      const { status, body } = await ask({ method: 'GET', path, what, forbidden: TAKE_OVER })
      if (status === 404) throw final(POST_GONE)
      if (status !== 200) throw onlineAnswered(status, what)
      return readable(readCarryOnPreview(body), 'The online service did not say what Carry on would keep')
    },

    async takeOver(pageId, postId, way) {
      const words = { what: 'take the Post over', forbidden: TAKE_OVER, readsForbidden: takeOverRefusal }
      const path = `/pages/${pageId}/posts/${postId}/take-over`
      const { status, body } = await ask({ method: 'POST', path, json: { way }, ...words })
      if (status === 404) throw final(POST_GONE)
      if (status === 409) throw notTakenOver(body)
      if (status !== 200) throw onlineAnswered(status, words.what)
      return readable(readPickedUp(body, postId), 'The online service did not say the Post was taken over')
    },

    redoWaits: (post, waits) =>
      report(post, REPORTS.redoWaits, { version: post.version, id: post.redoId, waits }),
    costWait: (post, wait) => report(post, REPORTS.costWait, { wait, oks: post.costOks ?? 0 }),
    redoRecipe: (post, why) =>
      report(post, REPORTS.redoRecipe, { version: post.version, id: post.redoId, why }),
    aiUsageWaits: post => tellAiUsage(post, 'waits'),
    aiUsageOver: post => tellAiUsage(post, 'over'),
    pause: (post, pause) => report(post, REPORTS.pause, pause),
    step: (post, boundary) => report(post, REPORTS.step, { ...boundary, version: post.version }),
    fail: (post, failure) => report(post, REPORTS.fail, failure),
    trialMade: (post, version, files, creditsSpent) =>
      report(post, REPORTS.trialMade, { version, files, creditsSpent }),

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
        'The online service did not say the Post was being made again',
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
        'The online service sent something that is not a list of Posts',
      )
    },
  }
}

function final(sentence: string): LibraryCacheError {
  return new LibraryCacheError(sentence, false)
}

function notAComputer(what: string): LibraryCacheError {
  return final(`This sign-in is not a computer's, so Vellora cannot ${what}. Sign in again.`)
}

function readable<Value>(read: ReadResult<Value>, sentence: string): Value {
  if (read.ok) return read.value
  throw new LibraryCacheError(`${sentence}: ${read.problems[0]}`, true)
}

function pickUpQuery({ byHand, byAutopilot, byEvening }: PickUpBy): string {
  if (byHand) return '?by=hand'
  if (byAutopilot) return '?by=autopilot'
  return byEvening ? '?by=evening' : ''
}

function pickUpRefusal(body: unknown): string | undefined {
  const refused = readPickUpRefused(body)
  return refused ? pickUpRefusalText(refused.refusal, refused.state) : undefined
}

function takeOverRefusal(body: unknown): string | undefined {
  const refused = readTakeOverRefused(body)
  return refused ? takeOverRefusalText(refused.refusal, refused.state) : undefined
}

function notTakenOver(body: unknown): LibraryCacheError {
  const sentence = takeOverRefusal(body) ?? 'That Post cannot be taken over any more.'
  return readTakeOverRefused(body)?.refusal === 'carry_on_unavailable'
    ? new CarryOnUnavailableError(sentence, false)
    : final(sentence)
}

/** The online service names a rule of its own beside the code "invalid". */
function trialRefusal(body: unknown, format?: PipelineFormat): string | undefined {
  if (!isRecord(body)) return undefined
  const code = body.error === 'invalid' ? body.rule : body.error
  return isOneOf(MAKE_TRIAL_REFUSALS, code) ? makeTrialProblemText(code, format) : undefined
}

function aiUsageRefusal({ body, status }: OnlineAnswered, what: string): LibraryCacheError {
  if (!isRecord(body) || !isOneOf(AI_USAGE_REFUSALS, body.error)) return onlineAnswered(status, what)
  return final(aiUsageRefusalText(body.error, isPostState(body.state) ? body.state : undefined))
}

import { fieldsOf, isOneOf } from '@vellora/records/core/parsed.ts'
import type { CreditCaps } from '@vellora/records/costs/cost-tools.ts'
import { readCreditCaps } from '@vellora/records/costs/credit-caps.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { AI_USAGE_REFUSALS, aiUsageRefusalText } from '@vellora/records/making/ai/ai-usage-limits.ts'
import type { MakingFailure } from '@vellora/records/making/making-failure.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { CostWait } from '@vellora/records/making/paid/cost-wait.ts'
import type { ToolPause } from '@vellora/records/making/paid/tool-pause.ts'
import type { RedoWaits } from '@vellora/records/making/redo/redo-waits.ts'
import type { StepBoundary } from '@vellora/records/making/step-boundary.ts'
import type { TrialMadeFile } from '@vellora/records/post-sheet/trial-made-files.ts'
import { isPostState } from '@vellora/records/posts/post-states.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import type { OnlineCalls } from '../../session/online-calls.ts'
import { unreadableAs } from '../../session/unreadable-answer.ts'
import { MAKES_ITS_POSTS, versionPath } from '../../session/version-path.ts'

export type PostRef = Pick<MakingPost, 'pageId' | 'postId'>
type RedoRef = PostRef & Pick<MakingPost, 'version'> & { readonly redoId: string }

/** What a making asks the online service and tells it about its Post. */
export type MakingReports = {
  /**
   * Asks for the start, and returns the Credit caps that the Post keeps from then on. Throws while it is not to be begun:
   * its Pipeline was paused, or the Post let go.
   */
  readonly begin: (post: Pick<MakingPost, 'postId' | 'version' | 'pickedUpAt'>) => Promise<CreditCaps>
  readonly redoWaits: (post: RedoRef, waits: RedoWaits) => Promise<void>
  readonly costWait: (post: PostRef & { readonly costOks?: number }, wait: CostWait) => Promise<void>
  readonly redoRecipe: (post: RedoRef, why: string) => Promise<void>
  readonly aiUsageWaits: (post: PostRef) => Promise<void>
  readonly aiUsageOver: (post: PostRef) => Promise<void>
  readonly pause: (post: PostRef, pause: ToolPause) => Promise<void>
  readonly step: (post: PostRef & Pick<MakingPost, 'version'>, report: StepBoundary) => Promise<void>
  readonly fail: (post: PostRef, failure: MakingFailure) => Promise<void>
  readonly trialMade: (
    post: PostRef,
    version: number,
    files: readonly TrialMadeFile[],
    spent: SpentByTool,
  ) => Promise<void>
}

/** A report of a making. A 409 in `doneOn` means that the Post has moved on and needs the report no more. */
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

export function makingReports({ send, read }: OnlineCalls): MakingReports {
  async function report(
    { pageId, postId }: PostRef,
    { route, doneOn, retryable, ...words }: Report,
    json: unknown,
  ) {
    await send({
      method: 'POST',
      path: `/pages/${pageId}/posts/${postId}/${route}`,
      json,
      ...words,
      success: doneOn,
      otherwise: (_, { status }) => onlineAnswered(status, words.what, retryable(status)),
    })
  }

  async function reportAiUsage({ pageId, postId }: PostRef, news: keyof typeof AI_USAGE) {
    const path = `/pages/${pageId}/posts/${postId}/ai-usage/${news}`
    await send({ method: 'POST', path, ...AI_USAGE[news], otherwise: aiUsageRefusal })
  }

  return {
    begin: ({ postId, version, pickedUpAt }) =>
      read(
        {
          method: 'PUT',
          path: `${versionPath(postId, version)}/begun`,
          json: { pickedUpAt },
          what: 'begin the Post',
          forbidden: MAKES_ITS_POSTS,
        },
        readCreditCaps,
        unreadableAs('The online service did not say that the Post may be begun: {problem}'),
      ),
    redoWaits: (post, waits) =>
      report(post, REPORTS.redoWaits, { version: post.version, id: post.redoId, waits }),
    costWait: (post, wait) => report(post, REPORTS.costWait, { wait, oks: post.costOks ?? 0 }),
    redoRecipe: (post, why) =>
      report(post, REPORTS.redoRecipe, { version: post.version, id: post.redoId, why }),
    aiUsageWaits: post => reportAiUsage(post, 'waits'),
    aiUsageOver: post => reportAiUsage(post, 'over'),
    pause: (post, pause) => report(post, REPORTS.pause, pause),
    step: (post, boundary) => report(post, REPORTS.step, { ...boundary, version: post.version }),
    fail: (post, failure) => report(post, REPORTS.fail, failure),
    trialMade: (post, version, files, spent) => report(post, REPORTS.trialMade, { version, files, spent }),
  }
}

function aiUsageRefusal(body: unknown): string | undefined {
  const { error, state } = fieldsOf(body)
  return isOneOf(AI_USAGE_REFUSALS, error)
    ? aiUsageRefusalText(error, isPostState(state) ? state : undefined)
    : undefined
}

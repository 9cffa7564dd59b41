import { stat } from 'node:fs/promises'
import {
  asSentence,
  inBoth,
  sentence,
  sentenceBy,
  sentences,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { UPLOADED_AUTO_OK } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { manualMakingView, shouldMakeNow } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { okStep } from '@vellora/records/making/manual/manual-record.ts'
import { orderAgainNote } from '@vellora/records/making/paid/paid-order-check.ts'
import { makingStoppedWording } from '@vellora/records/making/stop-reason.ts'
import type { SerialQueue } from '../base/serial-queue.ts'
import {
  type MakingOutcome,
  type ManualJob,
  NOT_YOURS,
  notMade,
  STOPPED,
} from '../making/process/worker-protocol.ts'
import { readJournal } from '../runner/journal-file.ts'
import type { ByHandOnline } from '../runner/post-steps/by-hand-online.ts'
import { describeFailure } from '../session/describe-failure.ts'
import {
  type ChannelsDeps,
  finishedOf,
  finishFactsOf,
  lookAtChannels,
  lookWhereItGoes,
} from './finish-card.ts'
import type { ManualMakingSource } from './manual-making-source.ts'
import { writeManualRecord } from './manual-record-file.ts'
import { isOver, type OpenPost, pathIn, pickedChoice, wordsFor } from './open-post.ts'
import { type BalanceDeps, lookAtBalance, paidAskOf } from './paid-card.ts'
import { cardOf } from './step-card.ts'

/** The button that a guarded step is made by. */
export type Press = Pick<ManualJob, 'paid' | 'checks' | 'finish' | 'aiMadeLabel'>

export type MakeStep = (
  post: MakingPost,
  job: ManualJob,
  signal: AbortSignal,
  onStatus: (line: string | null) => void,
) => Promise<MakingOutcome>

export type PostFlowDeps = BalanceDeps &
  ChannelsDeps & {
    readonly make: MakeStep
    readonly source: Pick<ManualMakingSource, 'read'>
    /** Takes a Post out of Failed. */
    readonly retryStep: (
      pageId: string,
      postId: string,
      options: { readonly orderAgain: boolean },
    ) => Promise<unknown>
    readonly online?: ByHandOnline
    readonly now: () => number
    readonly warn: (line: string) => void
    readonly inTurn: SerialQueue
    readonly publish: (post: OpenPost) => void
    readonly onFinished: () => void
  }

/** What moves an open Post on. `refresh`, `advance` and `startStep` are called in a turn. */
export type PostFlow = Pick<PostFlowDeps, 'publish' | 'now'> & {
  /** Works everything out again from the Post's folder, and publishes it. */
  readonly refresh: (post: OpenPost) => Promise<void>
  /** Refreshes, then does what needs nobody's decision. */
  readonly advance: (post: OpenPost) => Promise<void>
  /** Settles once the screen shows the step at work, not when the step is made. */
  readonly startStep: (post: OpenPost, stepId: string, press?: Press) => Promise<void>
  /** Looks at the balance or the Channels that the front card needs; by default only for the first time. */
  readonly look: (post: OpenPost, when?: 'again') => Promise<void>
  /** The next job waits for it, and keeps online what this could not. */
  readonly tellOnline: (post: OpenPost, tell: (online: ByHandOnline) => Promise<void>) => void
}

const FINISH_STOPPED = 'Stopped. Press Schedule when you are ready: what was sent is not sent again.'

export function createPostFlow(deps: PostFlowDeps): PostFlow {
  const { publish, now } = deps
  const logFailure = (post: OpenPost, error: unknown) =>
    deps.warn(`Post ${post.opened.post.postId}: ${describeFailure(error)}`)

  async function refresh(post: OpenPost) {
    try {
      Object.assign(post, await readAgain(post))
      void look(post)
    } catch (error) {
      post.problem = wordsFor(error, 'read what is made of this Post')
      logFailure(post, error)
    }
    publish(post)
  }

  async function look(post: OpenPost, when?: 'again') {
    const tool = post.paidAsk?.tool
    const looks: Promise<void>[] = []
    if (!post.platforms) looks.push(lookWhereItGoes(post, deps))
    if (tool && (when || !post.balances.has(tool))) looks.push(lookAtBalance(post, tool, deps))
    else if (post.view.next.kind === 'finish' && (when || !post.channels))
      looks.push(lookAtChannels(post, deps))
    await Promise.all(looks.map(each => each.then(() => publish(post))))
  }

  async function advance(post: OpenPost) {
    await refresh(post)
    for (const stepId of post.record.uploaded ? UPLOADED_AUTO_OK : []) {
      const { next } = post.view
      if (next.kind !== 'judge' || next.step !== stepId) continue
      await writeManualRecord(post, okStep(post.record, stepId))
      await refresh(post)
    }
    const stepId = shouldMakeNow(post.view, post.running?.step)
    if (stepId !== undefined) await startStep(post, stepId)
  }

  async function startStep(post: OpenPost, stepId: string, press: Press = {}) {
    const { uploaded } = post.record
    const pending = post.pendingChange?.step === stepId ? post.pendingChange : undefined
    const stop = new AbortController()
    post.halted = undefined
    post.problem = null
    if (post.extra?.step === stepId) post.extra = undefined
    post.running = { step: stepId, what: pending ? 'changing' : 'making', startedAt: now(), stop }
    await refresh(post)
    const job: ManualJob = {
      stopAfter: stepId,
      choice: pickedChoice(post),
      ...(pending && { change: { id: pending.id, note: pending.note } }),
      ...press,
      ...(uploaded && { uploaded: { source: uploaded.source, steps: post.lane.recipe.steps } }),
    }
    makeStep(post, job, stop).catch(error => logFailure(post, error))
  }

  async function makeStep(post: OpenPost, job: ManualJob, stop: AbortController) {
    let hasBegun = false
    function onStatus(line: string | null) {
      if (post.running?.stop !== stop) return
      hasBegun ||= line === null
      post.running = { ...post.running, note: line ?? undefined, isQueued: !hasBegun }
      publish(post)
    }
    await post.toldOnline
    const outcome = await takeOutOfFailed(post, job)
      .then(() => deps.make(post.opened.post, job, stop.signal, onStatus))
      .then(made => whyNotTheirs(post, made))
      .catch(error =>
        stop.signal.aborted
          ? STOPPED
          : notMade(wordsFor(error, sentence('make {name}', { name: `${job.stopAfter}` }))),
      )
    await deps.inTurn(async () => {
      noteOutcome(post, job, outcome)
      await (post.halted ? showHalt(post, post.halted.error) : advance(post))
      if (job.finish && post.finished) deps.onFinished()
    })
  }

  /** The button of a paid step stands beside what a second order may cost, so its press is the word for that. */
  async function takeOutOfFailed(post: OpenPost, { paid }: ManualJob) {
    const { pageId, postId } = post.opened.post
    if (!post.failedBy) return
    const orderAgain = post.failedBy === 'may_have_charged' && paid !== undefined
    const readAgain = async () => {
      post.opened = await deps.source.read(postId)
    }
    try {
      await deps.retryStep(pageId, postId, { orderAgain })
      if (orderAgain) await readAgain()
    } catch (error) {
      // A Failed Post can't be read. One that can was taken out of it elsewhere, by a Retry step there.
      await readAgain().catch(why => Promise.reject(isOver(why) ? why : error))
    }
    post.failedBy = undefined
  }

  /** A making only learns that it was refused; the online service says why. */
  async function whyNotTheirs(post: OpenPost, outcome: MakingOutcome): Promise<MakingOutcome> {
    if (outcome.kind === 'not_made' && outcome.reason === NOT_YOURS)
      await deps.source.read(post.opened.post.postId)
    return outcome
  }

  /** A change that ended before it began leaves the step made, so there is no failed card to show its error. */
  async function showHalt(post: OpenPost, error: Wording) {
    await refresh(post)
    if (post.view.next.kind !== 'judge') return
    post.problem = error
    publish(post)
  }

  function tellOnline(post: OpenPost, tell: (online: ByHandOnline) => Promise<void>) {
    post.toldOnline = Promise.resolve(post.toldOnline)
      .then(() => deps.online && tell(deps.online))
      .catch(error => logFailure(post, error))
  }

  return { publish, now, refresh, advance, startStep, look, tellOnline }
}

/** Gathered apart from the Post, so that a publication in between never shows a view without its cards. */
async function readAgain(post: OpenPost) {
  const { lane, record, running, halted, opened } = post
  const journal = await readJournal(post.folder)
  const outputs = new Set<string>()
  for (const { id, writes } of lane.steps) {
    if (await stat(pathIn(post, writes)).catch(() => false)) outputs.add(id)
  }
  const view = manualMakingView({
    steps: lane.steps,
    journal,
    outputs,
    record,
    running: running?.step,
    halted,
    creditCaps: opened.post.creditCaps,
  })
  const made = view.steps.filter(({ state }) => state === 'oked' || state === 'judge').map(({ id }) => id)
  const cards: [string, ManualCard][] = []
  for (const step of lane.recipe.steps) {
    if (made.includes(step.id)) cards.push([step.id, await cardOf(post, step)])
  }
  return {
    view,
    sentBack: journal.fixes ?? [],
    cards: Object.fromEntries(cards),
    paidAsk: await paidAskOf({ ...post, view }, journal),
    finishFacts: view.next.kind === 'finish' ? await finishFactsOf(post) : undefined,
    finished: await finishedOf(post),
  } satisfies Partial<OpenPost>
}

function noteOutcome(post: OpenPost, { stopAfter: step, paid, finish }: ManualJob, outcome: MakingOutcome) {
  post.running = undefined
  if (outcome.kind === 'failed') post.failedBy = outcome.failure.kind
  if (paid) post.balances.clear()
  if (outcome.kind === 'step_made') post.pendingChange = undefined
  if (outcome.kind === 'cost_wait') post.extra = { step, wait: outcome.wait }
  const error = whyHalted(outcome)
  if (error === undefined) return
  const isStopped = outcome.kind === 'stopped'
  if (finish) post.problem = isStopped ? FINISH_STOPPED : error
  else post.halted = { step, error, ...(isStopped && { stopped: true }) }
}

function whyHalted(outcome: MakingOutcome): Wording | undefined {
  if (outcome.kind === 'stopped') return 'Stopped.'
  if (outcome.kind === 'not_made') return inBoth(outcome.reason, outcome.reasonHe)
  if (outcome.kind !== 'failed') return undefined
  const { kind, tool } = outcome.failure
  const line = makingStoppedWording(outcome.failure)
  if (kind === 'step_failed') return line
  if (kind === 'may_have_charged' && tool)
    return sentences(
      line,
      sentenceBy(() => orderAgainNote(tool)),
    )
  return sentence(
    '{line} The Post is Failed now: press Retry step on its Post sheet or on Home to make this step again.',
    { line: asSentence(line) },
  )
}

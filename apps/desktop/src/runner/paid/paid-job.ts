import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import type { OrderMark, PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import type { RecentJob } from '@vellora/records/making/paid/higgsfield-recent-jobs.ts'
import type { WantedJob } from '@vellora/records/making/paid/paid-order-check.ts'
import { WordedError } from '../../base/worded-error.ts'
import { writeAndSync } from '../../files/write-atomically.ts'
import type { CredentialVault } from '../../session/credential-store.ts'
import type { ToolAccountRecord } from '../../tool-accounts/accounts.ts'
import { connectToMcp, type McpConnection } from '../../tool-accounts/mcp-client.ts'
import { callError, wasRefused } from '../../tool-accounts/mcp-errors.ts'
import { failureText } from '../../tool-accounts/sign-in-errors.ts'
import { signInTokens } from '../../tool-accounts/sign-in-renewal.ts'
import type { StepContext } from '../run-types.ts'
import { type IsOrderedFor, takeBought } from './bought-before.ts'
import { forgetOrder, markOrder } from './mark-order.ts'
import { type DownloadOptions, download, type PaidFile } from './paid-download.ts'
import { type JobAtHand, paidJobFailure } from './paid-job-failure.ts'
import { GIVEN_BACK, hasComeBack, type JobProgress, toolEstimateNote, waitForJob } from './paid-job-wait.ts'
import { type OrderEvidence, settleOrdering, unsettled } from './settle-ordering.ts'
import { SIGN_IN_SLACK_MS, usableSignIn } from './tool-call.ts'

type JobIds = PaidJob['ids']

/** How one thing is bought from a tool. */
export type PaidJobTool = PaidFile & {
  readonly tool: CostTool
  /** "the narration" */
  readonly item: string
  readonly isOrderedFor: IsOrderedFor
  /** What the tool does on an order: "made", "started". */
  readonly did: string
  /** Asks the price without ordering. */
  readonly price: (mcp: McpConnection) => Promise<unknown>
  /** The job that the tool started though it was only asked the price. */
  readonly jobInPrice: (
    answer: unknown,
  ) => { readonly ids?: JobIds | undefined; readonly credits?: number | undefined } | undefined
  readonly readPrice: (answer: unknown) => ReadResult<number>
  /** How long the tool says it will take. */
  readonly estimatedMs?: (answer: unknown) => number | undefined
  readonly order: (mcp: McpConnection) => Promise<unknown>
  readonly readOrder: (answer: unknown) => ReadResult<JobIds>
  readonly poll: (mcp: McpConnection, ids: JobIds) => Promise<ReadResult<JobProgress>>
  /** For a tool that shows what became of an order. */
  readonly check?: {
    readonly evidence: OrderEvidence
    readonly wanted: WantedJob
    readonly idsOf: (found: RecentJob) => JobIds
  }
}

export type PaidJobOptions = {
  readonly account: ToolAccountRecord
  readonly store: CredentialVault
  /** For everything together, from the connection to the download. */
  readonly timeoutMs: number
  readonly timeLimit?: (ms: number) => AbortSignal
  readonly minPollMs: number
  readonly downloadRetryMs: number
  readonly maxDownloadBytes: number
  /** How long an order that was cut off may take to reach the tool. */
  readonly orderArrivesMs?: number
}

/**
 * Buys one thing and writes it to the step's output. The journal has the order before it goes out and the job as soon
 * as the tool names it, so that a later try collects what was paid for and never pays for it again. What an earlier
 * Version bought with the same order is taken as it is.
 */
export async function runPaidJob(
  tool: PaidJobTool,
  options: PaidJobOptions,
  context: StepContext,
): Promise<void> {
  if (await takeBought(context, tool.isOrderedFor)) return
  const { account, store, timeoutMs, timeLimit = AbortSignal.timeout } = options
  const signIn = await usableSignIn(account, store, { marginMs: timeoutMs + SIGN_IN_SLACK_MS })
  const stop = AbortSignal.any([context.signal, timeLimit(timeoutMs)])
  const job: JobAtHand = { phase: 'before' }
  let mcp: McpConnection | undefined
  try {
    mcp = await connectToMcp(account, signInTokens(account, store, signIn), stop)
    const url = await paidResult({ tool, options, context, stop, mcp, job })
    const { downloadRetryMs: retryMs, maxDownloadBytes: maxBytes } = options
    await saveResult(tool, account, url, { stop, retryMs, maxBytes }, context.output)
  } catch (error) {
    throw paidJobFailure(error, { tool, account, timeoutMs, stop, stopped: context.signal, job })
  } finally {
    await mcp?.close()
  }
}

type Deal = {
  readonly tool: PaidJobTool
  readonly options: PaidJobOptions
  readonly context: StepContext
  readonly stop: AbortSignal
  readonly mcp: McpConnection
  /** How far the money is. It changes as the deal goes on. */
  readonly job: JobAtHand
}

/** The address of what was bought: what an earlier try paid for comes first. */
async function paidResult(deal: Deal): Promise<string> {
  const { tool, context, job } = deal
  const { earlierOrdering, earlierJobs } = context
  // The Recipe may have given the step another tool since.
  const adopted = earlierOrdering?.tool === tool.tool && (await settle(deal, earlierOrdering))
  const earlier = adopted || earlierJobs.findLast(paid => paid.tool === tool.tool)
  if (earlier) {
    job.phase = 'resuming'
    job.paid = { job: earlier }
    const ended = await untilEnded(deal, earlier.ids)
    if (ended.state === 'done') return ended.url
    // Its credits still count: nothing tells that they came back.
    await context.recordJob({ ...earlier, failed: true })
    job.phase = 'before'
    job.paid = undefined
  }
  return orderAnew(deal)
}

/** Finds the job that an unanswered order became, if the tool has one. */
async function settle(deal: Deal, mark: OrderMark): Promise<PaidJob | undefined> {
  const { tool, options, context, stop, mcp } = deal
  const { account, orderArrivesMs: arrivesMs } = options
  const { check, what } = tool
  const settled = await settleOrdering({
    mark,
    mcp,
    evidence: check?.evidence,
    wanted: check ? [check.wanted] : [],
    known: context.earlierJobs.flatMap(({ ids }) => Object.values(ids)),
    accountName: account.name,
    what,
    stop,
    arrivesMs,
  })
  if (settled.kind === 'ask') throw unsettled(account.id, settled.why)
  const [match] = settled.kind === 'adopt' ? settled.found : []
  if (!check || !match) {
    await context.clearOrdering()
    return undefined
  }
  const { price } = await askPrice(deal)
  const job: PaidJob = { tool: tool.tool, ids: check.idsOf(match.recent), credits: price }
  await context.recordJob(job)
  return job
}

async function orderAnew(deal: Deal): Promise<string> {
  const { tool, options, context, stop, mcp, job } = deal
  const { what } = tool
  const { price, estimatedMs } = await askPrice(deal)
  context.cost?.hold({ tool: tool.tool, price, what: tool.item, call: what })
  const balance = await tool.check?.evidence.balance(mcp)
  await markOrder(
    context,
    { tool: tool.tool, price, ...(typeof balance === 'number' && { balance }) },
    sentence('it did not order the {what}: nothing was paid for', { what: asSentence(what) }),
    stop,
  )

  job.phase = 'ordering'
  const answer = await tool.order(mcp).catch(async (error: unknown) => {
    if (wasRefused(error)) await forgetOrder(context)
    throw error
  })
  const ids = readOrThrow(tool.readOrder(answer))
  job.phase = 'paid'
  const paid = { tool: tool.tool, ids, credits: price }
  await recordPaid(deal, paid)
  if (estimatedMs !== undefined) {
    context.reportProgress({ etaMs: estimatedMs, note: toolEstimateNote(options.account.name, estimatedMs) })
  }
  const ended = await untilEnded(deal, ids)
  if (ended.state === 'done') return ended.url
  const now = ended.charged ? null : ((await tool.check?.evidence.balance(mcp)) ?? null)
  const isFree = hasComeBack(balance, now)
  const failed: PaidJob = { ...paid, ...(isFree && { credits: 0 }), failed: true }
  await context.recordJob(failed)
  if (!isFree) {
    job.paid = { job: failed }
    throw new WordedError(ended.why)
  }
  job.phase = 'before'
  job.paid = undefined
  throw new WordedError(sentences(ended.why, GIVEN_BACK))
}

async function askPrice(
  deal: Deal,
): Promise<{ readonly price: number; readonly estimatedMs: number | undefined }> {
  const { tool, options, mcp, job } = deal
  const answer = await tool.price(mcp)
  const made = tool.jobInPrice(answer)
  if (made) {
    job.phase = 'paid'
    const { name } = options.account
    const { ids, credits = 0 } = made
    if (ids) await recordPaid(deal, { tool: tool.tool, ids, credits })
    throw new WordedError(madeWhenAsked({ name, did: tool.did, what: tool.what, isKnown: Boolean(ids) }))
  }
  return { price: readOrThrow(tool.readPrice(answer)), estimatedMs: tool.estimatedMs?.(answer) }
}

async function recordPaid({ context, job }: Deal, paid: PaidJob): Promise<void> {
  job.paid = { job: paid }
  await context.recordJob(paid).catch((error: unknown) => {
    job.paid = { job: paid, notWritten: failureText(error) }
    throw error
  })
}

function untilEnded({ tool, options, stop, mcp }: Deal, ids: JobIds) {
  return waitForJob(tool, mcp, ids, { stop, minPollMs: options.minPollMs })
}

async function saveResult(
  tool: PaidJobTool,
  account: ToolAccountRecord,
  url: string,
  options: DownloadOptions,
  output: string,
): Promise<void> {
  const bytes = await download(tool, account, url, options)
  await writeAndSync(output, bytes).catch((cause: unknown) => {
    const why = notOnDisk(tool.what, cause)
    // What was paid for is still there to be collected.
    throw callError(why, false, { retryable: true, cause })
  })
}

function readOrThrow<Value>(read: ReadResult<Value>): Value {
  if (read.ok) return read.value
  throw new WordedError(sentences(...read.problems))
}

/** A tool that was only asked the price made the thing. `isKnown`: by ids that it can be collected with. */
export function madeWhenAsked({
  name,
  did,
  what,
  isKnown,
}: {
  readonly name: string
  readonly did: string
  readonly what: string
  readonly isKnown: boolean
}): Sentence {
  const made = sentence(
    '{name} {did} the {what} when it was only asked the price, so it may have charged for it.',
    { name, did, what: asSentence(what) },
  )
  return isKnown
    ? made
    : sentences(made, sentence("Look in {name}'s history before making it again.", { name }))
}

export function notOnDisk(what: string, cause: unknown): Sentence {
  return sentence("Vellora could not write the {what} to this computer's disk ({problem}).", {
    what: asSentence(what),
    problem: failureText(cause),
  })
}

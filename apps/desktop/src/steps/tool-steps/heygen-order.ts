import { createHash } from 'node:crypto'
import { basename } from 'node:path'
import { readHeygenAccount } from '@vellora/records/accounts/heygen-key.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import type { Fields } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { heygenCost } from '@vellora/records/costs/heygen-price.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { systemClock } from '../../base/clock.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { markOrder } from '../../runner/paid/mark-order.ts'
import type { StepContext } from '../../runner/run-types.ts'
import { MayHaveCharged, ToolPaused } from '../../runner/step-failures.ts'
import { type HeygenClient, HeygenError } from '../../tool-accounts/heygen-client.ts'
import { wasSignInRefused } from '../../tool-accounts/mcp-errors.ts'
import { HEYGEN_TOP_UP_PAGE } from '../../tool-accounts/tool-balances.ts'

/** One try of a step at buying its video. */
export type VideoPurchase = {
  readonly step: Step
  readonly context: StepContext
  readonly client: HeygenClient
  readonly body: Fields
  readonly seconds: number
  /** The step's own stop, or its time limit. */
  readonly stop: AbortSignal
  readonly throwIfStopped: () => void
  readonly pollMs: number
  readonly retryMs: number
  readonly now: () => number
}

/** How long HeyGen can be trusted to know an order by its key. */
const IDEMPOTENCY_KEPT_MS = 23 * HOUR_MS
const ORDER_TRIES = 4

/**
 * Orders the video. Returns its id, and the balance before it where that is known. The order's key is made from the time
 * in the journal's mark, so an order whose answer was lost goes out again as the same one.
 */
export async function orderVideo(
  purchase: VideoPurchase,
): Promise<{ readonly videoId: string; readonly balance?: number | undefined }> {
  const { step, context, seconds } = purchase
  const unanswered = unansweredOrderTime(purchase)
  const { at, balance } = unanswered ? { at: unanswered } : await markNewOrder(purchase)
  const digest = createHash('sha256')
    .update(`${basename(context.postFolder)}|${step.id}|${at}`)
    .digest('hex')
  const videoId = await send(purchase, `vellora-${digest.slice(0, 40)}`, unanswered !== undefined)
  await context.recordJob({ tool: 'heygen', ids: { video_id: videoId }, credits: heygenCost(seconds) })
  return { videoId, balance }
}

function unansweredOrderTime({ context: { earlierOrdering: mark }, now }: VideoPurchase): string | undefined {
  if (mark?.tool !== 'heygen') return undefined
  if (now() - Date.parse(mark.at ?? '') <= IDEMPOTENCY_KEPT_MS) return mark.at
  // Of this kind so that the Maker can order again: Retry step alone would meet the same mark for ever.
  throw new MayHaveCharged(
    'An earlier try asked HeyGen to make the video and Vellora never heard its answer, and that was too long ago for HeyGen to say which video it was. Look at your videos in HeyGen before making it again.',
    'heygen',
  )
}

async function markNewOrder(purchase: VideoPurchase) {
  const { context, seconds, stop, now } = purchase
  const what = `a presenter video of about ${seconds} ${seconds === 1 ? 'second' : 'seconds'}`
  context.cost?.hold({ tool: 'heygen', price: heygenCost(seconds), what, call: 'presenter video' })
  const balance = await checkBalance(purchase)
  const at = await markOrder(
    context,
    { tool: 'heygen', price: heygenCost(seconds) },
    sentence('it did not order the {what}: nothing was paid for', { what: asSentence('video') }),
    stop,
    now,
  )
  return { at, balance }
}

/** A balance that cannot be read does not hold the order up. */
async function checkBalance({ step, client, throwIfStopped }: VideoPurchase): Promise<number | undefined> {
  const account = await client.me().catch((error: unknown) => {
    if (wasSignInRefused(error)) throw error
  })
  throwIfStopped()
  const { balanceUsd } = readHeygenAccount(account)
  if (balanceUsd !== undefined && balanceUsd <= 0)
    throw emptyBalance(step, 'the balance read from HeyGen is $0')
  return balanceUsd
}

/** A lost answer is asked for again, each time later. */
async function send(purchase: VideoPurchase, key: string, wasSentBefore: boolean): Promise<string> {
  const { stop, throwIfStopped, retryMs } = purchase
  for (let lost = 0; ; lost += 1) {
    try {
      return await sendWhenNotBusy(purchase, key)
    } catch (error) {
      if (!(error instanceof HeygenError)) throw error
      if (!error.retryable || lost === ORDER_TRIES - 1) {
        throw await orderFailure(purchase, error, wasSentBefore || lost > 0)
      }
      await systemClock.wait(retryMs * 2 ** lost, stop)
      throwIfStopped()
    }
  }
}

/** HeyGen makes only some videos at a time. */
async function sendWhenNotBusy(purchase: VideoPurchase, key: string): Promise<string> {
  const { client, body, stop, throwIfStopped, pollMs } = purchase
  for (;;) {
    try {
      return (await client.createVideo(body, key)).videoId
    } catch (error) {
      if (!(error instanceof HeygenError)) throw error
      throwIfStopped()
      if (error.status !== 429) throw error
      await systemClock.wait(Math.max(error.retryAfterMs ?? 0, pollMs), stop)
      throwIfStopped()
    }
  }
}

async function orderFailure(
  { step, context }: VideoPurchase,
  error: HeygenError,
  mayBeMadeAlready: boolean,
): Promise<Error> {
  if (error.mayHaveRun) {
    return new PermanentStepFailure(
      'HeyGen did not answer when Vellora asked it to make the video, so the video may have been started. Press Retry step: Vellora asks again in a way that cannot make it twice.',
      { cause: error },
    )
  }
  // A refusal says nothing of an earlier send. Without the mark, that video would be paid for again.
  if (!mayBeMadeAlready) await context.clearOrdering()
  if (error.signInRefused) return error
  if (error.status === 402) {
    const detail = `HeyGen answered 402 when Vellora asked it to make the video (${error.detail})`
    return emptyBalance(step, detail, error)
  }
  return new PermanentStepFailure(
    sentence('HeyGen would not make the video ({said})', { said: asSentence(error.detailWording) }),
    { cause: error },
  )
}

function emptyBalance({ name }: Step, detail: string, cause?: unknown): ToolPaused {
  const why = sentence(
    '{step} needs HeyGen, but the HeyGen API balance is empty. Add to it at {page}, then press Retry. ({detail})',
    { step: name, page: HEYGEN_TOP_UP_PAGE, detail },
  )
  return new ToolPaused(why, 'credits', 'heygen', { cause })
}

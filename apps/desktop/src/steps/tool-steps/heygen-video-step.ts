/*
 * Makes a presenter video through HeyGen and writes it to the step's output. A run checks for a
 * result already bought, then the key, then takes a place at the gate, and only then collects an
 * earlier video or orders a new one. Whichever it is, the video is polled until it ends and then
 * downloaded. From the order on, money may be spent, so failures are worded to say whether the
 * video is paid for, and jobs are recorded so that a later run can collect them.
 */
import { readFile } from 'node:fs/promises'
import { heygenKeyExpiry, heygenPauseWhy, readHeygenAccount } from '@vellora/records/accounts/heygen-key.ts'
import { isText } from '@vellora/records/core/parsed.ts'
import { asSentence, type Sentence, sentence, sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import { heygenCost, heygenSecondsOf } from '@vellora/records/costs/heygen-price.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { HEYGEN_VIDEO_ACTION, type HeygenVideo } from '@vellora/records/steps/tools/heygen-step.ts'
import { systemClock } from '../../base/clock.ts'
import { howLong } from '../../base/how-long.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError, wordingOf } from '../../base/worded-error.ts'
import { writeAndSync } from '../../files/write-atomically.ts'
import { takeBought } from '../../runner/paid/bought-before.ts'
import {
  DEFAULT_DOWNLOAD_RETRY_MS,
  DEFAULT_MAX_DOWNLOAD_BYTES,
  download,
} from '../../runner/paid/paid-download.ts'
import {
  DEFAULT_MIN_POLL_MS,
  GIVEN_BACK,
  hasComeBack,
  ORDERED_AGAIN,
} from '../../runner/paid/paid-job-wait.ts'
import { toolCall } from '../../runner/paid/tool-call.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { ToolPaused, UncollectableJob, withFullStop } from '../../runner/step-failures.ts'
import type { SecretStore } from '../../session/chunked-credential-store.ts'
import { HEYGEN } from '../../tool-accounts/accounts.ts'
import {
  type HeygenClient,
  HeygenError,
  type HeygenVideoState,
  heygenClient,
} from '../../tool-accounts/heygen-client.ts'
import { loadHeygenKey } from '../../tool-accounts/heygen-key.ts'
import { orderVideo, type VideoPurchase } from './heygen-order.ts'
import { type RunningGate, runningGate } from './running-gate.ts'

export type HeygenVideoStepDeps = {
  readonly store: Pick<SecretStore, 'get'>
  readonly clientFor?: (key: string) => HeygenClient
  readonly gate?: RunningGate
  readonly timeoutMs?: number
  readonly minPollMs?: number
  /** The first wait before an unanswered order is sent again; each next one is twice as long. */
  readonly retryMs?: number
  readonly downloadRetryMs?: number
  readonly maxDownloadBytes?: number
  readonly now?: () => number
}

/**
 * Covers the whole run from before the gate to the end of the download, not just the making of the
 * video.
 */
const HEYGEN_VIDEO_TIMEOUT_MS = 30 * 60_000
/**
 * Counted in a row: an answer that arrives sets the count back to 0.
 */
const POLL_FAILURES = 5
const VIDEO_FILE = { what: 'video', file: { accepts: /^video\//i, is: 'a video' } }
const PAID_FOR = 'The video is paid for. Retry step collects it.'
const VIDEO_GONE = 'HeyGen no longer has the video that was paid for.'
const NOT_GIVEN_BACK = 'It counts as paid for: HeyGen does not show that the money came back.'
const WAITING_NOTES = { pending: 'HeyGen has the video in line', processing: 'HeyGen is making the video' }

/**
 * Made once for the module, so that steps built without a gate of their own all queue at the same
 * one.
 */
const sharedGate = runningGate()

/** Has HeyGen make a presenter say a script, from the Member's API balance. */
export function heygenVideoStep({
  store,
  clientFor = key => heygenClient({ key }),
  gate = sharedGate,
  timeoutMs = HEYGEN_VIDEO_TIMEOUT_MS,
  minPollMs: pollMs = DEFAULT_MIN_POLL_MS * 5,
  retryMs = 2000,
  downloadRetryMs = DEFAULT_DOWNLOAD_RETRY_MS,
  maxDownloadBytes: maxBytes = DEFAULT_MAX_DOWNLOAD_BYTES,
  now = Date.now,
}: HeygenVideoStepDeps): StepExecutor {
  return async (step, context) => {
    const call = toolCall(step, 'heygen', HEYGEN_VIDEO_ACTION)
    const script = await scriptOf(step, context.inputs)
    // The comparison uses trimmed scripts, so a change in outer blank space alone does not count
    // as a new script. When this succeeds the step ends before it needs a key.
    if (await takeBought(context, async inputs => (await scriptOf(step, inputs)) === script)) return
    const client = clientFor(await usableKey(step, store, now()))
    // HeyGen has the whole script said, and charges for it, whatever length the step names.
    const seconds = Math.max(call.seconds ?? 0, heygenSecondsOf(script))
    const order = { body: orderBody(call, script), seconds }
    // The clock starts here, so time spent waiting at the gate uses up part of the limit.
    const stop = AbortSignal.any([context.signal, AbortSignal.timeout(timeoutMs)])
    const throwIfStopped = () => {
      if (stop.aborted) throw stopped(context.signal, timeoutMs)
    }
    // Stands outside the `try`, because `release` exists only once a place has been given. From
    // then on `finally` hands it back on success, failure and stop alike.
    const release = await gate.acquire(stop)
    try {
      const url = await finishedVideo({
        step,
        context,
        client,
        ...order,
        stop,
        throwIfStopped,
        pollMs,
        retryMs,
        now,
      })
      const bytes = await download(VIDEO_FILE, HEYGEN, url, {
        stop,
        retryMs: downloadRetryMs,
        maxBytes,
      }).catch((error: unknown) => {
        // A stop makes the download fail too. Checking for it first reports the stop or the time
        // limit and not a broken download.
        throwIfStopped()
        throw error
      })
      await writeAndSync(context.output, bytes)
    } catch (error) {
      // A key that HeyGen refuses at any point after the gate becomes a pause to sign in again, so
      // the helpers below let that error through unwrapped.
      throw error instanceof HeygenError && error.signInRefused
        ? keyPause(step, error.detail, { cause: error })
        : error
    } finally {
      release()
    }
  }
}

/**
 * Settings that were not chosen are left out of the body altogether: without a `voiceId` there is
 * no `voice_id` field, not one that is undefined.
 */
export function orderBody({ avatarId, voiceId, aspectRatio, resolution }: HeygenVideo, script: string) {
  return {
    type: 'avatar',
    avatar_id: avatarId,
    script: script.trim(),
    ...(voiceId !== undefined && { voice_id: voiceId }),
    ...(aspectRatio !== undefined && { aspect_ratio: aspectRatio }),
    ...(resolution !== undefined && { resolution }),
    output_format: 'mp4',
  }
}

/**
 * Fails before anything is ordered. A missing key and an ended one both pause the step, but only
 * the missing one is flagged `notConnected`.
 */
async function usableKey(step: Step, store: HeygenVideoStepDeps['store'], now: number): Promise<string> {
  const stored = await loadHeygenKey(store)
  if (!stored) throw keyPause(step, asSentence('no key is kept'), { notConnected: true })
  if (heygenKeyExpiry(stored.expiresAt, now).state === 'ended')
    throw keyPause(step, asSentence("the key's time has passed"))
  return stored.key
}

async function scriptOf({ id }: Step, [file = '']: readonly string[]): Promise<string> {
  const script = (await readFile(file, 'utf8')).trim()
  if (script !== '') return script
  throw new PermanentStepFailure(
    sentence('Step "{id}": the script is empty, so there is nothing for the presenter to say.', { id }),
  )
}

/** The finished video's address. What an earlier try paid for is collected; only if that failed is one ordered. */
async function finishedVideo(purchase: VideoPurchase): Promise<string> {
  const { context } = purchase
  // The latest HeyGen job counts, since an order placed after a failed one replaces it.
  const job = context.earlierJobs.findLast(({ tool }) => tool === 'heygen')
  const earlierId = job?.ids.video_id
  const earlier = isText(earlierId) ? await earlierVideo(purchase, earlierId) : undefined
  // An order that was sent in its place may be unanswered still.
  if (job && earlier?.status === 'failed')
    await context.recordJob({ ...job, failed: true }, { stillOrdering: true })
  // `untilEnded` returns only completed or failed videos and throws otherwise, so a new order
  // follows only a known failure or the lack of an earlier video. An earlier video that could not
  // be read never leads to a second purchase.
  const video = earlier?.status === 'completed' ? earlier : await newVideo(purchase)
  if (video.videoUrl !== undefined) return video.videoUrl
  throw new PermanentStepFailure('HeyGen says the video is ready but gave no address for it.')
}

/** One that HeyGen no longer has would fail every Retry step, so its Maker is asked whether to order again. */
function earlierVideo(purchase: VideoPurchase, videoId: string): Promise<HeygenVideoState> {
  return untilEnded(purchase, videoId).catch((cause: unknown) => {
    if (!(cause instanceof HeygenError && cause.status === 404)) throw afterTheOrder(cause, purchase)
    throw new UncollectableJob(VIDEO_GONE, 'heygen', { video_id: videoId }, { cause })
  })
}

/**
 * `orderVideo` records the job before polling starts, so if the wait breaks off here, the next run
 * finds the id and collects the video. For that reason a 404 is not treated as final at this
 * point, unlike in `earlierVideo`.
 */
async function newVideo(purchase: VideoPurchase): Promise<HeygenVideoState> {
  const { context, client } = purchase
  const { videoId, balance } = await orderVideo(purchase)
  const video = await untilEnded(purchase, videoId).catch((cause: unknown) => {
    throw afterTheOrder(cause, purchase)
  })
  if (video.status !== 'failed') return video
  // An empty failure message falls through to the code, and an empty code to the fixed words.
  const failed = sentence('{name} could not make the {what}: {said}', {
    ...{ name: HEYGEN.name, what: asSentence(VIDEO_FILE.what) },
    said: withFullStop(video.failureMessage || video.failureCode || 'it did not say why'),
  })
  // Compared with the balance from before the order to see whether the price came back. An account
  // that cannot be read must not hide the failure itself, so that error is dropped.
  const now = readHeygenAccount(await client.me().catch(() => undefined)).balanceUsd
  const isFree = hasComeBack(balance, now)
  const credits = isFree ? 0 : heygenCost(purchase.seconds)
  // Records the same video id again, now as failed, with 0 credits if the money came back and the
  // full price if not.
  await context.recordJob({ tool: 'heygen', ids: { video_id: videoId }, credits, failed: true })
  throw new PermanentStepFailure(
    sentences(failed, ...(isFree ? [GIVEN_BACK] : [asSentence(NOT_GIVEN_BACK), ORDERED_AGAIN])),
  )
}

/** What ended the wait for a video, and that it is paid for. */
function afterTheOrder(cause: unknown, { context }: VideoPurchase): unknown {
  const isKeyRefused = cause instanceof HeygenError && cause.signInRefused
  // Only the Maker's own stop passes unchanged. When the time limit ends the wait, the message
  // does gain the words that the video is paid for.
  if (isKeyRefused || context.signal.aborted) return cause
  return new WordedError(sentences(withFullStop(wordingOf(cause)), PAID_FOR), { cause })
}

/**
 * Polls until the video is completed or failed. Errors that are not retryable end the wait at
 * once; retryable ones end it on the fifth in a row, so four failures, one good answer and four
 * more failures carry on.
 */
async function untilEnded(purchase: VideoPurchase, videoId: string): Promise<HeygenVideoState> {
  const { context, client, stop, throwIfStopped, pollMs } = purchase
  for (let failures = 0; ; ) {
    throwIfStopped()
    let waitMs = pollMs
    try {
      const video = await client.getVideo(videoId)
      if (video.status === 'completed' || video.status === 'failed') return video
      failures = 0
      context.reportProgress({ note: WAITING_NOTES[video.status] })
    } catch (error) {
      failures += 1
      if (!(error instanceof HeygenError && error.retryable) || failures === POLL_FAILURES) throw error
      // HeyGen's own waiting time is used as given, even when it is shorter than `pollMs`.
      waitMs = error.retryAfterMs ?? pollMs
    }
    await systemClock.wait(waitMs, stop)
  }
}

function keyPause(
  step: Step,
  detail: string | Sentence,
  options: { readonly notConnected?: boolean; readonly cause?: unknown } = {},
): ToolPaused {
  const why = sentenceBy(() => heygenPauseWhy(step.name, options.notConnected === true))
  return new ToolPaused(
    sentence('{why} ({detail})', { why: asSentence(why), detail }),
    'sign_in',
    'heygen',
    options,
  )
}

/**
 * The combined signal does not tell who stopped it, so the step's own signal is looked at: if that
 * is not aborted, it was the time limit.
 */
function stopped(ownStop: AbortSignal, timeoutMs: number): Error {
  return new WordedError(
    ownStop.aborted
      ? 'Making was stopped before the video was ready.'
      : sentence('{name} had not finished the {what} after {time}, so Vellora stopped waiting for it.', {
          ...{ name: HEYGEN.name, what: asSentence(VIDEO_FILE.what) },
          time: sentenceBy(() => howLong(timeoutMs)),
        }),
  )
}

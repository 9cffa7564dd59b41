import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { isPositive } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { moveOver } from '../../../files/move-and-remove.ts'
import { argv } from '../../../programs/argv.ts'
import { leaveOutEditList } from '../../../programs/edit-list.ts'
import { ffmpegProgress } from '../../../programs/ffmpeg-progress.ts'
import { isRefusal } from '../../../programs/program-failures.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { inParts } from '../../../runner/step-progress.ts'

const MEGABYTE = 1024 * 1024
/** An encoder misses its bit rate a little, so only this share of the limit is aimed at. */
const SMALLER_AIM = 0.92
const LEAST_PICTURE_BITS_PER_SECOND = 500_000
const TRIES = 2
const PASS_TIMEOUT_MS = 10 * 60_000
const SHRINKING = 'Making the video smaller'

type Report = (progress: StepProgress) => void

export type SizeBudget = {
  readonly megabytes: number
  readonly seconds: number
  readonly soundBitsPerSecond: number
}

/** Encodes a video's picture again at a bit rate. */
export type Shrink = (job: {
  readonly input: string
  readonly output: string
  readonly pictureBitsPerSecond: number
  readonly work: string
  readonly progress?: { readonly seconds: number; readonly report: Report } | undefined
  readonly signal: AbortSignal
}) => Promise<void>

export type SizeLimitJob = SizeBudget & {
  /** Replaced when it is made smaller. */
  readonly file: string
  readonly work: string
  readonly shrink: Shrink
  readonly progress?: Report | undefined
  readonly signal: AbortSignal
}

/** Sizes are in bytes. A video that was made smaller may still be over its limit. */
export type SizeLimitResult =
  | { readonly done: 'fits' }
  | { readonly done: 'too long'; readonly from: number }
  | {
      readonly done: 'smaller'
      readonly from: number
      readonly to: number
      readonly pictureBitsPerSecond: number
      readonly tries: number
    }

/** The picture's bit rate that fits a budget, or `undefined` when it would be too low to look at. */
export function pictureBitsPerSecondUnder(budget: SizeBudget): number | undefined {
  const bytes = pictureBytesToAimAt(budget)
  return bytes === undefined ? undefined : usableRate((bytes * 8) / budget.seconds)
}

/** Encodes a video that is over its size limit again, twice at most. */
export async function keepUnderLimit(job: SizeLimitJob): Promise<SizeLimitResult> {
  const { file, seconds, work, shrink, signal } = job
  const limit = job.megabytes * MEGABYTE
  const { size: from } = await stat(file)
  if (from <= limit) return { done: 'fits' }
  let pictureBitsPerSecond = pictureBitsPerSecondUnder(job)
  if (pictureBitsPerSecond === undefined) return { done: 'too long', from }

  const output = join(work, 'smaller.mp4')
  // One part for both tries, so that the second doesn't start the bar again.
  const [report] = job.progress ? inParts(job.progress, [1]) : []
  for (let tries = 1; ; tries++) {
    await shrink({
      input: file,
      output,
      pictureBitsPerSecond,
      work,
      progress: report && { seconds, report },
      signal,
    })
    const { size: to } = await stat(output)
    const tighter: number | undefined =
      to > limit && tries < TRIES ? tighterRate(job, pictureBitsPerSecond, to) : undefined
    if (tighter === undefined) {
      await moveOver(output, file)
      return { done: 'smaller', from, to, pictureBitsPerSecond, tries }
    }
    pictureBitsPerSecond = tighter
  }
}

/** Shrinks in two passes of x264, and copies the sound as it is. */
export function ffmpegShrink(ffmpeg: string): Shrink {
  return async ({ input, output, pictureBitsPerSecond, work, progress, signal }) => {
    const shared = argv`-y -v error ${mediaInput(input)} -map 0:v:0 -c:v libx264 -b:v ${Math.round(pictureBitsPerSecond / 1000)}k
      -fps_mode passthrough -passlogfile ${join(work, 'passes')}`
    const passes = [
      { what: 'Making the video smaller (the first pass)', args: argv`-pass 1 -an -f null -` },
      {
        what: 'Making the video smaller (the second pass)',
        args: argv`-pass 2 -map 0:a -c:a copy ${output}`,
      },
    ]
    const halves = progress ? inParts(progress.report, [1, 1]) : []
    for (const [index, { what, args }] of passes.entries()) {
      await runToEnd(what, ffmpeg, [...shared, ...args], {
        signal,
        timeoutMs: PASS_TIMEOUT_MS,
        progress: progress && ffmpegProgress(halves[index], progress.seconds, SHRINKING),
      }).catch((cause: unknown) => {
        if (!isRefusal(cause, signal)) throw cause
        throw new PermanentStepFailure(
          sentence(
            '{problem} Keeping the video under its size limit needs an FFmpeg with the libx264 encoder, which the usual builds have.',
            { problem: asSentence(cause.wording) },
          ),
          { cause },
        )
      })
    }
    await leaveOutEditList(ffmpeg, output, { signal, timeoutMs: PASS_TIMEOUT_MS })
  }
}

function pictureBytesToAimAt(budget: SizeBudget): number | undefined {
  const bytes = budget.megabytes * MEGABYTE * SMALLER_AIM - soundBytes(budget)
  return isPositive(budget.seconds) && bytes > 0 ? bytes : undefined
}

/** A lower rate after an encode at `triedRate` came out `madeBytes` large. */
function tighterRate(budget: SizeBudget, triedRate: number, madeBytes: number): number | undefined {
  const wanted = pictureBytesToAimAt(budget)
  const made = madeBytes - soundBytes(budget)
  if (wanted === undefined || made <= 0) return undefined
  const rate = usableRate(triedRate * Math.min(wanted / made, 1))
  return rate !== undefined && rate < triedRate ? rate : undefined
}

function soundBytes({ soundBitsPerSecond, seconds }: SizeBudget): number {
  return (soundBitsPerSecond / 8) * seconds
}

function usableRate(bitsPerSecond: number): number | undefined {
  const rate = Math.floor(bitsPerSecond / 1000) * 1000
  return rate >= LEAST_PICTURE_BITS_PER_SECOND ? rate : undefined
}

/*
 * Runs a script's narration through ElevenLabs as a paid job. The executor reads the narration
 * from the step's first input, records its size, and gives `runPaidJob` a description of the job:
 * how to ask the price, order, poll, and tell whether an order still fits. The job's functions
 * only build calls and read answers; `runPaidJob` decides when they are used.
 */
import { readFile } from 'node:fs/promises'
import { valueRead } from '@vellora/records/core/parsed.ts'
import {
  readSpeechEstimate,
  SPEECH_TOOL,
  speechArguments,
  speechJobInEstimate,
} from '@vellora/records/steps/tools/elevenlabs-speech.ts'
import type { SpeechStep } from '@vellora/records/steps/tools/elevenlabs-steps.ts'
import { readNarration } from '@vellora/records/steps/tools/narration.ts'
import { pollFlowJob, readFlowJob } from '../../runner/paid/flow-job.ts'
import { DEFAULT_DOWNLOAD_RETRY_MS, DEFAULT_MAX_DOWNLOAD_BYTES } from '../../runner/paid/paid-download.ts'
import { type PaidJobOptions, type PaidJobTool, runPaidJob } from '../../runner/paid/paid-job.ts'
import { DEFAULT_MIN_POLL_MS } from '../../runner/paid/paid-job-wait.ts'
import { toolCall } from '../../runner/paid/tool-call.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { atStep, usable } from '../../runner/step-io.ts'
import { ELEVENLABS } from '../../tool-accounts/accounts.ts'

export type VoiceStepDeps = Pick<PaidJobOptions, 'store'> & Partial<PaidJobOptions>

/**
 * `accounts.ts` holds the same 600,000 ms for elevenlabs and derives from it how long a sign-in
 * must still last. If this wait grows alone, a sign-in could pass that check and still run out
 * during the job.
 */
const VOICE_STEP_TIMEOUT_MS = 10 * 60_000

/** Has ElevenLabs speak a script's narration. */
export function voiceStep(deps: VoiceStepDeps): StepExecutor {
  // `deps` is spread last, so a caller can replace any default, including the account.
  const options: PaidJobOptions = {
    account: ELEVENLABS,
    timeoutMs: VOICE_STEP_TIMEOUT_MS,
    minPollMs: DEFAULT_MIN_POLL_MS,
    downloadRetryMs: DEFAULT_DOWNLOAD_RETRY_MS,
    maxDownloadBytes: DEFAULT_MAX_DOWNLOAD_BYTES,
    ...deps,
  }
  return async (step, context) => {
    const call = toolCall(step, 'elevenlabs', 'text_to_speech')
    const narrationIn = async ([script = '']: readonly string[]) =>
      usable(readNarration(await readFile(script, 'utf8')), atStep(step.id))
    const narration = await narrationIn(context.inputs)
    // Spreading counts code points, so an emoji outside the basic plane counts as 1 where `length`
    // would give 2.
    await context.recordSize({ unit: 'characters', count: [...narration].length })
    const job = narrationJob(call, narration, options.account.name)
    // Compares the narration, not the whole file, so a change elsewhere in the script leaves an
    // order valid.
    const isOrderedFor = async (inputs: readonly string[]) => (await narrationIn(inputs)) === narration
    await runPaidJob({ ...job, isOrderedFor }, options, context)
  }
}

/** It has no `check`: ElevenLabs shows neither its credits nor its recent jobs. */
function narrationJob(
  call: SpeechStep,
  narration: string,
  accountName: string,
): Omit<PaidJobTool, 'isOrderedFor'> {
  return {
    tool: 'elevenlabs',
    what: 'narration',
    item: 'the narration',
    did: 'started',
    file: { accepts: /^audio\//i, is: 'audio' },
    // The same tool serves for price and order. The last argument makes the difference: `true`
    // asks for the estimate, `false` in `order` starts the paid work.
    price: mcp => mcp.callTool(SPEECH_TOOL, speechArguments(call, narration, true)),
    readPrice(answer) {
      const price = readSpeechEstimate(answer)
      // Passes on just the credits of the estimate, and a failed reading unchanged.
      return price.ok ? { ok: true, value: price.value.credits } : price
    },
    estimatedMs: answer => valueRead(readSpeechEstimate(answer))?.runtimeMs,
    jobInPrice: speechJobInEstimate,
    order: mcp => mcp.callTool(SPEECH_TOOL, speechArguments(call, narration, false)),
    readOrder: answer => readFlowJob(answer, 'narration'),
    poll: (mcp, ids) => pollFlowJob(mcp, ids, { what: 'narration', accountName }),
  }
}

import { unreadable, valueRead } from '@vellora/records/core/parsed.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { sentences } from '@vellora/records/core/sentence.ts'
import {
  ADD_NODE_TOOL,
  type MusicNode,
  musicNodeArguments,
  musicPrompt,
  musicRunArguments,
  RUN_NODES_TOOL,
  readMusicNode,
  readMusicPrice,
  saysNoMusicHere,
} from '@vellora/records/steps/tools/elevenlabs-music.ts'
import { readSpeechEstimate, speechJobInEstimate } from '@vellora/records/steps/tools/elevenlabs-speech.ts'
import { messageOf } from '../../base/error-message.ts'
import { WordedError } from '../../base/worded-error.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { pollFlowJob, readFlowJob } from '../../runner/paid/flow-job.ts'
import { DEFAULT_DOWNLOAD_RETRY_MS, DEFAULT_MAX_DOWNLOAD_BYTES } from '../../runner/paid/paid-download.ts'
import { type PaidJobOptions, type PaidJobTool, runPaidJob } from '../../runner/paid/paid-job.ts'
import { DEFAULT_MIN_POLL_MS } from '../../runner/paid/paid-job-wait.ts'
import { toolCall } from '../../runner/paid/tool-call.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { atStep, usable } from '../../runner/step-io.ts'
import type { McpConnection } from '../../tool-accounts/mcp-client.ts'
import { toolSaid } from '../../tool-accounts/mcp-errors.ts'
import { bedSeconds, briefOf } from './bed-inputs.ts'
import { makeFreeBed } from './free-bed.ts'
import type { MusicTracks } from './pick-music-track.ts'

const MUSIC_STEP_TIMEOUT_MS = 10 * 60_000

export type MusicStepDeps = Pick<PaidJobOptions, 'account' | 'store'> &
  Partial<Pick<PaidJobOptions, 'timeoutMs' | 'minPollMs' | 'downloadRetryMs'>> & {
    readonly musicTracks?: MusicTracks
  }

/** Has ElevenLabs compose the bed under a voice. An account without music gets a free bed instead. */
export function musicStep({ musicTracks, ...paid }: MusicStepDeps): StepExecutor {
  const options: PaidJobOptions = {
    timeoutMs: MUSIC_STEP_TIMEOUT_MS,
    minPollMs: DEFAULT_MIN_POLL_MS,
    downloadRetryMs: DEFAULT_DOWNLOAD_RETRY_MS,
    maxDownloadBytes: DEFAULT_MAX_DOWNLOAD_BYTES,
    ...paid,
  }
  return async (step, context) => {
    const settings = toolCall(step, 'elevenlabs', 'compose_music')
    const ffmpeg = findFfmpeg()
    const bedFor = async (inputs: readonly string[]) => {
      const place = { ...context, inputs }
      const brief = await briefOf(step.id, place)
      const prompt = usable(musicPrompt(settings, brief), atStep(step.id))
      return { brief, prompt, seconds: await bedSeconds(step.id, place, ffmpeg, settings.tailSeconds) }
    }
    const bed = await bedFor(context.inputs)
    const { brief, prompt, seconds } = bed
    const job = musicJob(musicNodeArguments(settings, prompt, seconds), options.account.name)
    try {
      const isOrderedFor = async (inputs: readonly string[]) => sameJson(await bedFor(inputs), bed)
      await runPaidJob({ ...job.tool, isOrderedFor }, options, context)
    } catch (error) {
      const why = job.whyNotOffered()
      if (why === undefined || context.signal.aborted) throw error
      const tracks = await musicTracks?.(context.signal)
      const lead = `${why.replace(/\.$/, '')}. `
      await makeFreeBed(
        { ...context, stepId: step.id, why, musicTracks: tracks, brief, ffmpeg, seconds },
        lead,
      )
    }
  }
}

/** The purchase, and ElevenLabs' words if its answer to the price was that this account gets no music. */
function musicJob(nodeArguments: ReturnType<typeof musicNodeArguments>, accountName: string) {
  let node: MusicNode | undefined
  let whyNotOffered: string | undefined

  async function runNode(mcp: McpConnection, onlyPrice: boolean): Promise<unknown> {
    if (!node) {
      const added = readMusicNode(await mcp.callTool(ADD_NODE_TOOL, nodeArguments))
      if (!added.ok) throw new WordedError(sentences(...added.problems))
      node = added.value
    }
    return mcp.callTool(RUN_NODES_TOOL, musicRunArguments(node, onlyPrice))
  }

  const tool: Omit<PaidJobTool, 'isOrderedFor'> = {
    tool: 'elevenlabs',
    what: 'music',
    item: 'the music',
    did: 'started',
    file: { accepts: /^audio\//i, is: 'audio' },
    price: mcp =>
      runNode(mcp, true).catch((error: unknown) => {
        if (saysNoMusicHere(toolSaid(error) ?? '')) whyNotOffered = messageOf(error)
        throw error
      }),
    readPrice(answer) {
      const price = readMusicPrice(answer)
      if (price.state === 'priced') return { ok: true, value: price.credits }
      if (price.state === 'unreadable') return { ok: false, problems: price.problems }
      whyNotOffered = price.why
      return unreadable(price.why)
    },
    estimatedMs: answer => valueRead(readSpeechEstimate(answer, 'music'))?.runtimeMs,
    jobInPrice: speechJobInEstimate,
    order: mcp => runNode(mcp, false),
    readOrder: answer => readFlowJob(answer, 'music'),
    poll: (mcp, ids) => pollFlowJob(mcp, ids, { what: 'music', accountName }),
  }
  return { tool, whyNotOffered: () => whyNotOffered }
}

import { readFile } from 'node:fs/promises'
import { readHiggsfieldBalance } from '@vellora/records/making/paid/higgsfield-balance.ts'
import {
  type RecentJob,
  readRecentHiggsfieldJobs,
} from '@vellora/records/making/paid/higgsfield-recent-jobs.ts'
import {
  readSpeechEstimate,
  SPEECH_TOOL,
  speechArguments,
  speechJobInEstimate,
} from '@vellora/records/recipes/tools/elevenlabs-speech.ts'
import {
  plateJobInCost,
  plateParams,
  readPlateCost,
  readPlateProgress,
  readSubmittedJob,
} from '@vellora/records/recipes/tools/higgsfield-plate.ts'
import { pollFlowJob, readFlowJob } from '../../src/runner/run/paid/flow-job.ts'
import { type PaidJobOptions, type PaidJobTool, runPaidJob } from '../../src/runner/run/paid/paid-job.ts'
import type { StepExecutor } from '../../src/runner/run/run-types.ts'
import type { CredentialVault } from '../../src/session/credential-store.ts'
import type { ToolAccountRecord } from '../../src/tool-accounts/accounts.ts'

const SIGN_IN = JSON.stringify({ accessToken: 'stand-in' })

export const SIGNED_IN: CredentialVault = {
  get: async () => SIGN_IN,
  set: async () => {},
  delete: async () => {},
  exclusive: (_, work) => work(),
}

/** Tool steps that buy what they read, or their prompt: a narration from ElevenLabs, a plate from Higgsfield. */
export function paidSteps(address: string, options: Partial<PaidJobOptions> = {}): StepExecutor {
  return async (step, context) => {
    const [input] = context.inputs
    const prompt = input === undefined ? (step.prompt ?? step.name) : await readFile(input, 'utf8')
    const isPlate = step.tool === 'higgsfield'
    const account: ToolAccountRecord = {
      id: isPlate ? 'higgsfield' : 'elevenlabs',
      name: isPlate ? 'Higgsfield' : 'ElevenLabs',
      mcpUrl: `${address}/mcp`,
      scopes: [],
    }
    const tool = isPlate ? plate(prompt) : narration(prompt)
    const quick = {
      timeoutMs: 5000,
      minPollMs: 10,
      downloadRetryMs: 10,
      maxDownloadBytes: 1e6,
      orderArrivesMs: 200,
    }
    await runPaidJob(tool, { account, store: SIGNED_IN, ...quick, ...options }, context)
  }
}

export function narration(text: string): PaidJobTool {
  const call = { tool: 'elevenlabs', action: 'text_to_speech', voiceId: 'v', modelId: 'm' } as const
  return {
    tool: 'elevenlabs',
    what: 'narration',
    did: 'started',
    file: { accepts: /^audio\//i, is: 'audio' },
    price: mcp => mcp.callTool(SPEECH_TOOL, speechArguments(call, text, true)),
    jobInPrice: answer => speechJobInEstimate(answer),
    readPrice(answer) {
      const price = readSpeechEstimate(answer)
      return price.ok ? { ok: true, value: price.value.credits } : price
    },
    order: mcp => mcp.callTool(SPEECH_TOOL, speechArguments(call, text, false)),
    readOrder: answer => readFlowJob(answer, 'narration'),
    poll: (mcp, ids) => pollFlowJob(mcp, ids, { what: 'narration', accountName: 'ElevenLabs' }),
  }
}

export function plate(prompt: string): PaidJobTool {
  const params = plateParams({ model: 'flux_2', prompt })
  return {
    tool: 'higgsfield',
    what: 'plate',
    did: 'made',
    file: { accepts: /^image\//i, is: 'a picture' },
    price: mcp => mcp.callTool('generate_image', { params: { ...params, get_cost: true } }),
    jobInPrice: plateJobInCost,
    readPrice: readPlateCost,
    order: mcp => mcp.callTool('generate_image_batch', { requests: [{ index: 0, params }] }),
    readOrder(answer) {
      const job = readSubmittedJob(answer, 0)
      return job.ok ? { ok: true, value: { job_id: job.value } } : job
    },
    async poll(mcp, ids) {
      const job = String(ids.job_id)
      const progress = readPlateProgress(
        await mcp.callTool('jobs_wait', { jobs: [{ index: 0, job_id: job }], timeout_seconds: 15 }),
        job,
      )
      return progress.ok && progress.value.state === 'waiting'
        ? { ok: true, value: { state: 'waiting', afterMs: progress.value.afterSeconds * 1000 } }
        : progress
    },
    check: {
      evidence: {
        balance: async mcp => {
          const read = await mcp.callTool('balance', {}).then(readHiggsfieldBalance, () => undefined)
          return read?.ok ? read.value : null
        },
        recentJobs: async mcp => {
          const read = await mcp
            .callTool('show_generations', {})
            .then(readRecentHiggsfieldJobs, () => undefined)
          return read?.ok ? read.value : null
        },
      },
      wanted: { prompt, model: 'flux_2' },
      idsOf: ({ id }: RecentJob) => ({ job_id: id }),
    },
  }
}

import { readFile } from 'node:fs/promises'
import { readHiggsfieldBalance } from '@vellora/records/making/paid/higgsfield-balance.ts'
import {
  type RecentJob,
  readRecentHiggsfieldJobs,
} from '@vellora/records/making/paid/higgsfield-recent-jobs.ts'
import {
  plateJobInCost,
  plateParams,
  readPlateCost,
  readPlateProgress,
  readSubmittedJob,
} from '@vellora/records/recipes/tools/higgsfield-plate.ts'
import { type PaidJobOptions, type PaidJobTool, runPaidJob } from '../../src/runner/run/paid/paid-job.ts'
import type { StepExecutor } from '../../src/runner/run/run-types.ts'
import { byStepType } from '../../src/runner/run/step-type-runner.ts'
import { heygenVideoStep } from '../../src/runner/tool-steps/heygen-video-step.ts'
import { voiceStep } from '../../src/runner/tool-steps/voice-step.ts'
import type { CredentialVault } from '../../src/session/credential-store.ts'
import { toolAccountMap } from '../../src/tool-accounts/accounts.ts'
import { heygenClient } from '../../src/tool-accounts/heygen-client.ts'

const QUICK = {
  timeoutMs: 5000,
  minPollMs: 10,
  downloadRetryMs: 10,
  maxDownloadBytes: 1e6,
  orderArrivesMs: 200,
}

/** The tool steps, with short waits, against the stand-in at `address`. A plate's prompt is what its step reads. */
export function paidSteps(
  address: string,
  store: CredentialVault,
  options: Partial<PaidJobOptions> = {},
): StepExecutor {
  const accounts = toolAccountMap({ isPackaged: false, env: { VELLORA_PAID_TOOLS_URL: address } })
  const paid = { store, ...QUICK, ...options }
  const clientFor = (key: string) => heygenClient({ key, baseUrl: address, timeoutMs: paid.timeoutMs })
  return byStepType('tool', {
    elevenlabs_voice: voiceStep({ account: accounts.elevenlabs, ...paid }),
    heygen_video: heygenVideoStep({ clientFor, retryMs: 10, ...paid }),
    async higgsfield_plates(_, context) {
      const prompt = await readFile(context.inputs[0] ?? '', 'utf8')
      await runPaidJob(plate(prompt), { account: accounts.higgsfield, ...paid }, context)
    },
  })
}

function plate(prompt: string): PaidJobTool {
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
            .callTool('show_generations', { size: 100 })
            .then(readRecentHiggsfieldJobs, () => undefined)
          return read?.ok ? read.value : null
        },
      },
      wanted: { prompt, model: 'flux_2' },
      idsOf: ({ id }: RecentJob) => ({ job_id: id }),
    },
  }
}

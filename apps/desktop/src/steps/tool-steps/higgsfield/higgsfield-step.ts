import {
  plateJobInCost,
  readPlateCost,
  readSubmittedJob,
} from '@vellora/records/steps/tools/higgsfield-plate.ts'
import type { HiggsfieldPlate } from '@vellora/records/steps/tools/higgsfield-step.ts'
import { type PaidJobTool, runPaidJob } from '../../../runner/paid/paid-job.ts'
import { toolCall } from '../../../runner/paid/tool-call.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import {
  askAboutPlate,
  HIGGSFIELD_EVIDENCE,
  PLATE_FILE,
  sendOrder,
  sendPriceCall,
} from './higgsfield-calls.ts'
import { type PlateBatchDeps, plateBatchOptions, runPlateBatch } from './plate-batch.ts'

const PLATE_TIMEOUT_MS = 10 * 60_000
const PLATE_INDEX = 0

/** Has Higgsfield paint one plate, or a plate for each entry of a list. */
export function higgsfieldStep(deps: PlateBatchDeps): StepExecutor {
  return async (step, context) => {
    const call = toolCall(step, 'higgsfield')
    await (call.action === 'plates'
      ? runPlateBatch(call, plateBatchOptions(deps), { ...context, stepId: step.id })
      : runPaidJob(plateJob(call), plateBatchOptions({ timeoutMs: PLATE_TIMEOUT_MS, ...deps }), context))
  }
}

function plateJob(plate: HiggsfieldPlate): PaidJobTool {
  return {
    ...PLATE_FILE,
    tool: 'higgsfield',
    // All of its order is in the step's settings.
    isOrderedFor: async () => true,
    item: 'the plate',
    did: 'made',
    price: mcp => sendPriceCall(mcp, plate),
    jobInPrice: plateJobInCost,
    readPrice: readPlateCost,
    order: mcp => sendOrder(mcp, [{ ...plate, index: PLATE_INDEX }]),
    readOrder(answer) {
      const job = readSubmittedJob(answer, PLATE_INDEX)
      return job.ok ? { ok: true, value: { job_id: job.value } } : job
    },
    poll: (mcp, ids) => askAboutPlate(mcp, ids, PLATE_INDEX),
    check: { evidence: HIGGSFIELD_EVIDENCE, wanted: plate, idsOf: ({ id }) => ({ job_id: id }) },
  }
}

import { isText, type ReadResult, unreadable, valueRead } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import { BALANCE_TOOL, readHiggsfieldBalance } from '@vellora/records/making/paid/higgsfield-balance.ts'
import { readRecentHiggsfieldJobs } from '@vellora/records/making/paid/higgsfield-recent-jobs.ts'
import {
  type PlateOrder,
  type PlateProgress,
  plateParams,
  readPlateProgress,
} from '@vellora/records/steps/tools/higgsfield-plate.ts'
import type { PaidFile } from '../../../runner/paid/paid-download.ts'
import type { OrderEvidence } from '../../../runner/paid/settle-ordering.ts'
import type { McpConnection } from '../../../tool-accounts/mcp-client.ts'

export type PlateJobProgress =
  Exclude<PlateProgress, { state: 'waiting' }> | { readonly state: 'waiting'; readonly afterMs: number }

/** How long Higgsfield may hold a poll open. */
const WAIT_SECONDS = 15
const RECENT_JOBS_TOOL = 'show_generations'
const RECENT_JOBS_ARGUMENTS = { only_completed: false, type: 'image', size: 100 }

export const PLATE_FILE: PaidFile = { what: 'plate', file: { accepts: /^image\//i, is: 'a picture' } }

export const HIGGSFIELD_EVIDENCE: OrderEvidence = {
  balance: mcp => readOrNull(mcp.callTool(BALANCE_TOOL, {}), readHiggsfieldBalance),
  recentJobs: mcp =>
    readOrNull(mcp.callTool(RECENT_JOBS_TOOL, RECENT_JOBS_ARGUMENTS), readRecentHiggsfieldJobs),
}

export function sendPriceCall(mcp: McpConnection, plate: PlateOrder): Promise<unknown> {
  return mcp.callTool('generate_image', { params: { ...plateParams(plate), get_cost: true } })
}

/** A plate's `index` is its key in the answer and in later polls. */
export function sendOrder(
  mcp: McpConnection,
  plates: readonly (PlateOrder & { readonly index: number })[],
): Promise<unknown> {
  const requests = plates.map(plate => ({ index: plate.index, params: plateParams(plate) }))
  return mcp.callTool('generate_image_batch', { requests })
}

/** One poll of one plate's job. */
export async function askAboutPlate(
  mcp: McpConnection,
  ids: PaidJob['ids'],
  index: number,
): Promise<ReadResult<PlateJobProgress>> {
  const { job_id } = ids
  if (!isText(job_id)) {
    const names = Object.keys(ids).join(', ') || 'nothing'
    return unreadable(t("The journal's job for the plate has no job_id (it has {names}).", { names }))
  }
  const answer = await mcp.callTool('jobs_wait', { jobs: [{ index, job_id }], timeout_seconds: WAIT_SECONDS })
  const read = readPlateProgress(answer, job_id)
  if (!read.ok) return read
  const { value } = read
  return {
    ok: true,
    value: value.state === 'waiting' ? { state: 'waiting', afterMs: value.afterSeconds * 1000 } : value,
  }
}

function readOrNull<Value>(
  call: Promise<unknown>,
  read: (answer: unknown) => ReadResult<Value>,
): Promise<Value | null> {
  return call.then(
    answer => valueRead(read(answer)) ?? null,
    () => null,
  )
}

import { isText, isTextList, type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import {
  FLOW_STATUS_TOOL,
  readSpeechJob,
  readSpeechStatus,
} from '@vellora/records/steps/tools/elevenlabs-speech.ts'
import type { McpConnection } from '../../tool-accounts/mcp-client.ts'
import { withFullStop } from '../step-failures.ts'
import type { JobProgress } from './paid-job-wait.ts'

type FlowWords = { readonly what: 'narration' | 'music'; readonly accountName: string }

/** Asks ElevenLabs once how far a flow has got. */
export async function pollFlowJob(
  connection: McpConnection,
  ids: PaidJob['ids'],
  { what, accountName }: FlowWords,
): Promise<ReadResult<JobProgress>> {
  const { flow_id, session_ids } = ids
  if (!isText(flow_id) || !isTextList(session_ids)) {
    const names = Object.keys(ids).join(', ') || 'nothing'
    return unreadable(
      t("The journal's job for the {what} has no flow_id and session_ids (it has {names}).", { what, names }),
    )
  }
  const context = `Vellora is checking whether the ${what} of a Post is ready.`
  const status = readSpeechStatus(
    await connection.callTool(FLOW_STATUS_TOOL, { flow_id, session_ids, context }),
    what,
  )
  if (!status.ok) return status
  return { ok: true, value: progressOf(status.value, { what, accountName }) }
}

/** The ids by which the journal knows the flow that an order started. */
export function readFlowJob(answer: unknown, what: FlowWords['what']): ReadResult<PaidJob['ids']> {
  return readSpeechJob(answer, what)
}

function progressOf(
  status: Extract<ReturnType<typeof readSpeechStatus>, { readonly ok: true }>['value'],
  { what, accountName: name }: FlowWords,
): JobProgress {
  switch (status.state) {
    case 'waiting': {
      const { afterSeconds } = status
      return { state: 'waiting', afterMs: afterSeconds === undefined ? undefined : afterSeconds * 1000 }
    }
    case 'failed': {
      const values = { name, what: asSentence(what), said: withFullStop(status.why) }
      return { state: 'failed', why: sentence('{name} could not make the {what}: {said}', values) }
    }
    case 'done':
      return status
  }
}

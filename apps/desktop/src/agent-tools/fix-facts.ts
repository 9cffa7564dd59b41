/*
 * Gathers the facts about one Pipeline through window calls: it lists the Page's Pipelines, reads
 * the sheets of the Posts chosen from the one asked for, and hands both on to be summed up.
 */
import { type FixFacts, fixFactsOf, fixPostsToRead } from '@vellora/records/agent/chat/fix-with-agent.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { PIPELINES_CHANNELS } from '../pipelines/window-calls.ts'
import { POST_SHEET_CHANNELS } from '../post-sheet/window-calls.ts'

/** Reads what keeps going wrong with a Pipeline; `undefined` when the Page's Pipelines cannot be read. */
export function pipelineFixFacts(call: WindowCall) {
  return async (pageId: string, pipelineId: string): Promise<FixFacts | undefined> => {
    const list = await call(PIPELINES_CHANNELS.list, pageId)
    if (!list.ok) return undefined
    const pipeline = list.value.pipelines.find(({ id }) => id === pipelineId)
    // The reads run side by side, and one that rejects or is refused is dropped, so the facts may
    // rest on fewer sheets.
    const answers = await Promise.all(
      fixPostsToRead(pipeline).map(postId =>
        call(POST_SHEET_CHANNELS.read, pageId, postId).catch(() => undefined),
      ),
    )
    const sheets = answers.flatMap(answer => (answer?.ok ? [answer.value] : []))
    return fixFactsOf(pageId, pipelineId, pipeline, sheets)
  }
}

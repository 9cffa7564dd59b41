/*
 * Reads the answer to a rename and accepts it only when it names the Pipeline and Page that were
 * asked about; the name returned is the one in the answer, not the one typed.
 */
import { fieldsOf, isRecord, isText, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'

/** What the online service says a Pipeline is called after a rename. */
export function readPipelineRenamed(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<{ readonly id: string; readonly name: string }> {
  const { pipeline } = fieldsOf(body)
  if (!isRecord(pipeline)) return unreadable(t('The answer has no Pipeline.'))
  const { id, name } = pipeline
  const isAsked = isRecordId(id) && id === pipelineId
  const problems: string[] = []
  if (!isAsked) problems.push(t('The answer is about another Pipeline.'))
  if (pipeline.pageId !== pageId) problems.push(t('The Pipeline is of another Page.'))
  if (!isText(name)) problems.push(t('The Pipeline has no name.'))
  // `isAsked` and `isText` are repeated here to narrow `id` and `name` for the value.
  return problems.length > 0 || !isAsked || !isText(name)
    ? { ok: false, problems }
    : { ok: true, value: { id, name } }
}

/*
 * Reads the answer to a copy and accepts it only when it is a draft of the Page that was asked
 * for, with an id and a name; without a Pipeline record it stops at once, otherwise it gathers
 * each problem.
 */
import { fieldsOf, isRecord, isText, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'

/** The copy of a Pipeline: a new draft on the same Page. */
export function readPipelineCopy(
  body: unknown,
  pageId: string,
): ReadResult<{ readonly id: string; readonly name: string }> {
  const { pipeline } = fieldsOf(body)
  if (!isRecord(pipeline)) return unreadable(t('The answer has no Pipeline.'))
  const { id, name } = pipeline
  const problems: string[] = []
  if (!isRecordId(id)) problems.push(t('The copy has no id.'))
  if (!isText(name)) problems.push(t('The copy has no name.'))
  if (pipeline.pageId !== pageId) problems.push(t('The copy is of another Page.'))
  if (pipeline.state !== 'draft') problems.push(t('The copy is not a draft.'))
  // The id and name guards add no new case; they narrow both to their types for the value.
  return problems.length > 0 || !isRecordId(id) || !isText(name)
    ? { ok: false, problems }
    : { ok: true, value: { id, name } }
}

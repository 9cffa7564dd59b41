/*
 * Holds an outside value to a Pipeline's own fields and those of its Page. The type is derived
 * from the reader, so a field changed there changes in both.
 */
import { isText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, oneOf, type Read, readerOf } from '../core/shape.ts'
import { isPageColour } from '../people/page.ts'
import { readPageLogo } from '../people/page-logo.ts'
import { PIPELINE_STATES } from './pipeline.ts'

/** A Pipeline as it is listed among those of other Pages. */
export const readPipelineOnPage = readerOf({
  id: isRecordId,
  name: isText,
  state: oneOf(PIPELINE_STATES),
  pageId: isRecordId,
  pageName: isText,
  pageColour: isPageColour,
  pageLogo: by(readPageLogo),
})
export type PipelineOnPage = Read<typeof readPipelineOnPage>

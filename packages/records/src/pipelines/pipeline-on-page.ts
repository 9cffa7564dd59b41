import { fieldsOf, isOneOf, isText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { isPageColour } from '../people/page.ts'
import { readPageLogo } from '../people/page-logo.ts'
import { PIPELINE_STATES, type PipelineState } from './pipeline.ts'

/** A Pipeline as it is listed among those of other Pages. */
export type PipelineOnPage = {
  readonly id: string
  readonly name: string
  readonly state: PipelineState
  readonly pageId: string
  readonly pageName: string
  readonly pageColour: string
  readonly pageLogo: string | null
}

export function readPipelineOnPage(value: unknown): PipelineOnPage | undefined {
  const { id, name, state, pageId, pageName, pageColour, pageLogo } = fieldsOf(value)
  if (!isRecordId(id) || !isText(name) || !isOneOf(PIPELINE_STATES, state)) return undefined
  return isRecordId(pageId) && isText(pageName) && isPageColour(pageColour)
    ? { id, name, state, pageId, pageName, pageColour, pageLogo: readPageLogo(pageLogo) }
    : undefined
}

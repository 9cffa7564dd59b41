import type { PageCall } from '../../frame/route.ts'
import { type Pipeline, pipelineOn } from '../../store/pipelines.ts'

/** The Pipeline that a call's path names. */
export function pipelineAsked({ service, page, path }: PageCall): Pipeline {
  return pipelineOn(service.store, page.id, path('pipelineId'))
}

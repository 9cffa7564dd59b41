import { type Pipeline, pipelineOn } from '../../domain/pipelines.ts'
import type { PageCall } from '../../http/route.ts'

/** The Pipeline that a call's path names. */
export function pipelineAsked({ service, page, path }: PageCall): Pipeline {
  return pipelineOn(service.store, page.id, path('pipelineId'))
}

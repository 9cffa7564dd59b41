import { onlinePipelineSettings } from '../../pipelines/pipeline-settings-source.ts'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import { servePipelineSettings, servePipelines } from '../handlers/pipelines.ts'
import type { WiringContext } from './context.ts'

export function wirePipelines({ link, fromOnline }: WiringContext): void {
  servePipelines(link, fromOnline(onlinePipelines))
  servePipelineSettings(link, fromOnline(onlinePipelineSettings))
}

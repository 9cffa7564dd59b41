import { onlineChannelPicker } from '../../pipelines/channel-picker-source.ts'
import { onlineLessons } from '../../pipelines/lessons-source.ts'
import { onlinePipelineSettings } from '../../pipelines/pipeline-settings-source.ts'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import { onlineRulesLook } from '../../pipelines/rules-look-source.ts'
import { onlineTextStyle } from '../../pipelines/text-style-source.ts'
import { serveChannelPicker } from '../handlers/channel-picker.ts'
import { serveLessons } from '../handlers/lessons.ts'
import { serveRulesLook, serveTextStyle } from '../handlers/pipeline-looks.ts'
import { servePipelineSettings, servePipelines } from '../handlers/pipelines.ts'
import type { WiringContext } from './context.ts'

export function wirePipelines(
  { link, fromOnline }: WiringContext,
  whenDeleted: (pipelineId: string) => Promise<void>,
): void {
  servePipelines(link, fromOnline(onlinePipelines), whenDeleted)
  servePipelineSettings(link, fromOnline(onlinePipelineSettings))
  serveChannelPicker(link, fromOnline(onlineChannelPicker))
  serveRulesLook(link, fromOnline(onlineRulesLook))
  serveTextStyle(link, fromOnline(onlineTextStyle))
  serveLessons(link, fromOnline(onlineLessons))
}

import { kitStandIns, useFirstUse } from '../../first-use/step-kits.ts'
import { useInstallerToolsFolder, useInstallerToolsLog } from '../../programs/installer-tools.ts'
import { useStepStatus } from '../../programs/step-status.ts'
import { useVulkanAnswerFile } from '../../programs/vulkan-check.ts'
import { useInstallerRenderFolder } from '../../steps/drawing/video-code.ts'
import { useTranscriberFolder } from '../../steps/speech/transcriber.ts'
import { useTranscriberLog } from '../../steps/speech/transcriber-log.ts'
import type { JobLink } from './worker.ts'
import type { MakingConfig } from './worker-protocol.ts'

/** Tells the step runners of this process where their programs are and where their lines go. */
export function applyProcessSettings(
  config: MakingConfig,
  { log, status }: Pick<JobLink, 'log' | 'status'>,
  fetch: typeof globalThis.fetch,
): void {
  useTranscriberFolder(config.transcriberFolder, config.transcriberHome)
  useTranscriberLog(log)
  useStepStatus(status)
  useInstallerToolsFolder(config.installerTools)
  useInstallerToolsLog(log)
  useInstallerRenderFolder(config.storybookRender, config.bundledFfmpeg)
  useFirstUse({ root: config.firstUseFolder, fetch, log, standIns: kitStandIns(config.isPackaged) })
  useVulkanAnswerFile(config.vulkanAnswerFile)
}

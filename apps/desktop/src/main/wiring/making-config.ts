import { join } from 'node:path'
import { clipsFolder } from '../../handoff/clip-store.ts'
import type { MakingConfig } from '../../making/process/worker-protocol.ts'
import {
  type AppPlace,
  installerToolsFolder,
  macFfmpegPrograms,
  presetsFolder,
  shippedFontsFolder,
  storybookRenderFolder,
} from '../../programs/shipped-folders.ts'
import { VULKAN_ANSWER_FILE } from '../../programs/vulkan-answer.ts'
import { transcriberFolder } from '../../steps/speech/transcriber.ts'

export type MakingConfigFacts = {
  readonly place: AppPlace
  readonly dataFolder: string
  readonly address: string | undefined
  readonly credentialService: string
}

/** What every making process is told of this Computer. */
export function makingConfig({
  place,
  dataFolder,
  address,
  credentialService,
}: MakingConfigFacts): MakingConfig {
  const storybookRender = storybookRenderFolder(place)
  const bundledFfmpeg = macFfmpegPrograms({ ...place, platform: process.platform, arch: process.arch })
  return {
    isPackaged: place.isPackaged,
    ...(address && { address }),
    credentialService,
    postsFolder: join(dataFolder, 'Posts'),
    libraryFolder: join(dataFolder, 'Library'),
    clipsFolder: clipsFolder(dataFolder),
    transcriberFolder: transcriberFolder(place),
    transcriberHome: join(dataFolder, 'Transcriber'),
    shippedFonts: shippedFontsFolder(place),
    presetsFolder: presetsFolder(place),
    installerTools: installerToolsFolder(place),
    ...(storybookRender && { storybookRender }),
    ...(bundledFfmpeg && { bundledFfmpeg }),
    firstUseFolder: join(dataFolder, 'FirstUse'),
    vulkanAnswerFile: join(dataFolder, VULKAN_ANSWER_FILE),
  }
}

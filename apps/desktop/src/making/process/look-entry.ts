/** What a look process does. The host ends it, so its check needs no stop of its own. */

import { parentPort } from '../../runtime/processes.ts'
import { useInstallerRenderFolder } from '../../steps/drawing/video-code.ts'
import { refuseUploadedVideo } from '../../steps/media-steps/uploaded/refuse-uploaded-video.ts'
import { useTranscriberFolder } from '../../steps/speech/transcriber.ts'
import { serveLook } from './look-at-video.ts'

serveLook(parentPort(), async (source, config) => {
  useTranscriberFolder(config.transcriberFolder, config.transcriberHome)
  useInstallerRenderFolder(config.storybookRender, config.bundledFfmpeg)
  return refuseUploadedVideo(source, new AbortController().signal)
})

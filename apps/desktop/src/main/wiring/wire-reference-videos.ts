import type { AgentChatDeps, VideoPort } from '../../agent-chat/chat-deps.ts'
import type { BuildResults } from '../../build/build-results.ts'
import type { LibraryFiling } from '../../library/library-filing.ts'
import { cliLaunches } from '../../programs/ai-cli-places.ts'
import { findFfmpegAsync } from '../../programs/find-ffmpeg.ts'
import { footageFiler } from '../../reference-video/footage-filer.ts'
import { createReferenceVideoStore } from '../../reference-video/reference-video-store.ts'
import { sweepLeftBehind } from '../../reference-video/sweep-left-behind.ts'
import { videoReader } from '../../reference-video/video-reader.ts'
import { videoWordsAsker } from '../../reference-video/video-words-asker.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { claudeAiStep } from '../../steps/ai-steps/claude-step.ts'
import { useInstallerRenderFolder } from '../../steps/drawing/video-code.ts'
import type { WiringContext } from './context.ts'
import type { WiredAccounts } from './wire-accounts.ts'
import { configOf } from './wire-making.ts'

export type WiredReferenceVideos = ReturnType<typeof wireReferenceVideos>

/** The videos that Members drop into planning chats. Without a filer, a chat takes none. */
export function wireReferenceVideos(
  context: WiringContext,
  { aiAccounts }: WiredAccounts,
  filer: LibraryFiling | undefined,
) {
  const { runtime, language, dataPath, applicationFolders: appFolders } = context
  const logger = context.log('agent-chat')
  const store = createReferenceVideoStore({ folder: dataPath('Reference videos'), appFolders, logger })
  const launch = cliLaunches({ isPackaged: runtime.application.isPackaged, env: process.env }).claude

  function ffmpeg() {
    const { storybookRender, bundledFfmpeg } = configOf(context)
    useInstallerRenderFolder(storybookRender, bundledFfmpeg)
    return findFfmpegAsync()
  }

  return {
    store,
    forChat: (ask: AgentChatDeps['ask']): VideoPort | undefined =>
      filer && {
        store,
        says: videoWordsAsker({ ask, defaults: aiAccounts.defaults, logger }),
        read: videoReader({ ffmpeg, ai: claudeAiStep({ launch }) }),
        fileFootage: footageFiler({ filer, appFolders, language }),
      },
    whenPipelineDeleted: (pipelineId: string) =>
      store
        .discardForPipeline(pipelineId)
        .catch(error =>
          logger.warn(
            `Pipeline ${pipelineId}: its video you like was not deleted with it, and is tried again when Vellora starts: ${describeFailure(error)}`,
          ),
        ),
    sweep(results: BuildResults) {
      const accepted = async (pipelineId: string) =>
        (await results.result(pipelineId))?.accepted !== undefined
      sweepLeftBehind({ store, accepted, logger }).catch(error =>
        logger.warn(`The videos left behind were not swept: ${describeFailure(error)}`),
      )
    },
  }
}

import type { PipelineWishes } from '@vellora/records/builds/still-fits.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { onlineLibraryView } from '../library-cache/library-source.ts'
import { onlineLessons } from '../pipelines/lessons-source.ts'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { onlineRulesLook } from '../pipelines/rules-look-source.ts'
import { onlineTextStyle } from '../pipelines/text-style-source.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { SourceDependencies } from '../session/online-asker.ts'

/** `undefined` when it cannot be read: then nothing counts as changed, and nothing is bought again. */
export type ReadPipelineWishes = (pageId: string, pipelineId: string) => Promise<PipelineWishes | undefined>

/**
 * What a Pipeline wants of its Posts now. Another name of its own asks for no other words, and its ideas wait for Posts
 * that go out.
 */
export function onlinePipelineWishes(online: SourceDependencies, logger: WarningLog): ReadPipelineWishes {
  async function read(pageId: string, pipelineId: string): Promise<PipelineWishes> {
    const [{ rules, look }, letters, { pageName, pipelines }, lessons, library] = await Promise.all([
      onlineRulesLook(online).read(pageId, pipelineId),
      onlineTextStyle(online).read(pageId, pipelineId),
      onlinePipelines(online).list(pageId),
      onlineLessons(online).read(pageId, pipelineId),
      onlineLibraryView(online).view(pageId, 1),
    ])
    const isOwn = ({ id }: { readonly id: string }) => id === pipelineId
    const { goal = '', picturesFrom = null, picturesTo = null } = pipelines.find(isOwn) ?? {}
    const { colours, captions, voice } = look
    const { themes, wordsToAvoid } = rules
    // A Build leaves Lessons of its own, which it keeps to already.
    const added = lessons.filter(({ origin }) => origin === 'added').map(({ text }) => text)
    const words = { pageName, goal, picturesFrom, picturesTo, captions, voice, themes, wordsToAvoid }
    return {
      colours,
      letters,
      words: { ...words, lessons: added },
      linked: library.pipelines.find(isOwn)?.linked ?? [],
    }
  }

  const { warn } = createWarnings(logger)
  return (pageId, pipelineId) =>
    read(pageId, pipelineId).catch((error: unknown) => {
      warn(`Pipeline ${pipelineId}: what it wants of its Posts could not be read: ${describeFailure(error)}`)
      return undefined
    })
}

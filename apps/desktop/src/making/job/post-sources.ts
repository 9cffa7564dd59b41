import { dirname, join } from 'node:path'
import type { PostAbout } from '@vellora/examples/own-subject.ts'
import { NO_MEMORY } from '@vellora/examples/storybook/story-memory.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { picturesLookedAt } from '@vellora/records/steps/member-files.ts'
import { buildPostId } from '../../build/build-job.ts'
import type { LibraryCache } from '../../library-cache/library-cache.ts'
import { onlineLibraryView } from '../../library-cache/library-source.ts'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineStats } from '../../stats/stats-source.ts'
import { FILE_TURNS_FOLDER, fileTurns, onlyLookedAt } from '../sources/file-turns.ts'
import { onlineGrokFiles, onlineGrokPlates } from '../sources/grok-plates-source.ts'
import { ideaStatsReader } from '../sources/idea-stats.ts'
import { ideaTaker, themeTaker } from '../sources/idea-taker.ts'
import { onlineKlein } from '../sources/klein-source.ts'
import { LYRIC_ROTATION_FOLDER, lyricRotation } from '../sources/lyric-rotation.ts'
import { lyricSources } from '../sources/lyric-sources.ts'
import { pageContextLines } from '../sources/page-context.ts'
import { libraryPictures, memberFiles, musicFolderTracks } from '../sources/post-material.ts'
import { storyMemoryReader } from '../sources/story-memory.ts'
import { talkingSources } from '../sources/talking-sources.ts'

export type PostSources = ReturnType<typeof postSources>

type PostSourcesDeps = {
  readonly online: SourceDependencies
  readonly cache: LibraryCache
  readonly libraryFolder: string
  readonly recipe: Recipe
  readonly log: (line: string) => void
}

/** What a Post's steps may ask for, bound to that Post. Nothing is read or fetched before a step asks. */
export function postSources(
  post: MakingPost,
  { online, cache, libraryFolder, recipe, log }: PostSourcesDeps,
) {
  const { pageId, pipelineId, postId, snap, trial } = post
  // The online service does not know a Build's Post, and a new Pipeline has no past.
  const isBuild = postId === buildPostId(pipelineId)
  const dataFolder = dirname(libraryFolder)
  const material = { view: onlineLibraryView(online), cache, pageId, pipelineId, recipe }
  const rotation = lyricRotation({
    folder: join(dataFolder, LYRIC_ROTATION_FOLDER),
    pageId,
    pipelineId,
    postId,
  })
  const nextFiles = fileTurns({ folder: join(dataFolder, FILE_TURNS_FOLDER), pageId, pipelineId, postId })
  return {
    ideaStats: () => ideaStatsReader({ stats: onlineStats(online), log })(pageId, pipelineId),
    takeIdea: async (signal: AbortSignal) =>
      isBuild ? undefined : ideaTaker({ ...online, log })(pageId, postId, signal),
    takeTheme: async (signal: AbortSignal) =>
      isBuild ? undefined : themeTaker({ ...online, log })(pageId, postId, signal),
    /** `undefined` for a Pipeline that is on the Page no more. */
    about: async (): Promise<PostAbout | undefined> => {
      const { pageName, pipelines } = await onlinePipelines(online).list(pageId)
      const pipeline = pipelines.find(({ id }) => id === pipelineId)
      if (!pipeline) return undefined
      const { name, goal, format, picturesFrom: from, picturesTo: to } = pipeline
      return {
        page: pageName,
        name,
        goal,
        ...(format === 'picture' && { pictures: { from, to } }),
        ...(format === 'story' && { isStory: true }),
      }
    },
    remember: async (signal: AbortSignal, last?: number) =>
      isBuild ? NO_MEMORY : storyMemoryReader(online)(pageId, postId, signal, last),
    pageContext: async () => pageContextLines(await onlinePipelines(online).list(pageId), pipelineId),
    musicTracks: musicFolderTracks(material),
    libraryPictures: libraryPictures(material),
    memberFiles: onlyLookedAt(memberFiles(material), nextFiles, picturesLookedAt(recipe)),
    nextFiles,
    lyricSources: lyricSources({ ...material, postId, rotation }),
    lyricRotation: rotation,
    footageMemory: rotation.footage,
    talkingSources: talkingSources({
      ...{ ...material, folder: dataFolder, postId, snap },
      isTest: isBuild || trial === true,
    }),
    grok: onlineGrokPlates(online),
    grokFiles: onlineGrokFiles(online),
    klein: onlineKlein(online),
  }
}

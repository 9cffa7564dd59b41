import { fieldsOf, isOneOf, isText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import {
  type CadenceRefusal,
  type CadenceSave,
  cadenceRefusalText,
  readSavedCadence,
  type SavedCadence,
} from '@vellora/records/pipelines/cadence/cadence-save.ts'
import type { NamedPipeline, Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import { readPipelineCopy } from '@vellora/records/pipelines/pipeline-copy.ts'
import { readPipelineRenamed } from '@vellora/records/pipelines/pipeline-rename.ts'
import { type PipelinesList, readPipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import {
  RECIPE_REFUSALS,
  type RecipeRefusal,
  type RecipeSave,
  recipeRefusalText,
  recipeSaveProblemText,
} from '@vellora/records/pipelines/recipe/recipe-save.ts'
import {
  type PipelineRecipe,
  readPipelineRecipe,
  readSavedRecipe,
  type SavedRecipe,
} from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import { readTrialPost, type TrialPostAnswer } from '@vellora/records/pipelines/trial-post.ts'
import {
  MAKE_NEW_POST_REFUSALS,
  makeNewPostRefusalText,
} from '@vellora/records/post-sheet/changes/post-pull-back.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'
import { PAGE_GONE, POST_GONE } from '../session/online-calls.ts'
import { type AnswerNames, readValue } from '../session/unreadable-answer.ts'
import { type IdeaCalls, ideaCalls } from './idea-calls.ts'
import {
  askOrThrow,
  askPipeline,
  EDITORS_CHANGE,
  isRefused,
  MEMBERS_SEE,
  problemsOf,
  requireStatus,
} from './pipeline-calls.ts'
import { type StateCalls, stateCalls } from './state-calls.ts'

/** The Pipelines of a Page online. Refusals that a person decides about are answers, all else that fails is thrown. */
export type PipelinesSource = IdeaCalls &
  StateCalls & {
    readonly list: (pageId: string) => Promise<PipelinesList>
    readonly recipe: (pageId: string, pipelineId: string) => Promise<PipelineRecipe>
    readonly saveRecipe: (
      pageId: string,
      pipelineId: string,
      save: RecipeSave,
    ) => Promise<{ readonly saved: SavedRecipe } | Refused<RecipeRefusal>>
    readonly saveLinked: (
      pageId: string,
      pipelineId: string,
      linked: readonly PipelineLink[],
    ) => Promise<void>
    readonly saveCadence: (
      pageId: string,
      pipelineId: string,
      save: CadenceSave,
    ) => Promise<{ readonly saved: SavedCadence } | Refused<CadenceRefusal>>
    /** The Format only names the test Post in what fails. */
    readonly trialPost: (
      pageId: string,
      pipelineId: string,
      format?: PipelineFormat,
    ) => Promise<TrialPostAnswer>
    readonly copy: (pageId: string, pipelineId: string) => Promise<NamedPipeline>
    readonly rename: (pageId: string, pipelineId: string, name: string) => Promise<NamedPipeline>
    /** In the Slot of a deleted Post, or at a time of its own once that Slot has passed. */
    readonly makeNewPost: (pageId: string, postId: string, at?: string) => Promise<void>
    readonly suggestionNotNow: (pageId: string, pipelineId: string) => Promise<void>
  }

const CADENCE_REFUSALS: readonly CadenceRefusal[] = ['stale', 'unchanged']
const RECIPE_FIELDS = ['basedOn', 'steps', 'blueprint', 'tools', 'start', 'alsoApplyTo'] as const

export function onlinePipelines(dependencies: SourceDependencies): PipelinesSource {
  const ask = onlineAsker(dependencies)

  return {
    ...ideaCalls(ask),
    ...stateCalls(ask),

    async list(pageId) {
      const answer = await askOrThrow(ask, {
        method: 'GET',
        path: `/pages/${pageId}/pipelines-list`,
        what: 'read the Pipelines',
        forbidden: MEMBERS_SEE,
        refusals: [{ status: 404, error: 'not_found', message: PAGE_GONE }],
      })
      const names = { is: 'the Pipelines', sent: 'Pipelines' }
      return readValue(answer, readPipelinesList(answer.body, pageId), names)
    },

    async recipe(pageId, pipelineId) {
      const path = `${pathOf(pageId, pipelineId)}/recipe`
      const call = { method: 'GET', path, what: 'read the Recipe', forbidden: MEMBERS_SEE }
      const answer = await askOrThrow(ask, call)
      return readValue(answer, readPipelineRecipe(answer.body, pageId, pipelineId), named('the Recipe'))
    },

    async saveRecipe(pageId, pipelineId, save) {
      const call = {
        ...change(`${pathOf(pageId, pipelineId)}/recipe`, recipeBody(save)),
        what: 'save the Recipe',
        refusals: [
          {
            status: 409,
            error: 'no_recipe',
            message: 'This Pipeline has no Recipe yet, so there is nothing to change.',
          },
        ],
      }
      const answer = await askPipeline(ask, call)
      const refused = RECIPE_REFUSALS.find(code => isRefused(answer, 409, code))
      if (refused) return { refused, text: recipeRefusalText(refused) }
      const problems = problemsOf(answer)
      if (problems) throw recipeRefused(problems[0])
      requireStatus(answer, call, 201)
      return { saved: readValue(answer, readSavedRecipe(answer.body), named('the saved Recipe')) }
    },

    async saveLinked(pageId, pipelineId, linked) {
      await askOrThrow(ask, {
        method: 'PUT',
        path: `${pathOf(pageId, pipelineId)}/linked-assets`,
        json: { linked },
        what: 'save what the Pipeline links',
        forbidden: 'Only an Editor of the Page can change what a Pipeline links',
        refusals: [
          {
            status: 400,
            error: 'invalid',
            message:
              'A Folder or Asset in the list is no longer in the Library, or cannot be linked. Choose again.',
          },
        ],
      })
    },

    async saveCadence(pageId, pipelineId, { basedOn, cadence }) {
      const call = {
        ...change(`${pathOf(pageId, pipelineId)}/cadence`, { basedOn, cadence }),
        what: 'save the Cadence',
        refusals: [
          {
            status: 400,
            error: 'invalid',
            message:
              'The online service would not take the Cadence. Update Vellora; if it is up to date, the online service is at fault.',
          },
        ],
      }
      const answer = await askPipeline(ask, call)
      const refused = CADENCE_REFUSALS.find(code => isRefused(answer, 409, code))
      if (refused) return { refused, text: cadenceRefusalText(refused) }
      requireStatus(answer, call)
      return { saved: readValue(answer, readSavedCadence(answer.body), named('the saved Cadence')) }
    },

    async trialPost(pageId, pipelineId, format) {
      const test = { test: asSentence(testPostName(format)) }
      const path = `${pathOf(pageId, pipelineId)}/trial-post`
      const call = { method: 'GET', path, what: sentence('read the {test}', test), forbidden: MEMBERS_SEE }
      const answer = await askOrThrow(ask, call)
      return readValue(
        answer,
        readTrialPost(answer.body, pageId, pipelineId),
        named(sentence('the {test}', test)),
      )
    },

    async copy(pageId, pipelineId) {
      const call = { ...change(`${pathOf(pageId, pipelineId)}/copy`), what: 'copy the Pipeline' }
      const answer = await askOrThrow(ask, call, 201)
      return readValue(answer, readPipelineCopy(answer.body, pageId), named('the copy of the Pipeline'))
    },

    async rename(pageId, pipelineId, name) {
      const answer = await askOrThrow(ask, {
        ...change(`${pathOf(pageId, pipelineId)}/rename`, { name }),
        what: 'rename the Pipeline',
        refusals: [
          {
            status: 400,
            error: 'invalid',
            message:
              'The online service would not take that name. Update Vellora; if it is up to date, the online service is at fault.',
          },
        ],
      })
      const renamed = readPipelineRenamed(answer.body, pageId, pipelineId)
      return readValue(answer, renamed, named("the Pipeline's new name"))
    },

    async makeNewPost(pageId, postId, at) {
      const path = `/pages/${pageId}/posts/${postId}/make-new`
      await askOrThrow(ask, {
        ...change(path, at === undefined ? undefined : { at }),
        what: 'make a new Post',
        refusals: [
          { status: 404, error: 'not_found', message: POST_GONE },
          ...MAKE_NEW_POST_REFUSALS.map(error => ({
            status: 409,
            error,
            message: makeNewPostRefusalText(error),
          })),
        ],
      })
    },

    async suggestionNotNow(pageId, pipelineId) {
      const path = `${pathOf(pageId, pipelineId)}/suggestion/not-now`
      await askOrThrow(ask, { ...change(path), what: 'put the suggestion away' })
    },
  }
}

function pathOf(pageId: string, pipelineId: string): string {
  return `/pages/${pageId}/pipelines/${pipelineId}`
}

function change(path: string, json?: unknown) {
  return { method: 'POST', path, json, forbidden: EDITORS_CHANGE }
}

function named(what: Wording): AnswerNames {
  return { is: what, sent: what }
}

function recipeBody({ basedOn, recipe, blueprint, tools, start, alsoApplyTo }: RecipeSave) {
  return {
    basedOn,
    steps: recipe.steps,
    ...(blueprint !== undefined && { blueprint }),
    ...(tools && { tools }),
    ...(start && { start }),
    alsoApplyTo,
  }
}

function recipeRefused(problem: unknown): LibraryCacheError {
  const { field, rule, text } = fieldsOf(problem)
  const known = isOneOf(RECIPE_FIELDS, field)
    ? sentenceBy(() => recipeSaveProblemText({ field, rule: rule === 'too_many' ? rule : 'invalid' }))
    : 'it did not say why'
  const why = isText(text) ? text : known
  const form = 'The online service would not take the Recipe: {problem}'
  return new LibraryCacheError(sentence(form, { problem: asSentence(why) }), false)
}

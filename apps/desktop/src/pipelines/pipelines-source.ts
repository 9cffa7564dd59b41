/*
 * Builds the object through which the desktop app reads and changes a Page's Pipelines over the
 * online service. All its methods work through one set of calls made from the session's
 * dependencies, which the idea and state calls share. Each method describes a request as a path,
 * words for failures and wordings for known refusals, and hands it on. Calls that need something
 * back pass the body to a reader from the records package. The two saves of a Recipe and a Cadence
 * look for a known refusal code first and read the saved value only when there is none.
 */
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
  makeNewPostRefusalText,
  readMakeNewPostRefused,
} from '@vellora/records/post-sheet/changes/post-pull-back.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import {
  codeIn,
  onlineCalls,
  PAGE_GONE_REFUSALS,
  POST_GONE,
  refusalSentence,
  withCodes,
} from '../session/online-calls.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { type IdeaCalls, ideaCalls } from './idea-calls.ts'
import {
  ABOUT_PIPELINES,
  byFirstProblem,
  EDITORS_CHANGE,
  MEMBERS_SEE,
  PAGE_FULL_REFUSALS,
  tooLong,
} from './pipeline-calls.ts'
import { type StateCalls, stateCalls } from './state-calls.ts'

/** The Pipelines of a Page online. Refusals that a person decides about are answers, all else that fails is thrown. */
export type PipelinesSource = IdeaCalls &
  StateCalls & {
    readonly list: (pageId: string) => Promise<PipelinesList>
    readonly recipe: (pageId: string, pipelineId: string) => Promise<PipelineRecipe>
    /**
     * The result holds either `saved` or `refused` with its text, never both, so a caller has to
     * tell them apart before using the saved Recipe.
     */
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

/**
 * The type keeps out a code that is not a CadenceRefusal, but it does not notice one left off the
 * list. A new refusal must be added here by hand, or saveCadence will not return it as an answer.
 */
const CADENCE_REFUSALS: readonly CadenceRefusal[] = ['stale', 'unchanged']
/**
 * Names as recipeBody sends them, so `steps` stands here and not `recipe`. A field added to that
 * body belongs here too, or a refusal about it that brings no text falls back to "it did not say
 * why".
 */
const RECIPE_FIELDS = ['basedOn', 'steps', 'blueprint', 'tools', 'start', 'alsoApplyTo'] as const

export function onlinePipelines(dependencies: SourceDependencies): PipelinesSource {
  const online = onlineCalls(dependencies, ABOUT_PIPELINES)

  // The spreads come first, so a method written below would replace one of the same name from the
  // idea or state calls.
  return {
    ...ideaCalls(online),
    ...stateCalls(online),

    list: pageId =>
      online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/pipelines-list`,
          what: 'read the Pipelines',
          forbidden: MEMBERS_SEE,
          refusals: PAGE_GONE_REFUSALS,
        },
        body => readPipelinesList(body, pageId),
        { is: 'the Pipelines', sent: 'Pipelines' },
      ),

    recipe: (pageId, pipelineId) =>
      online.read(
        {
          method: 'GET',
          path: `${pathOf(pageId, pipelineId)}/recipe`,
          what: 'read the Recipe',
          forbidden: MEMBERS_SEE,
        },
        body => readPipelineRecipe(body, pageId, pipelineId),
        'the Recipe',
      ),

    // Success is a 201. A 409 with a code from RECIPE_REFUSALS is let through by `reads` so that
    // it can be returned as an answer, and the same list has to be used again in codeIn to find
    // it. The entries under `refusals` are wordings for failures instead.
    async saveRecipe(pageId, pipelineId, save) {
      const answer = await online.send({
        ...change(`${pathOf(pageId, pipelineId)}/recipe`, recipeBody(save)),
        what: 'save the Recipe',
        success: [201],
        reads: withCodes(409, RECIPE_REFUSALS),
        refusals: {
          '400 invalid': byFirstProblem(recipeRefused),
          '409 no_recipe': 'This Pipeline has no Recipe yet, so there is nothing to change.',
          '413 too_large': tooLong('This Recipe is too long. Shorten its steps, then save again.'),
        },
      })
      // The refusal is looked for before the body is read as a saved Recipe, because a refused
      // save carries a code in its body and no Recipe to read.
      const refused = codeIn(answer, RECIPE_REFUSALS)
      if (refused) return { refused, text: recipeRefusalText(refused) }
      return { saved: readValue(answer, readSavedRecipe(answer.body), 'the saved Recipe') }
    },

    // Resolves with nothing, so a caller that wants the links as they now stand must read them
    // anew. An empty `linked` is sent like any other list.
    async saveLinked(pageId, pipelineId, linked) {
      await online.send({
        method: 'PUT',
        path: `${pathOf(pageId, pipelineId)}/linked-assets`,
        json: { linked },
        what: 'save what the Pipeline links',
        forbidden: 'Only an Editor of the Page can change what a Pipeline links',
        refusals: {
          '400 invalid':
            'A Folder or Asset in the list is no longer in the Library, or cannot be linked. Choose again.',
        },
      })
    },

    async saveCadence(pageId, pipelineId, save) {
      const answer = await online.send({
        ...change(`${pathOf(pageId, pipelineId)}/cadence`, save),
        what: 'save the Cadence',
        reads: withCodes(409, CADENCE_REFUSALS),
        refusals: {
          '400 invalid':
            'The online service would not take the Cadence. Update Vellora; if it is up to date, the online service is at fault.',
        },
      })
      // Same order as in saveRecipe: refusal first, then the saved value.
      const refused = codeIn(answer, CADENCE_REFUSALS)
      if (refused) return { refused, text: cadenceRefusalText(refused) }
      return { saved: readValue(answer, readSavedCadence(answer.body), 'the saved Cadence') }
    },

    // The format never reaches the service: it only picks the name of the test Post, which is put
    // into both sentences so that a failed request and an unreadable answer speak of the same
    // thing.
    trialPost(pageId, pipelineId, format) {
      const test = { test: asSentence(testPostName(format)) }
      return online.read(
        {
          method: 'GET',
          path: `${pathOf(pageId, pipelineId)}/trial-post`,
          what: sentence('read the {test}', test),
          forbidden: MEMBERS_SEE,
        },
        body => readTrialPost(body, pageId, pipelineId),
        sentence('the {test}', test),
      )
    },

    // A change that goes through `read` and not `send`, since the new Pipeline is in the answer.
    // The reader gets the Page's id alone, because the copy's own id is not known beforehand.
    copy: (pageId, pipelineId) =>
      online.read(
        {
          ...change(`${pathOf(pageId, pipelineId)}/copy`),
          what: 'copy the Pipeline',
          success: [201],
          refusals: PAGE_FULL_REFUSALS,
        },
        body => readPipelineCopy(body, pageId),
        'the copy of the Pipeline',
      ),

    // The reader is given both ids here, as the Pipeline stays the same one and only its name
    // changes.
    rename: (pageId, pipelineId, name) =>
      online.read(
        {
          ...change(`${pathOf(pageId, pipelineId)}/rename`, { name }),
          what: 'rename the Pipeline',
          refusals: {
            '400 invalid':
              'The online service would not take that name. Update Vellora; if it is up to date, the online service is at fault.',
          },
        },
        body => readPipelineRenamed(body, pageId, pipelineId),
        "the Pipeline's new name",
      ),

    // Without `at` no JSON is given at all, rather than an object with an undefined time. The 409
    // entry names no code, unlike the 404 one, and takes its sentence from what
    // readMakeNewPostRefused finds in the answer.
    async makeNewPost(pageId, postId, at) {
      await online.send({
        ...change(`/pages/${pageId}/posts/${postId}/make-new`, at === undefined ? undefined : { at }),
        what: 'make a new Post',
        refusals: {
          '404 not_found': POST_GONE,
          409: refusalSentence(readMakeNewPostRefused, makeNewPostRefusalText),
        },
      })
    },

    async suggestionNotNow(pageId, pipelineId) {
      const path = `${pathOf(pageId, pipelineId)}/suggestion/not-now`
      await online.send({ ...change(path), what: 'put the suggestion away' })
    },
  }
}

/**
 * Ends without a slash, so each caller adds its own: for ids p and q, the Recipe is at
 * /pages/p/pipelines/q/recipe.
 */
function pathOf(pageId: string, pipelineId: string): string {
  return `/pages/${pageId}/pipelines/${pipelineId}`
}

/**
 * Holds what the POST changes have in common. Callers spread it first and then add their own
 * fields, so a field written after the spread wins over one from here.
 */
function change(path: string, json?: unknown) {
  return { method: 'POST', path, json, forbidden: EDITORS_CHANGE }
}

/**
 * Flattens the save, lifting the steps out of `recipe`. Optional parts are left out of the body
 * when absent, as spreading false or undefined adds nothing: a save with no blueprint, tools or
 * start becomes basedOn, steps and alsoApplyTo. The blueprint is compared with undefined, so an
 * empty one is still sent, and so is an empty list of tools, which counts as true.
 */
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

/**
 * Words one problem from a refused save. The field must be one of RECIPE_FIELDS to be explained,
 * and every rule but too_many is treated as invalid: `steps` with too_many keeps that rule,
 * `steps` with another rule is worded as invalid, and an unknown field gives "it did not say why".
 */
function recipeRefused(problem: unknown): Wording {
  const { field, rule, text } = fieldsOf(problem)
  const known = isOneOf(RECIPE_FIELDS, field)
    ? sentenceBy(() => recipeSaveProblemText({ field, rule: rule === 'too_many' ? rule : 'invalid' }))
    : 'it did not say why'
  // The service's own text goes before the wording worked out here.
  const why = isText(text) ? text : known
  return sentence('The online service would not take the Recipe: {problem}', { problem: asSentence(why) })
}

/*
 * Gathers what a planning chat needs to know of a Page, and sends back what came of it: a new
 * Pipeline, notes on unmet requests and Build outcomes, and the Builds of this Computer. Making a
 * Pipeline goes in order: an Example's Recipe is built and checked here, the Pipeline is made
 * online, then its Library Folders and Assets are linked. A failure before the Pipeline exists
 * rejects; a failed link comes back as `unlinked`.
 */
import { fieldsOf, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { sentence, sentenceBy, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import type { LibraryContents } from '@vellora/records/library/library-cache.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { type MadePipeline, readMadePipeline } from '@vellora/records/pipelines/first-pipeline.ts'
import type { ReportedBuild } from '@vellora/records/pipelines/pipeline-builds.ts'
import {
  checkRecipeStartBody,
  recipeStartProblemText,
} from '@vellora/records/pipelines/recipe/recipe-start.ts'
import type { VersionStart } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { NewPipelineRequest } from '@vellora/records/planning/new-pipeline-request.ts'
import { type PlanningFacts, planningFactsFrom } from '@vellora/records/planning/planning-facts.ts'
import type { UnmetRequest } from '@vellora/records/planning/unmet-requests.ts'
import { wordingOf } from '../base/worded-error.ts'
import { onlineFirstRun } from '../home/first-run-source.ts'
import { onlineLibraryView } from '../library-cache/library-source.ts'
import { PAGE_FULL_REFUSALS } from '../pipelines/pipeline-calls.ts'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { type ExampleMaker, plannedProjectOf } from '../recipe-start/example-maker.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { onlineMyPages } from '../session/my-pages-source.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PAGE_GONE_REFUSALS, type Refusals } from '../session/online-calls.ts'

/** All that a planning chat has of the online service. */
export type PlanningSource = {
  readonly readPage: (pageId: string) => Promise<PlanningFacts>
  readonly readLibrary: (pageId: string) => Promise<LibraryContents>
  readonly makePipeline: (pageId: string, planned: NewPipelineRequest) => Promise<PlannedPipeline>
  readonly noteUnmet: (pageId: string, request: UnmetRequest) => Promise<void>
  readonly noteBuildOutcome: (pageId: string, outcome: BuildReport) => Promise<void>
  /** All that this Computer builds for the Page, so that its other Members see it. */
  readonly reportBuilds: (pageId: string, builds: readonly ReportedBuild[]) => Promise<void>
}

export type PlanningSourceDeps = SourceDependencies & {
  readonly exampleRecipes: ExampleMaker
  /**
   * Gives the time for the Page's facts, `Date.now` by default, so that a caller can fix it.
   */
  readonly now?: () => number
}

/** `unlinked` says why its Library Folders were not linked; the Pipeline is made all the same. */
type PlannedPipeline = MadePipeline & { readonly unlinked?: string }

type BuildReport = {
  readonly pipelineId: string
  /** The kind of Post, in a few English words. */
  readonly wanted: string
  readonly start: VersionStart
  readonly goodFirstTime: boolean
}

const NOT_MADE = 'The online service would not make the Pipeline.'
const PROPOSE_AGAIN = 'Ask the agent to propose it again.'

/**
 * A value is a sentence, or a function that words the answer's body. The entries written out here
 * come after the two spreads, so they win where a key comes twice.
 */
const MAKE_REFUSALS: Refusals = {
  ...PAGE_GONE_REFUSALS,
  ...PAGE_FULL_REFUSALS,
  '400 invalid': refusedWords,
  '409 no_source': sentences(
    'The online service would not make the Pipeline: the Recipe it was to copy can no longer be copied.',
    PROPOSE_AGAIN,
  ),
  '409 channels_not_allowed': body => {
    // The service's own text goes between the two fixed sentences. Without text this gives
    // undefined and makes no sentence up.
    const { text } = fieldsOf(body)
    return isText(text) ? sentences(NOT_MADE, text, PROPOSE_AGAIN) : undefined
  },
}

export function onlinePlanning(deps: PlanningSourceDeps): PlanningSource {
  const { exampleRecipes, now = Date.now } = deps
  const online = onlineCalls(deps)
  const pipelines = onlinePipelines(deps)

  async function readPage(pageId: string) {
    // The four reads run at once, and one failure rejects them all, so no facts are ever drawn
    // from half a Page.
    const [list, pages, channels, library] = await Promise.all([
      pipelines.list(pageId),
      onlineMyPages(deps).pages(),
      onlineFirstRun(deps).channels(pageId),
      onlineLibraryView(deps).view(pageId),
    ])
    // A Page that is not in the list leaves the colour undefined and does not fail the read.
    const colour = pages.find(({ id }) => id === pageId)?.colour
    return planningFactsFrom({ list, colour, channels, library, now: now() })
  }

  async function makePipeline(pageId: string, planned: NewPipelineRequest): Promise<PlannedPipeline> {
    // Takes out what must not go into the body as it stands. The Recipe is sent in another form
    // and the links in a later call, while `recipeToSend` still gets `brief`, `seconds` and
    // `colours` inside `planned`. A field that is added to `NewPipelineRequest` goes out with
    // `sent` unless it is named here.
    const { recipe, brief, seconds, colours, linkFolders = [], linkAssets = [], ...sent } = planned
    const made = await online.read(
      {
        method: 'POST',
        path: `/pages/${pageId}/pipelines`,
        json: { ...sent, recipe: await recipeToSend(planned, exampleRecipes) },
        what: 'make the Pipeline',
        forbidden: 'Only an Editor or a Manager of the Page can make a Pipeline',
        success: [201],
        refusals: MAKE_REFUSALS,
      },
      body => readMadePipeline(body, pageId),
      'a Pipeline',
    )
    // Folder `f1` and Asset `a1` become `[{ folderId: 'f1' }, { assetId: 'a1' }]`, saved in one
    // call.
    const links = [
      ...linkFolders.map(folderId => ({ folderId })),
      ...linkAssets.map(assetId => ({ assetId })),
    ]
    if (links.length === 0) return made
    // The Pipeline exists from here on. A rejection would read as though it had not been made, and
    // asking again could make a second one, so the failure is told in the result.
    try {
      await pipelines.saveLinked(pageId, made.id, links)
      return made
    } catch (error) {
      const why = wordingOf(error)
      return {
        ...made,
        // A getter, so the words are looked up when they are read and not when the link failed.
        // Spreading the result reads it once and keeps the words of that moment. The reason's last
        // full stop is dropped because the sentence brings its own: "It is gone." gives "not
        // linked: It is gone. Link them".
        get unlinked() {
          return t('Its Library Folders were not linked: {why}. Link them in its Ideas and assets tab.', {
            why: translated(why).replace(/\.$/, ''),
          })
        },
      }
    }
  }

  return {
    readPage,
    readLibrary: onlineLibraryView(deps).view,
    makePipeline,
    async noteUnmet(pageId, request) {
      await online.send({
        method: 'POST',
        path: `/pages/${pageId}/unmet-requests`,
        json: request,
        what: "keep the request for Vellora's list",
        forbidden: 'Only an Editor or a Manager of the Page plans Pipelines',
        success: [204],
      })
    },
    // Picks the four fields by name, so anything else on the report stays behind. `noteUnmet`
    // sends its request whole.
    async noteBuildOutcome(pageId, { pipelineId, wanted, start, goodFirstTime }) {
      await online.send({
        method: 'POST',
        path: `/pages/${pageId}/build-outcomes`,
        json: { pipelineId, wanted, start, goodFirstTime },
        what: "keep how the Build went for Vellora's list",
        forbidden: 'Only an Editor or a Manager of the Page builds Pipelines',
        success: [204],
      })
    },
    // An empty list is sent like any other, as `{ builds: [] }`, so a caller can also tell that
    // nothing is being built.
    async reportBuilds(pageId, builds) {
      await online.send({
        method: 'PUT',
        path: `/pages/${pageId}/builds`,
        json: { builds },
        what: "tell the Page's Members what this Computer builds",
        forbidden: 'Only an Editor or a Manager of the Page builds Pipelines',
        success: [204],
      })
    },
  }
}

/**
 * Gives the body's `recipe` in one of three forms: nothing for Clips, a `copyFrom` as it stands,
 * or an Example with the steps made for this plan. `madeFrom` has to be looked at first, because a
 * plan for Clips carries a `recipe` too.
 */
async function recipeToSend(planned: NewPipelineRequest, exampleRecipes: ExampleMaker): Promise<unknown> {
  const { recipe, madeFrom } = planned
  if (madeFrom === 'clips') return undefined
  if ('copyFrom' in recipe) return recipe
  const { example, tools = [] } = recipe
  const { steps } = await exampleRecipes(example, plannedProjectOf(planned), tools)
  const start = { example, steps, ...(tools.length > 0 && { tools }) }
  // Checked before the call, so that a problem is told in the Recipe's own terms and no Pipeline
  // is made from it. Just the first problem is told.
  const checked = checkRecipeStartBody(start)
  const [problem] = checked.ok ? [] : checked.problems
  if (problem)
    throw new LibraryCacheError(
      sentenceBy(() => recipeStartProblemText(problem)),
      false,
    )
  return start
}

/**
 * Words a 400 from the first problem in its body. A past end date has its own sentence, and a
 * `madeFrom` problem passes on the service's text. Another field is named in brackets: `name`
 * gives "would not make the Pipeline (name). Ask the agent to propose it again."
 */
function refusedWords(body: unknown): Wording {
  const { field, rule, text } = fieldsOf(recordsIn(fieldsOf(body).problems)[0])
  if (field === 'endsOn' && rule === 'past')
    return sentences(
      'The online service would not make the Pipeline: its end date has already gone by.',
      PROPOSE_AGAIN,
    )
  if (field === 'madeFrom' && isText(text)) return sentences(NOT_MADE, text)
  // Without a field to name, the general sentence has to do.
  if (!isText(field)) return sentences(NOT_MADE, PROPOSE_AGAIN)
  return sentences(
    sentence('The online service would not make the Pipeline ({field}).', { field }),
    PROPOSE_AGAIN,
  )
}

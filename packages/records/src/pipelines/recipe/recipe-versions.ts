/*
 * Reads what the online service answers about a Pipeline's saved Recipe, and about a save that was
 * just made. The first answer is taken apart into its version, its count and its relatives, and
 * the problems of each part are gathered into one list, so a refusal tells all that was found. The
 * answer to a save is simpler and gets one sentence whatever is wrong. Details that can be done
 * without are left off when they cannot be read.
 */
import { readStepTools, type StepTool } from '../../addons/routing/step-tools.ts'
import {
  checkedValue,
  fieldsOf,
  isCount,
  isRecord,
  isText,
  isTextList,
  isTime,
  isWholePositive,
  type ReadResult,
  readEach,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import {
  by,
  needs,
  oneOf,
  optional,
  orNull,
  type Read,
  readerOf,
  resultReaderOf,
  wholeListOf,
} from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { isExampleId } from '../../recipes/examples.ts'
import type { Recipe } from '../../recipes/recipe.ts'
import { parseRecipe } from '../../steps/parse-recipe.ts'
import { isTextBox, type TextBox } from '../../text-style/text-place.ts'
import { type PipelineOnPage, readPipelineOnPage } from '../pipeline-on-page.ts'

/** How a version was made: from an Example as it is or adapted, or built fresh. */
export const VERSION_STARTS = ['as_it_is', 'adapted', 'built_fresh'] as const
/**
 * Taken from the list, so a start added there is at once part of the type and of the test below.
 */
export type VersionStart = (typeof VERSION_STARTS)[number]
export const isVersionStart = oneOf(VERSION_STARTS)

/**
 * All three parts are needed. A version that was not copied says null, which readVersionFacts
 * allows for; leaving copiedFrom out is refused.
 */
const readCopiedFrom = readerOf({ pipelineId: isRecordId, pipelineName: isText, version: isWholePositive })
export type CopiedFrom = Read<typeof readCopiedFrom>

/** One of the numbered versions of a Pipeline's Recipe. */
const readVersionFacts = resultReaderOf({
  version: needs(isWholePositive, () => t('The Recipe has no version number.')),
  example: needs(isExampleId, () => t('The Recipe started from an Example this app does not know.')),
  start: optional(
    needs(isVersionStart, () => t('The Recipe says how it was made in a way this app cannot read.')),
  ),
  copiedFrom: needs(orNull(by(readCopiedFrom)), () =>
    t('The Recipe says where it was copied from in a way this app cannot read.'),
  ),
  savedBy: needs(orNull(isText), () => t('The Recipe says who saved it in a way this app cannot read.')),
  savedAt: needs(isTime, () => t('The Recipe has no time it was saved.')),
})
/** One of the numbered versions of a Pipeline's Recipe. */
export type SavedRecipeVersion = Recipe &
  Read<typeof readVersionFacts> & { readonly tools: readonly StepTool[] }

export type PipelineRecipe = {
  readonly pageId: string
  readonly pipelineId: string
  /** Null while the Pipeline has no Recipe. */
  readonly current: SavedRecipeVersion | null
  /**
   * A count, so 0 is allowed; it must be there even when current is null.
   */
  readonly versions: number
  /** The place that a Member gave its moving words by hand. No choice on the chart moves them from there. */
  readonly wordsPlaced?: TextBox
  /** The Pipelines that an edit of the Recipe could also be applied to. */
  readonly relatives: readonly RecipeRelative[]
}

/**
 * A Pipeline stays in the list without sharedSteps when the answer has no readable list of them.
 */
export type RecipeRelative = PipelineOnPage & {
  /** The ids of the Recipe's steps that this Pipeline's has too. */
  readonly sharedSteps?: readonly string[]
}

/** The version that a save made, and those it made in the other Pipelines it was applied to. */
const readAppliedTo = readerOf({ pipelineId: isRecordId, version: isWholePositive })
/**
 * A single entry that cannot be read refuses the whole list, so a save is not shown as applied to
 * fewer Pipelines than it was.
 */
const readSaved = readerOf({ version: isWholePositive, applied: wholeListOf(readAppliedTo) })
export type SavedRecipe = Read<typeof readSaved>

export function readPipelineRecipe(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<PipelineRecipe> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a Recipe."))
  const { versions, relatives: listed } = body
  // Null means that there is no Recipe, and is kept as undefined to tell it from a version that
  // failed to read. A missing current goes to readVersion and is refused there.
  const current = body.current === null ? undefined : readVersion(body.current)
  // An empty list stands in for anything that is not one, so that the walk gives no problems of
  // its own; the missing list is reported further down.
  const relatives = readEach(Array.isArray(listed) ? listed : [], readRelative, () =>
    t('The answer lists a Pipeline this app cannot show.'),
  )
  // Undefined for current passes the first test, as a Pipeline may have no Recipe. A wordsPlaced
  // that is not a text box is left off without a problem. Relatives that failed do not matter
  // here, because their problems refuse the answer below.
  const value =
    current?.ok !== false && isCount(versions)
      ? {
          pageId,
          pipelineId,
          current: current?.value ?? null,
          versions,
          ...(isTextBox(body.wordsPlaced) && { wordsPlaced: body.wordsPlaced }),
          relatives: relatives.values,
        }
      : undefined
  // A rule that holds leaves false in this list, and one that is broken leaves its sentence. Their
  // order here is the order in which they are told.
  return checkedValue(value, [
    (body.pageId !== pageId || body.pipelineId !== pipelineId) &&
      t('The online service answered with another Pipeline than the one asked for.'),
    ...(current?.ok === false ? current.problems : []),
    !isCount(versions) && t('The answer does not say how many versions the Recipe has.'),
    !Array.isArray(listed) &&
      t('The answer does not list the Pipelines the Recipe could also be applied to.'),
    ...relatives.problems,
  ])
}

export function readSavedRecipe(body: unknown): ReadResult<SavedRecipe> {
  const saved = readSaved(body)
  return saved
    ? { ok: true, value: saved }
    : unreadable(t("The online service's answer is not a saved Recipe."))
}

/**
 * Reads the facts, the steps and the tools before judging any of them, so a version that is wrong
 * in all three says so in one go.
 */
function readVersion(value: unknown): ReadResult<SavedRecipeVersion> {
  if (!isRecord(value)) return unreadable(t('The Recipe is not a saved version.'))
  const facts = readVersionFacts(value)
  // Versions without tools count as having none, while null is passed on and refused.
  const { steps, blueprint, tools: written = [] } = value
  const recipe = parseRecipe({ steps, blueprint })
  const tools = readStepTools(written)
  if (facts.ok && recipe.ok && tools.ok) {
    return { ok: true, value: { ...facts.value, ...recipe.value, tools: tools.value } }
  }
  // Copied, so that the sentences added below do not end up in the reader's own list.
  const problems = facts.ok ? [] : [...facts.problems]
  if (!recipe.ok) {
    // Quotes just the first of the parser's problems, which keeps the steps to one sentence
    // however many are wrong.
    problems.push(
      t("The Recipe's steps cannot be run by this app ({problem}).", { problem: recipe.problems[0] ?? '' }),
    )
  }
  if (!tools.ok) {
    problems.push(
      t("The Recipe's tools cannot be read by this app ({problem}).", { problem: tools.problems[0] ?? '' }),
    )
  }
  return { ok: false, problems }
}

/**
 * Gives undefined when the Pipeline itself cannot be read, which readEach turns into a problem.
 */
function readRelative(value: unknown): RecipeRelative | undefined {
  const pipeline = readPipelineOnPage(value)
  const { sharedSteps } = fieldsOf(value)
  return pipeline && { ...pipeline, ...(isTextList(sharedSteps) && { sharedSteps }) }
}

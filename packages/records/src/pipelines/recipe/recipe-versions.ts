import { readStepTools, type StepTool } from '../../addons/routing/step-tools.ts'
import {
  checkedValue,
  fieldsOf,
  isCount,
  isOneOf,
  isRecord,
  isText,
  isTextList,
  isTime,
  isWholePositive,
  type ReadResult,
  readEach,
  readList,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { t } from '../../core/words.ts'
import { type ExampleId, isExampleId } from '../../recipes/examples.ts'
import type { Recipe } from '../../recipes/recipe.ts'
import { parseRecipe } from '../../steps/parse-recipe.ts'
import { isTextBox, type TextBox } from '../../text-style/text-place.ts'
import { type PipelineOnPage, readPipelineOnPage } from '../pipeline-on-page.ts'

/** How a version was made: from an Example as it is or adapted, or built fresh. */
export const VERSION_STARTS = ['as_it_is', 'adapted', 'built_fresh'] as const
export type VersionStart = (typeof VERSION_STARTS)[number]

export type CopiedFrom = {
  readonly pipelineId: string
  readonly pipelineName: string
  readonly version: number
}

/** One of the numbered versions of a Pipeline's Recipe. */
export type SavedRecipeVersion = Recipe & {
  readonly version: number
  readonly example: ExampleId
  readonly start?: VersionStart
  readonly copiedFrom: CopiedFrom | null
  readonly savedBy: string | null
  readonly savedAt: string
  readonly tools: readonly StepTool[]
}

export type PipelineRecipe = {
  readonly pageId: string
  readonly pipelineId: string
  /** Nothing while the Pipeline has no Recipe. */
  readonly current: SavedRecipeVersion | null
  readonly versions: number
  /** The place that a Member gave its moving words by hand. No choice on the chart moves them from there. */
  readonly wordsPlaced?: TextBox
  /** The Pipelines that an edit of the Recipe could also be applied to. */
  readonly relatives: readonly RecipeRelative[]
}

export type RecipeRelative = PipelineOnPage & {
  /** The ids of the Recipe's steps that this Pipeline's has too. */
  readonly sharedSteps?: readonly string[]
}

/** The version that a save made, and those it made in the other Pipelines it was applied to. */
export type SavedRecipe = {
  readonly version: number
  readonly applied: readonly { readonly pipelineId: string; readonly version: number }[]
}

export function isVersionStart(value: unknown): value is VersionStart {
  return isOneOf(VERSION_STARTS, value)
}

export function readPipelineRecipe(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<PipelineRecipe> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a Recipe."))
  const { versions, relatives: listed } = body
  const current = body.current === null ? undefined : readVersion(body.current)
  const relatives = readEach(Array.isArray(listed) ? listed : [], readRelative, () =>
    t('The answer lists a Pipeline this app cannot show.'),
  )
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
  const problem = t("The online service's answer is not a saved Recipe.")
  if (!isRecord(body) || !isWholePositive(body.version) || !Array.isArray(body.applied)) {
    return unreadable(problem)
  }
  const applied = readList(body.applied, readApplied, () => problem)
  return applied.ok
    ? { ok: true, value: { version: body.version, applied: applied.value } }
    : unreadable(problem)
}

function readVersion(value: unknown): ReadResult<SavedRecipeVersion> {
  if (!isRecord(value)) return unreadable(t('The Recipe is not a saved version.'))
  const { version, example, start, savedBy, savedAt, steps, blueprint, tools: written = [] } = value
  const copiedFrom = readCopiedFrom(value.copiedFrom)
  const isSaver = savedBy === null || isText(savedBy)
  const recipe = parseRecipe({ steps, blueprint })
  const tools = readStepTools(written)
  const saved =
    isWholePositive(version) &&
    isExampleId(example) &&
    copiedFrom !== undefined &&
    isSaver &&
    isTime(savedAt) &&
    recipe.ok &&
    tools.ok
      ? {
          version,
          example,
          ...(isVersionStart(start) && { start }),
          copiedFrom,
          savedBy,
          savedAt,
          ...recipe.value,
          tools: tools.value,
        }
      : undefined
  return checkedValue(saved, [
    !isWholePositive(version) && t('The Recipe has no version number.'),
    !isExampleId(example) && t('The Recipe started from an Example this app does not know.'),
    start !== undefined &&
      !isVersionStart(start) &&
      t('The Recipe says how it was made in a way this app cannot read.'),
    copiedFrom === undefined && t('The Recipe says where it was copied from in a way this app cannot read.'),
    !isSaver && t('The Recipe says who saved it in a way this app cannot read.'),
    !isTime(savedAt) && t('The Recipe has no time it was saved.'),
    !recipe.ok &&
      t("The Recipe's steps cannot be run by this app ({value}).", { value: recipe.problems[0] ?? '' }),
    !tools.ok &&
      t("The Recipe's tools cannot be read by this app ({value}).", { value: tools.problems[0] ?? '' }),
  ])
}

function readRelative(value: unknown): RecipeRelative | undefined {
  const pipeline = readPipelineOnPage(value)
  const { sharedSteps } = fieldsOf(value)
  return pipeline && { ...pipeline, ...(isTextList(sharedSteps) && { sharedSteps }) }
}

/** Where a Recipe was copied from, null when it was not; `undefined` when it cannot be read. */
function readCopiedFrom(value: unknown): CopiedFrom | null | undefined {
  if (value === null) return null
  if (!isRecord(value)) return undefined
  const { pipelineId, pipelineName, version } = value
  return isRecordId(pipelineId) && isText(pipelineName) && isWholePositive(version)
    ? { pipelineId, pipelineName, version }
    : undefined
}

function readApplied(value: unknown): SavedRecipe['applied'][number] | undefined {
  if (!isRecord(value)) return undefined
  const { pipelineId, version } = value
  return isRecordId(pipelineId) && isWholePositive(version) ? { pipelineId, version } : undefined
}

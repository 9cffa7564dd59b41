import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { nameInSentence } from '@vellora/records/core/joined-words.ts'
import { fieldsOf, isWholePositive, valueRead } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { recipeRefusalText } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import type {
  PipelineRecipe,
  SavedRecipe,
  SavedRecipeVersion,
} from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import { chooseInRecipe } from '@vellora/records/planning/compose/recipe-choices.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { answered } from '../kit/state/reader.ts'
import type { Builder } from './builder.ts'
import type { ReadyRecipe } from './use-recipe.ts'

/** A Pipeline's Recipe as the builder shows it, and the builder's ways to tell what became of it. */
export type OpenRecipe = Pick<
  ReadyRecipe,
  'pageId' | 'pipelineId' | 'relatives' | 'wordsPlaced' | 'reload' | 'showSaved'
> & {
  readonly current: SavedRecipeVersion
  readonly pipelineName: string
  readonly toast: Builder['toast']
}

/** A Pipeline's Recipe as it was before a save. */
type Before = Pick<PipelineRecipe, 'pageId' | 'pipelineId' | 'current'>

export type StepsEdit = { readonly basedOn: number; readonly steps: readonly Step[] }

export function readStepsEdit(value: unknown): StepsEdit | undefined {
  const { basedOn, steps } = fieldsOf(value)
  const recipe = valueRead(parseRecipe({ steps }))
  return recipe && isWholePositive(basedOn) ? { basedOn, steps: recipe.steps } : undefined
}

type ChartRecipe = Recipe & { readonly tools: readonly StepTool[] }

const couldNotSave = (value: string) => t('Vellora could not save the Recipe: {problem}', { problem: value })
const notSaved = () => t('The Recipe was not saved.')

/** Saves edited steps, also for the other Pipelines. Resolves to the saved version, or to why not. */
export async function saveRecipeEdit(
  recipe: OpenRecipe,
  { basedOn, steps }: StepsEdit,
  alsoApplyTo: readonly string[],
): Promise<number | string> {
  const { pageId, pipelineId, current } = recipe
  const others = recipe.relatives.filter(({ id }) => alsoApplyTo.includes(id))
  const before: Before[] = [{ pageId, pipelineId, current }]
  for (const other of others) {
    const read = await answered(() => window.vellora.pipelines.recipe(other.pageId, other.id), couldNotSave)
    if (!read.ok) return read.message
    before.push(read.value)
  }
  const edit = { basedOn, steps, alsoApplyTo }
  const answer = await answered(
    () => window.vellora.pipelines.saveRecipe(pageId, pipelineId, edit),
    couldNotSave,
  )
  if (!answer.ok) return answer.message || notSaved()
  if ('refused' in answer.value) {
    recipe.reload()
    return answer.value.text
  }
  const { version, applied } = answer.value.saved
  const words = savedWords([recipe.pipelineName, ...others.map(({ name }) => name)])
  recipe.showSaved({ ...current, version, steps })
  recipe.toast(words, async () => {
    const made = [...applied, { pipelineId, version }]
    recipe.toast((await putBack(before, made)) ?? words)
    recipe.reload()
  })
  recipe.reload()
  return version
}

/**
 * Gives each Pipeline the steps that it had before a save, as one more version. Resolves to why one of them was not put
 * back; one that somebody saved meanwhile stays as it is.
 */
async function putBack(before: readonly Before[], made: SavedRecipe['applied']): Promise<string | undefined> {
  const answers = await Promise.all(
    before.map(async ({ pageId, pipelineId, current }) => {
      const version = made.find(other => other.pipelineId === pipelineId)?.version
      if (!current || version !== current.version + 1) return recipeRefusalText('stale')
      const edit = { basedOn: version, steps: current.steps, alsoApplyTo: [] }
      const answer = await answered(
        () => window.vellora.pipelines.saveRecipe(pageId, pipelineId, edit),
        couldNotSave,
      )
      if (!answer.ok) return answer.message
      // A Pipeline that had the change already has nothing to put back.
      return 'refused' in answer.value && answer.value.refused !== 'unchanged' ? answer.value.text : undefined
    }),
  )
  return answers.find(problem => problem !== undefined)
}

/** Saves a choice about a Part of the chart's Blueprint. Resolves to why not, or to `undefined` when it was saved. */
export async function chooseChartPart(
  recipe: OpenRecipe,
  blueprint: Blueprint,
  part: string,
  choiceId: string,
): Promise<string | undefined> {
  const { version, steps, tools } = recipe.current
  const chosen = chooseInRecipe(structuredClone({ steps, blueprint }), part, choiceId)
  if (!chosen.ok) return notSaved()
  const kept = tools.filter(({ stepId }) => chosen.value.steps.some(({ id }) => id === stepId))
  const saved = await saveChartRecipe(recipe, version, { ...chosen.value, tools: kept })
  if (typeof saved === 'string') return saved
  offerUndo(recipe, blueprint, saved)
  return undefined
}

/** Resolves to the saved version, or to why not. */
export async function saveChartRecipe(
  recipe: OpenRecipe,
  basedOn: number,
  next: ChartRecipe,
): Promise<number | string> {
  const { pageId, pipelineId, current } = recipe
  const answer = await answered(
    () => window.vellora.pipelines.saveRecipe(pageId, pipelineId, { ...next, basedOn, alsoApplyTo: [] }),
    notSaved,
  )
  if (!answer.ok) return answer.message
  if ('refused' in answer.value) {
    recipe.reload()
    return answer.value.text
  }
  const { version } = answer.value.saved
  recipe.showSaved({ ...current, ...next, version })
  return version
}

/** Puts back a Part that a choice took out, and tells how it went in a toast. */
export async function addChartPart(recipe: OpenRecipe, blueprint: Blueprint, part: string): Promise<void> {
  const { pageId, pipelineId, current, toast } = recipe
  const answer = await answered(
    () => window.vellora.recipeStart.addPart(pageId, pipelineId, { part, basedOn: current.version }),
    notSaved,
  )
  if (!answer.ok) return toast(answer.message)
  if ('refused' in answer.value) {
    if (answer.value.refused === 'cannot_add') return toast(notSaved())
    recipe.reload()
    return toast(recipeRefusalText(answer.value.refused))
  }
  const { saved, ...added } = answer.value
  recipe.showSaved({ ...current, ...added, version: saved.version })
  offerUndo(recipe, blueprint, saved.version)
}

/** Undo saves the Recipe from before as one more version. */
function offerUndo(recipe: OpenRecipe, blueprint: Blueprint, savedVersion: number) {
  const { steps, tools } = recipe.current
  const words = savedWords([recipe.pipelineName])
  recipe.toast(words, async () => {
    const undone = await saveChartRecipe(recipe, savedVersion, { steps, blueprint, tools })
    recipe.toast(typeof undone === 'string' ? undone : words)
  })
}

function savedWords(names: readonly string[]): string {
  return t('Recipe saved for {names}. New Posts use it.', { names: names.map(nameInSentence).join(', ') })
}

/*
 * Reads an untrusted Recipe edit into a typed save, or into a list of problems that can be shown
 * as sentences. The check goes field by field and collects what it finds instead of stopping at
 * the first problem. Steps are read first, because the Blueprint and the tools are judged against
 * them. Separate functions word the problems found here and the refusals that the online service
 * gives.
 */
import { checkStepTools, readStepTools, type StepTool } from '../../addons/routing/step-tools.ts'
import type { Blueprint } from '../../blueprint/blueprint.ts'
import {
  type CheckResult,
  type FieldProblem,
  fieldsOf,
  isWholePositive,
  type ReadResult,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { t } from '../../core/words.ts'
import type { Recipe } from '../../recipes/recipe.ts'
import { parseRecipe } from '../../steps/parse-recipe.ts'
import { isVersionStart, type VersionStart } from './recipe-versions.ts'

/** The most other Pipelines that one save is applied to. */
export const ALSO_APPLY_MAX = 10

/** A new version of a Pipeline's Recipe, as it is sent. */
export type RecipeSave = {
  /** The version that the edit was made from; a save made from an old one is refused. */
  readonly basedOn: number
  /** The steps alone. */
  readonly recipe: Recipe
  readonly tools?: readonly StepTool[]
  /** Null takes the Recipe's Blueprint away. */
  readonly blueprint?: Blueprint | null
  readonly start?: VersionStart
  /**
   * Empty when none were sent; otherwise without repeats and at most `ALSO_APPLY_MAX` long.
   */
  readonly alsoApplyTo: readonly string[]
}

type SaveField = 'basedOn' | 'steps' | 'blueprint' | 'tools' | 'start' | 'alsoApplyTo'
/**
 * Only `too_many` has a wording of its own; the other two share the field's text.
 */
type SaveRule = 'required' | 'invalid' | 'too_many'

/** A field that breaks a rule, with the sentence of the reader that found it. */
export type RecipeSaveProblem = FieldProblem<SaveField, SaveRule> & { readonly text?: string }

/** Why the online service does not save a Recipe. */
export const RECIPE_REFUSALS = ['stale', 'unchanged', 'not_a_relative'] as const
export type RecipeRefusal = (typeof RECIPE_REFUSALS)[number]

/**
 * English texts for `t`, used when a problem brings no sentence. `satisfies` makes a new field
 * without a text fail to compile.
 */
const PROBLEM_TEXTS = {
  basedOn: 'The Recipe edit does not say which version it was made from.',
  steps: 'The Recipe edit has no steps.',
  blueprint: "The Recipe's Blueprint is not one Vellora can read.",
  tools: "The tools of the Recipe's steps are not ones Vellora can read.",
  start: 'The Recipe says how it was made in a way Vellora cannot read.',
  alsoApplyTo: 'The Pipelines to also apply the Recipe to are not ones Vellora can name.',
} satisfies Record<SaveField, string>

const REFUSAL_TEXTS = {
  stale:
    'Someone saved this Recipe after you opened it, so your changes were not saved. Open it again and make them on the newest version.',
  unchanged: 'Nothing in the Recipe is different, so there was nothing to save. Change something first.',
  not_a_relative:
    'One of the ticked Pipelines cannot take this Recipe, so nothing was saved. Untick it and save again.',
} satisfies Record<RecipeRefusal, string>

/**
 * Does not throw for a wrong field but reports it, so one answer can name several faults of the
 * edit.
 */
export function checkRecipeSaveBody(typed: unknown): CheckResult<RecipeSave, RecipeSaveProblem> {
  const { basedOn, steps, blueprint, tools, start, alsoApplyTo } = fieldsOf(typed)
  const problems: RecipeSaveProblem[] = []
  const refuse = (field: SaveField, rule: SaveRule) => problems.push({ field, rule })
  // One problem for each sentence, so the reader's exact words reach the person.
  const refuseEach = (field: SaveField, texts: readonly string[]) => {
    for (const text of texts) problems.push({ field, rule: 'invalid', text })
  }
  // Unwraps a result; a failed one leaves its sentences in `problems` and gives undefined.
  const read = <Value>(field: SaveField, result: ReadResult<Value>): Value | undefined => {
    if (result.ok) return result.value
    refuseEach(field, result.problems)
    return undefined
  }

  if (basedOn === undefined) refuse('basedOn', 'required')
  else if (!isWholePositive(basedOn)) refuse('basedOn', 'invalid')
  if (steps === undefined) refuse('steps', 'required')
  const recipe = steps === undefined ? undefined : read('steps', parseRecipe({ steps }))
  // The steps are parsed again with the Blueprint, since it can name them. If they failed on their
  // own this is skipped, so their faults are not reported twice.
  const planned =
    recipe && blueprint !== undefined && blueprint !== null
      ? read('blueprint', parseRecipe({ ...recipe, blueprint }))?.blueprint
      : undefined
  const stepTools = tools === undefined ? undefined : read('tools', readStepTools(tools))
  // Tools that read well can still not suit the steps, which can only be judged when both were
  // read.
  if (stepTools && recipe) refuseEach('tools', checkStepTools(stepTools, recipe.steps))
  if (start !== undefined && !isVersionStart(start)) refuse('start', 'invalid')
  const others = alsoApplyTo === undefined ? [] : readOthers(alsoApplyTo)
  // An empty list is truthy and passes; only undefined, from a failed read, is refused.
  if (!others) refuse('alsoApplyTo', 'invalid')
  else if (others.length > ALSO_APPLY_MAX) refuse('alsoApplyTo', 'too_many')

  // The conditions after the first narrow the types for the value below.
  if (problems.length > 0 || !recipe || !isWholePositive(basedOn) || !others) return { ok: false, problems }
  // An optional field is added only when it was given, so its key is absent otherwise. A null
  // Blueprint needs its own line, because `planned` is undefined for null and for a missing one
  // alike.
  return {
    ok: true,
    value: {
      basedOn,
      recipe,
      ...(stepTools && { tools: stepTools }),
      ...(blueprint === null && { blueprint }),
      ...(planned && { blueprint: planned }),
      ...(isVersionStart(start) && { start }),
      alsoApplyTo: others,
    },
  }
}

export function recipeSaveProblemText({ field, rule, text }: RecipeSaveProblem): string {
  // The reader's own sentence is more exact than the field's general one, so it goes first.
  if (text !== undefined) return text
  return rule === 'too_many'
    ? t('Tick at most {most} Pipelines to also apply the Recipe to.', { most: ALSO_APPLY_MAX })
    : t(PROBLEM_TEXTS[field])
}

export function recipeRefusalText(refusal: RecipeRefusal): string {
  return t(REFUSAL_TEXTS[refusal])
}

/** The other Pipelines, each once. */
function readOthers(value: unknown): readonly string[] | undefined {
  if (!Array.isArray(value)) return undefined
  const ids = Array.from<unknown>(value).filter(isRecordId)
  // One bad id refuses the whole list: "a b" is filtered out, the lengths differ, and the result
  // is undefined. Repeats are dropped only after that comparison, or they would look like bad ids.
  return ids.length === value.length ? [...new Set(ids)] : undefined
}

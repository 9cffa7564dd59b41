/*
 * Decides whether a new Recipe may start from what was typed, and reads the Recipes that could be
 * copied. A choice is checked by its ids alone, while a full start also has its steps and tools
 * parsed. Both give problems as a field and a rule, which recipeStartProblemText turns into
 * sentences. The list from the online service is read apart from that and reports in sentences at
 * once, gathering what is wrong instead of stopping at the first problem.
 */
import { checkStepTools, readStepTools, type StepTool } from '../../addons/routing/step-tools.ts'
import {
  type CheckResult,
  type FieldProblem,
  fieldsOf,
  isRecord,
  isWholePositive,
  type ReadResult,
  readList,
  unreadable,
} from '../../core/parsed.ts'
import { readFields, unwrap } from '../../core/read-fields.ts'
import { isRecordId } from '../../core/record-id.ts'
import { oneOf, optional, type Read, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { type ExampleId, isExampleId } from '../../recipes/examples.ts'
import type { Recipe } from '../../recipes/recipe.ts'
import { parseRecipe } from '../../steps/parse-recipe.ts'
import { type PipelineOnPage, readPipelineOnPage } from '../pipeline-on-page.ts'

/** What a new Recipe is made from. */
export type RecipeStart =
  | { readonly kind: 'pipeline'; readonly pipelineId: string }
  | {
      /**
       * An Example brings its parsed steps and tools along, where a copied Pipeline is named by
       * its id alone.
       */
      readonly kind: 'example'
      readonly example: ExampleId
      readonly recipe: Recipe
      readonly tools: readonly StepTool[]
    }

/** What the window chooses to start from. */
export type RecipeChoice = { readonly copyFrom: string } | { readonly example: ExampleId }

/** A broken rule, with the sentence of the reader that found it. */
export type RecipeStartProblem = FieldProblem<
  'example' | 'steps' | 'tools' | 'copyFrom',
  'required' | 'invalid' | 'both'
> & { readonly text?: string }

/**
 * The checks below do not give these; their sentences are in REFUSAL_TEXTS.
 */
export type RecipeStartRefusal = 'has_recipe' | 'no_source'

/** A Recipe that a Pipeline can copy. */
const readSourceFacts = readerOf({
  example: isExampleId,
  version: isWholePositive,
  /** It only began as that Example, and makes something else. */
  builtFresh: optional(oneOf([true])),
})
export type RecipeSource = PipelineOnPage & Read<typeof readSourceFacts>

/**
 * Keyed by the whole union, so a new refusal does not compile until it has a sentence.
 */
const REFUSAL_TEXTS: Readonly<Record<RecipeStartRefusal, string>> = {
  has_recipe:
    'This Pipeline already has a Recipe: someone started it a moment ago. Open the Recipe tab again to see it.',
  no_source:
    "That Pipeline's Recipe can no longer be copied: it is gone, or it is not on a Page you belong to. Choose another.",
}

/** Holds a start to its form, before it is sent. */
export function checkRecipeStartBody(typed: unknown): CheckResult<RecipeStart, RecipeStartProblem> {
  // The default stands in for tools that were left out. Null is not replaced, and readStepTools
  // refuses it.
  const { copyFrom, example, steps, tools = [] } = fieldsOf(typed)
  if (copyFrom !== undefined) {
    // Tested before the id, so { copyFrom: '../p', example: 'story' } is 'both' and not 'invalid'.
    // Steps without an Example clash with copyFrom too.
    if (example !== undefined || steps !== undefined) return refused('copyFrom', 'both')
    return isRecordId(copyFrom)
      ? { ok: true, value: { kind: 'pipeline', pipelineId: copyFrom } }
      : refused('copyFrom', 'invalid')
  }
  // An empty start gets this one problem. Without the early return it would also be told that its
  // steps are missing.
  if (example === undefined && steps === undefined) return refused('example', 'required')
  const problems: RecipeStartProblem[] = []
  // Keeps each sentence of the parser as text, which recipeStartProblemText prefers to its own
  // general one.
  const refuseEach = (field: 'steps' | 'tools', texts: readonly string[]) => {
    for (const text of texts) problems.push({ field, rule: 'invalid', text })
  }
  if (!isExampleId(example)) {
    problems.push({ field: 'example', rule: example === undefined ? 'required' : 'invalid' })
  }
  // Undefined means that no steps were given, which is 'required'; steps that were given but
  // cannot be parsed are 'invalid'.
  const recipe = steps === undefined ? undefined : parseRecipe({ steps })
  if (!recipe) problems.push({ field: 'steps', rule: 'required' })
  else if (!recipe.ok) refuseEach('steps', recipe.problems)
  // Tools are held against the steps only when both could be read, as the check needs the parsed
  // steps.
  const stepTools = readStepTools(tools)
  if (!stepTools.ok) refuseEach('tools', stepTools.problems)
  else if (recipe?.ok) refuseEach('tools', checkStepTools(stepTools.value, recipe.value.steps))
  // The tests after the first let TypeScript narrow the Example, the Recipe and the tools to their
  // read values for the last branch.
  return problems.length > 0 || !isExampleId(example) || !recipe?.ok || !stepTools.ok
    ? { ok: false, problems }
    : { ok: true, value: { kind: 'example', example, recipe: recipe.value, tools: stepTools.value } }
}

/**
 * Keeps the order of checkRecipeStartBody but asks for no steps, so it gives one problem at most:
 * { example: 'story', copyFrom: 'p' } is 'both', and { example: 'odd' } is 'invalid'.
 */
export function checkRecipeChoice(typed: unknown): CheckResult<RecipeChoice, RecipeStartProblem> {
  const { copyFrom, example } = fieldsOf(typed)
  if (copyFrom !== undefined) {
    if (example !== undefined) return refused('copyFrom', 'both')
    return isRecordId(copyFrom) ? { ok: true, value: { copyFrom } } : refused('copyFrom', 'invalid')
  }
  if (isExampleId(example)) return { ok: true, value: { example } }
  return refused('example', example === undefined ? 'required' : 'invalid')
}

export function recipeStartProblemText({ field, rule, text }: RecipeStartProblem): string {
  // A parser's sentence says more than the field and rule can, so the switch is reached only by
  // problems without one, such as steps that were left out.
  if (text !== undefined) return text
  switch (field) {
    case 'example':
      return rule === 'invalid'
        ? t('That is not an Example Vellora has.')
        : t("Choose an Example or another Pipeline's Recipe to start from.")
    case 'steps':
      return t('The Example has no steps to start the Recipe with.')
    case 'tools':
      return t("The tools of the Example's steps are not ones Vellora can read.")
    case 'copyFrom':
      return rule === 'both'
        ? t("A Recipe starts from an Example or from another Pipeline's Recipe, not both.")
        : t('That is not a Pipeline Vellora can copy a Recipe from.')
  }
}

export function recipeStartRefusalText(refusal: RecipeStartRefusal): string {
  return t(REFUSAL_TEXTS[refusal])
}

/** The Recipes that a Pipeline can copy. */
export function readRecipeSources(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<readonly RecipeSource[]> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a list of Recipes."))
  // A mismatch of ids is noted and the list is read all the same, so an answer can be refused for
  // both at once. The list is wrapped in an object because readFields works on named fields, and
  // is taken out again below.
  const read = readFields(addProblem => {
    if (body.pageId !== pageId || body.pipelineId !== pipelineId) {
      addProblem(t('The online service answered with another Pipeline than the one asked for.'))
    }
    return { sources: unwrap(readSources(body.sources), addProblem) }
  })
  return read.ok ? { ok: true, value: read.value.sources } : read
}

function refused(
  field: RecipeStartProblem['field'],
  rule: RecipeStartProblem['rule'],
): CheckResult<never, RecipeStartProblem> {
  return { ok: false, problems: [{ field, rule }] }
}

/**
 * Each entry that cannot be read adds its own copy of the sentence, so two bad entries give it
 * twice. A value that is no list gives a single problem.
 */
function readSources(value: unknown): ReadResult<readonly RecipeSource[]> {
  return Array.isArray(value)
    ? readList(value, readSource, () => t('The answer lists a Recipe this app cannot show.'))
    : unreadable(t('The answer does not list the Recipes the Pipeline could start from.'))
}

/**
 * Both readers look at the same raw entry, and it counts as unreadable when either of them gives
 * nothing.
 */
function readSource(value: unknown): RecipeSource | undefined {
  const pipeline = readPipelineOnPage(value)
  const facts = readSourceFacts(value)
  return pipeline && facts && { ...pipeline, ...facts }
}

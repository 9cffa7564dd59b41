import type { Blueprint, MaterialSource } from '../blueprint/blueprint.ts'
import { parseBlueprint } from '../blueprint/parse-blueprint.ts'
import { isOneOf, isRecord, jsonText, type ReadResult } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { filmPageProblems } from '../launch-film/step-problems.ts'
import { parseAiStep } from '../recipes/ai-step.ts'
import { isInFolder, isPlainName, isPostFolderPath, STEP_ID } from '../recipes/post-folder-paths.ts'
import { type Recipe, STEP_KINDS, type Step } from '../recipes/recipe.ts'
import type { StepFields } from '../recipes/step-fields.ts'
import { stepTypeOf, unknownStepTypeProblems } from './step-types.ts'

/** The ids of the steps before one: a list for the check of its type, and a set to look them up in. */
type EarlierSteps = { readonly ids: readonly string[]; readonly known: ReadonlySet<string> }

type ReadOptions = {
  readonly refuseUnknownStepTypes?: boolean
  /** These are the steps of a Post that is made by hand here: one may take in what its Maker chose. */
  readonly byHand?: boolean
}

/** Reads a Recipe wherever it comes from; every problem is a whole sentence. */
export function parseRecipe(value: unknown, options: ReadOptions = {}): ReadResult<Recipe> {
  if (!isRecord(value)) return { ok: false, problems: [t('The Recipe is not an object with steps.')] }
  if (!Array.isArray(value.steps) || value.steps.length === 0) {
    return { ok: false, problems: [t('The Recipe has no steps.')] }
  }
  const problems: string[] = []
  const ids: string[] = []
  const known = new Set<string>()
  const steps: Step[] = []
  for (const [place, entry] of value.steps.entries()) {
    const read = readStep(entry, place + 1, { ids, known }, options)
    for (const problem of read.problems) problems.push(problem)
    if (isRecord(entry) && typeof entry.id === 'string') {
      ids.push(entry.id)
      known.add(entry.id)
    }
    if (read.step) steps.push(read.step)
  }
  for (const problem of filmPageProblems(steps)) problems.push(problem)
  const blueprint = readBlueprint(value.blueprint, known, problems)
  if (problems.length > 0) return { ok: false, problems }
  return { ok: true, value: blueprint ? { steps, blueprint } : { steps } }
}

/** A step is given back only when nothing is wrong with it. */
function readStep(
  value: unknown,
  number: number,
  earlier: EarlierSteps,
  options: ReadOptions,
): { readonly problems: readonly string[]; readonly step?: Step } {
  if (!isRecord(value)) return { problems: [t('Step {number} is not an object.', { number })] }
  const { id, name, kind, does, tool, prompt, model, effort, writes } = value
  const settings = isRecord(value.settings) ? value.settings : {}
  const { reads, problems: readsProblems } = readReads(value.reads, earlier.known)
  const problems = [
    ...idProblems(id, earlier.known),
    ...(typeof name === 'string' && name.trim() !== '' ? [] : [t('has no name.')]),
    ...(isOneOf(STEP_KINDS, kind)
      ? []
      : [t('kind {given} is not one of {known}.', { given: jsonText(kind), known: STEP_KINDS.join(', ') })]),
    ...(does === undefined || typeof does === 'string' ? [] : [t('does is not text.')]),
    ...(value.settings === undefined || isRecord(value.settings) ? [] : [t('settings is not an object.')]),
    ...(kind === 'ai'
      ? aiProblems({ prompt, model, effort, settings })
      : textProblems({ prompt, model, effort })),
    ...writesProblems(writes, id),
    ...readsProblems,
    ...(kind !== 'tool' && tool !== undefined ? [t('names a tool, which only a Tool step does.')] : []),
    ...(isOneOf(STEP_KINDS, kind)
      ? typeProblems({ kind, tool, settings, prompt, reads, writes }, earlier.ids, options)
      : []),
  ]
  if (
    problems.length > 0 ||
    typeof id !== 'string' ||
    typeof name !== 'string' ||
    !isOneOf(STEP_KINDS, kind) ||
    typeof writes !== 'string'
  ) {
    const label = typeof id === 'string' ? t('Step "{id}"', { id }) : t('Step {number}', { number })
    return { problems: problems.map(problem => `${label}: ${problem}`) }
  }
  const texts = {
    ...(typeof does === 'string' && { does }),
    ...(typeof tool === 'string' && { tool }),
    ...(typeof prompt === 'string' && { prompt }),
    ...(typeof model === 'string' && { model }),
    ...(typeof effort === 'string' && { effort }),
  }
  return { problems, step: { id, name, kind, ...texts, settings, reads, writes } }
}

function idProblems(id: unknown, earlier: ReadonlySet<string>): readonly string[] {
  if (typeof id !== 'string' || !STEP_ID.test(id) || !isPlainName(id)) {
    return [
      t(
        'id {given} is not a plain folder name (lower case letters, digits, - and _, and not a name a computer keeps for a device).',
        { given: jsonText(id) },
      ),
    ]
  }
  return earlier.has(id) ? [t('id is used by more than one step, so the steps would share a folder.')] : []
}

function aiProblems(step: Parameters<typeof parseAiStep>[0]): readonly string[] {
  const read = parseAiStep(step)
  return read.ok ? [] : read.problems
}

function textProblems(fields: Readonly<Record<string, unknown>>): readonly string[] {
  return Object.entries(fields)
    .filter(([, value]) => value !== undefined && typeof value !== 'string')
    .map(([field]) => t('{field} is not text.', { field }))
}

function writesProblems(writes: unknown, id: unknown): readonly string[] {
  if (typeof writes !== 'string' || !isPostFolderPath(writes)) {
    return [t('writes {given} is not a path in the Post folder.', { given: jsonText(writes) })]
  }
  if (typeof id !== 'string' || isInFolder(writes, id)) return []
  return [t('writes "{writes}", which is outside its own folder "{id}".', { writes, id })]
}

function readReads(
  value: unknown,
  earlier: ReadonlySet<string>,
): { readonly reads: readonly string[]; readonly problems: readonly string[] } {
  if (value === undefined) return { reads: [], problems: [] }
  if (!Array.isArray(value)) return { reads: [], problems: [t('reads is not a list of paths.')] }
  const reads: string[] = []
  const problems: string[] = []
  for (const path of Array.from(value, (entry: unknown) => entry)) {
    const owner = typeof path === 'string' ? path.split('/')[0] : undefined
    if (typeof path === 'string' && isPostFolderPath(path) && owner !== undefined && earlier.has(owner))
      reads.push(path)
    else {
      problems.push(
        t('reads {given}, which is not in the folder of an earlier step.', { given: jsonText(path) }),
      )
    }
  }
  return { reads, problems }
}

function typeProblems(
  step: StepFields,
  earlier: readonly string[],
  { refuseUnknownStepTypes, byHand }: ReadOptions,
): readonly string[] {
  const type = stepTypeOf(step)
  if (type?.byHand && !byHand) {
    return [
      t(
        "takes a file from the Maker's computer, which no Recipe can do. The Maker hands it in, when they make a Post by hand.",
      ),
    ]
  }
  if (type) return type.problems?.(step, earlier) ?? []
  return step.kind === 'tool' || refuseUnknownStepTypes ? unknownStepTypeProblems(step) : []
}

/** The Blueprint, whose Parts may take files only from steps that there are. */
function readBlueprint(
  value: unknown,
  stepIds: ReadonlySet<string>,
  problems: string[],
): Blueprint | undefined {
  if (value === undefined || value === null) return undefined
  const read = parseBlueprint(value)
  if (!read.ok) {
    for (const problem of read.problems) problems.push(problem)
    return undefined
  }
  const check = (label: string, from: MaterialSource | undefined) => {
    if (!from || !('step' in from) || stepIds.has(from.step)) return
    const problem = t('from names step {step}, which is not a step of the Recipe.', {
      step: jsonText(from.step),
    })
    problems.push(`${label}: ${problem}`)
  }
  for (const part of read.value.parts) {
    const label = t('Part {id}', { id: jsonText(part.id) })
    if (part.kind === 'footage' || part.kind === 'pictures' || part.kind === 'sound') check(label, part.from)
    if (part.kind !== 'sound') continue
    for (const [place, cue] of (part.items ?? []).entries()) {
      check(t('{label}, item {number}', { label, number: place + 1 }), cue.from)
    }
  }
  return read.value
}

import { checkedValue, isOneOf, jsonText, type ReadResult } from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** The paths that a step reads, by what each is. */
export type StepInputs<Needed extends string, Optional extends string = never> = Readonly<
  Record<Needed, string>
> &
  Readonly<Partial<Record<Optional, string>>>

/** Reads a step's inputs, each of which has to be one of the paths that the step reads. */
export function readStepInputs<Needed extends string, Optional extends string = never>(
  inputs: Readonly<Record<string, unknown>>,
  reads: readonly string[],
  needed: readonly Needed[],
  optional: readonly Optional[] = [],
): ReadResult<StepInputs<Needed, Optional>> {
  const names = [...needed, ...optional].filter(
    name => inputs[name] !== undefined || !isOneOf(optional, name),
  )
  const paths = Object.fromEntries(names.map(name => [name, inputs[name]]))
  return checkedValue(
    areInputs(paths, needed, optional) ? paths : undefined,
    names.map(name => inputProblem(name, inputs[name], reads)),
  )
}

/** The paths of a step's inputs in the order of their names. */
export function inputPaths<Name extends string>(
  inputs: Readonly<Partial<Record<Name, string>>>,
  names: readonly Name[],
): readonly string[] {
  return names.map(name => inputs[name]).filter(path => path !== undefined)
}

/** What is wrong with the path of one input. */
export function inputProblem(
  name: string,
  path: unknown,
  reads: readonly string[],
  what = 'one of the paths it reads',
): string | false {
  if (typeof path !== 'string')
    return t('needs the {name} among its inputs, as {what}.', { name, what: t(what) })
  return (
    !reads.includes(path) &&
    t('has {name} {given} in its inputs, but does not read it.', { name, given: jsonText(path) })
  )
}

function areInputs<Needed extends string, Optional extends string>(
  paths: object,
  needed: readonly Needed[],
  optional: readonly Optional[],
): paths is StepInputs<Needed, Optional> {
  const given = new Map<string, unknown>(Object.entries(paths))
  const isPath = (name: string) => typeof given.get(name) === 'string'
  return needed.every(isPath) && optional.every(name => !given.has(name) || isPath(name))
}

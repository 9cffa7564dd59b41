import type { ReadResult } from './parsed.ts'

/** Records a problem and returns `undefined`, so that it can stand in for the unreadable value. */
export type AddProblem = (problem: string) => undefined

type Complete<Fields> = { readonly [Name in keyof Fields]: Exclude<Fields[Name], undefined> }

/** Reads several fields at once, so that an answer tells all that is wrong with it. */
export function readFields<Fields extends object>(
  read: (addProblem: AddProblem) => Fields,
): ReadResult<Complete<Fields>> {
  const problems: string[] = []
  const fields = read(problem => {
    problems.push(problem)
    return undefined
  })
  return problems.length === 0 && isComplete(fields) ? { ok: true, value: fields } : { ok: false, problems }
}

/** Unwraps a nested reader's result, passing its problems on to `addProblem`. */
export function unwrap<Value>(result: ReadResult<Value>, addProblem: AddProblem): Value | undefined {
  if (result.ok) return result.value
  for (const problem of result.problems) addProblem(problem)
  return undefined
}

/** Whether each field was read. */
export function isComplete<Fields extends object>(fields: Fields): fields is Fields & Complete<Fields> {
  return Object.values(fields).every(value => value !== undefined)
}

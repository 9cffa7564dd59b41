import { isRecord, parsedJson, type ReadResult } from '../../core/parsed.ts'

/** The prompt of a call that carries on a session. */
export const AI_RESUME_PROMPT =
  'Your usage ran out before you finished. Carry on where you stopped and give the answer this step asks for, in the same schema.'

/** The variables that a program is started with. */
export type Environment = Readonly<Record<string, string>>

/** An environment as a process has it, where a name may be without a value. */
export type GivenEnvironment = Readonly<Record<string, string | undefined>>

/** A coding agent's answer. Where that is in words alone, they come with what is wrong. */
export type AiAnswer = ReadResult<unknown> & { readonly said?: string }

/** Something that a coding agent reports while it works. */
export type AiEvent = Readonly<Record<string, unknown>>

const SESSION_ID = /^[A-Za-z0-9][A-Za-z0-9_-]{0,99}$/

/** Whether a value names a session of an AI Account; such a name can't be taken for an option. */
export function isSessionId(value: unknown): value is string {
  return typeof value === 'string' && SESSION_ID.test(value)
}

/** The environment without some variables, which are named in upper case. */
export function withoutVariables(environment: GivenEnvironment, names: readonly string[]): Environment {
  return variablesWhere(environment, name => !names.includes(name))
}

/** The variables that have a value and whose name, in upper case, is wanted. They keep their names as written. */
export function variablesWhere(
  environment: GivenEnvironment,
  isWanted: (name: string) => boolean,
): Environment {
  return Object.fromEntries(
    Object.entries(environment).flatMap(([name, value]) =>
      value !== undefined && isWanted(name.toUpperCase()) ? [[name, value]] : [],
    ),
  )
}

/** What a coding agent reported, one event a line; other lines are passed over. */
export function eventsOf(output: string): readonly AiEvent[] {
  return output
    .split('\n')
    .map(eventIn)
    .filter(event => event !== undefined)
}

export function eventIn(line: string): AiEvent | undefined {
  const event = parsedJson(line)
  return isRecord(event) ? event : undefined
}

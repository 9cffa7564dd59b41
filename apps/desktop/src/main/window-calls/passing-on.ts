import type { CheckResult } from '@vellora/records/core/parsed.ts'
import type { CallsTo, SourceMethods } from '@vellora/records/window/window-call.ts'
import { checked, pageIdOf, pipelineIdOf } from './arguments.ts'
import type { HandlerOf } from './handlers-of.ts'
import { answeringFrom } from './reading.ts'

type Check<Value> = (argument: unknown) => Value

/** What a call does, as in "Vellora could not {what}", and a check for each of its arguments. */
type PassedCall<Args extends readonly unknown[]> = readonly [
  what: string,
  ...checks: { readonly [Place in keyof Args]-?: Check<Args[Place]> },
]

/**
 * Makes the handlers of calls that only check their arguments, in order, and pass them on to the source's method of the
 * same name. `familyAction` is that of `answeringFrom`.
 */
export function passingOnTo<Source extends SourceMethods<Source>>(
  source: Source | undefined,
  familyAction?: string,
) {
  const online = answeringFrom(source, familyAction)

  function handlerOf([verb, [what, ...checks]]: [verb: string, call: PassedCall<readonly unknown[]>]) {
    const handler = online(what, async (from, ...args) => {
      const checked = checks.map((check, place) => check(args[place]))
      return (await Reflect.apply(Reflect.get(from, verb), from, checked)) ?? null
    })
    return [verb, handler]
  }

  function passingOn<Verb extends keyof Source>(
    calls: { readonly [V in Verb]: PassedCall<Parameters<Source[V]>> },
  ): { readonly [V in Verb]: HandlerOf<CallsTo<Source>[V]> }
  function passingOn(calls: object) {
    return Object.fromEntries(Object.entries(calls).map(handlerOf))
  }
  return passingOn
}

/** The checks of the arguments that name a Page and one of its Pipelines. */
export const OF_PIPELINE = [pageIdOf, pipelineIdOf] as const

/** Like `argument`, from a reader that says what is wrong. */
export function argumentBy<Value, Problem>(
  read: (value: unknown) => CheckResult<Value, Problem>,
  sentence: string | ((problem: Problem) => string),
): Check<Value> {
  return value => checked(read(value), sentence)
}

/** The check of an argument that may be left out. */
export function optional<Value>(check: Check<Value>): Check<Value | undefined> {
  return value => (value === undefined ? undefined : check(value))
}

/** The check of an argument that may be null. */
export function orNull<Value>(check: Check<Value>): Check<Value | null> {
  return value => (value === null ? null : check(value))
}

/** The check of a switch that is off unless it is `true`. */
export function isTrue(value: unknown): boolean {
  return value === true
}

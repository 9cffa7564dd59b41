import type { CallsTo, SourceMethods } from '@vellora/records/window/window-call.ts'
import type { Check } from './arguments.ts'
import type { HandlerOf } from './handlers-of.ts'
import { answeringFrom } from './reading.ts'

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

import type { Wording } from '@vellora/records/core/sentence.ts'
import type { CallsTo, SourceMethods } from '@vellora/records/window/window-call.ts'
import type { Check } from './arguments.ts'
import type { HandlerOf, WindowHandler } from './handlers-of.ts'
import { answeringFrom, NOT_SET_UP } from './reading.ts'

/**
 * What a call does, as in "Vellora could not {what}", and a check for each of its arguments. A function words what
 * depends on the arguments.
 */
type PassedCall<Args extends readonly unknown[]> = readonly [
  what: Wording | WordedBy,
  ...checks: { readonly [Place in keyof Args]-?: Check<Args[Place]> },
]
type WordedBy = (...args: readonly unknown[]) => Wording

type Order = {
  /** Refuses for a missing source before any argument is looked at. */
  readonly sourceFirst: boolean
}

/**
 * Makes the handlers of calls that only check their arguments, in order, and pass them on to the source's method of the
 * same name. `familyAction` is that of `answeringFrom`.
 */
export function passingOnTo<Source extends SourceMethods<Source>>(
  source: Source | undefined,
  familyAction?: string,
  { sourceFirst }: Order = { sourceFirst: false },
) {
  const online = answeringFrom(source, familyAction)

  function handlerOf([verb, [what, ...checks]]: [verb: string, call: PassedCall<readonly unknown[]>]) {
    const handler: WindowHandler = (...args) => {
      const action = typeof what === 'function' ? what(...args) : what
      return online(action, async from => {
        if (sourceFirst && !source) throw NOT_SET_UP(familyAction ?? action)
        const checked = checks.map((check, place) => check(args[place]))
        return (await Reflect.apply(Reflect.get(from, verb), from, checked)) ?? null
      })()
    }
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

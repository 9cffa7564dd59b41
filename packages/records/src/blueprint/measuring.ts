import { jsonText } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import type { Blueprint, BlueprintPart } from './blueprint.ts'
import type { BlueprintMeasures, MeasuredPart } from './measured-blueprint.ts'

type Facts = {
  readonly blueprint: Blueprint
  readonly measures: BlueprintMeasures
  /** How many pages the Post has, when it is counted in them. */
  readonly pages: number | undefined
  /** Frames a second; 1 for a Post counted in pages. */
  readonly rate: number
}

/** One measuring under way. `length` and `part` are measured on demand and cached; `undefined` when they can't be. */
export type Measuring = Facts & {
  readonly addProblem: (place: string, text: string) => void
  readonly length: () => number | undefined
  readonly part: (id: string) => MeasuredPart | undefined
}

export function createMeasuring(
  facts: Facts,
  work: {
    readonly length: (measuring: Measuring) => number | undefined
    readonly part: (part: BlueprintPart, measuring: Measuring) => MeasuredPart | undefined
  },
): { readonly measuring: Measuring; readonly problems: () => readonly string[] } {
  const problems = new Set<string>()
  const waiting: string[] = []

  /** Caches a measure. One that depends on itself is reported as a problem and is `undefined`. */
  function onDemand<Value>(place: string, name: string, measure: () => Value): () => Value | undefined {
    let answer: { readonly value: Value } | undefined
    return () => {
      if (answer) return answer.value
      const first = waiting.indexOf(name)
      if (first >= 0) {
        const chain = [...waiting.slice(first + 1), name].join(t(', which waits on '))
        measuring.addProblem(
          place,
          t('waits on {chain}: they wait on each other, so give one of them a time in seconds.', { chain }),
        )
        return undefined
      }
      waiting.push(name)
      answer = { value: measure() }
      waiting.pop()
      return answer.value
    }
  }

  const parts = new Map(
    facts.blueprint.parts.map(part => {
      const place = partPlace(part.id)
      return [part.id, onDemand(place, place, () => work.part(part, measuring))]
    }),
  )
  const measuring: Measuring = {
    ...facts,
    addProblem: (place, text) => problems.add(`${place}: ${text}`),
    length: onDemand(t("The Post's length"), t("the Post's length"), () => work.length(measuring)),
    part: id => parts.get(id)?.(),
  }
  return { measuring, problems: () => [...problems] }
}

export function partPlace(id: string): string {
  return t('Part {id}', { id: jsonText(id) })
}

/** How the sentences name an item; its index counts from 0. */
export function itemPlace(part: string, index: number): string {
  return t('{label}, item {number}', { label: part, number: index + 1 })
}

import { joinedWithAnd } from '../core/joined-words.ts'
import { isBoolean, isNotNegative, isText } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'
import { oneOf, optional, type Read, readerOf } from '../core/shape.ts'
import { sumOf } from '../core/sums.ts'
import { t } from '../core/words.ts'
import { stepName } from '../recipes/step-name.ts'
import type { CostTool } from './cost-tools.ts'
import type { PaidStep } from './paid-steps.ts'
import { priceInWords } from './price.ts'

/** A step for which something was ordered before its making stopped. Only who ordered can collect. */
export const readOrderedStep = readerOf({
  name: isText,
  yours: isBoolean,
  /** What the reader paid for it. */
  credits: optional(isNotNegative),
  /** The answer to one of its orders never came. */
  unanswered: optional(oneOf([true])),
})
export type OrderedStep = Read<typeof readOrderedStep>

export type OrderedNote = { readonly paysAgain: boolean; readonly isSure?: false; readonly text: string }

/** These buy one thing at a time, and get on where they were cut off. Others buy all that a step needs at once. */
const BOUGHT_ONE_BY_ONE: readonly CostTool[] = ['higgsfield']

/** What is left to pay once the reader has collected what they ordered. */
export function withoutOrdered(
  paid: readonly PaidStep[],
  ordered: readonly OrderedStep[],
): readonly PaidStep[] {
  return paid.flatMap(line => {
    const had = line.fixes ? 0 : creditsFor(line, ordered)
    if (had === 0) return [line]
    const left = BOUGHT_ONE_BY_ONE.includes(line.tool) ? rounded(line.amount - had) : 0
    const job = t('{job}, less those you ordered', { job: line.job })
    return left > 0 ? [{ ...line, job, amount: left }] : []
  })
}

/** What becomes of what was ordered. `madeFree`: the names of the steps whose tool is not here. */
export function orderedNotes(
  paid: readonly PaidStep[],
  ordered: readonly OrderedStep[],
  madeFree: readonly string[] = [],
): readonly OrderedNote[] {
  const linesOf = (isMeant: (step: OrderedStep) => boolean) => {
    const names = ordered.filter(isMeant).map(({ name }) => name)
    return paid.filter(({ step, fixes }) => !fixes && names.includes(step))
  }
  const stepsOf = (lines: readonly PaidStep[]) =>
    joinedWithAnd([...new Set(lines.map(({ step }) => stepName(step)))])
  const mine = linesOf(({ yours, unanswered }) => yours && !unanswered)
  const perhaps = linesOf(({ yours, unanswered }) => yours && unanswered === true)
  const again = linesOf(({ yours }) => !yours)
  const free = ordered.filter(({ name }) => madeFree.includes(name))
  const left = free.filter(({ credits = 0 }) => credits > 0)
  const givenUp = free.filter(({ credits = 0, unanswered }) => credits === 0 && unanswered)
  const namesOf = (steps: readonly OrderedStep[]) => joinedWithAnd(steps.map(({ name }) => stepName(name)))
  return [
    mine.length > 0 && {
      paysAgain: false,
      text: t('You already ordered: {steps}. What you paid for is collected here, and not paid for again.', {
        steps: stepsOf(mine),
      }),
    },
    left.length > 0 && {
      paysAgain: false,
      isSure: false as const,
      text: t('You already ordered: {steps}. To use what you paid for, connect the tool first.', {
        steps: namesOf(left),
      }),
    },
    givenUp.length > 0 && {
      paysAgain: false,
      isSure: false as const,
      text: t(
        'Perhaps paid already: {steps}. It was ordered, and no answer came. It is made the free way now, and that order is given up.',
        { steps: namesOf(givenUp) },
      ),
    },
    perhaps.length > 0 && {
      paysAgain: false,
      isSure: false as const,
      text: t(
        'Perhaps paid already: {steps}. It was ordered, and no answer came. It is not paid for again unless you say so.',
        { steps: stepsOf(perhaps) },
      ),
    },
    again.length > 0 && {
      paysAgain: true,
      text: t(
        'Somebody else already ordered: {steps}. Only they can collect it. Here it is ordered again, for {cost}.',
        {
          steps: stepsOf(again),
          cost: priceInWords(again),
        },
      ),
    },
  ].filter(note => note !== false)
}

function creditsFor({ step }: PaidStep, ordered: readonly OrderedStep[]): number {
  const theirs = ordered.filter(({ name, yours }) => yours && name === step)
  return sumOf(theirs.map(({ credits = 0 }) => credits))
}

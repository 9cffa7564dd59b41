/*
 * Holds the record of one look at the page and puts it into words: a list of fixes for the AI that
 * mends the page, a sentence for a film that was not drawn, and a note for one that passed.
 * `roundFixes` joins the machine's and the AI's findings, and the stop sentence numbers its faults
 * from that same list.
 */
import { cutText } from '../../core/cut-text.ts'
import { englishText, type Sentence, sentence, sentenceBy, sentences } from '../../core/sentence.ts'
import { t, tn } from '../../core/words.ts'
import { FAILURE_WHY_MAX } from '../../posts/post-states.ts'
import type { ReviewFix } from './review.ts'
import type { SelfCheckFinding } from './self-check.ts'
import { clockText } from './self-check-text.ts'

export const LAUNCH_FILM_SELF_CHECK_ROUNDS = 'self_check/rounds.json'

/** One look at the page. */
export type SelfCheckRound = {
  readonly round: number
  readonly machine: readonly SelfCheckFinding[]
  readonly ai: readonly ReviewFix[]
  /** Whether the AI was shown pictures. */
  readonly looked: boolean
}

/** A line of the list that the fixing AI gets. Only the machine's have a rule. */
export type RoundFix = Pick<SelfCheckFinding, 'problem' | 'fix'> & {
  readonly where: string
  readonly rule?: SelfCheckFinding['rule']
}

export function roundFixes({ machine, ai }: SelfCheckRound): readonly RoundFix[] {
  // The machine's come first, so they are also the first to be named when the stop sentence has
  // little room.
  return [
    ...machine.map(({ problem, fix, rule, ...place }) => ({
      where: findingPlace(place),
      problem,
      fix,
      rule,
    })),
    ...ai.map(({ seconds, problem, fix }) => ({ where: clockText(seconds), problem, fix })),
  ]
}

export function findingPlace({ seconds, shot }: Pick<SelfCheckFinding, 'seconds' | 'shot'>): string {
  // Compared with undefined because 0 is a real second: it gives "0.00 s", not "the page".
  if (seconds === undefined) return 'the page'
  return clockText(seconds) + (shot === undefined ? '' : `, shot "${shot}"`)
}

/** Why the film was not drawn, naming as many of the faults left as fit. */
export function selfCheckStopSentence(
  round: SelfCheckRound,
  fixesTried: number,
  most = FAILURE_WHY_MAX,
): Sentence {
  const problems = roundFixes(round).map(fix => fix.problem)
  const items = problems.map((problem, index) => `${index + 1}. ${problem}`)
  const naming = (named: readonly string[]) =>
    sentences(
      sentence('The self-check found {things} still wrong after {fixes}, so the film was not drawn.', {
        things: sentenceBy(() => tn(items.length, 'one thing', '{count} things')),
        fixes: sentenceBy(() =>
          fixesTried === 0 ? t('no fix') : tn(fixesTried, '{count} fix', '{count} fixes'),
        ),
      }),
      // The AI's own words.
      ...named.map(fault => sentence('{fault}', { fault })),
      ...(named.length < items.length
        ? [sentence('And {count} more.', { count: items.length - named.length })]
        : []),
      sentence('The whole list is in {file}. Make the Build step again to have the page made anew.', {
        file: LAUNCH_FILM_SELF_CHECK_ROUNDS,
      }),
    )
  // Tries the first fault, the first two and so on, each as the whole message, and keeps the
  // longest that fits. The search runs from the end because length does not simply grow: naming
  // the last fault also takes away "And 1 more."
  const fitting = items
    .map((_, index) => naming(items.slice(0, index + 1)))
    .findLast(said => englishText(said).length <= most)
  // Past this point even the first fault alone is too long, or there is none.
  if (fitting) return fitting
  // Cut apart from its number, whose full stop would pass for the end of a sentence.
  const cut = cutText(problems[0] ?? '', most - englishText(naming(['1. '])).length)
  // A cut fault still counts as named: of two long ones the first is cut and "And 1 more."
  // follows. If nothing is left of it, none is named and the count covers all.
  return naming(cut ? [`1. ${cut}`] : [])
}

type Passed = {
  readonly fixed: number
  readonly rounds: number
  readonly looked: boolean
  readonly marksMissing: readonly string[]
  readonly notes: number
}

export function selfCheckPassNote({ fixed, rounds, looked, marksMissing, notes }: Passed): string {
  const [things, them] = fixed === 1 ? ['thing', 'it'] : ['things', 'them']
  // One thing fixed in two looks reads "found 1 thing in the film's page, fixed it and looked
  // again (2 looks)". Parts that do not apply are false and are filtered out before joining.
  return [
    fixed === 0
      ? "The self-check found nothing to fix in the film's page."
      : `The self-check found ${fixed} ${things} in the film's page, fixed ${them} and looked again (${rounds} ${rounds === 1 ? 'look' : 'looks'}); the page that is drawn is the one that passed.`,
    notes > 0 &&
      `The machine measured nothing wrong; the AI's last look still left ${notes === 1 ? 'one note' : `${notes} notes`} after the fix rounds, which are on the Post for the Maker to judge.`,
    !looked &&
      'The AI went through the list from the page and the numbers only: this AI cannot be shown pictures yet.',
    marksMissing.length > 0 && `Not measured, because the page marks none: ${marksMissing.join('; ')}.`,
  ]
    .filter(Boolean)
    .join(' ')
}

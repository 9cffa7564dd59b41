import { t } from '../../core/words.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { seconds } from '../words/shown-values.ts'

/** A word as it is compared. One that is shown has the times of its caption. */
export type TimedWord = HeardWord

export type AlignmentStep =
  | { readonly kind: 'match' | 'heard as'; readonly said: TimedWord; readonly shown: TimedWord }
  | { readonly kind: 'not shown'; readonly said: TimedWord }
  | { readonly kind: 'not heard'; readonly shown: TimedWord }

const NOTE_WORDS = 6
const NOTE_ENDS: ReadonlyMap<string, string> = new Map([
  ['[', ']'],
  ['(', ')'],
  ['*', '*'],
])
const MAX_DIFFERENCES = 3

/** The heard words without the transcriber's notes, such as "[soft music]". */
export function withoutNotes(heard: readonly HeardWord[]): readonly HeardWord[] {
  let noteEnd = 0
  return heard.filter((_, at) => {
    if (at >= noteEnd) noteEnd = at + noteLength(heard.slice(at, at + NOTE_WORDS))
    return at >= noteEnd
  })
}

/** Lines two lists of words up by the fewest edits. */
export function align(said: readonly TimedWord[], shown: readonly TimedWord[]): readonly AlignmentStep[] {
  const cost = editCosts(said, shown)
  const steps: AlignmentStep[] = []
  let i = said.length
  let j = shown.length
  while (i > 0 || j > 0) {
    const saidWord = said[i - 1]
    const shownWord = shown[j - 1]
    const isSame = saidWord?.word === shownWord?.word
    if (saidWord && shownWord && cost(i, j) === cost(i - 1, j - 1) + (isSame ? 0 : 1)) {
      steps.push({ kind: isSame ? 'match' : 'heard as', said: saidWord, shown: shownWord })
      i--
      j--
    } else if (saidWord && cost(i, j) === cost(i - 1, j) + 1) {
      steps.push({ kind: 'not shown', said: saidWord })
      i--
    } else if (shownWord) {
      steps.push({ kind: 'not heard', shown: shownWord })
      j--
    }
  }
  return steps.reverse()
}

/** Drops what is heard after the narration has ended: song words or an outro need no captions. */
export function withoutTail(steps: readonly AlignmentStep[], narrationEnd = 0): readonly AlignmentStep[] {
  if (!steps.some(({ kind }) => kind === 'match')) return steps
  const last = steps.findLastIndex(step => step.kind !== 'not shown' || step.said.start < narrationEnd)
  return steps.slice(0, last + 1)
}

/** The rows of words that are on one side only. */
export function missingRuns(steps: readonly AlignmentStep[]): readonly (readonly AlignmentStep[])[] {
  const runs: AlignmentStep[][] = [[]]
  for (const step of steps) {
    if (step.kind === 'not shown' || step.kind === 'not heard') runs.at(-1)?.push(step)
    else runs.push([])
  }
  return runs.filter(run => run.length > 0)
}

/** The first differences between what is said and what is shown. */
export function differencesText(differences: readonly AlignmentStep[]): string {
  return firstOf(differences, step => {
    if (step.kind === 'not shown') return t('"{word}" is said but not shown ({seconds})', placeOf(step.said))
    if (step.kind === 'not heard')
      return t('"{word}" is shown but not heard ({seconds})', placeOf(step.shown))
    const { word: word2, seconds } = placeOf(step.said)
    return t('"{word}" is heard as "{heardWord}" ({seconds})', {
      word: step.shown.word,
      heardWord: word2,
      seconds,
    })
  })
}

/** The first differences between a script, which stands for what is said, and what is shown. */
export function scriptDifferencesText(differences: readonly AlignmentStep[]): string {
  return firstOf(differences, step => {
    if (step.kind === 'not shown') return t('"{word}" of the script is not shown', { word: step.said.word })
    const place = placeOf(step.shown)
    if (step.kind === 'not heard') return t('"{word}" is shown but is not in the script ({seconds})', place)
    return t('"{word}" is shown where the script has "{scriptWord}" ({seconds})', {
      ...place,
      scriptWord: step.said.word,
    })
  })
}

export function placeOf({ word, start }: TimedWord): { readonly word: string; readonly seconds: string } {
  return { word, seconds: seconds(start) }
}

function firstOf(steps: readonly AlignmentStep[], describe: (step: AlignmentStep) => string): string {
  return steps.slice(0, MAX_DIFFERENCES).map(describe).join('; ')
}

/** How many of these words make a note that begins with the first; 0 when none is opened and closed. */
function noteLength(words: readonly HeardWord[]): number {
  const texts = words.map(({ word }) => word.trim().replace(/[.,!?;:]+$/, ''))
  const end = NOTE_ENDS.get(texts[0]?.charAt(0) ?? '')
  if (!end) return 0
  return texts.findIndex((text, at) => text.endsWith(end) && (at > 0 || text.length > 1)) + 1
}

/** The edits between the first `i` said words and the first `j` shown ones. */
function editCosts(
  said: readonly TimedWord[],
  shown: readonly TimedWord[],
): (i: number, j: number) => number {
  const width = shown.length + 1
  const table = new Uint32Array((said.length + 1) * width)
  const cost = (i: number, j: number) => (i === 0 || j === 0 ? i + j : (table[i * width + j] ?? 0))
  for (let i = 1; i <= said.length; i++) {
    for (let j = 1; j <= shown.length; j++) {
      const changed = cost(i - 1, j - 1) + (said[i - 1]?.word === shown[j - 1]?.word ? 0 : 1)
      table[i * width + j] = Math.min(changed, cost(i - 1, j) + 1, cost(i, j - 1) + 1)
    }
  }
  return cost
}

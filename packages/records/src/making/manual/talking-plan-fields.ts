/*
 * Rewrites the fields of an edit plan's card so that word numbers become readable text. The heard
 * words are first respelled by the plan, then one table maps field keys to a label and lines of
 * text. The incoming fields are walked in their own order: a key in the table is replaced, one
 * with no lines drops out, and any other field passes unchanged.
 */
import { t } from '../../core/words.ts'
import type { TalkingPlan, WordRange } from '../../footage/talking/talking.ts'
import { TALKING_CUT_NAMES, talkingKept } from '../../footage/talking/talking-kept.ts'
import { talkingSpelled } from '../../footage/talking/talking-timeline.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import type { ManualField } from './manual-fields.ts'

/** An edit plan names words by their numbers: its card shows the words themselves, and nothing of what is empty. */
export function talkingPlanFields(
  fields: readonly ManualField[],
  plan: TalkingPlan,
  heard: readonly HeardWord[],
): readonly ManualField[] {
  const words = talkingSpelled(heard, plan)
  const wordAt = (n: number) => bare(words[n]?.word)
  // Compared with `heard`, not with the respelled `words`, where the correction may already be in
  // place. A change of case or closing punctuation alone is not listed.
  const misheard = (plan.spelling ?? []).filter(
    ({ word, text }) => bare(heard[word]?.word).toLowerCase() !== bare(text).toLowerCase(),
  )
  // `to` is inclusive, hence the + 1: from 2 to 4 gives three words.
  const said = ({ from, to }: WordRange) =>
    words
      .slice(from, to + 1)
      .map(({ word }) => word.trim())
      .join(' ')
  const kept = talkingKept(words, plan, []).lines.filter(({ cut }) => !cut)
  const inWords: ReadonlyMap<string, readonly [label: string, lines: readonly string[]]> = new Map([
    ['keep', ['Kept words', kept.map(({ text }) => text)]],
    ['cut', ['Cut words', plan.cut.map(cut => `${said(cut)} (${t(TALKING_CUT_NAMES[cut.why])})`)]],
    ['key', ['Key words', plan.key.length > 0 ? [plan.key.map(wordAt).join(', ')] : []]],
    ['topics', ['3D pictures', plan.topics.map(({ word, what }) => `${wordAt(word)}: ${what}`)]],
    ['more', ['Other parts', plan.more.map(said)]],
    [
      'spelling',
      ['Spelling', misheard.map(({ word, text }) => `${bare(heard[word]?.word)} → ${bare(text)}`)],
    ],
  ])
  return fields.flatMap((field): readonly ManualField[] => {
    const [label, lines] = inWords.get(field.key) ?? []
    if (label === undefined || lines === undefined) return [field]
    return lines.length === 0 ? [] : [{ key: field.key, label, kind: 'shown', value: lines.join('\n') }]
  })
}

/** A word without what ends its sentence. */
function bare(word = ''): string {
  // Only the marks at the end go: "fox?! " becomes "fox", while "3.5" keeps its point.
  return word.replace(/[\s.,!?;:…]+$/, '').trim()
}

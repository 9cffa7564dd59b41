import { plainWords } from '../core/text-words.ts'
import type { Language } from '../core/words.ts'
import type { GuideNote } from './guides/guides.ts'
import { gettingStartedText, type HelpOpened, helpAnswers } from './help.ts'
import type { HelpSourceBlock } from './help-source.ts'

/** A piece of Help, Getting started or a Guide, in the Member's language and found by the words of both. */
export type HelpEntry = {
  readonly source: HelpSourceBlock['source']
  readonly id: string
  /** The group or the Guide that it stands in. */
  readonly where: string
  readonly title: string
  readonly text: string
  readonly titleWords: readonly string[]
  readonly textWords: readonly string[]
}

type HelpText = { readonly title: string; readonly text: string }

/** The most entries that a search gives. */
const SEARCH_MOST = 3
/** A word that is in more than this part of the entries says little. */
const COMMON_SHARE = 0.15
/** What a word adds to the score of an entry that has it; in the text alone, a common word adds nothing. */
const SCORES = { title: 3, commonTitle: 2, text: 1 } as const
const LEAST_SCORE = 2
/** From this length on, a word also finds the longer words that begin with it. */
const BEGINNING_MIN = 4

const GETTING_STARTED_NAME: Readonly<Record<Language, string>> = {
  en: 'Getting started',
  he: 'איך מתחילים',
}

const STOP_WORDS = new Set(
  [
    'a an the is are was be what whats how do does did i me my we our you your to of in on at for and or it',
    'its can could where when why which who this that with mean means vellora there about tell',
    'מה זה זו איך אני של את על עם יש לי הוא היא אם או גם מתי איפה למה אפשר אומר ה',
  ].flatMap(words => words.split(' ')),
)

/** A Hebrew word that may begin with a word of one letter (and, in, to, the...). */
const HEBREW_PREFIX = /^[ובלמשהכ][\u0590-\u05FF]{3,}$/

/** Everything that the agent may answer a question about Vellora from. */
export function helpEntries(
  language: Language,
  opened: HelpOpened,
  guides: readonly GuideNote[],
): readonly HelpEntry[] {
  const other = language === 'en' ? 'he' : 'en'
  const otherAnswers = new Map(helpAnswers(other, opened).map(answer => [answer.id, answer]))
  const otherSteps = new Map(gettingStartedText(other).map(step => [step.id, step]))
  return [
    ...helpAnswers(language, opened).map(({ id, group, question, text }) => {
      const twin = otherAnswers.get(id)
      return entry('help', id, group, { title: question, text }, twin && { ...twin, title: twin.question })
    }),
    ...gettingStartedText(language).map(step =>
      entry('getting_started', step.id, GETTING_STARTED_NAME[language], step, otherSteps.get(step.id)),
    ),
    ...guides.map(({ target, guide, note }) => {
      const shown = { title: note[language], text: note[language] }
      return entry('guide', target, guide[language], shown, { title: note[other], text: guide[other] })
    }),
  ]
}

/** The entries that may answer a question, best first. */
export function searchHelp(
  entries: readonly HelpEntry[],
  question: string,
  most = SEARCH_MOST,
): readonly HelpEntry[] {
  const asked = [...new Set(searchWords(question))]
  if (asked.length === 0) return []
  const found = asked.map(word => scoresOf(word, entries))
  return entries
    .map(entry => ({ entry, score: found.reduce((sum, scores) => sum + (scores.get(entry) ?? 0), 0) }))
    .filter(({ score }) => score >= Math.min(LEAST_SCORE, asked.length))
    .toSorted((first, second) => second.score - first.score)
    .slice(0, most)
    .map(({ entry }) => entry)
}

/** The name by which the agent reads an entry. */
export function helpEntryName({ source, id }: HelpEntry): string {
  return `${source}:${id}`
}

export function helpEntryNamed(entries: readonly HelpEntry[], name: string): HelpEntry | undefined {
  return entries.find(entry => helpEntryName(entry) === name)
}

/** What tells the Member where an answer came from. */
export function helpSourceOf({ source, id }: HelpEntry): HelpSourceBlock {
  return { kind: 'help_source', source, id, ...(source === 'guide' && { target: id }) }
}

function entry(
  source: HelpEntry['source'],
  id: string,
  where: string,
  shown: HelpText,
  twin?: HelpText,
): HelpEntry {
  return {
    source,
    id,
    where,
    title: shown.title,
    text: shown.text,
    titleWords: wordsOfBoth(shown.title, twin?.title),
    textWords: wordsOfBoth(shown.text, twin?.text),
  }
}

function wordsOfBoth(own: string, other = ''): readonly string[] {
  return [...new Set([...searchWords(own), ...searchWords(other)])]
}

function searchWords(text: string): readonly string[] {
  return plainWords(text).filter(word => !STOP_WORDS.has(word))
}

/** What a word of the question adds to the score of each entry that has it. */
function scoresOf(asked: string, entries: readonly HelpEntry[]): ReadonlyMap<HelpEntry, number> {
  const inTitle = entries.filter(({ titleWords }) => titleWords.some(word => matches(asked, word)))
  const titles = new Set(inTitle)
  const inText = entries.filter(
    entry => !titles.has(entry) && entry.textWords.some(word => matches(asked, word)),
  )
  const isCommon = inTitle.length + inText.length > COMMON_SHARE * entries.length
  return new Map([
    ...inTitle.map(entry => [entry, isCommon ? SCORES.commonTitle : SCORES.title] as const),
    ...(isCommon ? [] : inText).map(entry => [entry, SCORES.text] as const),
  ])
}

function matches(asked: string, word: string): boolean {
  return stems(asked).some(one => stems(word).some(two => one === two || beginsAlike(one, two)))
}

function beginsAlike(one: string, two: string): boolean {
  if (one.length < BEGINNING_MIN || two.length < BEGINNING_MIN) return false
  return one.startsWith(two) || two.startsWith(one)
}

function stems(word: string): readonly string[] {
  return HEBREW_PREFIX.test(word) ? [word, word.slice(1)] : [word]
}

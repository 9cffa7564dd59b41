import { sumOf } from '../core/sums.ts'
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
/** A word that is in so few entries tells what is meant, also in passing. */
const TELLING_MOST = 2
/** How much more a word says in a title than in the text, where a common one says nothing. */
const TITLE_WEIGHT = 2
/** Entries with less than this part of the best one's score are about something else. */
const LEAST_SHARE = 0.4
/** From this length on, a word also finds the longer words that begin with it. */
const BEGINNING_MIN = 4

const GETTING_STARTED_NAME: Readonly<Record<Language, string>> = {
  en: 'Getting started',
  he: 'איך מתחילים',
}

const STOP_WORDS = new Set(
  [
    'a an the is are was be what whats how do does did i me my we our you your to of in on at for and or it',
    'some any somebody someone anybody anyone everybody everyone something anything everything own new am mode',
    'its can could where when why which who this that with mean means vellora there about tell',
    'מה זה זו איך אני של את על עם יש לי הוא היא אם או גם מתי איפה למה אפשר אומר ה',
  ].flatMap(words => words.split(' ')),
)

/** What people say for the things that Help calls otherwise. */
const ALSO_CALLED: ReadonlyMap<string, readonly string[]> = new Map(
  Object.entries({
    photo: ['picture', 'file'],
    image: ['picture', 'file'],
    schedule: ['cadence'],
    times: ['cadence'],
    publish: ['post'],
    published: ['post'],
    account: ['channel', 'profile'],
    instagram: ['channel'],
    facebook: ['channel'],
    youtube: ['channel'],
    people: ['member', 'inviting'],
    edit: ['changing'],
    team: ['member'],
    invite: ['inviting'],
    stop: ['pause', 'cancel'],
    dark: ['appearance'],
    price: ['cost'],
    money: ['cost'],
    pay: ['cost'],
  }),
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
      const found = entry(
        'guide',
        target,
        guide[language],
        { title: guide[language], text: note[language] },
        { title: guide[other], text: note[other] },
      )
      return { ...found, title: note[language] }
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
  // Where Help has no word for most of it, an entry that has another word in passing says nothing of it.
  const unknown = found.filter(scores => scores.size === 0).length
  const leastHits = unknown > found.length / 2 ? 2 : 1
  const scored = entries
    .map(entry => {
      const scores = found.flatMap(each => each.get(entry) ?? [])
      return {
        entry,
        score: sumOf(scores.map(each => each.score)),
        hits: sumOf(scores.map(each => each.hits)),
      }
    })
    .filter(({ hits }) => hits >= leastHits)
    .toSorted((first, second) => second.score - first.score)
  const best = scored[0]?.score ?? 0
  return scored
    .filter(({ score }) => score > 0 && score >= LEAST_SHARE * best)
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
    // An id names its subject, also where the question does not: "cadence" for "When does a Pipeline post?".
    titleWords: wordsOfBoth(`${shown.title} ${id}`, twin?.title),
    textWords: wordsOfBoth(shown.text, twin?.text),
  }
}

function wordsOfBoth(own: string, other = ''): readonly string[] {
  return [...new Set([...searchWords(own), ...searchWords(other)])]
}

function searchWords(text: string): readonly string[] {
  return plainWords(text).filter(word => !STOP_WORDS.has(word))
}

/** What a word of the question adds to the score of each entry that has it: the more, the rarer it is. */
function scoresOf(
  asked: string,
  entries: readonly HelpEntry[],
): ReadonlyMap<HelpEntry, { readonly score: number; readonly hits: number }> {
  const names = [asked, ...(ALSO_CALLED.get(asked) ?? ALSO_CALLED.get(asked.replace(/s$/, '')) ?? [])]
  const has = (words: readonly string[]) => words.some(word => names.some(name => matches(name, word)))
  const inTitle = entries.filter(({ titleWords }) => has(titleWords))
  const titles = new Set(inTitle)
  const inText = entries.filter(entry => !titles.has(entry) && has(entry.textWords))
  const count = inTitle.length + inText.length
  const rarity = Math.log(1 + entries.length / count)
  const isCommon = count > COMMON_SHARE * entries.length
  return new Map<HelpEntry, { readonly score: number; readonly hits: number }>([
    ...inTitle.map(entry => [entry, { score: TITLE_WEIGHT * rarity, hits: 2 }] as const),
    ...inText.map(
      entry => [entry, { score: isCommon ? 0 : rarity, hits: count <= TELLING_MOST ? 2 : 1 }] as const,
    ),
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

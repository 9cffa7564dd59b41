import { isCount, isFilledTextList, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { seedHash } from '@vellora/records/core/post-random.ts'
import type { PastScript } from './story-memory.ts'
import { type Settings, usableSetting } from './text-step-settings.ts'

/** How the narrations of a Recipe are written. */
export type WriterSettings = {
  readonly minWords: number
  readonly maxWords: number
  /** The most words of a sentence. */
  readonly maxSentence: number
  /** The fewest words of a quoted passage. */
  readonly passageMin: number
  /** One Post in how many quotes a film or show; 0 for none. */
  readonly screenEvery: number
  /** The shapes that narrations take in turn, and the rule of each. */
  readonly cycle: readonly string[]
  readonly structures: ReadonlyMap<string, string>
  readonly recentScripts: number
  readonly recentSubjects: number
  readonly screenRule: string
  readonly wornThemes: string
}

/** The shape that follows one which is no longer in the cycle. */
const OPEN = 'open'
/** The shape that quotes a passage of a book, and so never a film. */
const PASSAGE = 'passage'

/** A quote that ends a sentence does so with its last mark inside, and a capital follows. */
const SENTENCE_END = /(?<=[.!?]|[.!?]["”](?=\s+["“]?\p{Lu}))\s+/u

const YOU_ARE = "(?:you['’]?re|you are)"
const AGE = String.raw`(?:\d\d|twenty|thirty|forty|fifty|sixty|seventy|eighty)`
const YES_OR_NO = '(?:yes|no)'

/** What the page has said too often, and how it is known again; a space stands for any white space. */
const WORN_SUBJECTS = [
  { name: "suddenly you're", phrases: [`suddenly,? ${YOU_ARE}`] },
  { name: "counting the viewer's age", phrases: [`${YOU_ARE} ${AGE}`] },
  {
    name: 'saying yes or no',
    phrases: [
      `(?:say|saying) ${YES_OR_NO} to`,
      `(?:learn|learning) to say ${YES_OR_NO}`,
      `power of ${YES_OR_NO}`,
      `saying ${YES_OR_NO}`,
    ],
  },
  {
    name: 'showing up with no results yet',
    phrases: [
      'keep showing up',
      'showing up,? (?:day after day|every day)',
      'no results yet',
      'nothing to show for it',
      'roots (?:before|first)',
    ],
  },
].map(({ name, phrases }) => ({
  name,
  pattern: new RegExp(String.raw`\b(?:${phrases.join('|').replaceAll(' ', String.raw`\s+`)})\b`, 'i'),
}))

/** Reads how a script step writes. Throws what cannot be used. */
export function readWriter(settings: Settings): WriterSettings {
  const setting = usableSetting(settings)
  const writer = setting('writer', isRecord, "Hollowfern's writer settings")
  const own = usableSetting(writer, 'writer')
  const cycle = own('CYCLE', isFilledTextList, 'the structures in turn')
  const structures = new Map(
    Object.entries(setting('structures', isRecord, 'the text of each structure')).flatMap(([name, text]) =>
      typeof text === 'string' ? [[name, text]] : [],
    ),
  )
  const missing = cycle.find(name => !structures.has(name))
  if (missing !== undefined) throw new Error(`has no structures.${missing} text.`)
  const words = (key: string) => own(key, isCount, 'a number of words')
  return {
    cycle,
    structures,
    minWords: words('MIN_WORDS'),
    maxWords: words('MAX_WORDS'),
    maxSentence: words('MAX_SENTENCE_WORDS'),
    passageMin: words('PASSAGE_MIN_WORDS'),
    screenEvery: own('SCREEN_EVERY', isCount, 'one Post in how many quotes a film or show (0: none does)'),
    recentScripts: own('RECENT_SCRIPTS', isCount, 'how many past scripts the prompt shows'),
    recentSubjects:
      writer.RECENT_SUBJECTS === undefined
        ? 0
        : own('RECENT_SUBJECTS', isCount, 'how many past subjects the prompt shows'),
    screenRule: setting('screen_rule', isText, 'the rule for a quote from a film or show'),
    wornThemes:
      settings.worn_themes === undefined
        ? ''
        : setting('worn_themes', isText, 'the subjects the page has done too often'),
  }
}

/** The shape of the next narration; past scripts stand oldest first. */
export function nextStructure(
  { cycle, structures }: Pick<WriterSettings, 'cycle' | 'structures'>,
  scripts: readonly Pick<PastScript, 'structure'>[],
): string {
  const [first = ''] = cycle
  const last = scripts.at(-1)
  if (!last) return first
  const place = cycle.indexOf(last.structure ?? first)
  if (place < 0) return structures.has(OPEN) ? OPEN : first
  return cycle[place + 1] ?? first
}

/** Whether a Post quotes a film or show. A Post made again keeps its answer. */
export function usesScreenQuote(structure: string, every: number, postId: string): boolean {
  return structure !== PASSAGE && every > 0 && seedHash(`screen-${postId}`) % every === 0
}

export function splitSentences(text: string): readonly string[] {
  return text
    .trim()
    .split(SENTENCE_END)
    .filter(sentence => sentence !== '')
}

/** The names of the worn subjects that a text comes back to. */
export function wornSubjects(text: string): readonly string[] {
  return WORN_SUBJECTS.filter(({ pattern }) => pattern.test(text)).map(({ name }) => name)
}

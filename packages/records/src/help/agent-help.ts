import { fitLine } from '../core/line-fitting.ts'
import { fieldsOf, isNotBlank, type ReadResult, unreadable } from '../core/parsed.ts'
import { type HelpEntry, helpEntryName, helpEntryNamed, helpSourceOf, searchHelp } from './help-search.ts'
import type { HelpSourceBlock } from './help-source.ts'

/** The agent's tool for questions about Vellora itself. */
export const HELP_TOOL = 'help'

/** One call of the tool: to search, to read an entry by its name, or to report that none answers. */
export type HelpCall = { readonly kind: 'help' } & (
  | { readonly search: string }
  | { readonly read: string }
  | { readonly noAnswer: true }
)

/** What the agent is told. */
export type HelpAnswer = {
  readonly text: string
  readonly isError: boolean
  /** Help has nothing for the question. */
  readonly unanswered?: true
  readonly shown?: HelpSourceBlock
}

const SEARCH_MAX = 300
/** The most of an entry's text that a search shows. */
const ENTRY_TEXT_MAX = 1500

const SOURCE_NAMES: Readonly<Record<HelpEntry['source'], string>> = {
  help: "Vellora's Help",
  getting_started: 'Getting started',
  guide: "a screen's Guide",
}

const NO_ANSWER =
  "Vellora keeps the Member's question for its team. Tell the Member in one plain sentence, in their language, that Vellora's Help has no answer to that yet. Do not guess an answer, and do not answer it from anything else you know."
const NOTHING_FOUND =
  "Vellora's Help, Getting started and the Guides have nothing on that. Search once more with other words if the question could be put another way; if that finds nothing either, call help with no_answer."
const FOUND =
  "What Vellora's Help, Getting started and the Guides say that may answer it, best first, in the Member's language:"
const READ_ONE =
  'Read the one that answers the question with read and its name, and answer from it alone. If none of them answers it, search once more with the words that Vellora uses for it (such as Channel, Cadence or login); if that finds no answer either, call help with no_answer.'
const ANSWER_FROM_THIS =
  'Answer the Member from this alone, in one to three short sentences, in their language. Vellora shows them under your answer that it comes from its Help, with a link to read more: do not write that line or a link yourself.'

export function readHelpCall(args: unknown): ReadResult<HelpCall> {
  const { search, read, no_answer } = fieldsOf(args)
  const asks: HelpCall[] = []
  if (isNotBlank(search)) asks.push({ kind: 'help', search: fitLine(search, SEARCH_MAX) })
  if (isNotBlank(read)) asks.push({ kind: 'help', read: read.trim() })
  if (no_answer === true) asks.push({ kind: 'help', noAnswer: true })
  const [ask] = asks
  return ask && asks.length === 1
    ? { ok: true, value: ask }
    : unreadable('Give the help tool one of search, read or no_answer.')
}

export function answerHelpCall(call: HelpCall, entries: readonly HelpEntry[]): HelpAnswer {
  if ('read' in call) return readAnswer(call.read, entries)
  if ('search' in call) return searchAnswer(searchHelp(entries, call.search))
  return { text: NO_ANSWER, isError: false, unanswered: true }
}

function readAnswer(name: string, entries: readonly HelpEntry[]): HelpAnswer {
  const entry = helpEntryNamed(entries, name)
  if (!entry) {
    return { text: `Vellora's Help has no entry ${name}: read one by the name a search gave.`, isError: true }
  }
  const from = `From ${SOURCE_NAMES[entry.source]} (${entry.where}): ${entry.title}`
  return {
    text: [from, entry.text, ANSWER_FROM_THIS].join('\n\n'),
    isError: false,
    shown: helpSourceOf(entry),
  }
}

function searchAnswer(found: readonly HelpEntry[]): HelpAnswer {
  if (found.length === 0) return { text: `${NOTHING_FOUND} ${NO_ANSWER}`, isError: false, unanswered: true }
  return { text: [FOUND, ...found.map(foundLine), READ_ONE].join('\n'), isError: false }
}

function foundLine(entry: HelpEntry): string {
  const text =
    entry.text.length > ENTRY_TEXT_MAX
      ? `${fitLine(entry.text, ENTRY_TEXT_MAX)} (more when you read it)`
      : entry.text.replaceAll('\n', '\n  ')
  return `- ${helpEntryName(entry)} (${SOURCE_NAMES[entry.source]}, ${entry.where}): ${entry.title}\n  ${text}`
}

import type { Language } from '../core/words.ts'
import { AGENT_HISTORY_MAX, type AgentContext } from './agent-chat.ts'
import { QUOTED_NOTE, quoted } from './agent-quoted.ts'

/** Stands between the parts of a message to the agent. */
export const PROMPT_BREAK = '\n\n---\n\n'

/** How the agent writes its answers. */
export const AGENT_ANSWER_STYLE =
  'Write Markdown for a narrow panel: short paragraphs of one to three sentences, bold only for the few words that matter, and lists with hyphens. Steps over time are list items that start with a bold label of the step\'s name and dates, then a dash: "- **Week 1 · 20–26 Oct** — What is posted then." Put words that are shown on screen in double quotes. No tables, no HTML and no code fences, and a "###" heading only to split a long answer.'

/** How the agent answers questions about Vellora. */
export const AGENT_HELP_RULES =
  "Answer a question about Vellora itself (what a word in it means, how something works, how to do something, what it costs or who can do it) only from the help tool: search it, read the one entry that answers, and answer from that entry alone, in one to three short sentences in the Member's language. Never answer from anything else you know, and add nothing to the entry. Vellora shows where the answer comes from, with a link, under it, so write neither. When no entry answers, call the help tool with no_answer and say in one sentence that Vellora's Help has no answer to that yet."

const LANGUAGE_NAMES: Readonly<Record<Language, string>> = { en: 'English', he: 'Hebrew' }

/** Tells the agent what the Member is looking at. */
export function agentLookingAtLine({ section, scope, pageId }: AgentContext, namesPage = true): string {
  const page = namesPage && pageId !== undefined ? ` (the Page with id ${pageId})` : ''
  const screen = `The Member is now looking at: ${section}`
  return scope === '' ? `${screen}${page}` : `${screen} · ${quoted(scope)}${page}. ${QUOTED_NOTE}`
}

/** Tells the agent in which language to answer. */
export function agentLanguageLine(language: Language): string {
  const name = LANGUAGE_NAMES[language]
  return `The Member reads Vellora in ${name}. Answer in ${name}, unless they write whole sentences in another language.`
}

/** The chat so far, as far back as there is room. The newest line always goes along, however long it is. */
export function earlierInChat(lines: readonly string[]): string | undefined {
  let length = 0
  const tooOld = lines.findLastIndex((line, place) => {
    length += line.length
    return length > AGENT_HISTORY_MAX && place < lines.length - 1
  })
  const kept = lines.slice(tooOld + 1)
  if (kept.length === 0) return undefined
  const cut = tooOld < 0 ? '' : ' (older messages are left out)'
  return `Earlier in this chat${cut}:\n\n${kept.join('\n\n')}`
}

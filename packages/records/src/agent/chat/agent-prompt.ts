import { askAction } from '../../actions/action-asking.ts'
import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { clockInZone, WEEKDAYS_LONG, weekdayOf } from '../../core/calendar-days.ts'
import { isText } from '../../core/parsed.ts'
import type { Language } from '../../core/words.ts'
import type { MemberAccess } from '../../people/page.ts'
import { type AgentPick, agentPicksHistoryNote, agentPicksLines } from '../../planning/agent-picks.ts'
import { CHOICES_INSTRUCTIONS, choicesHistoryLine } from '../../planning/chat-choices.ts'
import {
  AGENT_HISTORY_MAX,
  type AgentContext,
  type AgentMessage,
  type AgentReply,
  SPEAKER,
} from './agent-chat.ts'

/** Stands between the parts of a message to the agent. */
export const PROMPT_BREAK = '\n\n---\n\n'

/** How the agent writes its answers. */
export const AGENT_ANSWER_STYLE =
  'Write Markdown for a narrow panel: short paragraphs of one to three sentences, bold only for the few words that matter, and lists with hyphens. Steps over time are list items that start with a bold label of the step\'s name and dates, then a dash: "- **Week 1 · 20–26 Oct** — What is posted then." Put words that are shown on screen in double quotes. No tables, no HTML and no code fences, and a "###" heading only to split a long answer.'

/** How the agent answers questions about Vellora. */
export const AGENT_HELP_RULES =
  "Answer a question about Vellora itself (what a word in it means, how something works, how to do something, what it costs or who can do it) only from the help tool: search it, read the one entry that answers, and answer from that entry alone, in one to three short sentences in the Member's language. Vellora shows where the answer comes from, with a link, under it, so write neither. When no entry answers, call the help tool with no_answer and say in one sentence that Vellora's Help has no answer to that yet."

/** What the agent is told of every chat that plans no Pipelines. */
export const AGENT_SYSTEM_PROMPT = `${[
  'You are the agent in Vellora, an app that plans, makes and posts short videos for a Page (a brand run as one identity across Instagram, TikTok, YouTube and Facebook). You talk with one Member of the Page, in a narrow panel beside the screen they are looking at. When nothing is picked, "this" and "it" mean what that screen shows (in a Library, its files and Folders).',
  "Use Vellora's words: Page, Channel, Pipeline, Post, Recipe, Slot, Library, Asset and Folder.",
  'Say dates and times as the screens do, "Tue 21 Oct, 16:30" or "tomorrow at 09:00", never as 2026-10-21. Put a full stop or a comma after a quoted name outside its marks.',
  AGENT_ANSWER_STYLE,
  "In this chat you have Vellora's own tools and nothing else: no files, no shell and no web. Read with them before you answer about what is in Vellora, and never guess what they would say.",
  'The ids that the tools give are for the tools: never write the id of a Page, a Pipeline, a Post or a Lesson to the Member, and never say what you are reading or about to call.',
  'Write no notes on your own steps, before a tool call or between calls: Vellora never shows the words you write before a read. Write to the Member only your answer, after your last call, and the one short line that an answer of ask_to_do asks for before your next call, which Vellora shows with that card.',
  "You change nothing yourself: ask ask_to_do. When a tool refuses, Vellora shows the Member its sentence itself, so never repeat it or say where it is. For a change, call ask_to_do first, even before you know every detail (a Folder's name, a day, a time): Vellora checks whether the Member may make it, then says what is missing. Ask about a change, or offer another, only once ask_to_do has not refused it for the Member's access.",
  AGENT_HELP_RULES,
  'When the Member wants a new Pipeline (a repeating kind of Post, or a one-off), ask for make_pipeline on the Page it is for, and Vellora turns this chat into planning it with them. Never send them to New Pipeline for it.',
  'Never ask the Member for an API key, a password or a token.',
  "A product launch film or video is a Film Pipeline from the Product launch film Example: 60 to 100 seconds, 1920×1080, for YouTube and X, made from the product's own screens. Plan it like any new Pipeline, through make_pipeline, and offer no ideas, directions or other lengths for it.",
].join(' ')}\n\n${CHOICES_INSTRUCTIONS}`

/** What the Member may do on the Page that they look at. */
export type PageAccess = {
  readonly access: MemberAccess
  readonly pageName: string
  readonly timeZone?: string
}

/** The moment of a message, with the zone of the Member's Computer. */
export type ChatClock = { readonly now: number; readonly timeZone: string }

const LANGUAGE_NAMES: Readonly<Record<Language, string>> = { en: 'English', he: 'Hebrew' }

/** A message to the agent, with all that it is to know of the chat and the screen. */
export function agentChatPrompt({
  earlier,
  context,
  message,
  language,
  picked = [],
  cardsChanged,
  access,
  clock,
}: {
  readonly earlier: readonly AgentMessage[]
  readonly context?: AgentContext
  readonly message: string
  readonly language: Language
  readonly picked?: readonly AgentPick[]
  /** What has become of the agent's change cards since it spoke of them. */
  readonly cardsChanged?: string
  readonly access?: PageAccess
  readonly clock?: ChatClock
}): string {
  // What is open on the screen is quoted, so its line has the note already.
  const hasNote = context !== undefined && context.scope !== ''
  return [
    [agentLanguageLine(language), clock && agentNowLine(clock, access?.timeZone)].filter(isText).join('\n'),
    earlierInChat(earlier.filter(isSpoken).map(historyLine)),
    context && agentLookingAtLine(context),
    access && `${agentAccessLine(access, language)}${hasNote ? '' : ` ${QUOTED_NOTE}`}`,
    agentPicksLines(picked),
    cardsChanged,
    `${SPEAKER.person}: ${message}`,
  ]
    .filter(isText)
    .join(PROMPT_BREAK)
}

/** Tells the agent what the Member may do on the Page. */
export function agentAccessLine({ access, pageName }: PageAccess, language: Language): string {
  const page = quoted(pageName)
  if (access === 'viewer') {
    const asked = askAction('move_asset', { access, pageName: page }, language)
    const example = asked.may ? '' : asked.sentence
    return `The Member is a Viewer on this Page (${page}): they can read everything on it and change nothing. To any change they ask for on it, your whole answer is one sentence in the Action list's words for that change, such as: "${example}" When ask_to_do has refused it, Vellora shows that sentence itself and you add nothing. Ask nothing and offer nothing: no question about its details, no other way to do it, no card.`
  }
  return access === 'editor'
    ? `The Member is an Editor on this Page (${page}): some changes on it are for Managers only, and ask_to_do says which.`
    : `The Member is a Manager on this Page (${page}); ask_to_do still decides each change.`
}

/** Tells the agent what the Member is looking at. */
export function agentLookingAtLine(context: AgentContext, namesPage = true): string {
  const { section, scope, pageId, pipeline } = context
  const page = namesPage && pageId !== undefined ? ` (the Page with id ${pageId})` : ''
  const screen = `The Member is now looking at: ${section}`
  if (scope === '') return `${screen}${page}`
  const opened = pipeline ? ` The Pipeline ${quoted(pipeline.name)} (id ${pipeline.id}) is open there.` : ''
  return `${screen} · ${quoted(scope)}${page}.${opened} ${QUOTED_NOTE}`
}

/** Tells the agent what time it is, also on the Page's clock where that is another. */
export function agentNowLine({ now, timeZone }: ChatClock, pageTimeZone = timeZone): string {
  const [here, there] = [timeZone, pageTimeZone].map(zone => {
    const { day, time } = clockInZone(now, zone)
    return `${WEEKDAYS_LONG[weekdayOf(day)]} ${day}, ${time}`
  })
  const own = `It is ${here} on the Member's Computer (${timeZone})`
  return here === there ? `${own}.` : `${own}, and ${there} on the Page's clock (${pageTimeZone}).`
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

function isSpoken(message: AgentMessage): boolean {
  if (message.role === 'person') return message.text.trim() !== ''
  if (message.problem) return false
  return message.text.trim() !== '' || message.choices !== undefined || refusalsLine(message) !== ''
}

function historyLine(message: AgentMessage): string {
  const beside =
    message.role === 'person'
      ? [agentPicksHistoryNote(message.picked ?? [])]
      : [refusalsLine(message), message.choices && choicesHistoryLine(message.choices)]
  return `${SPEAKER[message.role]}: ${[message.text.trim(), ...beside].filter(isText).join('\n')}`
}

/** A refusal stands in the chat in Vellora's words, and often without any of the agent's. */
function refusalsLine({ shown = [] }: AgentReply): string {
  const said = shown.flatMap(block => (block.kind === 'refusal' ? [quoted(block.sentence)] : []))
  return said.length === 0 ? '' : `[Vellora refused it: ${said.join(' ')}]`
}

/*
 * Turns a raw tool call of the agent's into what Vellora does about it. Reading comes first and
 * checks only the shape of the arguments; `onChatPage` may then add the chat's Page, and the
 * decision weighs the call against the Member's Pages and access. The caller has to keep that
 * order and, when `agentCallNamesPage` says so, load the Pages before deciding. Wrong calls go
 * back to the agent as errors, while refusals are ordinary answers that also carry a block for the
 * Member. Nothing is kept between calls.
 */
import { type Asker, type Asking, askAction } from '../../actions/action-asking.ts'
import { ACTION_LIST } from '../../actions/action-list.ts'
import type { ListedEntry } from '../../actions/action-list-entries.ts'
import { NOT_MOVED_YET } from '../../actions/action-list-waiting.ts'
import { inputsWithoutQuoteMarks, quoted, withQuotedNote } from '../../core/agent-quoted.ts'
import { addDays, isCalendarDay } from '../../core/calendar-days.ts'
import { fieldsOf, filledText, isAbsent, type ReadResult, unreadable } from '../../core/parsed.ts'
import type { Language } from '../../core/words.ts'
import { HELP_TOOL, type HelpCall, readHelpCall } from '../../help/agent-help.ts'
import type { MyPage } from '../../people/my-pages.ts'
import { isStatsPeriod, type StatsPeriod } from '../../stats/stats-headline.ts'
import { type AskedChange, readChangeAsked } from '../changes/agent-changes.ts'
import type { PlanningScope } from '../chat/agent-chat.ts'
import { type RefusalBlock, refusalOpensScreen, refusalShown } from '../chat/agent-shown.ts'
import { AGENT_CALENDAR_DAYS_MAX } from './agent-page-reads.ts'
import {
  AGENT_READS,
  AREA_TOOLS,
  ASK_TO_DO_TOOL,
  CHANGES_OFFERED,
  PLAN_IN_CHAT,
  REFUSAL_STEER,
  type ReadInput,
} from './agent-tools.ts'
import type { ToolAnswer } from './tool-answer.ts'

/** What a read was asked for, besides the Page. */
type ReadInputs = {
  readonly pipeline?: string
  readonly post?: string
  readonly days?: StatsPeriod
  readonly from?: string
  readonly until?: string
}

/**
 * Holds whatever did not become a ready change: a name that is not an offered change, or an
 * offered change whose inputs were wrong. Only the second has `problems`, and `decideAsk` tells
 * the two apart by it.
 */
type AskCall = {
  readonly kind: 'ask'
  readonly name: string
  /** What is wrong with what a change was given. */
  readonly problems?: readonly string[]
  readonly page?: string
}

/**
 * Exists only once the inputs have passed `readChangeAsked`, so `asked` can go to the card without
 * being checked again. Access has not been weighed yet.
 */
type ChangeCall = {
  readonly kind: 'change'
  readonly action: ListedEntry
  readonly asked: AskedChange
  readonly page?: string
}

type ReadCall = ReadInputs & {
  readonly kind: 'read'
  readonly action: ListedEntry
  readonly page?: string
}

/** A tool call of the agent's. Its Page may still be anybody's. */
export type AgentToolCall = HelpCall | AskCall | ChangeCall | ReadCall

/**
 * `access` is the Member's own on that Page. A list of these is therefore specific to one Member,
 * and finding an id in it is what proves the Page is theirs.
 */
export type MemberPage = Pick<MyPage, 'id' | 'name' | 'access'>

/** A read that may be made. */
export type ReadRun = ReadInputs & { readonly action: ListedEntry; readonly page?: MemberPage }

/** A refusal: what the agent is told, and what the Member is shown. */
type Refused = { readonly answer: ToolAnswer; readonly refused: RefusalBlock }

/** What becomes of a call: an answer at once, a card to prepare, or a read to make. */
export type ToolDecision =
  | {
      readonly answer: ToolAnswer
      readonly refused?: RefusalBlock
      /** The chat begins to plan a Pipeline for this Page. */
      readonly planning?: PlanningScope
    }
  | { readonly change: Pick<ChangeCall, 'action' | 'asked'> & { readonly page: MemberPage } }
  | { readonly run: ReadRun }

type Given = Readonly<Record<string, unknown>>

const NAME_THE_PAGE = "Name the Page it is on: the library tool's list_pages gives their ids."
const NOT_YET = 'Vellora cannot do that for the agent yet.'
const PLANNING_BEGUN =
  "Done: this chat now plans the new Pipeline with the Member, on that Page. Vellora asks them what the Pipeline will post itself, as tappable cards right under your reply, and later messages bring you the Page's facts and how to propose. Reply with one short line that you will plan it with them, ask no question, offer no ideas and write no block."

/**
 * Quote marks are stripped before the tool is looked at, so every branch gets text without them. A
 * tool name that is neither help nor `ask_to_do` goes to `readRead`, which turns down names it
 * does not know.
 */
export function readAgentToolCall(tool: string, args: unknown): ReadResult<AgentToolCall> {
  const given = inputsWithoutQuoteMarks(args)
  if (tool === HELP_TOOL) return readHelpCall(given)
  return tool === ASK_TO_DO_TOOL ? readAsk(fieldsOf(given)) : readRead(tool, fieldsOf(given))
}

/** The call on the chat's Page, when it names none but is about one. */
export function onChatPage(call: AgentToolCall, chatPage: string | undefined): AgentToolCall {
  // A read has to name its own Page, as `readRead` already insists where one is needed, so only
  // asks and changes take the chat's.
  if (call.kind !== 'ask' && call.kind !== 'change') return call
  if (call.page !== undefined || chatPage === undefined) return call
  const name = call.kind === 'ask' ? call.name : call.action.name
  // Names on neither list stay without a Page. A read sent to `ask_to_do` is one of them, and is
  // then told to name its Page instead of being answered for the chat's.
  const isOnPage = [...CHANGES_OFFERED, ...NOT_MOVED_YET].some(entry => entry.name === name)
  return isOnPage ? { ...call, page: chatPage } : call
}

/** Whether the Member's Pages have to be read before the call is decided. */
export function agentCallNamesPage(call: AgentToolCall): boolean {
  // The Member's own change needs the Pages even when it names none, because its card is put under
  // the first of them.
  return call.kind !== 'help' && (call.page !== undefined || isOwnChange(call))
}

/** Whether a change is the Member's own, whatever the Page. */
export function isOwnChange(call: AgentToolCall): boolean {
  return call.kind === 'change' && call.action.access === 'self'
}

export function decideAgentToolCall(
  call: AgentToolCall,
  pages: readonly MemberPage[],
  language: Language,
): ToolDecision {
  // Help calls have no Page and no access to weigh. One that arrives here is answered as an error,
  // which also narrows the type for the lines below.
  if (call.kind === 'help') return wrongCall('The help tool answers that.')
  const named = pages.find(({ id }) => id === call.page)
  // An id that is not in the list ends here, before access is asked about. The answer is the same
  // whether the Page belongs to somebody else or does not exist.
  if (call.page !== undefined && !named) {
    return wrongCall("That is not one of the Member's Pages: the library tool's list_pages gives their ids.")
  }
  // Only a change of the Member's own falls back to a Page it did not name. With no Pages at all,
  // `page` stays undefined and `decideChange` explains that.
  const page = named ?? (isOwnChange(call) ? pages[0] : undefined)
  switch (call.kind) {
    case 'ask':
      return decideAsk(call, page, language)
    case 'change':
      return decideChange(call, page, language)
    case 'read':
      // Spreading the call and then setting `page` replaces the bare id with the Member's record
      // of that Page, or with undefined for a read that takes none.
      return refusalOf(call.action.name, askerOn(page), page, language) ?? { run: { ...call, page } }
  }
}

/** The refusal of an action to somebody who may not ask for it; `undefined` when they may. */
export function askAsMaker(
  name: string,
  page: MemberPage,
  isMaker: boolean,
  language: Language,
  maker?: string,
): Refused | undefined {
  // Adds what was not known when the call was decided: whether the Member is the Maker. It goes
  // through the same refusal as every other action, so the agent and the Member get the same kind
  // of answer.
  return refusalOf(name, { ...askerOn(page), isMaker, maker }, page, language)
}

function readAsk(given: Given): ReadResult<AgentToolCall> {
  const name = filledText(given.action)
  if (name === undefined) return unreadable('Name the action to ask for.')
  const page = filledText(given.page)
  const onPage = page === undefined ? {} : { page }
  const action = CHANGES_OFFERED.find(change => change.name === name)
  // An unknown name is no reading error. It goes on as an 'ask', so that `decideAsk` can give the
  // refusal that fits it, with a sentence for the Member.
  if (!action) return { ok: true, value: { kind: 'ask', name, ...onPage } }
  const asked = readChangeAsked(name, given)
  if (!asked) return unreadable(NOT_YET)
  // Wrong inputs do not fail here either. They travel along as `problems`, since a Member without
  // access should hear the refusal rather than how to put the call right.
  return {
    ok: true,
    value: asked.ok
      ? { kind: 'change', action, asked: asked.value, ...onPage }
      : { kind: 'ask', name, problems: asked.problems, ...onPage },
  }
}

function readRead(tool: string, given: Given): ReadResult<AgentToolCall> {
  // Looks through the values of the table rather than its keys, so an inherited name such as
  // 'toString' is not taken for a tool.
  if (!Object.values(AREA_TOOLS).some(area => area.tool === tool)) {
    return unreadable(`Vellora has no tool ${tool}.`)
  }
  const { read } = given
  // The read must belong to the tool that was called: `read_stats` sent to the calendar tool finds
  // nothing. A read that is listed but absent from `AGENT_READS` gets the same answer as a made-up
  // one.
  const action = ACTION_LIST.find(({ name, area }) => name === read && AREA_TOOLS[area].tool === tool)
  const takes = action && AGENT_READS.get(action.name)
  if (!takes) {
    const named = typeof read === 'string' ? read : 'of that name'
    return unreadable(`The ${tool} tool has no read ${named}. Its reads are in its description.`)
  }
  // `days` may be a number, so here it only has to be present, and its value is judged in
  // `readInputs`. All that is missing is named at once: `read_calendar` with only `from` is told
  // that it takes page and until.
  const missing = takes.filter(input =>
    input === 'days' ? isAbsent(given.days) : filledText(given[input]) === undefined,
  )
  if (missing.length > 0) return unreadable(`The read ${action.name} takes ${missing.join(' and ')}.`)
  const inputs = readInputs(takes, given)
  return inputs.ok ? { ok: true, value: { kind: 'read', action, ...inputs.value } } : inputs
}

/** The inputs that a read takes; all others are dropped. */
function readInputs(
  takes: readonly ReadInput[],
  given: Given,
): ReadResult<ReadInputs & { readonly page?: string }> {
  const days = periodOf(given.days)
  // `days` is worked out for every read but may fail only one that takes it, so a stray `days`
  // elsewhere does no harm.
  if (takes.includes('days') && days === undefined) {
    return unreadable('Stats has the last 7, 28 or 90 days: give days as one of them.')
  }
  // The two days are checked as a pair, and `from` stands for both when asking whether the read
  // takes them.
  const span = takes.includes('from') ? readDays(filledText(given.from), filledText(given.until)) : undefined
  if (span?.ok === false) return span
  const texts = (['page', 'pipeline', 'post'] as const).filter(input => takes.includes(input))
  return {
    ok: true,
    value: {
      ...Object.fromEntries(texts.map(input => [input, filledText(given[input])])),
      ...(takes.includes('days') && days !== undefined && { days }),
      ...span?.value,
    },
  }
}

function periodOf(given: unknown): StatsPeriod | undefined {
  // Accepts the number as text too, of one or two digits: '28' becomes 28. '028' stays text and is
  // no period.
  const days = typeof given === 'string' && /^\d{1,2}$/.test(given) ? Number(given) : given
  return isStatsPeriod(days) ? days : undefined
}

function readDays(
  from: string | undefined,
  until: string | undefined,
): ReadResult<{ readonly from: string; readonly until: string }> {
  // Both must be real days before they are compared, because comparing them as text follows the
  // calendar only when year, month and day have fixed widths.
  if (!isCalendarDay(from) || !isCalendarDay(until)) {
    return unreadable('Give from and until as days, such as 2026-11-16.')
  }
  if (until < from) return unreadable('until is before from.')
  // The last day is included, hence the minus one: with 42 days from 2026-11-16, 2026-12-27 still
  // passes.
  return until > addDays(from, AGENT_CALENDAR_DAYS_MAX - 1)
    ? unreadable(`The Calendar is read ${AGENT_CALENDAR_DAYS_MAX} days at a time at most.`)
    : { ok: true, value: { from, until } }
}

function decideAsk(
  { name, problems }: AskCall,
  page: MemberPage | undefined,
  language: Language,
): ToolDecision {
  const change = CHANGES_OFFERED.find(entry => entry.name === name)
  // For a Maker's change the inputs are reported before access is asked about, since nobody has
  // yet looked up whether the Member is the Maker.
  if (problems && change?.access === 'maker') return wrongCall(problems.join(' '))
  const asker = askerOn(page)
  const asked = askAction(name, asker, language)
  if (!asked.may) {
    // Without a Page the asker has no access to show, so a refusal for access would say nothing
    // about the Member. The agent is asked for the Page instead.
    if (asked.why === 'access' && !page) return wrongCall(NAME_THE_PAGE)
    // Comes after access has been weighed: a Viewer is refused with 'access' and never starts
    // planning.
    if (name === PLAN_IN_CHAT && asked.why === 'not_moved_yet') return beginPlanning(page)
    return refusal(asked, name, asker, page, language)
  }
  // From here on the Member may do it, so what is left to say is about the call itself.
  if (problems) return wrongCall(problems.join(' '))
  const isRead = asked.action.kind === 'read' && AGENT_READS.has(name)
  return wrongCall(
    isRead ? `That is a read: ask the ${AREA_TOOLS[asked.action.area].tool} tool for ${name}.` : NOT_YET,
  )
}

function beginPlanning(page: MemberPage | undefined): ToolDecision {
  if (!page) return wrongCall(NAME_THE_PAGE)
  return {
    answer: { text: PLANNING_BEGUN, isError: false },
    planning: { pageId: page.id, pageName: page.name },
  }
}

/**
 * Without a Page there is nowhere to keep the card. Somebody's own change gets here only when they
 * have no Pages, so it is told that rather than asked for a name.
 */
function decideChange(call: ChangeCall, page: MemberPage | undefined, language: Language): ToolDecision {
  const { action, asked } = call
  if (!page) {
    return wrongCall(
      isOwnChange(call)
        ? "Vellora keeps a change's card under one of the Member's Pages, and they have none yet. Nothing was shown or changed."
        : NAME_THE_PAGE,
    )
  }
  // Whether the Member is the Post's Maker is known only when its card is prepared.
  const refused =
    action.access === 'maker' ? undefined : refusalOf(action.name, askerOn(page), page, language)
  return refused ?? { change: { action, page, asked } }
}

/**
 * Leaves `access` out altogether when there is no Page, which `decideAsk` relies on to tell a
 * missing Page from too little access.
 */
function askerOn(page: MemberPage | undefined): Asker {
  return page ? { access: page.access, pageName: page.name } : { pageName: '' }
}

function refusalOf(
  name: string,
  asker: Asker,
  page: MemberPage | undefined,
  language: Language,
): Refused | undefined {
  const asked = askAction(name, asker, language)
  return asked.may ? undefined : refusal(asked, name, asker, page, language)
}

/** The Member reads the Page's name as it is; the agent reads it quoted, since somebody chose it. */
function refusal(
  asked: Extract<Asking, { readonly may: false }>,
  name: string,
  asker: Asker,
  page: MemberPage | undefined,
  language: Language,
): Refused {
  // Asks a second time with the Page's name in quote marks, to get the same sentence in the
  // agent's form. The first answer stays as it is for the Member's card, so the marks do not show
  // there.
  const askedForAgent = page ? askAction(name, { ...asker, pageName: quoted(page.name) }, language) : asked
  const sentence = askedForAgent.may ? asked.sentence : askedForAgent.sentence
  const refused = refusalShown(asked, page?.id)
  const opened = refusalOpensScreen(refused)
    ? ' Vellora has already opened the screen where they can do it, and the card links to it.'
    : ''
  const text = `Refused. Vellora shows the Member this sentence itself, in their language, as a card under your reply: ${sentence}${opened} ${REFUSAL_STEER}`
  // A refusal is a finished answer and not an error, which tells it apart from a call the agent
  // should put right and send again.
  return { answer: { text: withQuotedNote(text), isError: false }, refused }
}

/**
 * Carries no `refused` block, so the text is for the agent alone.
 */
function wrongCall(text: string): ToolDecision {
  return { answer: { text, isError: true } }
}

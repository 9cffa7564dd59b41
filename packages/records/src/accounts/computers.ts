/*
 * Validates a Computer's report of its accounts and the lists of Computers in the online service's
 * answers. checkAccounts sends both lists through checkEntries, whose checkers return either a
 * rebuilt entry or a sentence about what is wrong. The sentences are gathered over both lists, and
 * a single one refuses the whole report. readPageComputer runs checkAccounts on the report inside
 * a Computer, so a report is held to the same rules in both places.
 */
import { textStart } from '../core/cut-text.ts'
import {
  fieldsOf,
  isBoolean,
  isNotBlank,
  isOneOf,
  isTime,
  isTimeOrNull,
  matchesPattern,
  type ReadResult,
  readList,
  trimmedText,
  unreadable,
  valueRead,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, matching, orNull, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { AI_ACCOUNTS, type AiAccount } from './ai-accounts.ts'
import { isKeyToolAccount, TOOL_ACCOUNTS, type ToolAccount } from './tool-accounts.ts'

export const HEARTBEAT_EVERY_SECONDS = 60

/** How an AI Account stands; "not allowed" is signed in, but not in a way that Posts are made with. */
export const AI_STATES = [
  'connected',
  'signed_out',
  'not_installed',
  'not_allowed',
  'could_not_check',
] as const
export const TOOL_STATES = ['connected', 'signed_out', 'sign_in_ended', 'out_of_credits'] as const

const REASON_MAX = 400
/**
 * Allows 1 to 40 characters, the first a letter or digit.
 */
const APP_VERSION = /^[A-Za-z0-9][A-Za-z0-9.+_-]{0,39}$/
export const isAppVersion = matching(APP_VERSION)
/** A Model or an effort that can be given to a command-line tool. */
const CHOICE = /^[A-Za-z0-9][A-Za-z0-9._:-]{0,63}$/

export type ReportedAiAccount = {
  readonly account: AiAccount
  readonly state: (typeof AI_STATES)[number]
  /** Only and always when the account is not allowed. */
  readonly reason?: string
  /**
   * In an accepted report, exactly one entry has this set, unless the list is empty.
   */
  readonly default: boolean
  readonly model: string
  readonly effort: string
}

export type ReportedToolAccount = {
  readonly tool: ToolAccount
  readonly state: (typeof TOOL_STATES)[number]
  /**
   * Written as a UTC ISO time, and present only for a tool that isKeyToolAccount accepts and whose
   * reported time could be read.
   */
  readonly keyExpiresAt?: string
}

/** What a Computer says about its accounts. */
export type AccountsReport = {
  readonly ai: readonly ReportedAiAccount[]
  readonly tools: readonly ReportedToolAccount[]
}

/** A Computer of a Member of the Page. */
export const readPageComputer = readerOf({
  id: isRecordId,
  userId: isRecordId,
  name: isNotBlank,
  lastSeenAt: isTimeOrNull,
  appVersion: orNull(isAppVersion),
  accounts: orNull(by(value => valueRead(checkAccounts(value)))),
  /** Whether it makes the Page's Posts. */
  making: isBoolean,
  isThis: isBoolean,
})
export type PageComputer = Read<typeof readPageComputer>

/** A Computer that the person is signed in on. */
const readOwnComputer = readerOf({ id: isRecordId, name: isNotBlank, lastSeenAt: isTimeOrNull })
export type OwnComputer = Read<typeof readOwnComputer>

export function checkAccounts(report: unknown): ReadResult<AccountsReport> {
  // A report of null does not throw here; it ends with both "is not a list" problems.
  const fields = fieldsOf(report)
  const ai = Array.isArray(fields.ai)
    ? checkEntries(fields.ai, checkAiAccount)
    : { values: [], problems: [t('`ai` is not a list of AI Accounts.')] }
  const tools = Array.isArray(fields.tools)
    ? checkEntries(fields.tools, checkToolAccount)
    : { values: [], problems: [t('`tools` is not a list of Tool Accounts.')] }
  // defaultProblems sees the valid entries only. When the entry marked as default is itself
  // refused and another one is valid, the missing default is reported as well.
  const problems = [...ai.problems, ...defaultProblems(ai.values), ...tools.problems]
  return problems.length > 0
    ? { ok: false, problems }
    : { ok: true, value: { ai: ai.values, tools: tools.values } }
}

export function readPageComputers(body: unknown): ReadResult<readonly PageComputer[]> {
  const { computers } = fieldsOf(body)
  if (!Array.isArray(computers)) {
    return unreadable(t("The online service's answer does not list the Page's Computers."))
  }
  const read = readList(computers, readPageComputer, value =>
    t("Computer {number} in the online service's answer is not a Computer of a Member of the Page.", {
      number: value,
    }),
  )
  // No Computer marked as the person's own is accepted; two or more refuse the whole answer. The
  // count needs the read entries, so a list that could not be read returns with its own problems.
  return read.ok && read.value.filter(computer => computer.isThis).length > 1
    ? unreadable(t("The online service's answer points at more than one Computer as the person's own."))
    : read
}

export function readOwnComputers(body: unknown): ReadResult<readonly OwnComputer[]> {
  const wrong = t("The online service's answer is not the list of your computers.")
  const { computers } = fieldsOf(body)
  if (!Array.isArray(computers)) return unreadable(wrong)
  const read = readList(computers, readOwnComputer, () => wrong)
  // The problems from the list are replaced by one sentence, so it is not repeated for each bad
  // entry.
  return read.ok ? read : unreadable(wrong)
}

/** Validates each entry; `check` is also given the valid entries before it. */
function checkEntries<Entry>(
  entries: readonly unknown[],
  check: (entry: unknown, place: number, before: readonly Entry[]) => Entry | string,
): { readonly values: readonly Entry[]; readonly problems: readonly string[] } {
  const values: Entry[] = []
  const problems: string[] = []
  for (const [index, entry] of entries.entries()) {
    // Places count from 1, as the sentences show them. `values` is the growing list itself, so a
    // refused entry is absent from what later entries are compared with.
    const checked = check(entry, index + 1, values)
    // A string means refusal, so an entry type must never be a string itself.
    if (typeof checked === 'string') problems.push(checked)
    else values.push(checked)
  }
  return { values, problems }
}

/** The clean entry, or the sentence that says what is wrong with it. */
function checkAiAccount(
  entry: unknown,
  place: number,
  before: readonly ReportedAiAccount[],
): ReportedAiAccount | string {
  const where = t('AI Account {number}', { number: place })
  // `default` is a reserved word and needs another name as a variable. `reason` stays behind in
  // `fields` until it is trimmed and cut.
  const { account, state, default: isDefault, model, effort, ...fields } = fieldsOf(entry)
  if (!isOneOf(AI_ACCOUNTS, account)) {
    return t('{where} is not {known}.', { where, known: AI_ACCOUNTS.join(' or ') })
  }
  const names = { where, account }
  // Only accepted entries are compared, so a refused claude followed by a valid one is not a
  // duplicate.
  if (before.some(other => other.account === account)) return t('{where} names {account} twice.', names)
  if (!isOneOf(AI_STATES, state)) return t('{where} ({account}) has a state Vellora does not know.', names)
  if (typeof isDefault !== 'boolean') {
    return t('{where} ({account}) does not say whether it is the default.', names)
  }
  // The first character must be a letter or digit, so "--help" cannot reach a command line as an
  // option. Whether the account offers the Model is not checked here.
  if (!matchesPattern(CHOICE, model)) {
    return t('{where} ({account}) has no Model that can be given to its CLI.', names)
  }
  if (!matchesPattern(CHOICE, effort)) {
    return t('{where} ({account}) has no effort that can be given to its CLI.', names)
  }
  // Trimmed before it is cut, so blanks at the start do not use up the 400 characters.
  const reason = textStart(trimmedText(fields.reason), REASON_MAX)
  // A reason sent with another state is dropped without a problem. Building the entry field by
  // field also keeps unknown fields out of the report.
  if (state !== 'not_allowed') return { account, state, default: isDefault, model, effort }
  if (reason === '') return t('{where} ({account}) is not allowed and gives no reason.', names)
  return { account, state, reason, default: isDefault, model, effort }
}

function defaultProblems(accounts: readonly ReportedAiAccount[]): readonly string[] {
  const defaults = accounts.filter(account => account.default)
  // A Computer that reports no AI Accounts needs no default; otherwise exactly one has to be
  // marked.
  return accounts.length === 0 || defaults.length === 1
    ? []
    : [t('The AI Accounts do not point at exactly one default.')]
}

function checkToolAccount(
  entry: unknown,
  place: number,
  before: readonly ReportedToolAccount[],
): ReportedToolAccount | string {
  const where = t('Tool Account {number}', { number: place })
  const { tool, state, keyExpiresAt } = fieldsOf(entry)
  if (!isOneOf(TOOL_ACCOUNTS, tool)) {
    return t('{where} is not one of {known}.', { where, known: TOOL_ACCOUNTS.join(', ') })
  }
  if (before.some(other => other.tool === tool)) return t('{where} names {tool} twice.', { where, tool })
  if (!isOneOf(TOOL_STATES, state)) {
    return t('{where} ({tool}) has a state Vellora does not know.', { where, tool })
  }
  // An end date that cannot be read is left out and does not refuse the entry. The check also has
  // to come before the conversion, because toISOString throws on an invalid date.
  const hasEnd = isKeyToolAccount(tool) && isTime(keyExpiresAt)
  return { tool, state, ...(hasEnd && { keyExpiresAt: new Date(keyExpiresAt).toISOString() }) }
}

import { QUOTED_NOTE } from '../../core/agent-quoted.ts'
import { clockInZone, DAY_MS, dayInZone } from '../../core/calendar-days.ts'
import { textStart } from '../../core/cut-text.ts'
import { fieldsOf, isOneOf, isTime, isWholeBetween } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { englishText, isWording, type Wording } from '../../core/sentence.ts'
import { ifGiven, type Read, readerOf } from '../../core/shape.ts'
import { isShownName, NAME_MAX, RECORDED_PHASES } from './agent-change-frame.ts'
import { type AnyShownChange, kindOf, readChangeShown } from './agent-changes.ts'
import type { ChangeLive } from './change-live.ts'
import type { ChangeStanding } from './change-put-back.ts'

export const CHANGE_RECORD_KEEP_DAYS = 7
export const CHANGE_RECORD_MAX = 100

const REASON_MAX = 500

const readStopped = readerOf({ reason: isReason, at: ifGiven(isShownName) })
type Stopped = Read<typeof readStopped>

/** A change that a Member had the agent make. */
export type AgentChangeRecord = ChangeStanding & {
  /** The card's id. */
  readonly id: string
  readonly at: string
  readonly undoneAt?: string
  readonly card: AnyShownChange
}

/** The record as it is read for the agent: the newest first, on this Computer's clock. */
export type AgentChangesView = {
  readonly timeZone: string
  readonly changes: readonly AgentChangeRecord[]
}

/** The changes in the stored record; one that does not read is left out. */
export function readAgentChangeRecords(stored: unknown): readonly AgentChangeRecord[] {
  const { changes } = fieldsOf(stored)
  return Array.isArray(changes) ? Array.from(changes, readRecord).filter(record => record !== undefined) : []
}

/** The record to store once a change is new, or stands otherwise than before. */
export function withAgentChange(
  records: readonly AgentChangeRecord[],
  changed: AgentChangeRecord,
  now: number,
): readonly AgentChangeRecord[] {
  const { stopped } = changed
  const entry = { ...changed, ...(stopped && { stopped: cutStop(stopped) }) }
  return agentChangesKept([entry, ...records.filter(({ id }) => id !== entry.id)], now)
    .toSorted((first, second) => Date.parse(second.at) - Date.parse(first.at))
    .slice(0, CHANGE_RECORD_MAX)
}

export function agentChangesKept(
  records: readonly AgentChangeRecord[],
  now: number,
): readonly AgentChangeRecord[] {
  return records.filter(({ at }) => now - Date.parse(at) < CHANGE_RECORD_KEEP_DAYS * DAY_MS)
}

/** How a card of an earlier run stands, so that it can still be undone. */
export function changeLiveOf({ id, phase, moved, putBack, card, stopped }: AgentChangeRecord): ChangeLive {
  if (!putBack) return { id, phase: 'done', done: moved, total: moved }
  const standing = putBack.steps.length
  switch (phase) {
    case 'done':
      return { id, phase, done: standing, total: standing }
    case 'undone':
      return { id, phase, done: moved, total: moved }
    case 'undo_failed':
      return { id, phase, done: standing, total: stepsOf(card) }
    case 'failed':
      return {
        id,
        phase,
        done: standing,
        total: stepsOf(card),
        ...(stopped && {
          problem: stopped.reason,
          ...(stopped.at !== undefined && { stoppedAt: stopped.at }),
        }),
      }
  }
}

/** A change as the agent reads it. */
export function changeLine(record: AgentChangeRecord, timeZone: string): string {
  const timeOf = (at: string) => clockInZone(at, timeZone).time
  const undoneAt = record.undoneAt === undefined ? undefined : timeOf(record.undoneAt)
  return `- ${timeOf(record.at)}: ${kindOf(record.card).line(record.card, record, undoneAt)}`
}

/** What the agent reads when it is asked what it changed. */
export function agentChangesTodayAnswer({ timeZone, changes }: AgentChangesView, now: number): string {
  const today = dayInZone(now, timeZone)
  const ofToday = changes.filter(({ at }) => dayInZone(at, timeZone) === today)
  const head = `Today is ${today} on this Computer's clock (${timeZone}). Vellora keeps a record of every change the agent asked for that the Member pressed the button for on Vellora's card; nothing else of the agent's changes anything.`
  if (ofToday.length === 0) return `${head}\n\nThe agent has changed nothing today.`
  const lines = ofToday.map(change => changeLine(change, timeZone))
  return [
    head,
    QUOTED_NOTE,
    [`The agent's changes today, the newest first (${ofToday.length}):`, ...lines].join('\n'),
  ].join('\n\n')
}

/** Tells the agent which of its cards in a chat stand otherwise than it last saw them. */
export function agentCardsChangedNote(
  cards: readonly Pick<AnyShownChange, 'id' | 'outcome'>[],
  { timeZone, changes }: AgentChangesView,
): string | undefined {
  const lines = cards.flatMap(({ id, outcome }) => {
    const change = changes.find(record => record.id === id)
    return change && change.phase !== outcome ? [changeLine(change, timeZone)] : []
  })
  if (lines.length === 0) return undefined
  return [
    `Since you answered about them, the Member you are talking with changed what some of your cards in this chat did. This is how they stand now, from Vellora's record, whatever the chat above says (times on this Computer's clock, ${timeZone}):`,
    ...lines,
    'When you speak of it, tell the Member in your own words and to them as "you" ("you put it back with Undo at 22:08"), never as "the Member".',
    QUOTED_NOTE,
  ].join('\n')
}

function readRecord(value: unknown): AgentChangeRecord | undefined {
  const { id, at, undoneAt, pageName, phase, moved, putBack: kept, ...given } = fieldsOf(value)
  const card = readChangeShown({ ...fieldsOf(given.card), outcome: undefined, done: undefined })
  if (!card || !isRecordId(id) || card.id !== id || !isTime(at) || !isOneOf(RECORDED_PHASES, phase)) {
    return undefined
  }
  if (!(undoneAt === undefined || isTime(undoneAt))) return undefined
  if (typeof pageName !== 'string' || pageName.length > NAME_MAX) return undefined
  if (!isWholeBetween(moved, 0, stepsOf(card))) return undefined
  const putBack = kindOf(card).readPutBack(kept, card, moved)
  if (putBack === undefined || (putBack === null && phase !== 'done')) return undefined
  const stopped = phase === 'done' ? undefined : readStopped(given.stopped)
  return {
    id,
    at,
    ...(undoneAt !== undefined && { undoneAt }),
    pageName,
    card,
    phase,
    moved,
    putBack,
    ...(stopped && { stopped }),
  }
}

/** Shortens a stop's message to the length that the record's reader accepts. */
function cutStop({ reason, at }: Stopped): Stopped {
  return {
    reason: isReason(reason) ? reason : textStart(englishText(reason), REASON_MAX),
    ...(at !== undefined && { at: textStart(at, NAME_MAX) }),
  }
}

function isReason(value: unknown): value is Wording {
  return isWording(value) && englishText(value).length <= REASON_MAX
}

/** How many steps a card has. */
function stepsOf(card: AnyShownChange): number {
  if (card.action === 'move_asset') return card.count
  return 'lines' in card ? card.lines.length : 1
}

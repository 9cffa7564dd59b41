import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { clockInZone, DAY_MS, dayInZone } from '../../core/calendar-days.ts'
import { counted } from '../../core/counted.ts'
import { textStart } from '../../core/cut-text.ts'
import { fieldsOf, isAbsent, isOneOf, isTime, isWholeBetween } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { englishText, isWording, type Wording } from '../../core/sentence.ts'
import { ifGiven, type Read, readerOf } from '../../core/shape.ts'
import { addonChangeLine, isAddonShown, readAddonPutBack } from './agent-addons.ts'
import {
  isShownName,
  NAME_MAX,
  RECORDED_PHASES,
  type RecordedPhase,
  undoableLine,
} from './agent-change-frame.ts'
import { type AnyShownChange, readChangeShown } from './agent-changes.ts'
import { channelChangeLine, isChannelShown } from './agent-channels.ts'
import { computerChangeLine, isComputerShown, readComputerPutBack } from './agent-computer.ts'
import {
  type DeleteShown,
  deletedForAgent,
  isDeleteShown,
  type MoveShown,
  readMoveStep,
} from './agent-files.ts'
import { isLessonChangeShown, lessonChangeRecordLine, readLessonPutBack } from './agent-lessons.ts'
import { isManualShown, manualRecordLine } from './agent-manual-shown.ts'
import { isMemberShown, memberChangeLine, memberUndoable, readMemberPutBack } from './agent-members.ts'
import { isPageShown, pageChangeLine, readPageStep } from './agent-page-look.ts'
import { isPipelineLiveShown, pipelineLiveRecordLine } from './agent-pipeline-live.ts'
import {
  isPipelineChangeShown,
  pipelineChangeRecordLine,
  readPipelinePutBack,
} from './agent-pipeline-shown.ts'
import {
  isPipelineWordsShown,
  pipelineWordsRecordLine,
  readPipelineWordsPutBack,
} from './agent-pipeline-words.ts'
import { isPostChangeShown, postChangeRecordLine, readPostTimesPutBack } from './agent-post-changes.ts'
import { isPostSheetShown, postSheetRecordLine, readCaptionPutBack } from './agent-post-shown.ts'
import type { ChangeLive } from './change-live.ts'
import { type ChangePutBack, readPutBack } from './change-put-back.ts'

export const CHANGE_RECORD_KEEP_DAYS = 7
export const CHANGE_RECORD_MAX = 100

const REASON_MAX = 500

/** Where a change first stopped, and why. */
const readStopped = readerOf({ reason: isReason, at: ifGiven(isShownName) })
type Stopped = Read<typeof readStopped>

/** A change that a Member had the agent make. */
export type AgentChangeRecord = {
  /** The card's id. */
  readonly id: string
  readonly at: string
  readonly undoneAt?: string
  /** The Page's name when the card was asked. */
  readonly pageName: string
  readonly card: AnyShownChange
  readonly phase: RecordedPhase
  /** How many steps were done at first. */
  readonly moved: number
  /** How the steps that still stand are put back; null when they can't be. */
  readonly putBack: ChangePutBack | null
  readonly stopped?: Stopped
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
  return `- ${timeOf(record.at)}: ${whatWasDone(record, undoneAt)}`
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

function whatWasDone(record: AgentChangeRecord, undoneAt: string | undefined): string {
  const { card, phase, pageName, moved } = record
  if (isPostChangeShown(card)) return postChangeRecordLine(card, phase, pageName, undoneAt)
  if (isManualShown(card)) return manualRecordLine(card, phase, pageName)
  if (isPostSheetShown(card)) return postSheetRecordLine(card, phase, pageName, undoneAt)
  if (isChannelShown(card)) return channelChangeLine(card, pageName)
  if (isAddonShown(card)) return addonChangeLine(card, phase, undoneAt)
  if (isMemberShown(card)) return memberChangeLine(card, phase, undoneAt)
  if (isLessonChangeShown(card)) return lessonChangeRecordLine(card, phase, pageName, undoneAt)
  if (isPipelineChangeShown(card)) return pipelineChangeRecordLine(card, phase, pageName, undoneAt)
  if (isPipelineLiveShown(card)) return pipelineLiveRecordLine(card, pageName)
  if (isPipelineWordsShown(card)) return pipelineWordsRecordLine(card, phase, pageName, undoneAt)
  if (isPageShown(card)) return pageChangeLine(card, phase, undoneAt)
  if (isComputerShown(card)) return computerChangeLine(card, phase, moved, undoneAt)
  if (isDeleteShown(card)) return deleteLine(card, pageName)
  return moveLine(card, record, undoneAt)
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
  const putBack = readCardPutBack(kept, card, moved)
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

/** Null for a card that nothing puts back; `undefined` when what is stored does not fit the card. */
function readCardPutBack(
  value: unknown,
  card: AnyShownChange,
  moved: number,
): ChangePutBack | null | undefined {
  if (card.action === 'move_asset') return readPutBack(value, card, moved, readMoveStep)
  if (isPostChangeShown(card) && card.action !== 'pull_back_post') {
    return readPostTimesPutBack(value, card, moved)
  }
  if (isPostSheetShown(card) && card.action === 'edit_caption') return readCaptionPutBack(value, card, moved)
  if (isAddonShown(card)) return readAddonPutBack(value, card, moved)
  if (isMemberShown(card) && memberUndoable(card)) return readMemberPutBack(value, card, moved)
  if (isPageShown(card)) return readPutBack(value, card, moved, readPageStep)
  if (isComputerShown(card)) return readComputerPutBack(value, card, moved)
  if (isPipelineChangeShown(card)) return readPipelinePutBack(value, card, moved)
  if (isPipelineWordsShown(card)) return readPipelineWordsPutBack(value, card, moved)
  if (isLessonChangeShown(card)) return readLessonPutBack(value, card, moved)
  return isAbsent(value) ? null : undefined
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
  return isComputerShown(card) ? card.lines.length : 1
}

function deleteLine(card: DeleteShown, pageName: string): string {
  const what = deletedForAgent(card)
  const did =
    card.action === 'remove_page_logo' ? `removed ${what}` : `deleted ${what} on the Page ${quoted(pageName)}`
  return `${did}. It cannot be undone.`
}

function moveLine(
  { count, to }: MoveShown,
  { phase, moved, pageName, putBack, stopped }: AgentChangeRecord,
  undoneAt: string | undefined,
): string {
  const files = moved === count ? counted(moved, 'file') : `${moved} of ${counted(count, 'file')}`
  const what = `moved ${files} to the Folder ${quoted(to.name)} on the Page ${quoted(pageName)}`
  const standing = putBack?.steps.length ?? 0
  if (phase === 'failed') {
    const step = stopped?.at === undefined ? '' : `${quoted(stopped.at)}: `
    const where = stopped ? ` at ${step}${quoted(englishText(stopped.reason))}` : ''
    const those = standing === 1 ? 'that one' : 'those'
    return `${what}, then it stopped${where}, and the rest were not moved. Undo on its card puts back the ${counted(standing, 'file')} moved, and only ${those}.`
  }
  if (phase === 'undo_failed') {
    return `${what}. Undo put back some of them; ${counted(standing, 'file')} could not be put back and still stand.`
  }
  return undoableLine(what, phase, undoneAt, moved === 1 ? 'it' : 'them')
}

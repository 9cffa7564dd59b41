import { entryAccess } from '../actions/action-list.ts'
import { isCalendarDay } from '../core/calendar-days.ts'
import { clamp } from '../core/clamp.ts'
import { oneLine } from '../core/line-fitting.ts'
import {
  type CheckResult,
  type FieldProblem,
  fieldsOf,
  isRecord,
  isString,
  isText,
  isTime,
  type ReadResult,
  readList,
  unreadable,
} from '../core/parsed.ts'
import { readFields, unwrap } from '../core/read-fields.ts'
import { isRecordId } from '../core/record-id.ts'
import { orNull, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { hasHiddenCharacter } from '../people/page.ts'
import { type PostState, WAITING_STATES } from '../posts/post-states.ts'

export const IDEA_MAX = 200
/** How many ideas of a Pipeline may wait at once. */
export const IDEAS_WAITING_MAX = 100

export const ADD_IDEA_ACCESS = entryAccess('add_idea')
export const REMOVE_IDEA_ACCESS = entryAccess('remove_idea')
export const REORDER_IDEA_ACCESS = entryAccess('move_idea')

/** The states of a Post that is being made with its idea, which then can't be removed or moved. */
export const IDEA_TAKING_STATES: readonly PostState[] = ['creating', ...WAITING_STATES, 'changes_requested']

/** A line that somebody wrote for a Pipeline to make a Post about. */
const readIdea = readerOf({ id: isRecordId, text: isText, addedBy: orNull(isString), addedAt: isTime })
export type Idea = Read<typeof readIdea>

/** The ideas that wait; the first is up next. */
export type IdeaList = {
  readonly pageId: string
  readonly pipelineId: string
  readonly ideas: readonly Idea[]
}

export type IdeaProblem = FieldProblem<
  'text' | 'ideas',
  'required' | 'invalid' | 'characters' | 'too_long' | 'too_many'
>

/** Where an idea goes in the order: after which other one, null for the top. */
export type IdeaMove = {
  readonly order: readonly string[]
  readonly after: string | null
  readonly place: number
}

export type IdeaRemovalRefusal = 'used'
export type IdeaMoveRefusal = 'used' | 'gone' | 'changed' | 'itself'
export type IdeaRestoreRefusal = 'too_many' | 'gone'

const PROBLEM_TEXTS: Readonly<Record<IdeaProblem['rule'], string>> = {
  required: 'Type the idea first.',
  invalid: 'That is not an idea Vellora can read.',
  too_long: 'An idea is a line: at most {most} characters.',
  characters: 'An idea cannot hold characters that show nothing.',
  too_many:
    '{count} ideas are already waiting. The Pipeline uses them as it makes Posts; add more when some are used.',
}

const MOVE_TEXTS: Readonly<Record<IdeaMoveRefusal, string>> = {
  used: 'A Post is already making with this idea, so it cannot be moved.',
  gone: 'That idea is not on the list any more.',
  changed: 'The list changed while the idea was being moved, so it was not moved. It is shown as it is now.',
  itself: 'An idea cannot be moved after itself.',
}

const RESTORE_TEXTS: Readonly<Record<IdeaRestoreRefusal, string>> = {
  too_many: 'Vellora could not put the idea back: {count} ideas are already waiting.',
  gone: 'Vellora could not put the idea back: it was removed for good.',
}

/** A typed idea as one line. */
export function checkIdea(
  typed: unknown,
  waiting: number,
): CheckResult<{ readonly text: string }, IdeaProblem> {
  const { text: written } = fieldsOf(typed)
  const text = typeof written === 'string' ? oneLine(written) : ''
  const rule = textRule(written, text)
  const problems: IdeaProblem[] = rule ? [{ field: 'text', rule }] : []
  if (waiting >= IDEAS_WAITING_MAX) problems.push({ field: 'ideas', rule: 'too_many' })
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: { text } }
}

export function ideaProblemText({ rule }: Pick<IdeaProblem, 'rule'>): string {
  return t(PROBLEM_TEXTS[rule], { most: IDEA_MAX, count: IDEAS_WAITING_MAX })
}

export function readPipelineIdeas(body: unknown, pageId: string, pipelineId: string): ReadResult<IdeaList> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not an Idea list."))
  return readFields(addProblem => {
    if (body.pageId !== pageId || body.pipelineId !== pipelineId) {
      addProblem(t('The online service answered with another Pipeline than the one asked for.'))
    }
    return { pageId, pipelineId, ideas: unwrap(readIdeas(body.ideas), addProblem) }
  })
}

/** An idea that was added or put back. */
export function readAddedIdea(body: unknown): ReadResult<Idea> {
  const idea = readIdea(fieldsOf(body).idea)
  return idea ? { ok: true, value: idea } : unreadable(t("The online service's answer is not an idea."))
}

/** An idea, and the day on which it was written: its "tomorrow" is that day's. */
export type TakenIdea = { readonly text: string; readonly day?: string }

/** The idea that a Post takes off the list; null when none waits. */
export function readTakenIdea(body: unknown): ReadResult<TakenIdea | null> {
  const { idea } = fieldsOf(body)
  if (idea === undefined) return unreadable(t("The online service's answer is not the idea a Post takes."))
  if (idea === null) return { ok: true, value: null }
  const { text, day } = fieldsOf(idea)
  return isText(text)
    ? { ok: true, value: { text, ...(isCalendarDay(day) && { day }) } }
    : unreadable(t('The answer holds an idea this app cannot read.'))
}

export function ideaRemovalText(_refusal: IdeaRemovalRefusal): string {
  return t('A Post is already making with this idea, so it cannot be removed.')
}

export function ideaMoveText(refusal: IdeaMoveRefusal): string {
  return t(MOVE_TEXTS[refusal])
}

export function ideaRestoreText(refusal: IdeaRestoreRefusal): string {
  return t(RESTORE_TEXTS[refusal], { count: IDEAS_WAITING_MAX })
}

/** Moves an idea to a place, counted from 0 and held to the list. */
export function placeIdea(order: readonly string[], id: string, wanted: number): IdeaMove | null {
  if (!order.includes(id)) return null
  const rest = order.filter(other => other !== id)
  const place = clamp(Math.trunc(wanted) || 0, 0, rest.length)
  return { order: rest.toSpliced(place, 0, id), after: rest[place - 1] ?? null, place }
}

function textRule(written: unknown, text: string): IdeaProblem['rule'] | undefined {
  if (written !== undefined && typeof written !== 'string') return 'invalid'
  if (text === '') return 'required'
  if (hasHiddenCharacter(text)) return 'characters'
  return text.length > IDEA_MAX ? 'too_long' : undefined
}

function readIdeas(value: unknown): ReadResult<readonly Idea[]> {
  return Array.isArray(value)
    ? readList(value, readIdea, () => t('The answer lists an idea this app cannot show.'))
    : unreadable(t('The answer does not list the ideas.'))
}

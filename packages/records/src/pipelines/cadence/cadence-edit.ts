import { fieldsOf } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import {
  CADENCE_ROWS_MAX,
  type Cadence,
  type CadenceProblem,
  type CadenceRow,
  checkCadence,
  WEEKDAYS,
  type Weekday,
} from './cadence.ts'

/** A sentence of the Cadence editor and the place it belongs to. */
export type CadenceEditProblem = {
  readonly row: number | null
  readonly part: 'cadence' | 'period' | 'days' | 'time' | 'channelTime'
  readonly channelId: string | null
  readonly text: string
}

/** @kept The days as the editor offers them. */
export const ALL_WEEKDAYS: readonly Weekday[] = WEEKDAYS

/** The whole hours as the editor offers them, from the morning on. */
export const WHOLE_HOURS: readonly string[] = Array.from(
  { length: 24 },
  (_, place) => `${String((place + 8) % 24).padStart(2, '0')}:00`,
)

/** Whether two Cadences are the same, row by row. */
export function sameCadence(first: Cadence, second: Cadence): boolean {
  return (
    first.length === second.length &&
    first.every((row, place) => comparable(row) === comparable(second[place]))
  )
}

/** What the editor says about a typed Cadence; empty when it may be saved. */
export function cadenceEditProblems(
  typed: unknown,
  channelIds: readonly string[],
): readonly CadenceEditProblem[] {
  const checked = checkCadence(typed, channelIds)
  return checked.ok
    ? repeatedRows(checked.value)
    : checked.problems.map(problem => editProblem(problem, typed))
}

/** Rows that meet at a minute make one Post for it, with the Channel times of the first: some rows bring nothing. */
function repeatedRows(cadence: Cadence): readonly CadenceEditProblem[] {
  const isNeedless = (each: CadenceRow, row: number) =>
    cadence.some(
      (other, place) =>
        covers(other, each) &&
        (place < row || (!covers(each, other) && channelTimesOf(each) === channelTimesOf(other))),
    )
  return cadence.flatMap((each, row) =>
    isNeedless(each, row)
      ? { row, part: 'time', channelId: null, text: t('Another row has this time already.') }
      : [],
  )
}

/** Whether a row has another's time on all of its days. */
function covers(row: CadenceRow, other: CadenceRow): boolean {
  if (row.time !== other.time) return false
  if (row.period === 'day' || (row.period === 'week' && row.days.length === WEEKDAYS.length)) return true
  const days: readonly unknown[] = row.days
  return row.period === other.period && other.days.every(day => days.includes(day))
}

function comparable(row: CadenceRow | undefined): string {
  if (!row) return ''
  return JSON.stringify([row.period, row.period === 'day' ? [] : row.days, row.time, channelTimesOf(row)])
}

function channelTimesOf({ channelTimes }: CadenceRow): string {
  const times = channelTimes
    .map(({ channelId, time, timeZone }) => [channelId, time, timeZone])
    .sort(([first], [second]) => (String(first) < String(second) ? -1 : 1))
  return JSON.stringify(times)
}

function editProblem({ field, rule }: CadenceProblem, typed: unknown): CadenceEditProblem {
  const [, row, part, entry, detail] = field.split('.')
  if (row === undefined) return { row: null, part: 'cadence', channelId: null, text: wholeText(rule) }
  const at = { row: Number(row), channelId: null }
  if (part === 'days') return { ...at, part, text: t('Pick at least one day.') }
  if (part === 'time') return { ...at, part, text: t('Choose a time.') }
  if (part !== 'channelTimes') return { ...at, part: 'period', text: t('Choose how often this row posts.') }
  const text =
    detail === 'timeZone'
      ? t('That time zone is not one Vellora knows.')
      : t("Choose a time, or leave it empty for the row's.")
  return { ...at, part: 'channelTime', channelId: channelOfEntry(typed, Number(row), Number(entry)), text }
}

function wholeText(rule: CadenceProblem['rule']): string {
  return rule === 'too_many'
    ? t('A Cadence has at most {most} rows.', { most: CADENCE_ROWS_MAX })
    : t('The Cadence is not a list of rows.')
}

function channelOfEntry(typed: unknown, row: number, entry: number): string | null {
  const { channelTimes } = fieldsOf(Array.isArray(typed) ? typed[row] : undefined)
  const { channelId } = fieldsOf(Array.isArray(channelTimes) ? channelTimes[entry] : undefined)
  return typeof channelId === 'string' ? channelId : null
}

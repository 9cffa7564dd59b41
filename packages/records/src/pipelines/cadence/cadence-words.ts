import { joinedWithAnd } from '../../core/joined-words.ts'
import { ordinalWords, t } from '../../core/words.ts'
import { WEEKDAY_NAMES } from '../pipelines-list.ts'
import { type Cadence, type CadenceRow, WEEKDAYS, type Weekday, weekdaysListed } from './cadence.ts'

/** A Pipeline's Cadence as one line. */
export function cadenceLine(cadence: Cadence): string {
  if (cadence.length === 0) return t('No Cadence yet')
  const { line, own } = cadencePhrases(cadence)
  return own ? t('{line}, some Channels at their own times', { line }) : line
}

/** The days and times of a Cadence, and whether some Channels have times of their own. */
export function cadencePhrases(
  cadence: Cadence,
  inSentence = false,
): { readonly line: string; readonly own: boolean } {
  const timesOfDays = new Map<string, Set<string>>()
  const [first] = cadence
  for (const row of cadence) {
    // What follows the first days goes on in small letters; weekdays have none.
    const goesOn = first !== undefined && daysOf(row) !== daysOf(first) && !isSomeWeekdays(row)
    const days = daysOf(row, inSentence || goesOn)
    timesOfDays.set(days, (timesOfDays.get(days) ?? new Set()).add(row.time))
  }
  const phrases = Array.from(timesOfDays, ([days, times]) =>
    t('{days} at {joinedWithAnd}', { days, joinedWithAnd: joinedWithAnd([...times].sort()) }),
  )
  return { line: phrases.join('; '), own: cadence.some(({ channelTimes }) => channelTimes.length > 0) }
}

/** The days of a Cadence row, by themselves or as they stand inside a sentence. */
export function daysOf(row: CadenceRow, inSentence = false): string {
  if (row.period === 'month') return monthDaysOf(row.days, inSentence)
  if (isSomeWeekdays(row)) return weekdaysOf(row.days, inSentence)
  return inSentence ? t('every day') : t('Every day')
}

function isSomeWeekdays(row: CadenceRow): row is Extract<CadenceRow, { period: 'week' }> {
  return row.period === 'week' && !WEEKDAYS.every(day => row.days.includes(day))
}

function weekdaysOf(days: readonly Weekday[], inSentence: boolean): string {
  const names = weekdaysListed()
    .filter(day => days.includes(day))
    .map(day => t(WEEKDAY_NAMES[day]))
  if (!inSentence) return names.join(', ')
  const last = names.at(-1) ?? ''
  return names.length < 2
    ? t('on {day}', { day: last })
    : t('on {days}, {last}', { days: names.slice(0, -1).join(', '), last })
}

function monthDaysOf(monthDays: readonly number[], inSentence: boolean): string {
  const ordinals = monthDays.map(ordinalWords)
  const last = ordinals.at(-1) ?? ''
  const days = ordinals.slice(0, -1).join(', ')
  if (days === '') {
    return inSentence
      ? t('on the {day} of each month', { day: last })
      : t('On the {day} of each month', { day: last })
  }
  return inSentence
    ? t('on the {days} and {last} of each month', { days, last })
    : t('On the {days} and {last} of each month', { days, last })
}

/*
 * Tells whether a Pipeline's last day is over, gives the words for each reason to refuse an end
 * date, and reads the end date and state from an answer.
 */
import { dayInZone, isCalendarDay } from '../core/calendar-days.ts'
import { needs, oneOf, orNull, type Read, resultReaderOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { PIPELINE_STATES } from './pipeline.ts'

/** Why an end date is refused. */
export const END_DATE_RULES = ['required', 'not_a_day', 'gone', 'ended', 'not_ended', 'changed'] as const
export type EndDateRule = (typeof END_DATE_RULES)[number]

/** A Pipeline's last day and its state after a change. */
export const readEndDateChanged = resultReaderOf(
  {
    endsOn: needs(orNull(isCalendarDay), () => t('The end date is not a day.')),
    state: needs(oneOf(PIPELINE_STATES), () => t('The state is not one this app knows.')),
  },
  () => t('The answer is not an object.'),
)
export type EndDateChange = Read<typeof readEndDateChanged>

/**
 * Keyed by the rule type, so a rule added to the list without a text here does not compile.
 */
const REFUSALS: Readonly<Record<EndDateRule, string>> = {
  required: 'Choose the day it ends.',
  not_a_day: 'That is not a day.',
  gone: 'That day has gone. Choose today or a later day.',
  ended: 'This Pipeline has ended. Restart it with a new date to give it one.',
  not_ended: 'Only an Ended Pipeline can be restarted.',
  changed: 'Someone just changed this Pipeline. Look at it again and try once more.',
}

/** Whether the last day has gone by on the Page's clock. */
export function isPastEndDate(endsOn: string | null, now: number, pageTimeZone: string): boolean {
  // Days written year first with padded numbers sort as text just as they do in time. The last day
  // itself is not yet past, and without an end date nothing ever is.
  return endsOn !== null && endsOn < dayInZone(now, pageTimeZone)
}

export function endDateProblemText(rule: EndDateRule): string {
  return t(REFUSALS[rule])
}

/*
 * Reads the credit balance out of an answer from Higgsfield, or quotes a shortened answer in the
 * error.
 */
import { shortened } from '../../core/cut-text.ts'
import { fieldsOf, givenText, isNumber, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'

/** The tool of Higgsfield's that tells the balance. */
export const BALANCE_TOOL = 'balance'

const BALANCE_FIELDS = ['credits', 'balance']
const SHOWN_MAX = 300

export function readHiggsfieldBalance(answer: unknown): ReadResult<number> {
  const fields = fieldsOf(answer)
  // The first numeric field decides: a negative `credits` makes the answer unreadable even if
  // `balance` holds a good number.
  const credits = BALANCE_FIELDS.map(name => fields[name]).find(isNumber)
  if (credits !== undefined && credits >= 0) return { ok: true, value: credits }
  const shown = shortened(givenText(answer), SHOWN_MAX)
  return unreadable(t('Higgsfield did not say how many credits there are (it answered {shown}).', { shown }))
}

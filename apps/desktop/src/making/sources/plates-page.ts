import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'

/** The sentence of an answer that plates are not painted for the Post's Page. */
export function readNotForThisPage(body: unknown): string | undefined {
  if (fieldsOf(body).error !== 'not_for_this_page') return undefined
  return t(
    "Grok and klein paint plates for Hollowfern only, so this Page's plates cannot be painted that way.",
  )
}

import { isCount, isOneOf, isRecord } from '../core/parsed.ts'
import { t } from '../core/words.ts'

const X_HELD_REASONS = ['x_count'] as const

/** Why an X Post waits: the month's X posts are used up. */
export type XHeldReason = (typeof X_HELD_REASONS)[number]

/** The X posts that a Page has a month; null for as many as it likes. */
export type XAllowance = { readonly ofAMonth: number | null }

/** What the online service says of an X Post that it let go; stored, so the number stands in the text. */
export const X_LET_GO_TEXT = 'This Post waited more than 30 days for X posts, so it was not sent to X.'

export function isXAllowance(value: unknown): value is XAllowance {
  return isRecord(value) && (value.ofAMonth === null || isCount(value.ofAMonth))
}

export function xPostsUsedUpBellText({
  page,
  until,
}: {
  readonly page: string | null
  /** The day on which the X Posts that wait go out, in words. */
  readonly until: string | null
}): string {
  return t('{who} used all its X posts this month. X Posts wait{until}. The other Channels keep posting.', {
    who: page ?? t('This Page'),
    until: until === null ? t(' for the 1st') : t(' for {until}', { until }),
  })
}

/** Reads why a Post waits to be published on X. */
export function readHeldReason(value: unknown): XHeldReason | undefined {
  return isOneOf(X_HELD_REASONS, value) ? value : undefined
}

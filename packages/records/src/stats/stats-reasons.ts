/*
 * Words the reasons for missing numbers and the labels of the headline cards. Callers pass a short
 * key and not a sentence, and the English text goes through `t` at each call, not once at loading.
 */
import { t } from '../core/words.ts'
import type { HeadlineKey } from './stats-headline.ts'

/** Why Stats lack a number. The online service says it in English, and the window in its own language. */
const REASONS = {
  not_read: 'The first numbers come an hour after a Post goes out.',
  not_told: 'The platform does not tell this number.',
  no_numbers: 'X gives Vellora no numbers.',
  numbers_deleted: "YouTube's numbers were deleted when it was disconnected.",
  no_views: 'Nobody has seen it yet.',
  no_posts: 'Nothing went out in these days.',
  no_story_rate: 'Stories have no Engagement rate.',
  whole_channel: 'Followers are counted for a whole Channel, not for one Pipeline.',
  no_channel: 'No Channel is connected that counts followers.',
  some_watched: 'The other platforms do not tell how long people watch.',
} as const
/**
 * Comes from the keys of the table, so a reason that is added there can be used at once, and one
 * that is removed breaks its callers at compile time.
 */
export type StatsReason = keyof typeof REASONS

/**
 * Holds the cards of both tabs, and the type demands a label for each.
 */
const CARD_LABELS: Readonly<Record<HeadlineKey, string>> = {
  views: 'Views',
  engagement: 'Engagement rate',
  followers: 'New followers',
  watch: 'Average watch time',
  replies: 'Replies',
  follows: 'Follows',
  skipped: 'Skipped',
}

export function statsReasonText(reason: StatsReason): string {
  return t(REASONS[reason])
}

export function headlineCardLabel(key: HeadlineKey): string {
  return t(CARD_LABELS[key])
}

/*
 * Hebrew for the notifications panel: its buttons, unread count, empty states and connection
 * failures, keyed by the English text.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * A name in braces must match its key: {unread} and {page} are filled in, so translating one would
 * break it.
 */
export const BELL_PANEL_WORDS: WordTable = {
  'Mark read': 'סימון כנקרא',
  '{unread} unread': '{unread} לא נקראו',
  'Show All Pages to mark everything read': 'כדי לסמן הכול כנקרא יש להציג את כל העמודים',
  'Mark all read': 'סימון הכול כנקרא',
  'Show Notifications from': 'הצגת התראות מתוך',
  'Opening your Notifications…': 'ההתראות שלכם נפתחות…',
  'Vellora could not reach the online service.': 'ל-Vellora אין חיבור לשירות המקוון.',
  'Nothing from {page}.': 'אין כלום מ-{page}.',
  'Nothing yet. What happens on your Pages shows up here.':
    'עדיין אין כלום. מה שקורה בעמודים שלכם יופיע כאן.',
  'This platform cannot be connected from here.': 'אי אפשר לחבר את הרשת הזאת מכאן.',
}

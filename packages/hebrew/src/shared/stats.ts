import type { WordTable } from '@vellora/records/core/words.ts'

/** The numbers of Posts. */
export const HEBREW_STATS: WordTable = {
  // The table of Posts
  'Only Stories have this number.': 'הנתון הזה קיים רק בסטורי.',
  'a Page with a clock': 'עמוד עם אזור זמן',
  'Posts it can draw': 'פוסטים שאפשר להציג',
  'Posts of the tab that was asked for': 'פוסטים של הלשונית שביקשנו',
  'The answer is not the Post table of {what}.': 'התשובה אינה טבלת הפוסטים של {what}.',
  'Published under 3 days ago. Some platforms report numbers late, so these may still change.':
    'פורסם לפני פחות מ-3 ימים. חלק מהרשתות מדווחות באיחור, ולכן המספרים עוד יכולים להשתנות.',

  // The week
  '{count} views': { one: 'צפייה אחת', other: '{count} צפיות' },
  '{expired} Expired': { by: 'expired', when: { '1': 'אחד פג' }, other: '{expired} פגו' },
  '{failed} Failed': { by: 'failed', when: { '1': 'אחד נכשל' }, other: '{failed} נכשלו' },
  '{count} Posts published': {
    one: 'פורסם פוסט אחד',
    two: 'פורסמו שני פוסטים',
    other: 'פורסמו {count} פוסטים',
  },

  // Best times
  'this Page': 'העמוד הזה',
  'the period, platform and Pipeline that were asked for': 'התקופה, הרשת ומסלול התוכן שביקשנו',
  'a week of hours': 'שבוע של שעות',
  'The answer is not the Best times of {what}.': 'התשובה אינה השעות הטובות של {what}.',

  // The headline numbers
  'the period, platform, tab and Pipeline that were asked for': 'התקופה, הרשת, הלשונית ומסלול התוכן שביקשנו',
  'four numbers': 'ארבעה מספרים',
  'The answer is not the Stats of {what}.': 'התשובה אינה הנתונים של {what}.',

  // By Pipeline
  'the period, platform and tab that were asked for': 'התקופה, הרשת והלשונית שביקשנו',
  'Pipelines it can draw': 'מסלולי תוכן שאפשר להציג',
  'The answer is not the By Pipeline of {what}.': 'התשובה אינה הנתונים לפי מסלול תוכן של {what}.',
}

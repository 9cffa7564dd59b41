import type { WordTable } from '@vellora/records/core/words.ts'

/** The numbers of Posts. */
export const HEBREW_STATS: WordTable = {
  '{seconds}s': '{seconds} שנ׳',
  '{minutes}m {seconds}s': '{minutes}:{seconds} דק׳',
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

  // The headline numbers
  Views: 'צפיות',
  'Engagement rate': 'שיעור מעורבות',
  'New followers': 'עוקבים חדשים',
  'Average watch time': 'זמן צפייה ממוצע',
  Replies: 'תשובות',
  Follows: 'עוקבים מהסטורי',

  // The weekly summary
  'Nothing published': 'שום דבר לא התפרסם',

  // Why a number is not there
  'The first numbers come an hour after a Post goes out.': 'המספרים הראשונים מגיעים שעה אחרי שהפוסט מתפרסם.',
  'The platform does not tell this number.': 'הרשת לא מוסרת את הנתון הזה.',
  'X gives Vellora no numbers.': 'X לא מוסרת נתונים ל-Vellora.',
  'Nobody has seen it yet.': 'עוד אף אחד לא צפה בו.',
  'Nothing went out in these days.': 'שום דבר לא התפרסם בימים האלה.',
  'Stories have no Engagement rate.': 'לסטורי אין שיעור מעורבות.',
  'Followers are counted for a whole Channel, not for one Pipeline.':
    'עוקבים נספרים לכל הערוץ, ולא למסלול תוכן אחד.',
  'No Channel is connected that counts followers.': 'לא מחובר אף ערוץ שסופר עוקבים.',
  'The other platforms do not tell how long people watch.': 'שאר הרשתות לא מוסרות כמה זמן אנשים צופים.',

  // The parts of the screen
  Stats: 'נתונים',
  'Post table': 'טבלת הפוסטים',
  'Best times': 'השעות הטובות',
  'By Pipeline': 'לפי מסלול תוכן',
}

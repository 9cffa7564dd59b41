import type { WordTable } from '@vellora/records/core/words.ts'

/** The Calendar, and moving Posts on it. */
export const HEBREW_CALENDAR: WordTable = {
  // Moving a Post
  'Only an Editor or a Manager of the Page can move its Posts.':
    'רק עורך או מנהל של העמוד יכול להזיז פוסטים.',
  'Published, failed and expired Posts stay where they are.': 'פוסטים שפורסמו, שנכשלו או שפגו נשארים במקומם.',
  "The times are a Post's time and a time for each of its Channels.":
    'צריך זמן לפוסט וזמן לכל אחד מהערוצים שלו.',
  'Channel {value} has no id, or its time is not a time or null.':
    'לערוץ {value} אין מזהה, או שהזמן שלו אינו זמן תקין או null.',
  "The Post's time is not a time (an ISO 8601 time in UTC) or null.":
    'הזמן של הפוסט אינו זמן תקין (ISO 8601 ב-UTC) או null.',
  'Say which time to move the Post to, or which times to put back.':
    'ציינו לאיזה זמן להעביר את הפוסט, או אילו זמנים להחזיר.',
  'The time to move the Post to is not a time (an ISO 8601 time in UTC).':
    'הזמן שאליו מעבירים את הפוסט אינו זמן תקין (ISO 8601 ב-UTC).',
  'The platform to move is not one Vellora posts to.': 'Vellora לא מפרסמת ברשת הזאת.',
  'This Post has gone out already, so it stays where it is.': 'הפוסט הזה כבר פורסם, ולכן הוא נשאר במקומו.',
  'This Post could not go out, so it stays where it is.': 'הפוסט הזה לא הצליח להתפרסם, ולכן הוא נשאר במקומו.',
  "This Post's time ran out, so it stays where it is.": 'הזמן של הפוסט הזה עבר, ולכן הוא נשאר במקומו.',
  "Posts can't move into the past.": 'אי אפשר להעביר פוסטים לעבר.',

  // A Post's states
  "The answer is not the Calendar's Pages, Pipelines, Posts and Slots.":
    'בתשובה חסרים העמודים, מסלולי התוכן, הפוסטים והמשבצות של לוח השנה.',
  Unclaimed: 'פנוי',
  Creating: 'בהכנה',
  'Waiting for AI usage': 'מחכה למכסת ה-AI',
  'Waiting for tool credits': 'מחכה לקרדיטים של כלי',
  'Waiting for tool sign-in': 'מחכה להתחברות לכלי',
  'Waiting for cost approval': 'מחכה לאישור עלות',
  "Waiting for Grok's plates": 'מחכה לתמונות של Grok',
  'Needs approval': 'מחכה לאישור',
  'Changes requested': 'התבקשו שינויים',
  Scheduled: 'מתוזמן',
  Publishing: 'מתפרסם',
  Failed: 'נכשל',
  Waiting: 'מחכים',
}

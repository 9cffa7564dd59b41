import type { WordTable } from '@vellora/records/core/words.ts'

/** The Calendar, and moving Posts on it. */
export const HEBREW_CALENDAR: WordTable = {
  'Skip to the Posts. The arrow keys go from day to day.': 'דילוג אל הפוסטים. מקשי החצים עוברים מיום ליום.',
  'read the Calendar': 'לקרוא את לוח השנה',
  'Vellora may not read the Calendar': 'ל-Vellora אין הרשאה לקרוא את לוח השנה',
  'move the Post': 'להזיז את הפוסט',
  'Only an Editor or a Manager of the Page can move its Posts':
    'רק עורך או מנהל של העמוד יכולים להזיז את הפוסטים שלו',
  'The online service moved the Post but sent something that is not the times it had: {problem}':
    'השירות המקוון הזיז את הפוסט, אבל שלח משהו שאינו הזמנים הקודמים שלו: {problem}',
  'That is not a window of the Calendar.': 'זה לא טווח זמן של לוח השנה.',
  Week: 'שבוע',
  Month: 'חודש',
  Day: 'יום',
  'Previous week': 'השבוע הקודם',
  'Next week': 'השבוע הבא',
  'Previous day': 'היום הקודם',
  'Next day': 'היום הבא',
  'By Page': 'לפי עמוד',
  'By platform': 'לפי רשת',
  'Group Day by': 'קיבוץ היום לפי',
  View: 'תצוגה',
  'No Channel': 'ללא ערוץ',
  States: 'מצבים',
  'Nothing to choose yet.': 'עדיין אין מה לבחור.',
  Clear: 'ניקוי',
  Show: 'הצגה',
  Feed: 'פיד',
  Stories: 'סטוריז',
  "Grouped by platform, a Post with three Channels shows three times. Dragging one moves only that Channel's time.":
    'בקיבוץ לפי רשת, פוסט עם שלושה ערוצים מופיע שלוש פעמים. גרירה של אחד מהם מזיזה רק את הזמן של אותו ערוץ.',
  'Making: {line}': 'ביצירה: {line}',
  'Open {weekday} {date} {month}': 'פתיחת {weekday}, {date} ב{month}',
  'Open {name}{state}, {time}, {kind}': 'פתיחת ״{name}״{state}, {time}, {kind}',
  '+{count} more': 'עוד {count}',
  '{count} open Slots': { one: 'משבצת פנויה אחת', other: '{count} משבצות פנויות' },
  'Hours of the day': 'שעות היום',
  'Open Slot · {title}': 'משבצת פנויה · {title}',
  'Expires at the next Story Slot, {time}': 'יפוג במשבצת הסטורי הבאה, {time}',
  'Let go unless approved': 'ישוחרר אם לא יאושר',
  'Also as a Story': 'גם כסטורי',
  'Vellora could not move the Post: {problem}': 'Vellora לא הצליחה להזיז את הפוסט: {problem}',
  'A Post stays on its own Page. Drag it up or down to change its time.':
    'פוסט נשאר בעמוד שלו. אפשר לגרור אותו למעלה או למטה כדי לשנות את השעה.',
  'A Post stays on its own Channels. Drag it up or down to change its time.':
    'פוסט נשאר בערוצים שלו. אפשר לגרור אותו למעלה או למטה כדי לשנות את השעה.',
  '{platformName} now publishes at {when}. Its other Channels keep their times.':
    'זמן הפרסום ב-{platformName} הוא עכשיו {when}. שאר הערוצים שומרים על הזמנים שלהם.',
  ' It goes out on {others}.': ' הוא יוצא אל {others}.',
  ' It stays approved.': ' הוא נשאר מאושר.',
  ' Another Post of the Pipeline has that time, too.': ' גם פוסט אחר של מסלול התוכן מתפרסם אז.',
  'Moved "{title}" to {when}, where it fills the open Slot.{more}':
    'הפוסט ״{title}״ הועבר ל{when}, וממלא שם את המשבצת הפנויה.{more}',
  'Moved "{title}" to {when}. The Pipeline\'s Slots don\'t change.{more}':
    'הפוסט ״{title}״ הועבר ל{when}. המשבצות של מסלול התוכן לא משתנות.{more}',
  'The Calendar did not open': 'לוח השנה לא נפתח',
  'These are the Posts as they were last seen.': 'אלה הפוסטים כפי שנראו לאחרונה.',
  'You can open Posts here. Only an Editor or a Manager can move them.':
    'אפשר לפתוח כאן פוסטים. רק עורך או מנהל יכולים להזיז אותם.',

  // Moving a Post
  'Only an Editor or a Manager of the Page can move its Posts.':
    'רק עורך או מנהל של העמוד יכול להזיז פוסטים.',
  'Published, failed and expired Posts stay where they are.': 'פוסטים שפורסמו, שנכשלו או שפגו נשארים במקומם.',
  "The times are a Post's time and a time for each of its Channels.":
    'צריך זמן לפוסט וזמן לכל אחד מהערוצים שלו.',
  'Channel {number} has no id, or its time is not a time or null.':
    'לערוץ {number} אין מזהה, או שהזמן שלו אינו זמן תקין או null.',
  "The Post's time is not a time (an ISO 8601 time in UTC) or null.":
    'הזמן של הפוסט אינו זמן תקין (ISO 8601 ב-UTC) או null.',
  'Say which time to move the Post to, or which times to put back.':
    'ציינו לאיזה זמן להעביר את הפוסט, או אילו זמנים להחזיר.',
  'The time to move the Post to is not a time (an ISO 8601 time in UTC).':
    'הזמן שאליו מעבירים את הפוסט אינו זמן תקין (ISO 8601 ב-UTC).',
  'The platform to move is not one Vellora posts to.': 'Vellora לא מפרסמת ברשת הזאת.',
  'This Post has gone out already, so it stays where it is.': 'הפוסט הזה כבר פורסם, ולכן הוא נשאר במקומו.',
  'This Post could not go out, so it stays where it is.': 'הפוסט הזה לא הצליח להתפרסם, ולכן הוא נשאר במקומו.',
  "A Clip takes its Pipeline's next free Slot once it is approved. After that it can be moved.":
    'קליפ מקבל את המשבצת הפנויה הבאה של מסלול התוכן שלו כשהוא מאושר. אחרי זה אפשר להזיז אותו.',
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
  Waiting: 'מחכה',
  '{name} · {pictures}': '{pictures} תמונות',
}

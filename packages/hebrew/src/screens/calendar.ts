/*
 * Hebrew for the Calendar screen, keyed by the English text: view and grouping controls, Slot and
 * Post labels, and what is said when a Post is moved or may not be. Plain strings cover most
 * entries, and the count of open Slots has separate forms for one and for more. Several entries
 * are pieces that other sentences take in, so their spacing and grammar matter as much as their
 * words.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * The key is the whole English text, punctuation included: the rule about who can move Posts has
 * no full stop here, while HEBREW_CALENDAR holds it with one as a separate entry. ' It stays
 * approved.' keeps its leading space in Hebrew because the "Moved" sentence puts {value} right
 * after its full stop. For open Slots, a count of 1 takes the form that has no digit, and 4 fills
 * {count} in the other form.
 */
export const CALENDAR_SCREEN_WORDS: WordTable = {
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
  'Open {weekday} {date} {month}': 'פתיחת {weekday} {date} {month}',
  'Open {name}{value}, {time}, {postKindName}': 'פתיחת {name}{value}, {time}, {postKindName}',
  '+{count} more': 'עוד {count}',
  '{count} open Slots': { one: 'משבצת פנויה אחת', other: '{count} משבצות פנויות' },
  'Hours of the day': 'שעות היום',
  'Open Slot · {title}': 'משבצת פנויה · {title}',
  'Expires at the next Story Slot, {time}': 'יפוג במשבצת הסטורי הבאה, {time}',
  'Also as a Story': 'גם כסטורי',
  'Vellora could not move the Post: {value}': 'Vellora לא הצליחה להזיז את הפוסט: {value}',
  'A Post stays on its own Page. Drag it up or down to change its time.':
    'פוסט נשאר בעמוד שלו. אפשר לגרור אותו למעלה או למטה כדי לשנות את השעה.',
  'A Post stays on its own Channels. Drag it up or down to change its time.':
    'פוסט נשאר בערוצים שלו. אפשר לגרור אותו למעלה או למטה כדי לשנות את השעה.',
  '{platformName} now publishes at {when}. Its other Channels keep their times.':
    'זמן הפרסום ב-{platformName} הוא עכשיו {when}. שאר הערוצים שומרים על הזמנים שלהם.',
  ' It stays approved.': ' הוא נשאר מאושר.',
  'Moved "{title}" to {when}. The Pipeline\'s Slots don\'t change.{value}':
    'הפוסט ״{title}״ הועבר ל{when}. המשבצות של מסלול התוכן לא משתנות.{value}',
  'You can open Posts here. Only an Editor or a Manager can move them.':
    'אפשר לפתוח כאן פוסטים. רק עורך או מנהל יכולים להזיז אותם.',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** The Computers of a Page and of a person. */
export const HEBREW_COMPUTERS: WordTable = {
  // On Members
  'Their computer': 'המחשב שלהם',
  "Viewers don't make Posts.": 'צופים לא יוצרים פוסטים.',
  'No computer is signed in yet.': 'עוד אין מחשב מחובר.',
  'Makes Posts for this Page': 'יוצר פוסטים לעמוד הזה',
  'Make Posts on this computer': 'ליצור פוסטים במחשב הזה',
  On: 'פועל',
  Off: 'כבוי',
  'Tool Accounts': 'חשבונות כלים',
  'Not reported yet': 'עוד לא דווח',
  '{name} · connected': '{name} · מחובר',
  '{name} · signed out': '{name} · לא מחובר',
  '{name} · not installed': '{name} · לא מותקן',
  '{name} · not allowed': '{name} · לא מורשה',
  '{name} · could not be checked': '{name} · הבדיקה לא הצליחה',
  '{name} · out of credits': '{name} · נגמרו הקרדיטים',
  '{name} · sign-in ended': '{name} · ההתחברות פגה',
  'Making is on': 'היצירה פועלת',
  'Making is off': 'היצירה כבויה',
  'The switch did not change': 'המתג לא השתנה',
  'This computer makes Posts for {pageName}.': 'המחשב הזה יוצר פוסטים בשביל ״\u2068{pageName}\u2069״.',
  'This computer makes no new Posts for {pageName}.':
    'המחשב הזה לא יוצר פוסטים חדשים בשביל ״\u2068{pageName}\u2069״.',

  // When a Computer was last online
  'Online now': 'מחובר עכשיו',
  'Online {minutes} min ago': 'היה מחובר לפני {minutes} דק׳',
  'Online {hours} h ago': 'היה מחובר לפני {hours} שע׳',
  'Online yesterday': 'היה מחובר אתמול',
  'Online {days} days ago': {
    by: 'days',
    when: { 2: 'היה מחובר לפני יומיים' },
    other: 'היה מחובר לפני {days} ימים',
  },
  'Online {memberDate}': 'היה מחובר ב{memberDate}',

  // Answers of the online service that do not read
  "The online service's answer does not list the Page's Computers.":
    'התשובה של השירות המקוון לא מפרטת את המחשבים של העמוד.',
  "Computer {number} in the online service's answer is not a Computer of a Member of the Page.":
    'בתשובה של השירות המקוון, המחשב במקום {number} אינו של מישהו מחברי העמוד.',
  "The online service's answer points at more than one Computer as the person's own.":
    'התשובה של השירות המקוון מסמנת יותר ממחשב אחד בתור המחשב הזה.',
  "The online service's answer is not the list of your computers.":
    'התשובה של השירות המקוון אינה רשימת המחשבים שלכם.',
  '`ai` is not a list of AI Accounts.': '`ai` אינו רשימה של חשבונות AI.',
  '`tools` is not a list of Tool Accounts.': '`tools` אינו רשימה של חשבונות כלים.',
  'AI Account {number}': 'חשבון AI {number}',
  'Tool Account {number}': 'חשבון כלי {number}',
  '{where} is not {known}.': '{where} אינו {known}.',
  '{where} is not one of {known}.': '{where} אינו אחד מאלה: {known}.',
  '{where} names {account} twice.': '{where} חוזר על {account}.',
  '{where} names {tool} twice.': '{where} חוזר על {tool}.',
  '{where} ({account}) has a state Vellora does not know.': '{where} ({account}) במצב ש-Vellora לא מכירה.',
  '{where} ({tool}) has a state Vellora does not know.': '{where} ({tool}) במצב ש-Vellora לא מכירה.',
  '{where} ({account}) does not say whether it is the default.':
    '{where} ({account}) לא אומר אם הוא ברירת המחדל.',
  '{where} ({account}) has no Model that can be given to its CLI.':
    'ל{where} ({account}) אין מודל שאפשר למסור לתוכנה שלו.',
  '{where} ({account}) has no effort that can be given to its CLI.':
    'ל{where} ({account}) אין רמת מאמץ שאפשר למסור לתוכנה שלו.',
  '{where} ({account}) is not allowed and gives no reason.': '{where} ({account}) לא מורשה, ולא כתוב למה.',
  'The AI Accounts do not point at exactly one default.': 'בחשבונות ה-AI לא מסומנת בדיוק ברירת מחדל אחת.',

  // What a Computer reports
  "read the Page's Computers": 'לקרוא את המחשבים של העמוד',
  "change whether this computer makes the Page's Posts": 'לשנות אם המחשב הזה יוצר את הפוסטים של העמוד',
  'tell the online service this computer is online': 'להודיע לשירות המקוון שהמחשב הזה מחובר',
  'Only a Member of the Page can see its Computers': 'רק חברי העמוד יכולים לראות את המחשבים שלו',
  'Only an Editor or a Manager of the Page makes Posts': 'רק עורך או מנהל של העמוד יוצרים פוסטים',
  'This computer is not allowed to report': 'למחשב הזה אין הרשאה לדווח',
  "The online service sent the Page's Computers in a way this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.":
    'השירות המקוון שלח את המחשבים של העמוד בצורה שהגרסה הזאת של Vellora לא יכולה לקרוא. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
}

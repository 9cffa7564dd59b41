import type { WordTable } from '@vellora/records/core/words.ts'

/** Why a Build made nothing, and what to do about it. */
export const HEBREW_BUILD_WAIT: WordTable = {
  'Nothing was posted or paid for. Tell the agent what to change, and it builds again.':
    'שום דבר לא פורסם ולא שולם. ספרו לסוכן מה לשנות, והוא יבנה שוב.',
  'Nothing was made or paid for yet.': 'עוד לא הוכן ולא שולם דבר.',
  'This Pipeline has no Music folder, so there was no music to put under the Post.':
    'למסלול התוכן הזה אין תיקיית מוזיקה, ולכן לא הייתה מוזיקה לשים ברקע הפוסט.',
  'The Music folder has no songs to put under the Post.': 'בתיקיית המוזיקה אין שירים לשים ברקע הפוסט.',
  "Nothing was posted or paid for. Add a few songs (mp3 or wav files) to your Library's Music folder and link it to this Pipeline, then try again.":
    'שום דבר לא פורסם ולא שולם. הוסיפו כמה שירים (קובצי mp3 או wav) לתיקיית המוזיקה בספרייה, קשרו אותה למסלול התוכן הזה ונסו שוב.',
  'The Posts are made from your own files, and some of those are not linked to this Pipeline yet.':
    'הפוסטים מוכנים מהקבצים שלכם, וחלקם עוד לא מקושרים למסלול התוכן הזה.',
  'Nothing was posted or paid for. Link them on the Ideas and assets tab, then try again.':
    'שום דבר לא פורסם ולא שולם. קשרו אותם בלשונית ”רעיונות וקבצים“ ונסו שוב.',
  'Link files': 'קישור קבצים',
  "Vellora couldn't use {tool}, because its sign-in has ended.":
    'Vellora לא יכלה להשתמש ב-{tool}, כי ההתחברות אליו הסתיימה.',
  'Nothing was posted or paid for. Sign in again, then try again.':
    'שום דבר לא פורסם ולא שולם. התחברו מחדש ונסו שוב.',
  'Sign in to {tool} again': 'התחברות מחדש אל {tool}',
  'Something got in the way for a moment, such as the connection or a busy service.':
    'משהו הפריע לרגע, למשל החיבור או שירות עמוס.',
  'Nothing was posted or paid for. It usually works the next time.':
    'שום דבר לא פורסם ולא שולם. בדרך כלל זה מצליח בפעם הבאה.',
  "Something in how this Post is made didn't work, so no draft came out.":
    'משהו בדרך ההכנה של הפוסט לא עבד, ולכן לא יצאה טיוטה.',
  'The look failed the draft on {point}.': 'הבדיקה פסלה את הטיוטה בסעיף {point}.',
}

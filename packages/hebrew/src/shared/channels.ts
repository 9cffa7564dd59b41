import type { WordTable } from '@vellora/records/core/words.ts'

/** Channels, their logins and the X posts of a month. */
export const HEBREW_CHANNELS: WordTable = {
  // Logins
  'Publish now is for a Post that skipped a Channel because its login ended.':
    'אפשר לפרסם עכשיו רק פוסט שדילג על ערוץ כי ההתחברות לערוץ פגה.',
  'No Channel of this Post is waiting for its login any more.': 'אף ערוץ של הפוסט הזה כבר לא מחכה להתחברות.',
  'Connect the Channel again first.': 'קודם חברו את הערוץ מחדש.',
  'Connect {platformsNamed} again first. A Manager does that on Connections, and then Publish now posts it.':
    'קודם צריך לחבר מחדש את {platformsNamed}. מנהל עושה את זה במסך החיבורים, ואחר כך אפשר לפרסם שם.',

  // Answers of the online service that do not read
  "The online service's answer is not the Page's Channels.": 'התשובה של השירות המקוון אינה הערוצים של העמוד.',
  "The online service's answer does not name the Page's Managers.":
    'בתשובה של השירות המקוון חסרים מנהלי העמוד.',
  "The online service's answer does not say how many X posts the Page has used this month.":
    'בתשובה של השירות המקוון לא כתוב כמה פוסטים העמוד כבר פרסם החודש ב-X.',

  // The X posts of a month
  '{who} used all its X posts this month. X Posts wait{value}. The other Channels keep posting.':
    '{who} ניצל את כל הפוסטים ל-X של החודש. פוסטים ל-X מחכים{value}. שאר הערוצים ממשיכים לפרסם.',
  'This Page': 'העמוד הזה',
  ' for the 1st': ' ל-1 בחודש',
  ' for {until}': ' עד {until}',
  'This Post waited more than 30 days for X posts, so it was not sent to X.':
    'הפוסט הזה חיכה יותר מ-30 יום לפוסטים של X, ולכן לא נשלח ל-X.',
}

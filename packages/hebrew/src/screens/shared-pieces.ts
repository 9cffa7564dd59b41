/*
 * Hebrew for pieces that more than one screen can need, keyed by the English text: Post previews
 * and downloads, how long ago a Computer was online, and reading or saving covers, logos and
 * photos. Most entries are plain strings with slots in braces, and one picks its wording by a
 * number.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * In 'Online {days} days ago', by names the slot that decides: 2 takes the Hebrew dual, which has
 * no digit, and 5 fills {days} in the other form. One day has its own entry, 'Online yesterday'.
 * Minutes and hours use abbreviations that read the same for any number, so plain strings do. The
 * lowercase entries such as 'save your photo' are infinitives without a full stop, to be set
 * inside a longer sentence. Logo is masculine in Hebrew and photo is feminine, so their
 * near-identical messages need separate wording.
 */
export const SHARED_PIECE_WORDS: WordTable = {
  // Post thumbnails and downloads
  'Not made yet': 'עוד לא נוצר',
  'Being made': 'ביצירה',
  'Expired Story': 'סטורי שפג תוקפו',
  'Open {name} full screen': 'פתיחת {name} במסך מלא',
  'Play the preview': 'הפעלת התצוגה המקדימה',
  'Pause the preview': 'השהיית התצוגה המקדימה',
  'The Post was not saved': 'הפוסט לא נשמר',
  'Download finished': 'ההורדה הסתיימה',
  '{count} pictures saved to {folder}': '{count} תמונות נשמרו בתיקייה {folder}',
  'Saved to {folder}: {file}': 'נשמר בתיקייה {folder}: {file}',

  // When a Computer was last online
  'Online now': 'מחובר עכשיו',
  'Online {value} min ago': 'היה מחובר לפני {value} דק׳',
  'Online {value} h ago': 'היה מחובר לפני {value} שע׳',
  'Online yesterday': 'היה מחובר אתמול',
  'Online {days} days ago': {
    by: 'days',
    when: { 2: 'היה מחובר לפני יומיים' },
    other: 'היה מחובר לפני {days} ימים',
  },
  'Online {memberDate}': 'היה מחובר ב{memberDate}',

  // Reading and storing covers, logos and photos
  "read the Post's cover": 'לקרוא את תמונת השער של הפוסט',
  "read a Page's logo": 'לקרוא לוגו של עמוד',
  "read the Page's logo": 'לקרוא את הלוגו של העמוד',
  "save the Page's logo": 'לשמור את הלוגו של העמוד',
  "remove the Page's logo": 'להסיר את הלוגו של העמוד',
  "show a person's photo": 'להציג תמונת פרופיל',
  'save your photo': 'לשמור את התמונה שלכם',
  'remove your photo': 'להסיר את התמונה שלכם',
  'Only a Member of the Page can see its Posts': 'רק חברי העמוד יכולים לראות את הפוסטים שלו',
  'Only a Manager of the Page can change its logo': 'רק מנהלי העמוד יכולים לשנות את הלוגו שלו',
  'This account cannot change its photo': 'החשבון הזה לא יכול לשנות את התמונה שלו',
  'That logo is not there any more.': 'הלוגו הזה כבר לא קיים.',
  'That photo is not there any more.': 'התמונה הזאת כבר לא קיימת.',
  'That picture is not there any more. Look at the Post again.':
    'התמונה הזאת כבר לא קיימת. פתחו שוב את הפוסט.',
  "That is not a person of Vellora's.": 'זה לא משתמש של Vellora.',
  'That is not a Version of the Post.': 'זאת לא גרסה של הפוסט.',
  "That is not a frame of the Post's video.": 'זה לא פריים מהסרטון של הפוסט.',
  'The online service sent something that is not a picture.': 'השירות המקוון שלח משהו שאינו תמונה.',
  "The online service sent something that is not a Page's logo.":
    'השירות המקוון שלח משהו שאינו לוגו של עמוד.',
  "The online service sent something that is not a person's photo.":
    'השירות המקוון שלח משהו שאינו תמונת פרופיל.',
  'The online service saved the logo but did not say which it is. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון שמר את הלוגו אבל לא אמר איזה הוא. עדכנו את Vellora; אם היא מעודכנת, התקלה בשירות המקוון.',
  'The online service saved the photo but did not say which it is. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון שמר את התמונה אבל לא אמר איזו היא. עדכנו את Vellora; אם היא מעודכנת, התקלה בשירות המקוון.',
}

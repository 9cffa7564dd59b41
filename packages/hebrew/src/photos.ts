import type { WordTable } from '@vellora/records/core/words.ts'

/** Photos of people, logos of Pages and covers of Posts. */
export const HEBREW_PHOTOS: WordTable = {
  // Choosing one
  'A photo has to be a PNG, JPG or WebP picture. Pick one of those, or save the picture as one of them first.':
    'תמונת פרופיל צריכה להיות קובץ PNG, JPG או WebP. בחרו קובץ כזה, או שמרו קודם את התמונה באחד מהם.',
  'A logo has to be a PNG, JPG or SVG picture. Pick one of those, or save the picture as one of them first.':
    'לוגו צריך להיות קובץ PNG, JPG או SVG. בחרו קובץ כזה, או שמרו קודם את התמונה באחד מהם.',
  'That file is empty. Pick the picture again.': 'הקובץ ריק. בחרו את התמונה שוב.',
  'That file is {size}, and a photo can be at most {most}. Pick a smaller file, or save the picture again at a smaller size.':
    'גודל הקובץ {size}, ותמונת פרופיל יכולה להגיע ל-{most} לכל היותר. בחרו קובץ קטן יותר, או שמרו את התמונה שוב בגודל קטן יותר.',
  'That file is {size}, and a logo can be at most {most}. Pick a smaller file, or save the picture again at a smaller size.':
    'גודל הקובץ {size}, ולוגו יכול להגיע ל-{most} לכל היותר. בחרו קובץ קטן יותר, או שמרו את התמונה שוב בגודל קטן יותר.',
  'That picture is {width} by {height} pixels. A photo needs at least {least} by {least} to stay sharp. Pick a bigger picture.':
    'גודל התמונה {width} על {height} פיקסלים. כדי שתמונת פרופיל תהיה חדה צריך לפחות {least} על {least}. בחרו תמונה גדולה יותר.',
  'That picture is {width} by {height} pixels. A logo needs at least {least} by {least} to stay sharp. Pick a bigger picture.':
    'גודל התמונה {width} על {height} פיקסלים. כדי שלוגו יהיה חד צריך לפחות {least} על {least}. בחרו תמונה גדולה יותר.',
  'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {most} pixels on a side.':
    'גודל התמונה {width} על {height} פיקסלים, יותר ממה ש-Vellora יכולה לפתוח. שמרו אותה שוב עם {most} פיקסלים לכל היותר בכל צד.',
  'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {most} pixels on a side, or as an SVG.':
    'גודל התמונה {width} על {height} פיקסלים, יותר ממה ש-Vellora יכולה לפתוח. שמרו אותה שוב עם {most} פיקסלים לכל היותר בכל צד, או כקובץ SVG.',
  'Vellora could not make a square of that picture. Pick it again.':
    'Vellora לא הצליחה לחתוך את התמונה לריבוע. בחרו אותה שוב.',
  'A logo has to be square. Pick the picture again: Vellora crops it to a square from the middle.':
    'לוגו צריך להיות ריבועי. בחרו את התמונה שוב: Vellora חותכת ממנה ריבוע מהאמצע.',
  'Vellora could not open that picture. Pick another file, or save the picture again as a PNG.':
    'Vellora לא הצליחה לפתוח את התמונה. בחרו קובץ אחר, או שמרו את התמונה שוב כקובץ PNG.',

  // Reading and storing them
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

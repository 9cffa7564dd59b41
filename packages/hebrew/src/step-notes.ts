import type { WordTable } from '@vellora/records/core/words.ts'

/** What a step says of its work while a Post is made. The making process sends these lines in English. */
export const HEBREW_STEP_NOTES: WordTable = {
  '{name} is busy, trying again': '{name} עמוס, ננסה שוב',
  '{toolName} said about {duration}': 'לפי {toolName}, בערך {duration}',
  'Opening the product': 'פתיחת המוצר',
  'Writing the brief again': 'כתיבת התקציר מחדש',
  "Writing the brief again from the product's page": 'כתיבת התקציר מחדש לפי דף המוצר',
  'Planning what to press': 'תכנון הלחיצות',
  'Planning what to press again': 'תכנון מחדש של הלחיצות',
  'Planning "{heading}" again': 'תכנון מחדש של ״{heading}״',
  'Capturing "{heading}" ({place} of {count})': 'צילום המסכים של ״{heading}״ ({place} מתוך {count})',
  'klein is painting shot {shot}': 'klein מצייר את שוט {shot}',
  'Chatterbox is getting ready to speak': 'Chatterbox מתכונן לדבר',
  'Chatterbox has spoken part {done} of {of}': 'Chatterbox הקריא חלק {done} מתוך {of}',
  "Chatterbox's voice is being checked against the script": 'השוואת הקול של Chatterbox לתסריט',
  "Chatterbox's voice is being set to a calm pace": 'התאמת הקול של Chatterbox לקצב רגוע',
  'Getting the speech model the transcriber hears with (about 640 MB, once only)':
    'הורדת מודל הדיבור של המתמלל (בערך 640 MB, פעם אחת בלבד)',
  'Getting {what} ready': 'הכנה ראשונה: {what}',
  'Getting {what} ready ({size})': 'הכנה ראשונה: {what} ({size})',
  'Getting {what} ready ({size}): {percent}%': 'הכנה ראשונה: {what} ({size}), {percent}%',
  'the 3D models': 'מודלים תלת-ממדיים',
  'the 3D pictures': 'תמונות תלת-ממד',
  'background removal': 'הסרת הרקע',
  'the face finder': 'זיהוי הפנים',
  "Getting Vellora's footage seer ready ({percent}%)": 'הכנת מזהה הצילומים של Vellora ({percent}%)',
  "Getting Vellora's speech hearer ready ({percent}%)": 'הכנת מזהה הדיבור של Vellora ({percent}%)',
  "Getting Vellora's song hearer ready ({percent}%)": 'הכנת מזהה השירים של Vellora ({percent}%)',

  "Going through the film's page before it is drawn.": 'מעבר על דף הסרט לפני הציור.',
  "Going through the film's page again.": 'מעבר נוסף על דף הסרט.',
  "Fixing the film's page.": 'תיקון דף הסרט.',
  "The AI is looking at the film's frames.": 'ה-AI מסתכל על הפריימים של הסרט.',
  'Drawing the film. This takes a while.': 'ציור הסרט. זה לוקח זמן.',
  'Drawing the captions and the 3D pictures': 'ציור הכתוביות ותמונות התלת-ממד',
  'Putting the frames into a video': 'חיבור הפריימים לסרטון',
  "The Pipeline's Add music switch is off, so the pictures were not made into a Reel.":
    'הוספת המוזיקה כבויה במסלול התוכן, ולכן לא נוצר ריל מהתמונות.',
  'The Pipeline has no Music Folder with tracks linked, so there is no music to put under the pictures. Link a Library Folder named Music that holds a few tracks (mp3, wav or m4a files).':
    'למסלול התוכן לא מקושרת תיקיית מוזיקה עם רצועות, ולכן אין מוזיקה לתמונות. קשרו אליו תיקייה בספרייה בשם ״מוזיקה״ עם כמה רצועות (קובצי mp3, ‏wav או m4a).',
  "The Pipeline's Music Folder has no audio file to use (mp3, wav, m4a, aac, ogg, opus and flac files count).":
    'בתיקיית המוזיקה של מסלול התוכן אין קובץ קול מתאים (mp3, ‏wav, ‏m4a, ‏aac, ‏ogg, ‏opus או flac).',
  "{name} of the Pipeline's Music Folder is not on this computer: the Library cache does not hold it.":
    'הרצועה \u2068{name}\u2069 מתיקיית המוזיקה של מסלול התוכן לא נמצאת במחשב הזה.',
  'Making the Reel of the pictures': 'יצירת הריל מהתמונות',
  'Making the footage the size of the picture': 'התאמת הצילומים לגודל התמונה',
  'Making the video smaller': 'הקטנת הסרטון',
  'Making slow motion the free way': 'יצירת הילוך איטי בדרך החינמית',
  'Making slow motion the free way, about {duration}': 'יצירת הילוך איטי בדרך החינמית, בערך {duration}',
  "Framing your Clip upright: its picture is made again, with the words and the Creator's name burned in, and that takes a few minutes.":
    'מתאים את הקליפ לתצוגה אנכית: התמונה נוצרת מחדש, עם המילים ושם היוצר עליה, וזה לוקח כמה דקות.',

  'Finding your face in the clip, so the words and pictures stay clear of it.':
    'מחפשים את הפנים שלכם בקליפ, כדי שהמילים והתמונות לא יכסו אותן.',
  "Looking for the Creator's camera in a few frames of the Clip.":
    'מחפשים את המצלמה של היוצר בכמה פריימים מהקליפ.',

  'Making the music bed': 'יצירת מוזיקת הרקע',
  'Taking the video in': 'קליטת הסרטון',
  'Mixing the voice and the music': 'מיקס של הקול והמוזיקה',
  'Mixing the voice and the music, and burning in the words': 'מיקס של הקול והמוזיקה, והוספת המילים לתמונה',
  'Putting the music under the picture': 'הוספת המוזיקה לתמונה',
  "Setting the voice's loudness": 'כיוון עוצמת הקול',

  'Check {check} of 5: {what}': 'בדיקה {check} מתוך 5: {what}',
  'hearing the video again': 'האזנה חוזרת לסרטון',
  'listening to the words the transcript is missing': 'האזנה למילים שחסרות בתמליל',
  'looking for black frames': 'חיפוש פריימים שחורים',
  'making sheets of frames': 'הכנת גיליונות של פריימים',
  'making the pictures smaller for the agent': 'הקטנת התמונות עבור הסוכן',
  'measuring the loudness': 'מדידת העוצמה',
  'the agent is looking at the pictures': 'הסוכן מסתכל על התמונות',
  'the agent is looking at the video': 'הסוכן מסתכל על הסרטון',
  'the pictures and their files': 'התמונות והקבצים שלהן',
  'the plan and the pictures it names': 'התוכנית והתמונות שבה',
  "the Pipeline's rules": 'הכללים של מסלול התוכן',
  'the video': 'הסרטון',
  "the video's size, frame rate and length": 'הגודל, קצב הפריימים והאורך של הסרטון',
  'the words on the pictures': 'המילים על התמונות',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** Uploaded videos, Clips, lyrics, and the video of a Story. */
export const HEBREW_FOOTAGE: WordTable = {
  // A finished video that somebody uploads
  'Vellora takes a finished video as an MP4, MOV, M4V file. Export yours as an MP4 and choose it again.':
    'Vellora מקבלת סרטון מוכן כקובץ MP4,‏ MOV או M4V. ייצאו את הסרטון כקובץ MP4 ובחרו אותו שוב.',
  File: 'קובץ',
  Length: 'אורך',
  Picture: 'תמונה',
  '{picture}, upright': '\u2066{picture}\u2069, לאורך',
  Size: 'גודל',
  Sound: 'קול',
  'Vellora converted it so every platform plays it.': 'Vellora המירה אותו כדי שיתנגן בכל הרשתות.',
  'It was wide, so Vellora put it over a blurred copy of itself.':
    'הוא היה לרוחב, ולכן Vellora שמה מאחוריו עותק מטושטש שלו.',
  'It was square, so Vellora put it over a blurred copy of itself.':
    'הוא היה ריבועי, ולכן Vellora שמה מאחוריו עותק מטושטש שלו.',
  'It was tall but wider than 9:16, so Vellora put it over a blurred copy of itself.':
    'הוא היה לאורך אבל רחב מ-9:16, ולכן Vellora שמה מאחוריו עותק מטושטש שלו.',
  'It was taller than 9:16, so Vellora cropped a little from its top and bottom.':
    'הוא היה גבוה מ-9:16, ולכן Vellora חתכה קצת מלמעלה ומלמטה.',
  "This Pipeline's Recipe already has {steps} named {list}, which the steps for an uploaded video use for their own, so a video cannot be uploaded for this Post. Rename {which} in the Recipe, or make the Post from its steps.":
    {
      by: 'steps',
      when: {
        שלב: 'במתכון של מסלול התוכן הזה כבר יש שלב בשם {list}. השם הזה שמור להעלאת סרטון, ולכן אי אפשר להעלות סרטון לפוסט הזה. שנו לשלב את השם במתכון, או צרו את הפוסט מהשלבים שלו.',
      },
      other:
        'במתכון של מסלול התוכן הזה כבר יש שלבים בשם {list}. השמות האלה שמורים להעלאת סרטון, ולכן אי אפשר להעלות סרטון לפוסט הזה. שנו לשלבים את השמות במתכון, או צרו את הפוסט מהשלבים שלו.',
    },
  'a step': 'שלב',
  steps: 'שלבים',
  'that step': 'השלב הזה',
  'those steps': 'השלבים האלה',
  'A finished video has no plan or sources for Vellora to check.':
    'לסרטון מוכן אין תוכנית או מקורות ש-Vellora יכולה לבדוק.',
  'The captions in a finished video are yours: Vellora does not hold them to the words. Its loudness is checked with the video.':
    'הכתוביות בסרטון מוכן הן שלכם, ו-Vellora לא משווה אותן למילים. העוצמה נבדקת יחד עם הסרטון.',
  "The Pipeline's rules are held to the words the agent writes, as it writes them. Words you change yourself are yours.":
    'המילים שהסוכן כותב עומדות בכללים של מסלול התוכן כבר כשהוא כותב אותן. מילים שאתם משנים הן שלכם.',
  'A finished video has no brief for the agent to review its frames against.':
    'לסרטון מוכן אין בקשה שהסוכן יכול להשוות אליה.',

  // A note on a video that does not read
  'The note on the video is not an object.': 'הפרטים של הסרטון לא נשמרו כמו שצריך.',
  'The video has no name.': 'לסרטון אין שם.',
  "The video's length is not a number of seconds above 0.": 'אורך הסרטון אינו מספר שניות תקין.',
  "The video's size is not a number of bytes.": 'גודל הסרטון אינו מספר בייטים.',
  "The video's picture size is not a width and a height.": 'לא כתובים הרוחב והגובה של הסרטון.',
  'The note on the video does not say whether it has sound.': 'לא כתוב אם יש בסרטון קול.',
  'The moment of the first cover is not a number of seconds.': 'הרגע של תמונת השער הראשונה אינו מספר שניות.',
  'The note on the video says it was fitted from a shape that is not wide, square, tall or taller than 9:16.':
    'לא ברור מאיזו צורה הסרטון הותאם.',
  'The note on the video says its sound was converted, but not with a yes.':
    'לא ברור אם הקול של הסרטון הומר.',

  // Clips
  'Funny chaos': 'בלגן מצחיק',
  Reaction: 'תגובה',
  Fail: 'פאדיחה',
  Roleplay: 'משחק תפקידים',
  'Nobody approved this Clip within 24 hours, so it was let go.':
    'אף אחד לא אישר את הקליפ הזה תוך 24 שעות, ולכן הוא שוחרר.',
  'A Clip Post waits 24 hours for approval.': 'פוסט של קליפ מחכה לאישור 24 שעות.',
  "Stacked: the Creator's camera on top, from Snipwell's box":
    'זה מעל זה: המצלמה של היוצר למעלה, לפי הסימון של Snipwell',
  "Stacked: the Creator's camera on top, found by Vellora":
    'זה מעל זה: המצלמה של היוצר למעלה, כמו ש-Vellora מצאה אותה',
  'Fitted: no camera found, so the whole video sits over a blurred copy':
    'מותאם: לא נמצאה מצלמה, ולכן כל הסרטון מופיע על רקע עותק מטושטש',
  'A Clip is footage Snipwell cut out of a stream, so there is no plan or sources for Vellora to check.':
    'קליפ הוא קטע שנחתך משידור, ולכן אין תוכנית או מקורות ש-Vellora יכולה לבדוק.',
  'The subtitles are burned in from what was said, so Vellora does not hold them to a script. The loudness of the sound is checked with the video.':
    'הכתוביות נכתבו ממה שנאמר, ולכן Vellora לא משווה אותן לתסריט. עוצמת הקול נבדקת יחד עם הסרטון.',
  'A Clip has no brief for the agent to review its frames against.':
    'לקליפ אין בקשה שהסוכן יכול להשוות אליה.',
  'A link makes this X post cost $0.20 instead of $0.015.':
    'קישור מייקר את הפוסט הזה ב-X: ‏$0.20 במקום $0.015.',

  // Lyrics and performance footage
  'The lyrics have no words.': 'אין מילים בשיר.',
  'The lyrics have no sung line in them.': 'במילות השיר אין אף שורה ששרים.',
  "The lyrics have {count} lines; a song's lyrics have at most 300.":
    'במילות השיר יש {count} שורות. אפשר עד 300.',
  'Line {number} is {length} characters; a lyric line has at most 200.':
    'בשורה {number} יש {length} תווים. אפשר עד 200 בשורה.',
  "The lyrics have {count} words; a song's lyrics have at most 3000.":
    'במילות השיר יש {count} מילים. אפשר עד 3000.',
  "The transcriber heard {matched} of the {countable} words of the lyrics ({percent}%), and the timings need at least {needed}%. These may not be this song's lyrics, or the transcriber's model cannot hear the singing: set a bigger model on this step.":
    'נשמעו רק {matched} מתוך {countable} המילים של השיר ({percent}%), וצריך {needed}% לפחות. אולי אלה לא המילים של השיר הזה, או שהמודל לא מצליח לשמוע את השירה: בחרו לשלב הזה מודל גדול יותר.',
  'The performance footage has no video file to use (mp4, mov, m4v, webm, mkv files count).':
    'בצילומי ההופעה אין קובץ סרטון שאפשר להשתמש בו (mp4,‏ mov,‏ m4v,‏ webm או mkv).',

  // Kinetic Reels and Stories
  "A Kinetic Reel's plan is its beat sheet, which is held to its line and to the music's beat when the Reel is drawn.":
    'בריל קינטי התוכנית היא סדר הפעימות. היא מושווית לשורה ולקצב של המוזיקה כבר כשמציירים את הריל.',
  "The agent does not look at a Kinetic Reel's frames: its words, colours and moves come from Vellora's own design.":
    'הסוכן לא מסתכל על תמונות מריל קינטי: המילים, הצבעים והתנועות באים מהעיצוב של Vellora.',
  'Frame and video': 'התמונה והסרטון',
  'The frame and the video are there, as they were made': 'התמונה והסרטון נמצאים, כמו שנוצרו',
  'The finished Story': 'הסטורי המוכן',
  "Right size, frame rate and length (3 to 60 s), no black frames, a JPEG frame under the platforms' limit":
    'הגודל, הקצב והאורך נכונים (3 עד 60 שנ׳), שום דבר לא שחור, ותמונת JPEG שעומדת במגבלה של הרשתות',
  'Words on the Story': 'המילים על הסטורי',
  "The Pipeline's rules hold for the words on the Story (words to avoid, quote memory)":
    'המילים על הסטורי עומדות בכללים של מסלול התוכן (מילים שנמנעים מהן, ציטוטים שלא חוזרים)',
  'The agent looked at frames of the Story against the brief':
    'הסוכן הסתכל על תמונות מהסטורי והשווה אותן למה שביקשתם',
  'This Recipe has no Checks for pictures.': 'במתכון הזה אין בדיקות לתמונות.',

  // The numbers that an uploaded video is held to
  'The measured numbers are not an object.': 'המספרים שהסרטון נבדק לפיהם אינם אובייקט.',
  'a loudness in LUFS below 0': 'עוצמה ב-LUFS, קטנה מ-0',
  'a number of LU above 0': 'מספר LU גדול מ-0',
  'a true peak in dB': 'שיא ב-dB',

  // Songs that take turns
  "The song's lyrics are too short to make a clip from. Delete this Post and make a new one, and Vellora makes it from another of the Pipeline's songs. To use this song again, put its whole lyrics in its lyrics file in the Library.":
    'מילות השיר קצרות מכדי ליצור מהן קליפ. מחקו את הפוסט הזה וצרו חדש, ו-Vellora תיצור אותו משיר אחר של מסלול התוכן. כדי להשתמש שוב בשיר הזה, שמרו את כל המילים שלו בקובץ המילים בספרייה.',
  "The song's lyrics are too short to make a clip from. Put the whole song's lyrics in its lyrics file in the Library, then delete this Post and make a new one.":
    'מילות השיר קצרות מכדי ליצור מהן קליפ. שמרו את כל מילות השיר בקובץ המילים בספרייה, ואז מחקו את הפוסט הזה וצרו חדש.',
}

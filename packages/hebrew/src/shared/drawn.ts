import type { WordTable } from '@vellora/records/core/words.ts'

/** What is wrong with the settings of the steps that draw a Post, and with what they wrote. */
export const HEBREW_DRAWN: WordTable = {
  // A Reel of pictures
  'needs settings.action "{PICTURE_REEL_ACTION}" to make the Post\'s Reel (it has {value}).':
    'כדי ליצור את הריל של הפוסט צריך settings.action "{PICTURE_REEL_ACTION}" (כתוב {value}).',
  'has the setting "{key}", which the Reel does not have (only {value}).':
    'יש כאן הגדרה ״{key}״, שלא קיימת בריל (רק {value}).',
  'has the input "{name}", which the Reel does not have (only {value}).':
    'יש כאן קלט ״{name}״, שלא קיים בריל (רק {value}).',
  'needs the {name} among its inputs, as one of the paths it reads.':
    'צריך בין הקלטים את {name}, בתור אחד הנתיבים שהשלב קורא.',
  "The Reel's file is not {video}.": 'הקובץ של הריל אינו {video}.',
  "The Reel's length is not between 0 and 90 seconds.": 'האורך של הריל אינו בין 0 ל-90 שניות.',
  "The Reel's size is not a number of bytes the online service takes.":
    'השירות המקוון לא מקבל ריל בגודל הזה.',
  'The Reel does not say how many pictures it is made of.': 'לא כתוב מכמה תמונות נוצר הריל.',
  'The Reel does not name its track.': 'לא כתוב איזו מוזיקה יש בריל.',
  "The Reel's track is an Asset with an id that is no id.": 'המזהה של קובץ המוזיקה בריל אינו תקין.',

  // A Story
  'needs settings.action "{STORY_VIDEO_ACTION}" to make the video Story (it has {value}).':
    'כדי ליצור את הסטורי צריך settings.action "{STORY_VIDEO_ACTION}" (כתוב {value}).',
  'needs seconds, how long the video runs: a number above 0 and up to {STORY_VIDEO_DRAW_CEILING} (a Story must run {min} to {max} s, which the Checks hold it to).':
    'חסר seconds, אורך הסרטון: מספר גדול מ-0, עד {STORY_VIDEO_DRAW_CEILING} (לפי הבדיקות, סטורי נמשך {min} עד {max} שנ׳).',

  // Pictures with words
  'the path of the file the AI step wrote': 'הנתיב של הקובץ ששלב ה-AI כתב',
  'has SAFE missing or not left, right, top and bottom numbers in {where}.':
    'ב{where} חסר SAFE, או שאין בו מספרים ל-left, right, top ו-bottom.',
  'has SAFE in {where} with its left after its right or its top below its bottom.':
    'ב-SAFE שב{where}, ‏left אחרי right או top מתחת ל-bottom.',
  'has {key} {value} in {file}, which must be {what}.': '{key} ב{file} הוא {value}, וצריך {what}.',
  'has MARGIN_L, MARGIN_R and EDGE in {file} that leave no room for a word in W.':
    'MARGIN_L, MARGIN_R ו-EDGE שב{file} לא משאירים ב-W מקום למילה.',
}

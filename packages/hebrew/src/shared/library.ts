import type { WordTable } from '@vellora/records/core/words.ts'

/** The Library: filing, its room, and what Pipelines take from it. */
export const HEBREW_LIBRARY: WordTable = {
  // Dropped files
  'Vellora files only ordinary files, and "{name}" is not one.':
    'אפשר להוסיף לספרייה רק קבצים רגילים, ו״{name}״ אינו קובץ כזה.',
  'The file "{name}" is empty, and the Library holds no empty file.':
    'הקובץ ״{name}״ ריק, ואי אפשר להוסיף לספרייה קובץ ריק.',
  'The file "{name}" is too big to add ({describeFileSize}). Files in the Library can be up to {describeFileSize2}.':
    'הקובץ ״{name}״ גדול מדי ({describeFileSize}). קובץ בספרייה יכול להגיע ל{describeFileSize2} לכל היותר.',
  'The file "{name}" has a name of more than {ASSET_NAME_MAX} characters, which an Asset\'s name may not be. Rename it, then drop it again.':
    'השם של הקובץ ״{name}״ ארוך מדי: שם של קובץ בספרייה יכול להגיע ל{ASSET_NAME_MAX} תווים לכל היותר. שנו את השם וגררו אותו שוב.',
  'The file "{name}" has a character in its name that shows nothing, which an Asset\'s name may not have. Rename it, then drop it again.':
    'בשם של הקובץ ״{name}״ יש תו שלא רואים, ובספרייה אי אפשר. שנו את השם וגררו אותו שוב.',
  'These files come to {size}, and the Library has {left} of storage left. Nothing was filed. Drop fewer files, or delete some first.':
    'הקבצים האלה שוקלים יחד {size}, ובספרייה נשארו {left}. שום קובץ לא נוסף. גררו פחות קבצים, או מחקו קודם כמה מהספרייה.',
  'Vellora could not tell which files were dropped.': 'Vellora לא הצליחה להבין אילו קבצים גררתם.',
  'No file was dropped.': 'לא גררתם אף קובץ.',
  'That was {length} files and folders dropped at once, which is more than Vellora looks through at once. Drop them in parts.':
    'גררתם {length} קבצים ותיקיות בבת אחת, יותר ממה ש-Vellora עוברת עליו בפעם אחת. גררו אותם בחלקים.',
  'The folder "{name}" has no files to file.': 'בתיקייה ״{name}״ אין קבצים להוסיף.',
  'The folder "{name}" is more than {FILING_FOLDER_DEPTH_MAX} folders down, so the files in it were not filed.':
    'התיקייה ״{name}״ נמצאת יותר מ{FILING_FOLDER_DEPTH_MAX} תיקיות פנימה, ולכן הקבצים שבה לא נוספו.',
  'That drop holds more than {count} files, which is more than Vellora looks through at once. Nothing was filed. Drop its folders one at a time.':
    'גררתם יותר מ{count} קבצים, יותר ממה ש-Vellora עוברת עליו בפעם אחת. שום קובץ לא נוסף. גררו כל תיקייה בנפרד.',
  'The folders in that drop hold too much to look through, so nothing was filed. Drop the files you want filed.':
    'בתיקיות שגררתם יש יותר מדי, ולכן שום קובץ לא נוסף. גררו את הקבצים שאתם רוצים להוסיף.',

  // What became of a drop
  'Nothing was filed. {first}': 'שום קובץ לא נוסף. {first}',
  'Upload cancelled. Nothing was added.': 'ההעלאה בוטלה. שום קובץ לא נוסף.',
  'Upload cancelled, but Vellora could not take back the {count} files already added. Press Undo to try again.':
    {
      one: 'ההעלאה בוטלה, אבל Vellora לא הצליחה להסיר קובץ אחד שכבר נוסף. לחצו על ביטול כדי לנסות שוב.',
      two: 'ההעלאה בוטלה, אבל Vellora לא הצליחה להסיר שני קבצים שכבר נוספו. לחצו על ביטול כדי לנסות שוב.',
      other:
        'ההעלאה בוטלה, אבל Vellora לא הצליחה להסיר {count} קבצים שכבר נוספו. לחצו על ביטול כדי לנסות שוב.',
    },
  '{folderName} (new Folder)': '{folderName} (תיקייה חדשה)',
  'The agent filed {value} into {listNames}.': 'הסוכן הכניס {value} ל{listNames}.',
  '{count} Assets': { one: 'קובץ אחד', two: 'שני קבצים', other: '{count} קבצים' },
  '{length} items were not filed. {first}': '{length} פריטים לא נוספו. {first}',

  // The Folders as the agent is told them
  " (the Page's logo, fonts and colours, which every Pipeline uses)":
    ' (הלוגו, הגופנים והצבעים של העמוד, שכל מסלולי התוכן משתמשים בהם)',

  // Answers of the Library that do not read
  "The Library's answer is not a list of Folders and Assets.":
    'התשובה של הספרייה אינה רשימה של תיקיות וקבצים.',
  "Folder {value} in the Library's answer is not one of this Page's Folders.":
    'בתשובה של הספרייה, התיקייה במקום {value} אינה של העמוד הזה.',
  "Asset {value} in the Library's answer is not one of this Page's Assets.":
    'בתשובה של הספרייה, הקובץ במקום {value} אינו של העמוד הזה.',

  // Changing an Asset
  'Pick another Page to copy it to.': 'בחרו עמוד אחר להעתיק אליו.',
  'That Folder is not there any more.': 'התיקייה הזאת כבר לא קיימת.',
  'That is not something Vellora can do with an Asset.': 'Vellora לא יכולה לעשות את זה עם קובץ.',
  'Give the Asset a name.': 'תנו לקובץ שם.',
  "An Asset's name cannot hold a slash or a character that shows nothing.":
    'בשם של קובץ לא יכולים להיות לוכסן או תו שלא רואים.',

  // Room
  'The Library is over its storage: it {describeOverRoom}.':
    'הספרייה עברה את נפח האחסון: היא {describeOverRoom}.',

  // Which Pipelines use what
  "The Library's answer does not list the Pipelines that use it.":
    'התשובה של הספרייה לא מפרטת את מסלולי התוכן שמשתמשים בה.',
  "Pipeline {value} in the Library's answer is not a Pipeline with its links.":
    'בתשובה של הספרייה, מסלול התוכן במקום {value} אינו מסלול עם קישורים.',
  "A link of Pipeline {value} in the Library's answer is neither a Folder nor an Asset.":
    'בתשובה של הספרייה, קישור של מסלול התוכן במקום {value} אינו תיקייה או קובץ.',

  // Songs and footage
  'the song (a track)': 'השיר (קובץ שמע)',
  'the lyrics (a .txt file)': 'מילות השיר (קובץ \u2066.txt\u2069)',
  'the performance footage (a video, or a Folder of them)': 'צילומי ההופעה (סרטון, או תיקייה של סרטונים)',
  'a song (a track)': 'שיר (קובץ שמע)',
  'your videos (a video, or a Folder of them)': 'הסרטונים שלכם (סרטון, או תיקייה של סרטונים)',
  'To make these Posts, the Pipeline must link {missing}.':
    'כדי ליצור את הפוסטים האלה צריך לקשר למסלול התוכן: {missing}.',
  ' and ': ' ו',

  // The Folders that Vellora makes
  Brand: 'מותג',
  Plates: 'תמונות מצוירות',
  Footage: 'צילומים',
  Images: 'תמונות',
  Audio: 'שמע',
  Fonts: 'גופנים',
  Clips: 'קליפים',

  // Folders
  'That Folder is not in the Library any more.': 'התיקייה הזאת כבר לא בספרייה.',
  'The Brand folder stays at the top of the Library and holds no other Folder.':
    'תיקיית המותג נשארת למעלה בספרייה, ואין בה תיקיות אחרות.',
  "A Folder can't go inside itself or a Folder inside it.":
    'תיקייה לא יכולה להיות בתוך עצמה או בתוך תיקייה שנמצאת בה.',
  'A Folder there already has that name.': 'כבר יש שם תיקייה בשם הזה.',
}

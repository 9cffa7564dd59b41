import type { WordTable } from '@vellora/records/core/words.ts'

/** The Library: filing, its room, and what Pipelines take from it. */
export const HEBREW_LIBRARY: WordTable = {
  'Opening the Library…': 'פותחים את הספרייה…',
  'The Library did not open': 'הספרייה לא נפתחה',
  All: 'הכול',
  Folder: 'תיקייה',
  Folders: 'תיקיות',
  'the Library': 'ספרייה',
  'Search {where}': 'חיפוש ב{where}',
  'Sort by': 'מיון לפי',
  'Newest first': 'החדשים קודם',
  'Oldest first': 'הישנים קודם',
  'Largest first': 'הגדולים קודם',
  'Show as': 'תצוגה',
  Grid: 'רשת',
  List: 'רשימה',
  Details: 'פרטים',
  'Kind of file': 'סוג הקובץ',
  Image: 'תמונה',
  Font: 'גופן',
  Document: 'מסמך',
  '{count} files': { one: 'קובץ אחד', other: '{count} קבצים' },
  '{count} Folders': { one: 'תיקייה אחת', other: '{count} תיקיות' },
  '{count} not used': '{count} לא בשימוש',
  'Linked by {count} Pipelines': { one: 'מקושרת למסלול תוכן אחד', other: 'מקושרת ל{count} מסלולי תוכן' },
  '“{name}”': '״\u2068{name}\u2069״',
  'No Asset matches': 'לא נמצא קובץ מתאים',
  'Try other words, or another kind of file.': 'נסו מילים אחרות, או סוג קובץ אחר.',
  'This Folder is empty': 'התיקייה הזאת ריקה',
  'Assets that are moved or pasted here show up in it.': 'קבצים שמעבירים או מדביקים לכאן יופיעו בה.',
  'The Library is empty': 'הספרייה ריקה',
  "Logos, fonts, music, pictures and footage for the Page's Posts live here.":
    'כאן נשמרים לוגואים, גופנים, מוזיקה, תמונות וצילומים לפוסטים של העמוד.',
  'The Library is over its storage.': 'הספרייה חרגה מנפח האחסון שלה.',
  'It {over}: delete files until it fits, or its oldest files are deleted on {day}.':
    'היא {over}: מחקו קבצים עד שיהיה מקום, אחרת הקבצים הישנים ביותר יימחקו ב{day}.',
  'It {over}: delete files until it fits.': 'היא {over}: מחקו קבצים עד שיהיה מקום.',

  'Select {name}': 'בחירת \u2068{name}\u2069',
  '{what} selected': 'נבחרו: {what}',
  'Clear the selection': 'ביטול הבחירה',
  More: 'עוד',
  Move: { by: 'sense', when: { card: 'תנועה' }, other: 'העברה' },
  'Move to…': 'העברה אל…',
  Rename: 'שינוי שם',
  Delete: 'מחיקה',
  Properties: 'מאפיינים',
  'Add files': 'הוספת קבצים',
  'New Folder': 'תיקייה חדשה',
  'New Folder inside': 'תיקייה חדשה בפנים',
  'Paste into {name}': 'הדבקה לתוך \u2068{name}\u2069',
  'Copy to another Page': 'העתקה לעמוד אחר',
  'Copy to another Page…': 'העתקה לעמוד אחר…',

  'Asset {name}': 'הקובץ \u2068{name}\u2069',
  'Filed by the agent': 'תויק בידי הסוכן',
  'into {name}': 'בתיקייה \u2068{name}\u2069',
  'Agent’s description': 'התיאור של הסוכן',
  Added: 'נוסף',
  From: { by: 'sense', when: { range: 'בין', card: 'מ-' }, other: 'מקור' },
  'Saved to the Library from a Post': 'נשמר לספרייה מתוך פוסט',
  "Viewers can browse the Library but can't download.": 'צופים יכולים לעיין בספרייה, אבל לא להוריד ממנה.',
  "This kind of picture can't be shown in Vellora. Posts can always use a JPEG or a PNG.":
    'תמונה מהסוג הזה לא מוצגת ב-Vellora. פוסטים תמיד יכולים להשתמש ב-JPEG או ב-PNG.',
  "This picture can't be opened right now. If that doesn't change, its file is damaged and no Post will show it.":
    'אי אפשר לפתוח את התמונה כרגע. אם זה לא ישתנה, הקובץ פגום ואף פוסט לא יציג אותה.',
  'This picture is too large to be shown here.': 'התמונה גדולה מכדי להציג אותה כאן.',
  "This kind of file can't be played in Vellora.": 'אי אפשר לנגן קובץ מהסוג הזה ב-Vellora.',
  "This computer can't show this video's picture.": 'המחשב הזה לא יכול להציג את התמונה של הסרטון.',
  "This video can't be played right now. Press play to try again.":
    'אי אפשר לנגן את הסרטון כרגע. לחצו על הפעלה כדי לנסות שוב.',
  "This track can't be played right now. Press play to try again.":
    'אי אפשר לנגן את הרצועה כרגע. לחצו על הפעלה כדי לנסות שוב.',
  'Play {name}': 'הפעלת \u2068{name}\u2069',
  'Pause {name}': 'השהיית \u2068{name}\u2069',
  'Place in the video': 'המיקום בסרטון',
  'Place in the track': 'המיקום ברצועה',
  '{played} of {length}': '{played} מתוך {length}',
  'unknown length': 'אורך לא ידוע',
  "The file's words": 'הטקסט של הקובץ',
  'This file is empty.': 'הקובץ הזה ריק.',
  'Showing the start of the file.': 'מוצגת רק תחילת הקובץ.',
  "This file's words can't be shown right now.": 'אי אפשר להציג כרגע את הטקסט של הקובץ.',
  'Edit words': 'עריכת הטקסט',
  'Saving…': 'שומרים…',
  "The words weren't saved. Try again.": 'הטקסט לא נשמר. נסו שוב.',
  'The words were saved, but the old file could not be deleted. Both are in the Library.':
    'הטקסט נשמר, אבל הקובץ הישן לא נמחק. שניהם נמצאים בספרייה.',
  'Someone has changed or deleted this file meanwhile, so your words were saved as {name}.':
    'מישהו שינה או מחק את הקובץ הזה בינתיים, ולכן הטקסט שלכם נשמר בשם \u2068{name}\u2069.',
  "Vellora can't send anything just now. It goes on by itself as soon as it can.":
    'Vellora לא מצליחה לשלוח כרגע. היא תמשיך לבד ברגע שאפשר.',
  'Someone has changed or deleted it meanwhile.': 'מישהו שינה או מחק אותו בינתיים.',
  'Used by': 'בשימוש אצל',
  'Every Pipeline': 'כל מסלולי התוכן',
  'Brand folder, used without linking': 'תיקיית המותג, בשימוש בלי קישור',
  'No Pipeline uses it yet': 'אף מסלול תוכן עוד לא משתמש בזה',
  'Linked on its own': 'מקושר בפני עצמו',
  'Through the {via} Folder': 'דרך התיקייה \u2068{via}\u2069',

  'Move {quoted}': 'העברת {quoted}',
  'Move {what}': 'העברת {what}',
  'Move here': 'העברה לכאן',
  'Pick its Folder. Pipelines that link the new Folder can use it straight away.':
    'בחרו לו תיקייה. מסלולי תוכן שמקושרים לתיקייה החדשה יוכלו להשתמש בו מיד.',
  'Pick their Folder. Pipelines that link the new Folder can use them straight away.':
    'בחרו להם תיקייה. מסלולי תוכן שמקושרים לתיקייה החדשה יוכלו להשתמש בהם מיד.',
  'Everything in it moves with it. Pipelines that link it keep the link.':
    'כל מה שבתוכה עובר איתה. הקישורים של מסלולי תוכן אליה נשמרים.',
  'Top of the Library': 'הרמה העליונה של הספרייה',
  'Beside Brand and the other Folders': 'לצד המותג ושאר התיקיות',
  'It is in this Folder now': 'היא נמצאת עכשיו בתיקייה הזאת',
  'They are in this Folder now': 'הם נמצאים עכשיו בתיקייה הזאת',
  'They are there now': 'הם נמצאים שם עכשיו',
  'Rename {quoted}': 'שינוי השם של {quoted}',
  'Asset name': 'שם הקובץ',
  'Folder name': 'שם התיקייה',
  'Pipelines that link it keep the link.': 'הקישורים של מסלולי תוכן אליו נשמרים.',
  'Everything in it stays. Pipelines that link it keep the link.':
    'כל מה שבתוכה נשאר. הקישורים של מסלולי תוכן אליה נשמרים.',
  'It goes at the top of the Library.': 'היא תיווצר ברמה העליונה של הספרייה.',
  'It goes in {path}.': 'היא תיווצר בתוך \u2068{path}\u2069.',
  'Make Folder': 'יצירת התיקייה',
  'Copy {quoted} to another Page': 'העתקת {quoted} לעמוד אחר',
  "The copy is separate: changing one doesn't change the other. It goes in the Folder of the same name there, made if the Page has none.":
    'העותק נפרד: שינוי באחד לא משנה את השני. הוא ייכנס שם לתיקייה באותו שם, שתיווצר אם אין כזאת בעמוד.',
  'Looking for your Pages…': 'מחפשים את העמודים שלכם…',
  'You have no other Page to copy it to.': 'אין לכם עמוד אחר להעתיק אליו.',
  "You're a Viewer there, so you can't add files": 'אתם צופים שם, ולכן לא יכולים להוסיף קבצים',
  'Delete {quoted}?': 'למחוק את {quoted}?',
  'Delete the {quoted} Folder?': 'למחוק את התיקייה {quoted}?',
  'Delete {what}?': 'למחוק {what}?',
  'Posts already made keep their own copy.': 'לפוסטים שכבר נוצרו נשאר עותק משלהם.',
  'Everything inside goes too. In all: {what}, {size}.': 'גם כל מה שבפנים יימחק. בסך הכול: {what}, {size}.',
  "This can't be undone.": 'אי אפשר לבטל את הפעולה.',
  'Every Pipeline uses it, as it is in the Brand folder. They stop using it for new Posts.':
    'כל מסלולי התוכן משתמשים בזה, כי זה בתיקיית המותג. הם יפסיקו להשתמש בזה בפוסטים חדשים.',
  'No Pipeline uses it.': 'אף מסלול תוכן לא משתמש בזה.',
  '{pipeline} uses it. It stops using it for new Posts.':
    '\u2068{pipeline}\u2069 משתמש בזה, ויפסיק להשתמש בזה בפוסטים חדשים.',
  '{pipelines} use it. They stop using it for new Posts.':
    '{pipelines} משתמשים בזה, ויפסיקו להשתמש בזה בפוסטים חדשים.',
  'Every Pipeline uses some of these, as they are in the Brand folder. They stop using them for new Posts.':
    'כל מסלולי התוכן משתמשים בחלק מאלה, כי הם בתיקיית המותג. הם יפסיקו להשתמש בהם בפוסטים חדשים.',
  'No Pipeline uses them.': 'אף מסלול תוכן לא משתמש בהם.',
  '{pipeline} uses some of these. It stops using them for new Posts.':
    '\u2068{pipeline}\u2069 משתמש בחלק מאלה, ויפסיק להשתמש בהם בפוסטים חדשים.',
  '{pipelines} use some of these. They stop using them for new Posts.':
    '{pipelines} משתמשים בחלק מאלה, ויפסיקו להשתמש בהם בפוסטים חדשים.',
  Where: 'מיקום',
  Holds: 'תוכן',
  '{bytes} bytes': '{bytes} בייטים',
  'Filed by': 'מי תייק',
  'The agent': 'הסוכן',
  'A Member': 'אחד מחברי העמוד',

  copy: 'עותק',
  '{what} copied. Open a Folder and paste with Ctrl+V or a right-click.':
    'הועתקו: {what}. פתחו תיקייה והדביקו עם Ctrl+V או בלחיצה ימנית.',
  '{what} cut. Open a Folder and paste to move them there.':
    'נגזרו: {what}. פתחו תיקייה והדביקו כדי להעביר אליה.',
  "Cut files move only inside their own Page's Library. Copy them to put them here.":
    'קבצים שנגזרו עוברים רק בתוך הספרייה של העמוד שלהם. העתיקו אותם כדי לשים אותם כאן.',
  'Files go in a Folder. Open one to paste them there.': 'קבצים נשמרים בתיקייה. פתחו אחת כדי להדביק אותם בה.',
  'The copies take {size}, and this Library has {free} of storage left.':
    'העותקים תופסים {size}, ובספרייה הזאת נשארו {free} פנויים.',
  '{name} was left out: {why}': 'דילגנו על \u2068{name}\u2069: {why}',
  'Moving {done} of {total}…': 'מעבירים {done} מתוך {total}…',
  'Copying {done} of {total}…': 'מעתיקים {done} מתוך {total}…',
  'Deleting {done} of {total}…': 'מוחקים {done} מתוך {total}…',
  '{done} of {total}': '{done} מתוך {total}',
  '{done} of {total} done. It stopped at {name}: {why}':
    'בוצעו {done} מתוך {total}. הפעולה נעצרה בפריט \u2068{name}\u2069: {why}',
  'Moved {name} into {into}.': 'העברתם את \u2068{name}\u2069 לתיקייה \u2068{into}\u2069.',
  'Moved {name} to the top of the Library.': 'העברתם את \u2068{name}\u2069 לרמה העליונה של הספרייה.',
  'Moved {what} into {name}.': 'העברתם {what} לתיקייה \u2068{name}\u2069.',
  'Moved {what} to the top of the Library.': 'העברתם {what} לרמה העליונה של הספרייה.',
  'Moved back.': 'ההעברה בוטלה.',
  'Someone has moved {name} since, so Undo left it as it is.':
    'מישהו העביר את \u2068{name}\u2069 מאז, ולכן הביטול השאיר את זה כמו שזה.',
  'Copied {what} into {name}.': 'העתקתם {what} לתיקייה \u2068{name}\u2069.',
  'Copied {what} to the top of the Library.': 'העתקתם {what} לרמה העליונה של הספרייה.',
  'Copied to {pageName}, into {folderName}.':
    'הקובץ הועתק לעמוד ״\u2068{pageName}\u2069״, לתיקייה \u2068{folderName}\u2069.',
  'Renamed to {name}.': 'השם החדש: \u2068{name}\u2069.',
  'Made the Folder {name}.': 'התיקייה \u2068{name}\u2069 נוצרה.',
  'Deleted {what}.': 'מחקתם: \u2068{what}\u2069.',

  'Opens your files': 'פותח את הקבצים שלכם',
  'Drop files anywhere. The agent files each one into a Folder. Drag an Asset onto a Folder here to move it.':
    'גררו קבצים לכל מקום בחלון, והסוכן יתייק כל אחד בתיקייה. כדי להעביר קובץ, גררו אותו אל תיקייה כאן.',
  '{uploadsOff} Drag an Asset onto a Folder here to move it.':
    '{uploadsOff} כדי להעביר קובץ, גררו אותו אל תיקייה כאן.',
  'Adding files is off while the Library is over its storage.':
    'אי אפשר להוסיף קבצים כל עוד הספרייה חורגת מנפח האחסון שלה.',
  "You're a Viewer on {name}, so you can't add files to its Library.":
    'אתם צופים בעמוד ״\u2068{name}\u2069״, ולכן לא יכולים להוסיף קבצים לספרייה שלו.',
  'What was dropped is not a file on this Computer. Save it first, then drop it.':
    'מה שגררתם אינו קובץ במחשב הזה. שמרו אותו קודם, ואז גררו אותו.',
  'Upload {count} files to the Library?': {
    one: 'להעלות קובץ אחד לספרייה?',
    other: 'להעלות {count} קבצים לספרייה?',
  },
  'Upload {count} files into {folderName}?': {
    one: 'להעלות קובץ אחד לתיקייה \u2068{folderName}\u2069?',
    other: 'להעלות {count} קבצים לתיקייה \u2068{folderName}\u2069?',
  },
  '{size} in all. The agent files each one into a Folder, and you can cancel while it uploads.':
    'בסך הכול {size}. הסוכן יתייק כל קובץ בתיקייה, ואפשר לבטל בזמן ההעלאה.',
  'The agent is filing {count} drops…': {
    one: 'הסוכן מתייק את מה שגררתם…',
    other: 'הסוכן מתייק {count} קבוצות של קבצים…',
  },
  Uploaded: 'הועלה',
  Download: 'הורדה',
  Saving: 'שומרים',
  'Downloading {name}': 'מורידים את \u2068{name}\u2069',
  Downloaded: 'הורד',
  'Show in folder': 'הצגה בתיקייה',
  'Open System Settings': 'פתיחת הגדרות המערכת',
  'Vellora could not open System Settings: {problem}': 'Vellora לא הצליחה לפתוח את הגדרות המערכת: {problem}',
  'Vellora could not file the files: {problem}': 'Vellora לא הצליחה לתייק את הקבצים: {problem}',
  'Vellora could not cancel the upload: {problem}': 'Vellora לא הצליחה לבטל את ההעלאה: {problem}',
  'Vellora could not take it back: {problem}': 'Vellora לא הצליחה לבטל את התיוק: {problem}',
  '{count} files stay in the Library: Pipelines use them by now.': {
    one: 'קובץ אחד נשאר בספרייה: בינתיים מסלול תוכן משתמש בו.',
    other: '{count} קבצים נשארים בספרייה: בינתיים מסלולי תוכן משתמשים בהם.',
  },

  'Linked assets': 'קבצים מקושרים',
  'The agent uses only these and the Brand folder from the Library.':
    'מהספרייה, הסוכן משתמש רק באלה ובתיקיית המותג.',
  'Link a Folder or Asset': 'קישור תיקייה או קובץ',
  'Brand folder': 'תיקיית המותג',
  'Always linked': 'מקושרת תמיד',
  'Showing the first {shown} of {matching}. Type to narrow the list.':
    'מוצגים {shown} הראשונים מתוך {matching}. הקלידו כדי לצמצם את הרשימה.',
  'a Folder': 'תיקייה',
  'in {folder}': 'בתוך \u2068{folder}\u2069',
  '{asset} · in {folder}': '{asset} · בתוך \u2068{folder}\u2069',
  '{asset} · used through the {folder} Folder': '{asset} · בשימוש דרך התיקייה \u2068{folder}\u2069',
  '{folderDetail} · used through the {through} Folder':
    '{folderDetail} · בשימוש דרך התיקייה \u2068{through}\u2069',
  'It is the one Example for this Format.': 'זו הדוגמה היחידה לפורמט הזה.',
  'It fits the linked files.': 'היא מתאימה לקבצים המקושרים.',
  'It fits the linked files and the goal “{goal}”.':
    'היא מתאימה לקבצים המקושרים ולמטרה ״\u2068{goal}\u2069״.',
  'It fits the goal “{goal}”.': 'היא מתאימה למטרה ״\u2068{goal}\u2069״.',

  // Dropped files
  'Vellora files only ordinary files, and "{name}" is not one.':
    'אפשר להוסיף לספרייה רק קבצים רגילים, ו״{name}״ אינו קובץ כזה.',
  'The file "{name}" is empty, and the Library holds no empty file.':
    'הקובץ ״{name}״ ריק, ואי אפשר להוסיף לספרייה קובץ ריק.',
  'The file "{name}" is too big to add ({size}). Files in the Library can be up to {most}.':
    'הקובץ ״{name}״ גדול מדי ({size}). קובץ בספרייה יכול להגיע ל{most} לכל היותר.',
  'The file "{name}" has a name of more than {most} characters, which an Asset\'s name may not be. Rename it, then drop it again.':
    'השם של הקובץ ״{name}״ ארוך מדי: שם של קובץ בספרייה יכול להגיע ל{most} תווים לכל היותר. שנו את השם וגררו אותו שוב.',
  'The file "{name}" has a character in its name that shows nothing, which an Asset\'s name may not have. Rename it, then drop it again.':
    'בשם של הקובץ ״{name}״ יש תו שלא רואים, ובספרייה אי אפשר. שנו את השם וגררו אותו שוב.',
  'These files come to {size}, and the Library has {left} of storage left. Nothing was filed. Drop fewer files, or delete some first.':
    'הקבצים האלה שוקלים יחד {size}, ובספרייה נשארו {left}. שום קובץ לא נוסף. גררו פחות קבצים, או מחקו קודם כמה מהספרייה.',
  'Vellora could not tell which files were dropped.': 'Vellora לא הצליחה להבין אילו קבצים גררתם.',
  'No file was dropped.': 'לא גררתם אף קובץ.',
  'That was {length} files and folders dropped at once, which is more than Vellora looks through at once. Drop them in parts.':
    'גררתם {length} קבצים ותיקיות בבת אחת, יותר ממה ש-Vellora עוברת עליו בפעם אחת. גררו אותם בחלקים.',
  'The folder "{name}" has no files to file.': 'בתיקייה ״{name}״ אין קבצים להוסיף.',
  'The folder "{name}" is more than {most} folders down, so the files in it were not filed.':
    'התיקייה ״{name}״ נמצאת יותר מ{most} תיקיות פנימה, ולכן הקבצים שבה לא נוספו.',
  'That drop holds more than {count} files, which is more than Vellora looks through at once. Nothing was filed. Drop its folders one at a time.':
    'גררתם יותר מ{count} קבצים, יותר ממה ש-Vellora עוברת עליו בפעם אחת. שום קובץ לא נוסף. גררו כל תיקייה בנפרד.',
  'The folders in that drop hold too much to look through, so nothing was filed. Drop the files you want filed.':
    'בתיקיות שגררתם יש יותר מדי, ולכן שום קובץ לא נוסף. גררו את הקבצים שאתם רוצים להוסיף.',

  // What became of a drop
  'Nothing was filed. {first}': 'שום קובץ לא נוסף. {first}',
  'Upload cancelled. Nothing was added.': 'ההעלאה בוטלה. שום קובץ לא נוסף.',
  'Upload cancelled, but Vellora could not take back the {count} files already added. Press Undo to try again.':
    {
      one: 'ההעלאה בוטלה, אבל Vellora לא הצליחה להסיר קובץ אחד שכבר נוסף. לחצו על ״בטל״ כדי לנסות שוב.',
      two: 'ההעלאה בוטלה, אבל Vellora לא הצליחה להסיר שני קבצים שכבר נוספו. לחצו על ״בטל״ כדי לנסות שוב.',
      other:
        'ההעלאה בוטלה, אבל Vellora לא הצליחה להסיר {count} קבצים שכבר נוספו. לחצו על ״בטל״ כדי לנסות שוב.',
    },
  '{folderName} (new Folder)': '{folderName} (תיקייה חדשה)',
  'The agent filed {assets} into {folders}.': 'הסוכן הכניס {assets} ל{folders}.\u200f',
  '{count} Assets': { one: 'קובץ אחד', two: 'שני קבצים', other: '{count} קבצים' },
  '{length} items were not filed. {first}': '{length} פריטים לא נוספו. {first}',
  'The Brand folder stays where it is.': 'תיקיית המותג נשארת במקומה.',
  'Vellora can\'t open "{name}", so no Post will show it. Add it as a JPEG or a PNG.':
    'Vellora לא מצליחה לפתוח את ״{name}״, ולכן התמונה לא תופיע באף פוסט. הוסיפו אותה כ-JPEG או כ-PNG.\u200f',
  "Vellora can't play {names} to their ends: they may not have been copied whole. Copy them again, and add them again.":
    {
      one: 'Vellora לא מצליחה לנגן את {names} עד הסוף: ייתכן שהסרטון לא הועתק בשלמותו. העתיקו אותו שוב והוסיפו אותו שוב.',
      other:
        'Vellora לא מצליחה לנגן את {names} עד הסוף: ייתכן שהסרטונים לא הועתקו בשלמותם. העתיקו אותם שוב והוסיפו אותם שוב.',
    },
  "Vellora can't open {names}, so no Post will show them. Add them as JPEG or PNG.":
    'Vellora לא מצליחה לפתוח את {names}, ולכן התמונות לא יופיעו באף פוסט. הוסיפו אותן כ-JPEG או כ-PNG.\u200f',

  // The Folders as the agent is told them
  " (the Page's logo, fonts and colours, which every Pipeline uses)":
    ' (הלוגו, הגופנים והצבעים של העמוד, שכל מסלולי התוכן משתמשים בהם)',

  // Answers of the Library that do not read
  "The Library's answer is not a list of Folders and Assets.":
    'התשובה של הספרייה אינה רשימה של תיקיות וקבצים.',
  "Folder {number} in the Library's answer is not one of this Page's Folders.":
    'בתשובה של הספרייה, התיקייה במקום {number} אינה של העמוד הזה.',
  "Asset {number} in the Library's answer is not one of this Page's Assets.":
    'בתשובה של הספרייה, הקובץ במקום {number} אינו של העמוד הזה.',

  // Changing an Asset
  'Pick another Page to copy it to.': 'בחרו עמוד אחר להעתיק אליו.',
  'That Folder is not there any more.': 'התיקייה הזאת כבר לא קיימת.',
  'That is not something Vellora can do with an Asset.': 'Vellora לא יכולה לעשות את זה עם קובץ.',
  'Give the Asset a name.': 'תנו לקובץ שם.',
  "An Asset's name cannot hold a slash or a character that shows nothing.":
    'בשם של קובץ לא יכולים להיות לוכסן או תו שלא רואים.',

  // Room
  'The Library is over its storage: it {over}.': 'הספרייה עברה את נפח האחסון: היא {over}.',

  // Which Pipelines use what
  "The Library's answer does not list the Pipelines that use it.":
    'התשובה של הספרייה לא מפרטת את מסלולי התוכן שמשתמשים בה.',
  "Pipeline {number} in the Library's answer is not a Pipeline with its links.":
    'בתשובה של הספרייה, מסלול התוכן במקום {number} אינו מסלול עם קישורים.',
  "A link of Pipeline {number} in the Library's answer is neither a Folder nor an Asset.":
    'בתשובה של הספרייה, קישור של מסלול התוכן במקום {number} אינו תיקייה או קובץ.',

  // Songs and footage
  'the song (a track)': 'השיר (קובץ שמע)',
  'the lyrics (a .txt or .lrc file)': 'מילות השיר (קובץ \u2066.txt\u2069 או \u2066.lrc\u2069)',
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
  'To make a lyric video, the Pipeline must link {missing}; it links none.':
    'כדי ליצור סרטון מילים צריך לקשר למסלול התוכן את אלה: {missing}.',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** What the main process says itself: menus, boxes, and the sentences of failed calls. */
export const HEBREW_MAIN: WordTable = {
  // Menus
  'Open Vellora': 'פתיחת Vellora',
  'Quit Vellora': 'סגירת Vellora',
  'About Vellora': 'אודות Vellora',
  Settings: 'הגדרות',
  'Hide Vellora': 'הסתרת Vellora',
  'Hide others': 'הסתרת האחרים',
  'Show all': 'הצגת הכול',
  Edit: 'עריכה',
  Undo: 'ביטול',
  Redo: 'ביצוע חוזר',
  Cut: 'גזירה',
  Copy: 'העתקה',
  Paste: 'הדבקה',
  'Select all': 'בחירת הכול',
  Window: 'חלון',
  Minimise: 'מזעור',
  Zoom: 'זום',
  Close: 'סגירה',
  Help: 'עזרה',
  'Check for updates': 'חיפוש עדכונים',

  // Before quitting or restarting
  'Vellora is still working. Quit anyway?': 'Vellora עדיין עובדת. לסגור בכל זאת?',
  'Vellora is still working. Restart anyway?': 'Vellora עדיין עובדת. להפעיל מחדש בכל זאת?',
  'Quit anyway': 'לסגור בכל זאת',
  'Restart anyway': 'להפעיל מחדש בכל זאת',
  'Keep working': 'להמשיך לעבוד',
  'Files are still being added to the Library. Drop the same files again later and only what is missing is sent.':
    'עדיין מתווספים קבצים לספרייה. גררו את אותם קבצים שוב אחר כך, ורק מה שחסר יישלח.',
  'A Download is still being saved. It will be stopped before it is finished.':
    'הורדה עדיין נשמרת. היא תיעצר לפני שתסתיים.',
  'An Add-on is still being installed, updated or removed. It will be stopped before it is finished.':
    'תוסף עדיין מותקן, מתעדכן או מוסר. הפעולה תיעצר לפני שתסתיים.',

  // Failed calls; {what} is a verb: "to read the Calendar"
  'Vellora could not do this one. Look at it again, then try once more.':
    'Vellora לא הצליחה הפעם. בדקו שוב, ואז נסו עוד פעם.',
  "Vellora could not reach the online service to {what}. Check this computer's internet connection, then try again.":
    'Vellora לא הצליחה להגיע לשירות המקוון כדי {what}. בדקו את החיבור של המחשב לאינטרנט ונסו שוב.',
  'Vellora is not signed in on this computer, so it cannot {what}. Sign in again.':
    'אף אחד לא מחובר ל-Vellora במחשב הזה, ולכן היא לא יכולה {what}. התחברו שוב.',
  "The online service no longer accepts this computer's sign-in, so Vellora cannot {what}. Sign in again.":
    'השירות המקוון כבר לא מקבל את ההתחברות מהמחשב הזה, ולכן Vellora לא יכולה {what}. התחברו שוב.',
  'This computer would not give Vellora its sign-in, so it cannot {what}. Try again; if it keeps happening, sign in again.':
    'המחשב לא מסר ל-Vellora את פרטי ההתחברות, ולכן היא לא יכולה {what}. נסו שוב, ואם זה חוזר, התחברו מחדש.',
  'Vellora could not {what}. {why}': 'Vellora לא הצליחה {what}. {why}',
  '{who}, so Vellora cannot {what}.': '{who}, ולכן Vellora לא יכולה {what}.',
  "Vellora's online service is busy. Try again in a minute.":
    'השירות המקוון של Vellora עמוס. נסו שוב בעוד דקה.',
  'The online service could not find it, so it may have been deleted. Look at it again.':
    'השירות המקוון לא מצא את זה, אז אולי זה נמחק. בדקו שוב.',
  'The online service did not accept that. Look at it again, then try once more.':
    'השירות המקוון לא קיבל את זה. בדקו שוב, ואז נסו עוד פעם.',
  'The online service answered in a way this version of Vellora does not know. Try again; if it keeps happening, update Vellora.':
    'השירות המקוון השיב תשובה שהגרסה הזאת של Vellora לא מכירה. נסו שוב, ואם זה חוזר, עדכנו את Vellora.',
  "Something went wrong on Vellora's online service, and trying again will not fix it.":
    'משהו השתבש בשירות המקוון של Vellora, וניסיון נוסף לא יעזור.',
  'Something between this computer and the online service is in the way, a Wi-Fi sign-in page perhaps. Finish that sign-in, then try again.':
    'משהו חוסם את הדרך מהמחשב הזה לשירות המקוון, אולי דף התחברות לרשת ה-Wi-Fi. השלימו את ההתחברות שם ונסו שוב.',
  'Vellora could not {what}. Something between this computer and the online service is in the way, a Wi-Fi sign-in page perhaps. Finish that sign-in, then try again.':
    'Vellora לא הצליחה {what}. משהו חוסם את הדרך מהמחשב הזה לשירות המקוון, אולי דף התחברות לרשת ה-Wi-Fi. השלימו את ההתחברות שם ונסו שוב.',
  'Vellora could not {what}: {why}': 'Vellora לא הצליחה {what}: {why}',
  'This build of Vellora has no address for the online service, so it cannot {what}.':
    'בגרסה הזאת של Vellora אין כתובת של השירות המקוון, ולכן היא לא יכולה {what}.',
  'That is not a setting of this computer.': 'אין הגדרה כזאת במחשב הזה.',
  'That is not a page of System Settings that Vellora opens.': 'Vellora לא פותחת את הדף הזה בהגדרות המערכת.',

  // What calls were for
  'read your Pages': 'לקרוא את העמודים שלכם',
  'Vellora may not read your Pages': 'ל-Vellora אין הרשאה לקרוא את העמודים שלכם',
  'The online service sent something that is not your Pages: {why}':
    'השירות המקוון שלח משהו שאינו העמודים שלכם: {why}',
  'read the Library': 'לקרוא את הספרייה',
  "read this computer's settings": 'לקרוא את ההגדרות של המחשב הזה',
  "save this computer's settings": 'לשמור את ההגדרות של המחשב הזה',
  'Posts are being made': 'פוסטים בהכנה',

  // The Library
  "read the Page's Library": 'לקרוא את הספרייה של העמוד',
  'draw a picture of an Asset of the Library': 'להציג תמונה של קובץ מהספרייה',
  'fetch an Asset of the Library': 'להוריד קובץ מהספרייה',
  'Only an Editor or a Manager of the Page can use its Library to make Posts':
    'רק עורך או מנהל של העמוד יכול להשתמש בספרייה שלו כדי ליצור פוסטים',
  'Only a Member of the Page can see its Library': 'רק חברי העמוד יכולים לראות את הספרייה שלו',
  'An Asset of the Library was deleted while Vellora was fetching it.':
    'קובץ בספרייה נמחק בזמן ש-Vellora הורידה אותו.',
  'The online service sent no link to {what} with.': 'השירות המקוון לא שלח קישור שאפשר {what} איתו.',
  'The Page is not there any more.': 'העמוד כבר לא קיים.',
  "The Page's Library holds something this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.":
    'בספרייה של העמוד יש משהו שהגרסה הזאת של Vellora לא יכולה לקרוא ({problem}). עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
  "The online service sent something that is not the Page's Library: {problem}":
    'השירות המקוון שלח משהו שאינו הספרייה של העמוד: {problem}',

  "There is no room left on this computer's disk for Vellora's copies of the Library's files. Free some space, then try again.":
    'בדיסק של המחשב לא נשאר מקום לעותקים של קובצי הספרייה. פנו מקום ונסו שוב.',
  'Vellora could not {what} in its Library folder on this computer: {why}':
    'Vellora לא הצליחה {what} בתיקיית הספרייה שלה במחשב הזה: {why}',
  '{who} sent a piece of {file} that is not the rest of it.': 'התקבל חלק של {file} שאינו ההמשך שלו.',
  '{who} is sending {bytes} bytes for {file}, which the Library lists as {size}.':
    'מתקבלים {bytes} בייטים של {file}, ובספרייה רשומים {size}.',
  '{who} sent more than the {size} bytes the Library lists for {file}.':
    'התקבלו יותר מ{size} הבייטים שרשומים בספרייה לקובץ {file}.',
  '{who} sent {bytes} bytes of {file}, which the Library lists as {size}.':
    'התקבלו {bytes} בייטים של {file}, ובספרייה רשומים {size}.',
  'That is not the id of a Page.': 'זה לא מזהה של עמוד.',
  '{who} sent no file for {file}.': 'הקובץ {file} לא התקבל.',

  // Pipelines
  'Only a Member of the Page can see its Pipelines': 'רק חברי העמוד יכולים לראות את מסלולי התוכן שלו',
  'Only an Editor of the Page can change its Pipelines': 'רק עורך של העמוד יכול לשנות את מסלולי התוכן שלו',
  'That Pipeline is not there any more.': 'מסלול התוכן הזה כבר לא קיים.',
  'That Page is not there any more.': 'העמוד הזה כבר לא קיים.',
  'That Post is not there any more.': 'הפוסט הזה כבר לא קיים.',
  'The online service sent {sent} this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון שלח משהו שהגרסה הזאת של Vellora לא יכולה לקרוא ({problem}). עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
  'read the Pipelines': 'לקרוא את מסלולי התוכן',
  'copy the Pipeline': 'להעתיק את מסלול התוכן',
  'rename the Pipeline': 'לשנות את השם של מסלול התוכן',
  'change the end date': 'לשנות את תאריך הסיום',
  'restart the Pipeline': 'להפעיל מחדש את מסלול התוכן',
  'pause the Pipeline': 'להשהות את מסלול התוכן',
  'resume the Pipeline': 'להמשיך את מסלול התוכן',
  'make the Pipeline live': 'להפעיל את מסלול התוכן',
  'delete the Pipeline': 'למחוק את מסלול התוכן',
  'make a new Post': 'ליצור פוסט חדש',
  'put the suggestion away': 'לשים את ההצעה בצד',
  'The online service would not take that name. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון לא קיבל את השם הזה. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
  'read the Recipe': 'לקרוא את המתכון',
  'save the Recipe': 'לשמור את המתכון',
  'This Pipeline has no Recipe yet, so there is nothing to change.':
    'למסלול התוכן הזה עוד אין מתכון, ולכן אין מה לשנות.',
  'The online service would not take the Recipe: {why}': 'השירות המקוון לא קיבל את המתכון: {why}',
  'save what the Pipeline links': 'לשמור את מה שקשור למסלול התוכן',
  'Only an Editor of the Page can change what a Pipeline links':
    'רק עורך של העמוד יכול לשנות את מה שקשור למסלול תוכן',
  'A Folder or Asset in the list is no longer in the Library, or cannot be linked. Choose again.':
    'תיקייה או קובץ מהרשימה כבר לא בספרייה, או שאי אפשר לקשר אותם. בחרו שוב.',
  'save the Cadence': 'לשמור את הקצב',
  'The online service would not take the Cadence. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון לא קיבל את הקצב. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
  'read the rules and look': 'לקרוא את הכללים ואת המראה',
  'save the rules and look': 'לשמור את הכללים ואת המראה',
  'The online service would not take the rules and look: {why}':
    'השירות המקוון לא קיבל את הכללים ואת המראה: {why}',
  'read the fonts and animations': 'לקרוא את הגופנים ואת האנימציות',
  'save the fonts and animations': 'לשמור את הגופנים ואת האנימציות',
  'The online service would not take the fonts and animations: {why}':
    'השירות המקוון לא קיבל את הגופנים ואת האנימציות: {why}',

  // The Idea list
  'read the Idea list': 'לקרוא את רשימת הרעיונות',
  'add the idea': 'להוסיף את הרעיון',
  'remove the idea': 'להסיר את הרעיון',
  'move the idea': 'להזיז את הרעיון',
  'put the idea back': 'להחזיר את הרעיון',
  "Only an Editor of the Page can add to a Pipeline's Idea list":
    'רק עורך של העמוד יכול להוסיף לרשימת הרעיונות',
  "Only an Editor of the Page can remove ideas from a Pipeline's Idea list":
    'רק עורך של העמוד יכול להסיר רעיונות מהרשימה',
  "Only an Editor of the Page can change the order of a Pipeline's Idea list":
    'רק עורך של העמוד יכול לשנות את הסדר ברשימת הרעיונות',
  "Only an Editor of the Page can put an idea back on a Pipeline's Idea list":
    'רק עורך של העמוד יכול להחזיר רעיון לרשימה',
  'The online service would not take that idea.': 'השירות המקוון לא קיבל את הרעיון הזה.',

  // Lessons
  "read the Pipeline's Lessons": 'לקרוא את הלקחים של מסלול התוכן',
  "keep the Pipeline's Lessons": 'לשמור את הלקחים של מסלול התוכן',
  'add a Lesson': 'להוסיף לקח',
  'reword the Lesson': 'לנסח את הלקח מחדש',
  'remove the Lesson': 'להסיר את הלקח',
  'put the Lesson back': 'להחזיר את הלקח',
  'switch the Lesson': 'להפעיל או לכבות את הלקח',
  'check the Lessons whose fault came back': 'לבדוק את הלקחים שהבעיה שלהם חזרה',
  "Only an Editor of the Page can change its Pipelines' Lessons":
    'רק עורך של העמוד יכול לשנות את הלקחים של מסלולי התוכן',
  'Only a Member who makes Posts can ask which Lessons are checked':
    'רק מי שיוצר פוסטים יכול לשאול אילו לקחים נבדקים',
  'There is nothing written to add as a Lesson.': 'לא כתוב שום דבר שאפשר להוסיף כלקח.',
  "There is nothing written to put in that Lesson's place.": 'לא כתוב שום דבר שיחליף את הלקח הזה.',
  'The online service sent Lessons this version of Vellora cannot read. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון שלח לקחים שהגרסה הזאת של Vellora לא יכולה לקרוא. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
  "The online service sent something that is not the Pipeline's Lessons.":
    'השירות המקוון שלח משהו שאינו הלקחים של מסלול התוכן.',
  'The online service would not take the Lessons{which}. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון לא קיבל את הלקחים{which}. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',

  // What was fixed lately
  "see what Vellora fixed on this Pipeline's last Posts":
    'לראות מה Vellora תיקנה בפוסטים האחרונים של מסלול התוכן הזה',
  'Only an Editor or a Manager of the Page can make its Posts':
    'רק עורך או מנהל של העמוד יכול ליצור את הפוסטים שלו',
  'The Pipeline has an id the online service would not take, so Vellora cannot see what it fixed on its last Posts.':
    'השירות המקוון לא קיבל את המזהה של מסלול התוכן, ולכן Vellora לא יכולה לראות מה תוקן בפוסטים האחרונים שלו.',
  "The online service sent something that is not what Vellora fixed on the Pipeline's last Posts.":
    'השירות המקוון שלח משהו שאינו התיקונים בפוסטים האחרונים של מסלול התוכן.',

  // Stats
  'read Stats': 'לקרוא את הנתונים',
  'Only a Member of the Page can read its Stats': 'רק חברי העמוד יכולים לקרוא את הנתונים שלו',
  'The online service sent something that is not the {name} of this Page: {problem}':
    'השירות המקוון שלח משהו שאינו הנתונים של העמוד הזה: {problem}',

  // Files and folders
  Home: 'בית',
  Desktop: 'שולחן העבודה',
  Documents: 'מסמכים',
  Downloads: 'הורדות',
  Pictures: 'תמונות',
  Videos: 'סרטונים',
  Music: 'מוזיקה',
  Places: 'מקומות',
  Files: 'קבצים',
  Name: 'שם',
  Kind: 'סוג',
  Open: 'פתיחה',
  Cancel: 'ביטול',
  Replace: 'להחליף',
  'Keep it': 'להשאיר אותו',
  '"{name}" is already in this folder. Replace it?': 'הקובץ ״{name}״ כבר נמצא בתיקייה הזאת. להחליף אותו?',
  'A file cannot have this name.': 'אי אפשר לתת לקובץ את השם הזה.',
  'Folder above': 'התיקייה שמעל',
  'Nothing to choose here': 'אין כאן מה לבחור',
  'This folder cannot be opened.': 'אי אפשר לפתוח את התיקייה הזאת.',
  '{what} is not JSON: {why}': '{what}: אין שם JSON תקין: {why}',
  'Cannot read {what} ({file}): {why}': 'אי אפשר לקרוא: {what} ({file}): {why}',
  "That Page's Library is full ({room}), so it has no storage left for the copy.":
    'הספרייה של העמוד ההוא מלאה ({room}), ואין בה מקום לעותק.',
  "That Page's Library is over its storage: it {over}, so it takes no copy until it fits.":
    'הספרייה של העמוד ההוא עברה את נפח האחסון: היא {over}, ולכן לא תקבל עותקים עד שיתפנה מקום.',
  'holds a little more than the {has} the Plan has': 'מחזיקה קצת יותר מ-{has} שיש בתוכנית',
  'holds {holds} and the Plan has {has}': 'מחזיקה {holds}, ובתוכנית יש {has}',
  "There is no room on this computer's disk for {file} ({room}): it has {has} free. Free some space, then try again.":
    'אין בדיסק של המחשב מקום ל{file} ({room}): פנויים בו {has}. פנו מקום ונסו שוב.',
  "An Asset's name can be at most {ASSET_NAME_MAX} characters.":
    'שם של קובץ בספרייה יכול להגיע ל-{ASSET_NAME_MAX} תווים לכל היותר.',
  'Folders go up to {FOLDER_DEPTH_MAX} deep, and this one would go deeper.':
    'תיקיות יכולות להגיע לעומק {FOLDER_DEPTH_MAX}, והתיקייה הזאת הייתה עמוקה יותר.',
  'something that was not an Error was thrown': 'שגיאה לא ידועה',

  // Boxes
  'Vellora {version} is up to date.': 'Vellora {version} היא הגרסה האחרונה.',
  'Vellora could not look for updates.': 'Vellora לא הצליחה לחפש עדכונים.',
  'Check that this computer is online, and try again.': 'בדקו שהמחשב מחובר לאינטרנט ונסו שוב.',
  OK: 'אישור',
  "Vellora's window keeps stopping": 'החלון של Vellora נסגר שוב ושוב',
  'Vellora opened it again, and it stopped each time. Quit Vellora, then start it again.':
    'Vellora פתחה אותו מחדש, ובכל פעם הוא נעצר. סגרו את Vellora ופתחו אותה שוב.',
  'Vellora could not start': 'Vellora לא הצליחה להיפתח',
}

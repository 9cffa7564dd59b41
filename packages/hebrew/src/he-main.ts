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
  Redo: { by: 'sense', when: { menu: 'ביצוע חוזר' }, other: 'לעשות מחדש' },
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

  // What keeps Vellora from starting
  'Vellora needs Chromium, Google Chrome or Microsoft Edge on this computer.':
    'כדי ש-Vellora תעבוד צריך להתקין במחשב הזה Chromium, Google Chrome או Microsoft Edge.',
  'There is no screen to show a window on.': 'אין מסך שאפשר להציג עליו חלון.',
  'There is no room left on the disk for {folder}. Free some space, then start Vellora again.':
    'לא נשאר מקום בדיסק לתיקייה ⁦{folder}⁩. פנו מקום ופתחו את Vellora שוב.',
  'Vellora cannot write in {folder}. Make that a folder you may change, then start Vellora again.':
    'Vellora לא יכולה לכתוב בתיקייה ⁦{folder}⁩. תנו לעצמכם הרשאה לשנות אותה ופתחו את Vellora שוב.',

  // File dialogs
  'Add files to the Library': 'הוספת קבצים לספרייה',
  'Choose your finished video': 'בחרו את הסרטון המוכן שלכם',
  Video: 'סרטון',
  'Save the video': 'שמירת הסרטון',
  'Save the Post': 'שמירת הפוסט',
  "Choose a folder for the Post's pictures": 'בחרו תיקייה לתמונות של הפוסט',
  'Save here': 'שמירה כאן',
  'Choose the Handoff folder': 'בחרו את תיקיית ההעברה',
  'Use this folder': 'שימוש בתיקייה הזאת',
  'Save the Stats': 'שמירת הנתונים',

  // Refused arguments
  "That is not a Page of Vellora's.": 'זה לא עמוד של Vellora.',
  "That is not a Pipeline of Vellora's.": 'זה לא מסלול תוכן של Vellora.',
  "That is not a Post of Vellora's.": 'זה לא פוסט של Vellora.',
  'That is not on or off.': 'זה לא מופעל או כבוי.',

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
  'Vellora could not {what}: {problem}': 'Vellora לא הצליחה {what}: {problem}',
  'This build of Vellora has no address for the online service, so it cannot {what}.':
    'בגרסה הזאת של Vellora אין כתובת של השירות המקוון, ולכן היא לא יכולה {what}.',
  'That is not a setting of this computer.': 'אין הגדרה כזאת במחשב הזה.',
  'That is not a page of System Settings that Vellora opens.': 'Vellora לא פותחת את הדף הזה בהגדרות המערכת.',

  // What calls were for
  'read your Pages': 'לקרוא את העמודים שלכם',
  'Vellora may not read your Pages': 'ל-Vellora אין הרשאה לקרוא את העמודים שלכם',
  'The online service sent something that is not your Pages: {problem}':
    'השירות המקוון שלח משהו שאינו העמודים שלכם.',
  'read the Library': 'לקרוא את הספרייה',
  "read this computer's settings": 'לקרוא את ההגדרות של המחשב הזה',
  "save this computer's settings": 'לשמור את ההגדרות של המחשב הזה',
  'Posts are being made': 'פוסטים בהכנה',

  // The bell
  "That is not something in Vellora's bell.": 'אין דבר כזה בהתראות של Vellora.',
  'You are not signed in.': 'אתם לא מחוברים.',
  'You are signed out. Sign in again.': 'אתם כבר לא מחוברים. התחברו שוב.',
  'Vellora is not connected to the online service.': 'Vellora לא מחוברת לשירות המקוון.',
  'Vellora could not reach the online service. Try again.': 'Vellora לא הצליחה להגיע לשירות המקוון. נסו שוב.',
  'That Page already has its 3 people.': 'בעמוד הזה כבר יש 3 אנשים, ואין בו מקום לעוד.',
  'You are already on that Page.': 'אתם כבר בעמוד הזה.',
  'That invitation has run out. Ask for a new one.': 'תוקף ההזמנה פג. בקשו הזמנה חדשה.',
  'That invitation was cancelled.': 'ההזמנה בוטלה.',
  'That invitation was already used.': 'כבר השתמשו בהזמנה הזאת.',
  "That invitation can't be accepted any more.": 'כבר אי אפשר לקבל את ההזמנה הזאת.',
  'Vellora could not mark that read. Try again.': 'Vellora לא הצליחה לסמן את ההתראה כנקראה. נסו שוב.',
  'Vellora could not mark them read. Try again.': 'Vellora לא הצליחה לסמן את ההתראות כנקראו. נסו שוב.',

  // The Library
  "read the Page's Library": 'לקרוא את הספרייה של העמוד',
  'draw a picture of an Asset of the Library': 'להציג תמונה של קובץ מהספרייה',
  'fetch an Asset of the Library': 'להוריד קובץ מהספרייה',
  'Only an Editor or a Manager of the Page can use its Library to make Posts':
    'רק עורך או מנהל של העמוד יכול להשתמש בספרייה שלו כדי ליצור פוסטים',
  'Only a Member of the Page can see its Library': 'רק חברי העמוד יכולים לראות את הספרייה שלו',
  'An Asset of the Library was deleted while Vellora was fetching it.':
    'קובץ בספרייה נמחק בזמן ש-Vellora הורידה אותו.',
  'fetch the Asset': 'להוריד את הקובץ',
  'download {file}': 'להוריד את {file}',
  'write {file}': 'לשמור את {file}',
  'move {file} into place': 'לשים את {file} במקום',
  'look at its copy of {file}': 'לבדוק את העותק של {file}',
  "make this Page's folder": 'ליצור את התיקייה של העמוד הזה',
  'see how much of {file} is in the Library': 'לבדוק כמה מ{file} כבר בספרייה',
  'send part {part} of {file} to the Library': 'לשלוח את {file} לספרייה',
  'send part {part} of {what}': 'לשלוח את {what}',
  "the Post's video": 'הסרטון של הפוסט',
  "the Post's cover": 'תמונת השער של הפוסט',
  "the Post's Story": 'הסטורי של הפוסט',
  "the Post's Reel": 'הריל של הפוסט',
  "the Library's storage": 'האחסון של הספרייה',
  "The Library's storage": 'האחסון של הספרייה',
  "Vellora could not reach {service} to {what}. Check this computer's internet connection, then try again.":
    'Vellora לא הצליחה להגיע אל {service} כדי {what}. בדקו את החיבור של המחשב לאינטרנט ונסו שוב.',
  "The Library's storage is busy. Try again in a minute.": 'האחסון של הספרייה עמוס. נסו שוב בעוד דקה.',
  "The Library's storage could not find it, so it may have been deleted. Look at it again.":
    'האחסון של הספרייה לא מצא את זה, אז אולי זה נמחק. בדקו שוב.',
  "The Library's storage did not accept that. Look at it again, then try once more.":
    'האחסון של הספרייה לא קיבל את זה. בדקו שוב, ואז נסו עוד פעם.',
  "The Library's storage answered in a way this version of Vellora does not know. Try again; if it keeps happening, update Vellora.":
    'האחסון של הספרייה השיב תשובה שהגרסה הזאת של Vellora לא מכירה. נסו שוב, ואם זה חוזר, עדכנו את Vellora.',
  "The Library's storage sent nothing for too long. Try again.": 'כבר זמן רב לא מגיע שום דבר. נסו שוב.',
  "Vellora could not finish downloading {file}: the connection to the Library's storage broke off after {done} of {size}. Check this computer's internet connection, then try again: the download carries on from where it stopped.":
    'ההורדה של {file} נעצרה באמצע ({done} מתוך {size}), כי החיבור נותק. בדקו את החיבור של המחשב לאינטרנט ונסו שוב: ההורדה תמשיך מהמקום שבו נעצרה.',
  'The online service sent no link to {what} with.': 'השירות המקוון לא שלח קישור שאפשר {what} איתו.',
  'The Page is not there any more.': 'העמוד כבר לא קיים.',
  "The Page's Library holds something this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.":
    'בספרייה של העמוד יש משהו שהגרסה הזאת של Vellora לא יכולה לקרוא. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
  "The online service sent something that is not the Page's Library: {problem}":
    'השירות המקוון שלח משהו שאינו הספרייה של העמוד.',

  "There is no room left on this computer's disk for Vellora's copies of the Library's files. Free some space, then try again.":
    'בדיסק של המחשב לא נשאר מקום לעותקים של קובצי הספרייה. פנו מקום ונסו שוב.',
  "There is no room left on this computer's disk for the Post's files. Free some space, then try again.":
    'בדיסק של המחשב לא נשאר מקום לקובצי הפוסט. פנו מקום ונסו שוב.',
  'Vellora could not {what} in its Library folder on this computer: {problem}':
    'Vellora לא הצליחה {what} בתיקיית הספרייה שלה במחשב הזה: {problem}',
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
  'The online service sent something that is not {name}: {problem}':
    'השירות המקוון שלח משהו אחר ממה שביקשנו.',
  'The online service sent {sent} this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון שלח משהו שהגרסה הזאת של Vellora לא יכולה לקרוא. עדכנו את Vellora. אם היא מעודכנת, התקלה בשירות המקוון.',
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
  'it did not say why': 'לא כתוב למה',
  'The online service would not take the Recipe: {problem}': 'השירות המקוון לא קיבל את המתכון: {problem}',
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
  'The online service would not take the rules and look: {problem}':
    'השירות המקוון לא קיבל את הכללים ואת המראה: {problem}',
  'read the fonts and animations': 'לקרוא את הגופנים ואת האנימציות',
  'save the fonts and animations': 'לשמור את הגופנים ואת האנימציות',
  'The online service would not take the fonts and animations: {problem}':
    'השירות המקוון לא קיבל את הגופנים ואת האנימציות: {problem}',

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
  "read the Pipeline's Recipe": 'לקרוא את המתכון של מסלול התוכן',
  "read the Pipeline's settings": 'לקרוא את ההגדרות של מסלול התוכן',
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
  'The Post has an id the online service would not take.': 'השירות המקוון לא קיבל את המזהה של הפוסט.',
  'The Pipeline has an id the online service would not take, so Vellora cannot see what it fixed on its last Posts.':
    'השירות המקוון לא קיבל את המזהה של מסלול התוכן, ולכן Vellora לא יכולה לראות מה תוקן בפוסטים האחרונים שלו.',
  "The online service sent something that is not what Vellora fixed on the Pipeline's last Posts.":
    'השירות המקוון שלח משהו שאינו התיקונים בפוסטים האחרונים של מסלול התוכן.',

  // Stats
  'read Stats': 'לקרוא את הנתונים',
  'Only a Member of the Page can read its Stats': 'רק חברי העמוד יכולים לקרוא את הנתונים שלו',
  'The online service sent something that is not the {name} of this Page: {problem}':
    'השירות המקוון שלח משהו שאינו הנתונים של העמוד הזה.',

  // Making Posts: what was pressed
  'pick the Post up': 'לאסוף את הפוסט',
  'take the Post over': 'לקחת את הפוסט',
  'make the test reel': 'ליצור את ריל הבדיקה',
  'make the test Story': 'ליצור את סטורי הבדיקה',
  'make the test picture': 'ליצור את תמונת הבדיקה',
  'make the test film': 'ליצור את סרט הבדיקה',
  'stop the test reel': 'לעצור את ריל הבדיקה',
  'stop the test Story': 'לעצור את סטורי הבדיקה',
  'stop the test picture': 'לעצור את תמונת הבדיקה',
  'stop the test film': 'לעצור את סרט הבדיקה',
  'read the test reel': 'לקרוא את ריל הבדיקה',
  'read the test Story': 'לקרוא את סטורי הבדיקה',
  'read the test picture': 'לקרוא את תמונת הבדיקה',
  'read the test film': 'לקרוא את סרט הבדיקה',
  'read the Posts this computer makes': 'לקרוא את הפוסטים שהמחשב הזה יוצר',
  'read what Carry on would keep of the Post': 'לקרוא מה יישאר מהפוסט אם ימשיכו אותו',
  'Only an Editor or a Manager of the Page can pick a Post up': 'רק עורך או מנהל של העמוד יכול לאסוף פוסט',
  'Only an Editor or a Manager of the Page can take a Post over': 'רק עורך או מנהל של העמוד יכול לקחת פוסט',
  'Only an Editor or a Manager of the Page can make its {test}':
    'רק עורך או מנהל של העמוד יכול ליצור את פוסט הבדיקה שלו',
  'Only an Editor or a Manager of the Page can stop its {test}':
    'רק עורך או מנהל של העמוד יכול לעצור את פוסט הבדיקה שלו',
  'This sign-in may not make Posts': 'אי אפשר ליצור פוסטים עם ההתחברות הזאת',
  'That Post is not waiting to be picked up any more.': 'הפוסט הזה כבר לא מחכה שיאספו אותו.',
  'That Post cannot be taken over any more.': 'כבר אי אפשר לקחת את הפוסט הזה.',
  'The {test} cannot be made now.': 'אי אפשר ליצור עכשיו את פוסט הבדיקה.',
  'The {test} is not being made any more.': 'פוסט הבדיקה כבר לא בהכנה.',
  "This sign-in is not a computer's, so Vellora cannot {what}. Sign in again.":
    'ההתחברות הזאת אינה של מחשב, ולכן Vellora לא יכולה {what}. התחברו שוב.',

  // Making Posts: what this computer asks and tells by itself
  'read the Posts it makes': 'לקרוא את הפוסטים שהיא יוצרת',
  "read which Posts' working files are due to go": 'לקרוא אילו קובצי עבודה אפשר כבר למחוק',
  'read which working files are due to go': 'לקרוא אילו קובצי עבודה אפשר כבר למחוק',
  'This sign-in may not clean up Posts': 'אי אפשר למחוק קובצי עבודה עם ההתחברות הזאת',
  "Only the Post's Maker's computer can carry it on": 'רק המחשב של היוצר יכול להמשיך את הפוסט',
  'carry a Post on after its Tool Account was signed in again': 'להמשיך פוסט אחרי שהתחברתם שוב לכלי',
  'say that the sign-in a Post waits for is back': 'לדווח שהתחברתם שוב לכלי שהפוסט מחכה לו',
  "say that a Redo waits for the Maker's OK": 'לדווח שיצירה מחדש מחכה לאישור של היוצר',
  "say that a Post waits for the Maker's OK to an extra cost": 'לדווח שפוסט מחכה לאישור של עלות נוספת',
  "say that a Redo's note needs a Recipe change": 'לדווח שבשביל ההערה צריך לשנות את המתכון',
  'say that a Post waits for a Tool Account': 'לדווח שפוסט מחכה לחשבון כלי',
  'say which step the Post is at': 'לדווח באיזה שלב הפוסט',
  'say that making stopped': 'לדווח שהיצירה נעצרה',
  'say that the test Post is made': 'לדווח שפוסט הבדיקה מוכן',
  'say that the Post is Waiting for AI usage': 'לדווח שהפוסט מחכה למכסת ה-AI',
  "say that the Post's AI usage is back": 'לדווח שמכסת ה-AI התחדשה',

  // Making Posts: answers that do not read
  '{sentence}: {problem}': '{sentence}: {problem}',
  'The online service sent something that is not a list of Posts to make':
    'השירות המקוון שלח משהו שאינו רשימת הפוסטים שצריך ליצור',
  'The online service sent something that is not a list of Posts':
    'השירות המקוון שלח משהו שאינו רשימת פוסטים',
  'The online service did not say the Post was picked up': 'השירות המקוון לא אמר שהפוסט נאסף',
  'The online service did not say the Post was taken over': 'השירות המקוון לא אמר שהפוסט נלקח',
  'The online service did not say the Post was being made again': 'השירות המקוון לא אמר שהפוסט נוצר מחדש',
  'The online service did not say the {test} was made': 'השירות המקוון לא אמר שפוסט הבדיקה בהכנה',
  'The online service did not say the {test} was stopped': 'השירות המקוון לא אמר שפוסט הבדיקה נעצר',
  'The online service did not say what Carry on would keep':
    'השירות המקוון לא אמר מה יישאר מהפוסט אם ימשיכו אותו',

  // What a step fetches when it first needs it. The files have English names, and the advice differs
  'The download was stopped.': 'ההורדה נעצרה.',
  'Vellora has nowhere to keep the files this step needs to get, so it cannot make this step. Installing Vellora again usually fixes it.':
    'ל-Vellora אין איפה לשמור את הקבצים שהשלב הזה צריך. בדרך כלל מספיק להתקין את Vellora מחדש.',
  'There is not enough room on this computer to get {name}: it needs about {needed} free on the drive Vellora keeps its files on, and {free} is free. Free some space, then {again}.':
    'אין במחשב מספיק מקום לקבצים שצריך להוריד: צריך בערך {needed}, ופנויים {free}. פנו מקום ונסו שוב.',
  'There is no room left on this computer to keep {name}. Free some space, then {again}.':
    'לא נשאר במחשב מקום לקבצים שצריך להוריד. פנו מקום ונסו שוב.',
  'Vellora could not get {name}: this computer could not reach the site it comes from, or the connection dropped. Check that it is online, then {again}. What arrived is kept, and the download goes on from there.':
    'ההורדה לא הצליחה, כי המחשב לא הגיע לאתר או שהחיבור נותק. בדקו שהמחשב מחובר לאינטרנט ונסו שוב. ההורדה תמשיך מהמקום שבו נעצרה.',
  'Vellora could not get {name}: nothing more arrived for {minutes} minutes, so Vellora stopped it. Check that this computer is online, then {again}. What arrived is kept, and the download goes on from there.':
    'ההורדה נעצרה, כי כבר כמה דקות לא מגיע שום דבר. בדקו שהמחשב מחובר לאינטרנט ונסו שוב. ההורדה תמשיך מהמקום שבו נעצרה.',
  'Vellora could not get {name}: the site no longer has the file Vellora knows it by. A newer Vellora will know where to find it.':
    'הקבצים שצריך להוריד כבר לא נמצאים באתר. גרסה חדשה יותר של Vellora תדע איפה למצוא אותם.',
  'Vellora did not use {name}: what arrived was not the file Vellora expected (its fingerprint did not match), so Vellora threw it away and kept nothing of it. {again} to fetch it afresh. If this keeps happening, a network that changes what it carries may be the cause.':
    'הגיע קובץ אחר מזה ש-Vellora ציפתה לו, ולכן היא מחקה אותו. נסו שוב. אם זה חוזר, אולי הרשת שלכם משנה קבצים בדרך.',
  'The network refused the download of {name}: a company network or firewall is the usual reason. Ask whoever looks after it to allow the download, then {again}.':
    'הרשת חסמה את ההורדה, בדרך כלל בגלל רשת של חברה או חומת אש. בקשו ממי שאחראי עליה לאפשר את ההורדה ונסו שוב.',
  'The connection for {name} failed a security check, which a company network that inspects traffic often causes. Ask whoever looks after the network to allow the download, then {again}.':
    'החיבור לא עבר בדיקת אבטחה, בדרך כלל בגלל רשת של חברה. בקשו ממי שאחראי עליה לאפשר את ההורדה ונסו שוב.',
  'The site {name} comes from had a problem and did not send it. Try again in a few minutes: then {again}.':
    'יש בעיה באתר שמורידים ממנו. נסו שוב בעוד כמה דקות.',
  'This computer would not let Vellora save {name}: a security program is the usual reason. Allow Vellora in it, then {again}.':
    'המחשב לא נתן ל-Vellora לשמור את מה שהורד, בדרך כלל בגלל תוכנת אבטחה. אשרו בה את Vellora ונסו שוב.',
  'Vellora has no safe way to get {name} yet: the file it would fetch has no fingerprint to check it by, so it fetches nothing. A newer Vellora will have one.':
    'ל-Vellora עוד אין דרך בטוחה להוריד את מה שצריך. בגרסה חדשה יותר תהיה.',
  'Vellora cannot get {name} on this computer: it only comes for Windows so far. Nothing was fetched.':
    'מה שצריך להוריד קיים בינתיים רק ל-Windows, ולכן שום דבר לא הורד.',
  'Vellora got {name} but could not set it up on this computer: a security program may be blocking it. {again}; if it keeps failing, allow Vellora in the security program.':
    'ההורדה הסתיימה, אבל ההתקנה לא הצליחה. אולי תוכנת אבטחה חוסמת אותה. נסו שוב, ואם זה חוזר, אשרו בה את Vellora.',

  // Tools
  'sign in to {name}': 'להתחבר ל{name}',
  "Vellora could not reach {name}. Check this computer's internet connection, then try again.":
    'Vellora לא הצליחה להגיע אל {name}. בדקו את החיבור של המחשב לאינטרנט ונסו שוב.',
  '{why} Try again; if it keeps happening, update Vellora.': '{why} נסו שוב, ואם זה חוזר, עדכנו את Vellora.',
  'Its sign-in page could not be found.': 'דף ההתחברות לא נמצא.',
  "The sign-in that answered was not {name}'s own, so Vellora stopped. {name} has to fix its sign-in on its side; if this keeps happening, update Vellora.":
    'דף ההתחברות שענה אינו של {name}, ולכן Vellora עצרה. רק {name} יכול לתקן את זה. אם זה חוזר, עדכנו את Vellora.',
  'Its sign-in is missing a safety check that Vellora needs. {name} has to fix its sign-in on its side; if this keeps happening, update Vellora.':
    'בהתחברות חסרה בדיקת בטיחות ש-Vellora צריכה. רק {name} יכול לתקן את זה. אם זה חוזר, עדכנו את Vellora.',
  'Its sign-in pointed Vellora to an address that is not safe to use. {name} has to fix its sign-in on its side; if this keeps happening, update Vellora.':
    'ההתחברות הפנתה את Vellora לכתובת לא בטוחה. רק {name} יכול לתקן את זה. אם זה חוזר, עדכנו את Vellora.',
  '{name} would not accept Vellora. {name} has to fix its sign-in on its side; if this keeps happening, update Vellora.':
    '{name} לא מקבל את Vellora. רק {name} יכול לתקן את זה. אם זה חוזר, עדכנו את Vellora.',
  'Vellora could not renew its sign-in to {name} just now. Try again in a moment.':
    'Vellora לא הצליחה לחדש עכשיו את ההתחברות ל{name}. נסו שוב עוד רגע.',
  "{name} did not accept Vellora's sign-in. Sign in to {name} again.":
    '{name} לא קיבל את ההתחברות של Vellora. התחברו אליו שוב.',
  "{name}'s answer to {call} was not JSON: {said}": 'Vellora לא יכולה לקרוא את התשובה של {name}.',
  "{name}'s answer from {call} was not JSON: {said}": 'Vellora לא יכולה לקרוא את התשובה של {name}.',
  "{name}'s answer from {call} was not a result.": 'Vellora לא יכולה לקרוא את התשובה של {name}.',
  '{name} ended its answer to {call} without answering it.': 'התשובה של {name} נקטעה באמצע.',
  '{name} could not run {call}: {said}': '{name} לא הצליח לעשות את זה: {said}',
  '{name} refused {call}: {said}': '{name} סירב לעשות את זה: {said}',

  // The system
  'ask macOS about the login item': 'לברר מול macOS אם היא נפתחת עם המחשב',
  'open System Settings': 'לפתוח את הגדרות המערכת',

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
  '{name} is not JSON: {problem}': 'הקובץ אינו JSON תקין ({name}): {problem}',
  'Cannot read {name} ({file}): {problem}': 'אי אפשר לקרוא את הקובץ {file}: {problem}',
  "That Page's Library is full ({room}), so it has no storage left for the copy.":
    'הספרייה של העמוד ההוא מלאה ({room}), ואין בה מקום לעותק.',
  "That Page's Library is over its storage: it {over}, so it takes no copy until it fits.":
    'הספרייה של העמוד ההוא עברה את נפח האחסון: היא {over}, ולכן לא תקבל עותקים עד שיתפנה מקום.',
  'holds a little more than the {has} the Plan has': 'מחזיקה קצת יותר מ{has} שיש במנוי',
  'holds {holds} and the Plan has {has}': 'מחזיקה {holds}, ובמנוי יש {has}',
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

import type { WordTable } from '@vellora/records/core/words.ts'

/** Why something asked of a Post was not done. */
export const HEBREW_POST_REFUSALS: WordTable = {
  'read the Post': 'לקרוא את הפוסט',
  "play the Post's video": 'לנגן את הסרטון של הפוסט',
  'approve the Post': 'לאשר את הפוסט',
  "save the Post's captions": 'לשמור את הכיתובים של הפוסט',
  'send the Post back for its fix': 'להחזיר את הפוסט לתיקון',
  'send the Post back with your note': 'להחזיר את הפוסט עם ההערה שלכם',
  'say OK to the Redo': 'לאשר את היצירה מחדש',
  'make the Post again': 'ליצור את הפוסט שוב',
  'make the Post again on this computer': 'ליצור את הפוסט שוב במחשב הזה',
  'stop the new version': 'לעצור את הגרסה החדשה',
  'You picked this Post up on another of your computers, and it is made there.':
    'אספתם את הפוסט הזה במחשב אחר שלכם, והוא נוצר שם.',
  '{name} picked this Post up before you, and makes it now.':
    '{name} הקדים אתכם ואסף את הפוסט הזה, והוא נוצר עכשיו.',
  'This Post is not being made again any more. Look at it again.':
    'הפוסט הזה כבר לא נוצר מחדש. בדקו אותו שוב.',
  'Another computer makes this Post again now, so there is nothing to take over. Look at it again to see whose.':
    'מחשב אחר יוצר עכשיו את הפוסט הזה מחדש, ולכן אין מה לקחת. פתחו אותו שוב כדי לראות של מי.',
  'This computer cannot make this Post: making is off here for its Page, or its video is on the other computer.':
    'המחשב הזה לא יכול ליצור את הפוסט הזה: היצירה לעמוד שלו כבויה כאן, או שהסרטון שלו נמצא במחשב האחר.',
  'make the step again': 'להריץ את השלב שוב',
  'order the step again': 'להזמין את השלב שוב',
  'say OK to the extra cost': 'לאשר את העלות הנוספת',
  'answer the extra cost': 'להשיב על העלות הנוספת',
  'stop making the Post': 'לעצור את יצירת הפוסט',
  'let the Post go': 'לשחרר את הפוסט',
  'pull the Post from the schedule': 'לבטל את תזמון הפוסט',
  'delete the Post': 'למחוק את הפוסט',
  'publish the Post again': 'לפרסם את הפוסט שוב',
  'publish the Post now': 'לפרסם את הפוסט עכשיו',
  'post the Post now': 'להעלות את הפוסט עכשיו',
  "save the Post's Channels": 'לשמור את הערוצים של הפוסט',
  'ask TikTok what the account allows': 'לברר ב-TikTok מה החשבון מאפשר',
  "save the Post's TikTok choices": 'לשמור את הבחירות ל-TikTok של הפוסט',
  "change the Post's cover": 'לשנות את תמונת השער של הפוסט',
  "read the Post's pictures": 'לקרוא את התמונות של הפוסט',
  "change the Post's pictures": 'לשנות את התמונות של הפוסט',
  'add a picture to the Post': 'להוסיף תמונה לפוסט',
  "read the Post's music": 'לקרוא את המוזיקה של הפוסט',
  "change the Post's music": 'לשנות את המוזיקה של הפוסט',
  "make Posts of the video's other parts": 'ליצור פוסטים מהחלקים האחרים של הסרטון',
  'see which notes are kept': 'לראות אילו הערות נשמרו',
  'keep the note': 'לשמור את ההערה',
  "keep the Post's notes for next time": 'לשמור את ההערות על הפוסט לפעם הבאה',
  "ask TikTok or save the Post's TikTok choices": 'לברר ב-TikTok או לשמור את הבחירות ל-TikTok של הפוסט',
  "read or change the Post's cover": 'לקרוא או לשנות את תמונת השער של הפוסט',
  "read or change the Post's pictures": 'לקרוא או לשנות את התמונות של הפוסט',
  "read or change the Post's music": 'לקרוא או לשנות את המוזיקה של הפוסט',

  'Only an Editor or a Manager of the Page can approve its Posts':
    'רק עורך או מנהל של העמוד יכול לאשר את הפוסטים שלו',
  "Only an Editor or a Manager of the Page can change its Posts' captions":
    'רק עורך או מנהל של העמוד יכול לשנות את הכיתובים של הפוסטים שלו',
  'Only an Editor or a Manager of the Page can send its Posts back for a fix':
    'רק עורך או מנהל של העמוד יכול להחזיר פוסטים לתיקון',
  'Only an Editor or a Manager of the Page can send its Posts back with a note':
    'רק עורך או מנהל של העמוד יכול להחזיר פוסטים עם הערה',
  'Only an Editor or a Manager of the Page can say OK to a Redo':
    'רק עורך או מנהל של העמוד יכול לאשר יצירה מחדש',
  'Only an Editor or a Manager of the Page can make its Posts again':
    'רק עורך או מנהל של העמוד יכול ליצור שוב את הפוסטים שלו',
  'Only an Editor or a Manager of the Page can answer an extra cost':
    'רק עורך או מנהל של העמוד יכול להשיב על עלות נוספת',
  'Only an Editor or a Manager of the Page can pull a Post from the schedule':
    'רק עורך או מנהל של העמוד יכול לבטל תזמון של פוסט',
  'Only an Editor or a Manager of the Page can delete a Post': 'רק עורך או מנהל של העמוד יכול למחוק פוסט',
  'Only an Editor or a Manager of the Page can let go of a Post': 'רק עורך או מנהל של העמוד יכול לשחרר פוסט',
  'Only an Editor or a Manager of the Page can publish its Posts again':
    'רק עורך או מנהל של העמוד יכול לפרסם שוב את הפוסטים שלו',
  'Only an Editor or a Manager of the Page can publish a Post now':
    'רק עורך או מנהל של העמוד יכול לפרסם פוסט עכשיו',
  'Only an Editor or a Manager of the Page can post a Post now':
    'רק עורך או מנהל של העמוד יכול להעלות פוסט עכשיו',
  "Only an Editor or a Manager of the Page can change a Post's Channels":
    'רק עורך או מנהל של העמוד יכול לשנות את הערוצים של פוסט',
  "Only an Editor or a Manager of the Page can pick a Post's TikTok choices":
    'רק עורך או מנהל של העמוד יכול לקבוע את הבחירות ל-TikTok של פוסט',
  "Only an Editor or a Manager of the Page can change a Post's TikTok choices":
    'רק עורך או מנהל של העמוד יכול לשנות את הבחירות ל-TikTok של פוסט',
  "Only an Editor or a Manager of the Page can change a Post's cover":
    'רק עורך או מנהל של העמוד יכול לשנות את תמונת השער של פוסט',
  "Only an Editor or a Manager of the Page can change a Post's pictures":
    'רק עורך או מנהל של העמוד יכול לשנות את התמונות של פוסט',
  "Only an Editor or a Manager of the Page can make Posts of a video's other parts":
    'רק עורך או מנהל של העמוד יכול ליצור פוסטים מחלקים אחרים של סרטון',
  'Only someone who may approve a Post can change its music':
    'רק מי שרשאי לאשר פוסט יכול לשנות את המוזיקה שלו',

  'That is not an extra cost Vellora knows how to OK.': 'זו לא עלות נוספת ש-Vellora יודעת לאשר.',
  'Those are not pictures of the Post.': 'אלה לא תמונות של הפוסט.',
  "Vellora does not know what to do with the Post's music.": 'Vellora לא יודעת מה לעשות במוזיקה של הפוסט.',
  'The online service sent {sent} this version of Vellora cannot read ({problem}). {closing}':
    'השירות המקוון שלח משהו שהגרסה הזאת של Vellora לא יכולה לקרוא. פתחו שוב את הפוסט: ייתכן שהפעולה בוצעה.',
  'Vellora sends a cover as a JPEG. Save that picture as a JPEG and pick it again.':
    'Vellora שולחת תמונת שער כ-JPEG. שמרו את התמונה כ-JPEG ובחרו אותה שוב.',
  'Only an Editor of the Page can keep a note for every later Post.':
    'רק עורך של העמוד יכול לשמור הערה לכל הפוסטים הבאים.',
  'That note is not there any more. Look at the Post again.': 'ההערה הזאת כבר לא קיימת. פתחו שוב את הפוסט.',
  'That Version of the Post is not there any more. Look at the Post again.':
    'הגרסה הזאת של הפוסט כבר לא קיימת. פתחו שוב את הפוסט.',
  'The pictures were changed while you were looking. Look at the Post again.':
    'התמונות השתנו בינתיים. פתחו שוב את הפוסט.',
  "This Post's music can't be changed now. Look at the Post again.":
    'אי אפשר לשנות עכשיו את המוזיקה של הפוסט. פתחו שוב את הפוסט.',
  'Making is switched off for this Page on the computer that made this Post.':
    'היצירה עבור העמוד הזה כבויה במחשב שיצר את הפוסט.',
  "This Pipeline isn't making Posts now, so the other parts have no Slot.":
    'מסלול התוכן הזה לא יוצר פוסטים כרגע, ולכן אין משבצות לחלקים האחרים.',
  'A Post of this Pipeline has {pictures}.': 'בפוסט של מסלול התוכן הזה יש {pictures}.',
  'A Post has {min} to {max} pictures, and this one has {count}.':
    'בפוסט יש {min} עד {max} תמונות, ובפוסט הזה יש {count}.',
  'A picture of this Post is a JPEG in the shape {ratio}.': 'תמונה בפוסט הזה צריכה להיות JPEG ביחס {ratio}.',
  "That frame is not one of this Post's. Look at the Post again.":
    'הפריים הזה לא שייך לפוסט. פתחו שוב את הפוסט.',
  'The pictures are not there any more. Look at the Post again.': 'התמונות כבר לא קיימות. פתחו שוב את הפוסט.',
  'This Post is not waiting for approval any more, so its pictures cannot be changed.':
    'הפוסט כבר לא ממתין לאישור, ולכן אי אפשר לשנות את התמונות שלו.',
  'A newer Version of the Post has its own pictures. Look at the Post again.':
    'לגרסה חדשה יותר של הפוסט יש תמונות משלה. פתחו שוב את הפוסט.',
  'This Post has no pictures to change.': 'בפוסט הזה אין תמונות לשנות.',
  'The online service could not keep that picture. Try adding it again.':
    'השירות המקוון לא הצליח לשמור את התמונה. נסו להוסיף אותה שוב.',
  'That picture is too large.': 'התמונה גדולה מדי.',
  'This Post has no music to change: only a Post of pictures has.':
    'בפוסט הזה אין מוזיקה לשנות: רק לפוסט של תמונות יש.',
  "That track is not in the Pipeline's Music Folder any more. Look at the Post again.":
    'השיר הזה כבר לא בתיקיית המוזיקה של מסלול התוכן. פתחו שוב את הפוסט.',
  'The Post changed while its other parts were being made into Posts. Look at the Post again.':
    'הפוסט השתנה בזמן שנוצרו פוסטים מהחלקים האחרים שלו. פתחו שוב את הפוסט.',
  'A Channel in the changes is not one this Post goes to any more. Look at the Post again.':
    'הפוסט כבר לא יוצא לאחד הערוצים ששיניתם. פתחו שוב את הפוסט.',
  'That TikTok Channel is not on this Post any more. Look at the Post again.':
    'ערוץ ה-TikTok הזה כבר לא בפוסט. פתחו שוב את הפוסט.',
  'The Post was not approved. {problems}': 'הפוסט לא אושר. {problems}',
  'The caption was not saved. {problems}': 'הכיתוב לא נשמר. {problems}',
  'The Post was not posted. {problems}': 'הפוסט לא פורסם. {problems}',
  'The Post was not approved.': 'הפוסט לא אושר.',
  'The caption was not saved.': 'הכיתוב לא נשמר.',
  'Its login has expired.': 'ההתחברות של הערוץ פגה.',
  'The online service did not take those TikTok choices.': 'השירות המקוון לא קיבל את הבחירות האלה ל-TikTok.',
  'The online service did not take {sent}, and {outcome}.':
    'השירות המקוון לא קיבל את מה ש-Vellora שלחה, והפעולה לא בוצעה.',
  'The online service sent {sent} this version of Vellora cannot read.':
    'השירות המקוון שלח משהו שהגרסה הזאת של Vellora לא יכולה לקרוא.',
  'Vellora cannot save those changes: {problem}': 'Vellora לא יכולה לשמור את השינויים האלה: {problem}',
  'Vellora cannot save those TikTok choices: {problem}':
    'Vellora לא יכולה לשמור את הבחירות האלה ל-TikTok: {problem}',
  "The online service did not change the Post's cover, and Vellora does not know why. Look at the Post again.":
    'השירות המקוון לא שינה את תמונת השער של הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  "The online service did not change the Post's music, and Vellora does not know why. Look at the Post again.":
    'השירות המקוון לא שינה את המוזיקה של הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  "The online service did not change the Post's pictures, and Vellora does not know why. Look at the Post again.":
    'השירות המקוון לא שינה את התמונות של הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not take your answer, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא קיבל את התשובה שלכם, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not do that, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא ביצע את זה, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not make the Post again, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא התחיל ליצור את הפוסט מחדש, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not make the step again, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא התחיל ליצור את השלב מחדש, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not let the Post go, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא שחרר את הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not publish the Post again, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא פרסם את הפוסט שוב, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not change the Post, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא שינה את הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not publish the Post now, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא פרסם את הפוסט עכשיו, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not post the Post now, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא פרסם את הפוסט עכשיו, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  "The online service did not change the Post's Channels, and Vellora does not know why. Look at the Post again.":
    'השירות המקוון לא שינה את הערוצים של הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  "The online service did not change the Post's TikTok choices, and Vellora does not know why. Look at the Post again.":
    'השירות המקוון לא שינה את הבחירות ל-TikTok בפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not send the Post back, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא החזיר את הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not approve the Post, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא אישר את הפוסט, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not save the caption, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא שמר את הכיתוב, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not take your OK, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא קיבל את האישור שלכם, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט.',
  'The online service did not accept Retry, and Vellora does not know why. Look at the Post again, then try Retry once more.':
    'השירות המקוון לא קיבל את הניסיון החוזר, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט, ואז נסו עוד פעם.',
  'The online service did not accept Publish now, and Vellora does not know why. Look at the Post again, then try Publish now once more.':
    'השירות המקוון לא קיבל את הפרסום, ו-Vellora לא יודעת למה. בדקו שוב את הפוסט, ואז נסו לפרסם עוד פעם.',
  'The online service did not take the request, and the Post was not posted.':
    'השירות המקוון לא קיבל את הבקשה, והפוסט לא פורסם.',
  'The online service did not take the captions, and the Post was not approved.':
    'השירות המקוון לא קיבל את הכיתובים, והפוסט לא אושר.',
  'The online service did not take the caption, and it was not saved.':
    'השירות המקוון לא קיבל את הכיתוב, והוא לא נשמר.',
  'The Post was not posted.': 'הפוסט לא פורסם.',
  'Look at the Post again: the cover may be changed.': 'בדקו שוב את הפוסט: ייתכן שתמונת השער השתנתה.',
  'Look at the Post again: it may be being made.': 'בדקו שוב את הפוסט: ייתכן שהוא כבר בהכנה.',
  'Look at the Post again: it may be being remade.': 'בדקו שוב את הפוסט: ייתכן שהוא כבר נוצר מחדש.',
  'Look at the Post again: it may be let go.': 'בדקו שוב את הפוסט: ייתכן שהוא שוחרר.',
  'Look at the Post again: they may be saved.': 'בדקו שוב את הפוסט: ייתכן שהשינויים נשמרו.',
  'Look at the Post again: it may be saved.': 'בדקו שוב את הפוסט: ייתכן שהשינוי נשמר.',
  'Look at the Post again: it may be stopped.': 'בדקו שוב את הפוסט: ייתכן שהוא נעצר.',
  'Look at the Post again: it may be being published.': 'בדקו שוב את הפוסט: ייתכן שהוא כבר מתפרסם.',
  'Look at the Post again: it may be approved.': 'בדקו שוב את הפוסט: ייתכן שהוא אושר.',
  "The online service sent an answer about the Post's music that this version of Vellora cannot read. Look at the Post again.":
    'השירות המקוון שלח תשובה על המוזיקה של הפוסט שהגרסה הזאת של Vellora לא יכולה לקרוא. בדקו שוב את הפוסט.',
  "The online service sent an answer about the Post's music that this version of Vellora cannot read. Look at the Post again: the change may be made.":
    'השירות המקוון שלח תשובה על המוזיקה של הפוסט שהגרסה הזאת של Vellora לא יכולה לקרוא. בדקו שוב את הפוסט: ייתכן שהשינוי בוצע.',
  'The online service sent an answer about the new Posts that this version of Vellora cannot read. Look at the Post again: they may be made.':
    'השירות המקוון שלח תשובה על הפוסטים החדשים שהגרסה הזאת של Vellora לא יכולה לקרוא. בדקו שוב את הפוסט: ייתכן שהם נוצרו.',
  'The online service sent an answer to Publish now this version of Vellora cannot read. Look at the Post again: it may be publishing.':
    'השירות המקוון שלח תשובה על הפרסום שהגרסה הזאת של Vellora לא יכולה לקרוא. בדקו שוב את הפוסט: ייתכן שהוא כבר מתפרסם.',
  'The online service sent an answer to Post now this version of Vellora cannot read. Look at the Post again: it may be going out.':
    'השירות המקוון שלח תשובה על הפרסום שהגרסה הזאת של Vellora לא יכולה לקרוא. בדקו שוב את הפוסט: ייתכן שהוא כבר יוצא.',
  'The online service sent something about the TikTok account that this version of Vellora cannot read.':
    'השירות המקוון שלח על חשבון ה-TikTok משהו שהגרסה הזאת של Vellora לא יכולה לקרוא.',
  "Those are not Channels of Vellora's.": 'אלה לא ערוצים של Vellora.',
  "That is not a note of the Post's.": 'זו לא הערה של הפוסט.',
  "That is not a track of the Pipeline's Music Folder.": 'זה לא שיר מתיקיית המוזיקה של מסלול התוכן.',
  'Vellora did not say whether to pull the Post from the schedule or delete it.':
    'Vellora לא אמרה אם להוציא את הפוסט מהתזמון או למחוק אותו.',
  'pull the Post from the schedule or delete it': 'להוציא את הפוסט מהתזמון או למחוק אותו',
  'That is not a picture Vellora can use as a cover.': 'Vellora לא יכולה להשתמש בתמונה הזאת כתמונת שער.',
  'That is not a picture Vellora can add.': 'Vellora לא יכולה להוסיף את התמונה הזאת.',
  'Those are not parts of the video that Vellora can make Posts of.':
    'Vellora לא יכולה ליצור פוסטים מהחלקים האלה של הסרטון.',
  'Update Vellora; if it is up to date, the online service is at fault.':
    'עדכנו את Vellora. אם היא מעודכנת, התקלה היא בשירות המקוון.',
  'Look at the Post again.': 'פתחו שוב את הפוסט.',
  'Look at the Post again: {thing} may be {done}.': 'פתחו שוב את הפוסט: ייתכן שהפעולה בוצעה.',
  'The online service did not {action}, and Vellora does not know why. Look at the Post again, then try {button} once more.':
    'השירות המקוון לא ביצע את הפעולה, ו-Vellora לא יודעת למה. פתחו שוב את הפוסט, ואז נסו שוב.',
  'The online service did not {action}, and Vellora does not know why. Look at the Post again.':
    'השירות המקוון לא ביצע את הפעולה, ו-Vellora לא יודעת למה. פתחו שוב את הפוסט.',
}

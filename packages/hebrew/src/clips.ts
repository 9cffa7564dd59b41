import type { WordTable } from '@vellora/records/core/words.ts'

/** Clips from Snipwell. */
export const HEBREW_CLIPS: WordTable = {
  // Choosing the folder and the Pipeline
  'Snipwell drops each Clip in a folder. Vellora takes the Clips from there and makes each one a Post of the Pipeline you choose.':
    'התוכנה Snipwell שמה כל קליפ בתיקייה. Vellora לוקחת משם את הקליפים והופכת כל אחד לפוסט של מסלול התוכן שתבחרו.',
  'Where Snipwell drops its Clips. Vellora only reads it: it never changes, moves or deletes anything in that folder.':
    'המקום שבו Snipwell שמה את הקליפים. Vellora רק קוראת ממנו: היא לא משנה, לא מעבירה ולא מוחקת דבר בתיקייה הזו.',
  'No folder chosen': 'לא נבחרה תיקייה',
  'Choose folder': 'בחירת תיקייה',
  'Change folder': 'החלפת תיקייה',
  'The folder is not there': 'התיקייה לא נמצאת',
  'Stop taking Clips': 'הפסקת לקיחת הקליפים',
  'Unsaved Clips from Snipwell change': 'שינוי שלא נשמר בקליפים מ-Snipwell',
  'Clip Pipeline': 'מסלול התוכן של הקליפים',
  'The Pipeline each Clip becomes a Post of. Only Pipelines made from Clips, on Pages where you can make Posts, are here.':
    'מסלול התוכן שכל קליפ הופך לפוסט שלו. מופיעים כאן רק מסלולים שנוצרים מקליפים, בעמודים שבהם אתם יכולים ליצור פוסטים.',
  'Reading your Pipelines': 'קוראים את מסלולי התוכן שלכם',
  '{pipeline} is gone, or you no longer make Posts on its Page. No Clips are taken until you choose another.':
    'המסלול ״{pipeline}״ כבר לא קיים, או שאתם כבר לא יוצרים פוסטים בעמוד שלו. קליפים לא יילקחו עד שתבחרו מסלול אחר.',
  'No Pipeline makes Posts from Clips yet. On a Page where you can make Posts, make a Reel Pipeline and choose Made from: Clips from Snipwell.':
    'עדיין אין מסלול תוכן שיוצר פוסטים מקליפים. בעמוד שבו אתם יכולים ליצור פוסטים, צרו מסלול של רילס ובחרו שייווצר מקליפים מ-Snipwell.',
  'Vellora looks there every 15 minutes, and each time it starts. A Clip that is still being written waits until it is whole.':
    'Vellora בודקת שם כל 15 דקות, ובכל פעם שהיא נפתחת. קליפ שעוד נכתב מחכה עד שיהיה שלם.',
  'New ones are looked for every 15 minutes.': 'קליפים חדשים נבדקים כל 15 דקות.',
  'Vellora will stop taking Clips from Snipwell.': 'Vellora תפסיק לקחת קליפים מ-Snipwell.',
  'Choose the Handoff folder.': 'בחרו את תיקיית ההעברה.',
  'Clips in this folder will go to {pipeline} on {page}.':
    'הקליפים שבתיקייה הזו יעברו אל ״{pipeline}״ בעמוד ״\u2068{page}\u2069״.',
  'Choose the Clip Pipeline these Clips go to.': 'בחרו את מסלול התוכן שאליו יעברו הקליפים.',
  'No Clips are taken on this computer.': 'במחשב הזה לא נלקחים קליפים.',
  'Its Clip Pipeline is gone. Choose another.': 'מסלול התוכן של הקליפים כבר לא קיים. בחרו מסלול אחר.',
  'Clips go to {pipeline} on {page}.': 'הקליפים עוברים אל ״{pipeline}״ בעמוד ״\u2068{page}\u2069״.',
  '{pipeline} on {page} is not on. Its Clips wait in their folder.':
    '״{pipeline}״ בעמוד ״\u2068{page}\u2069״ לא פועל. הקליפים שלו מחכים בתיקייה שלהם.',
  'That is not a setting of Clips from Snipwell.': 'זו לא הגדרה של קליפים מ-Snipwell.',
  'That folder is not there.': 'התיקייה הזו לא נמצאת.',
  'That Pipeline does not make Posts from Clips on a Page where you can make Posts.':
    'מסלול התוכן הזה לא יוצר פוסטים מקליפים בעמוד שבו אתם יכולים ליצור פוסטים.',
  Framing: 'מסגור',

  // Why a Clip was left out
  'it has no clip.json': 'אין בו clip.json',
  'it has no clip.mp4': 'אין בו clip.mp4',
  'its clip.mp4 is not a file': 'מה שנקרא בו clip.mp4 אינו קובץ',
  'its clip.mp4 is empty': 'הקובץ clip.mp4 שלו ריק',
  'its clip.json is not readable JSON': 'הקובץ clip.json שלו אינו JSON תקין',
  "its clip.json is not a Clip's details": 'בקובץ clip.json שלו אין פרטים של קליפ',
  'its clip.json is version {version}, and this Vellora reads version {known}':
    'הקובץ clip.json שלו בגרסה {version}, ו-Vellora הזאת קוראת גרסה {known}',
  'its clip.json has no usable {field}': 'בקובץ clip.json שלו אין ערך תקין של {field}',

  // The Slot that a Clip takes
  'Next free Slot: {slot}': 'המשבצת הפנויה הבאה: {slot}',
  'No free Slot': 'אין משבצת פנויה',

  // Calls to the online service
  'read which Clips are taken': 'לקרוא אילו קליפים נלקחו',
  'give the Clip to its Pipeline': 'למסור את הקליפ למסלול התוכן שלו',
  "tell the Page's Editors a Clip could not be read": 'להודיע לעורכי העמוד שאי אפשר לקרוא קליפ',
  'tell the online service about the Handoff folder': 'לעדכן את השירות המקוון על תיקיית ההעברה',
  "read the Page's Pipelines": 'לקרוא את מסלולי התוכן של העמוד',
  'The online service sent something that is not a list of taken Clips.':
    'השירות המקוון שלח משהו שאינו רשימה של קליפים שנלקחו.',
  'The online service sent something that is not a list of Pipelines.':
    'השירות המקוון שלח משהו שאינו רשימה של מסלולי תוכן.',
  'read the Clips setting': 'לקרוא את ההגדרה של הקליפים',
  'save the Clips setting': 'לשמור את ההגדרה של הקליפים',
  'read your Clip Pipelines': 'לקרוא את מסלולי הקליפים שלכם',
  'choose a folder': 'לבחור תיקייה',
  'The Clip Pipeline is gone.': 'מסלול הקליפים כבר לא קיים.',
  'Only an Editor or a Manager of the Page can make Posts from Clips':
    'רק עורכים ומנהלים של העמוד יכולים ליצור פוסטים מקליפים',
  'Only an Editor or a Manager of the Page can say so': 'רק עורכים ומנהלים של העמוד יכולים להודיע על כך',
}

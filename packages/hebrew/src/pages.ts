import type { WordTable } from '@vellora/records/core/words.ts'

/** A Page: its name, colour and settings. */
export const HEBREW_PAGES: WordTable = {
  'Opening Page settings…': 'פותחים את הגדרות העמוד…',
  'Page settings did not open': 'הגדרות העמוד לא נפתחו',
  'Only a Manager can open Page settings': 'רק מנהל יכול לפתוח את הגדרות העמוד',
  'Members shows who manages {pageName}.': 'במסך חברי הצוות רואים מי מנהל את ״\u2068{pageName}\u2069״.',
  'Created by @{username} on {date}': 'נוצר על ידי \u2068@{username}\u2069 ב{date}',
  'Name and colour': 'שם וצבע',
  "The Page's name": 'שם העמוד',
  'Only the name in Vellora changes. Each Channel keeps its own handle.':
    'רק השם ב-Vellora משתנה. כל ערוץ שומר על השם שלו.',
  'Renamed to {name}. Every Member sees the new name.':
    'השם שונה ל-״{name}״. כל חברי הצוות רואים את השם החדש.',
  Colour: 'צבע',
  'Tells Pages apart in the switcher, the Calendar and notifications.':
    'מבדיל בין עמודים בבורר העמודים, בלוח השנה ובהתראות.',
  'Colour changed for everyone on {name}.': 'הצבע השתנה אצל כולם בעמוד ״{name}״.',
  Logo: 'לוגו',
  'Logo file': 'קובץ לוגו',
  'Upload logo': 'להעלות לוגו',
  'Replace logo': 'להחליף לוגו',
  'Remove logo': 'הסר לוגו',
  "Shown instead of the initials wherever the Page's tile is: the switcher, Home, the Calendar, notifications and Invitations.":
    'מוצג במקום ראשי התיבות בכל מקום שבו מופיע סמל העמוד: בבורר העמודים, במסך הבית, בלוח השנה, בהתראות ובהזמנות.',
  'PNG, JPG or SVG, up to {most}. Vellora crops it to a square from the middle.':
    'קובץ PNG,\u200f JPG או SVG, עד {most}.\u200f Vellora חותכת ממנו ריבוע מהמרכז.',
  'Logo changed for everyone on {name}.': 'הלוגו השתנה אצל כולם בעמוד ״{name}״.',
  'Logo removed. {name} shows its initials again.': 'הלוגו הוסר. העמוד ״{name}״ מוצג שוב בראשי תיבות.',
  'Can change this screen': 'יכולים לשנות את המסך הזה',
  'Change in Members': 'לשנות בחברי הצוות',
  'Delete Page': 'מחיקת העמוד',
  'Removes everything below for good:': 'מסירה לתמיד את כל אלה:',
  '{first} and {second}': '{first} ו{second}',
  '{count} Pipelines': { one: 'מסלול תוכן אחד', other: '{count} מסלולי תוכן' },
  'The Library ({size})': 'הספרייה ({size})',
  '{count} Channel logins': { one: 'התחברות לערוץ אחד', other: '{count} התחברויות לערוצים' },
  'Access for {plural}': 'הגישה של {plural}',
  '{count} Members': { one: 'חבר צוות אחד', other: '{count} חברי צוות' },
  'Delete {pageName}?': 'למחוק את ״\u2068{pageName}\u2069״?',
  '{first}, {second} and the Library ({size}) are deleted': '{first}, {second} והספרייה ({size}) יימחקו',
  "Scheduled Posts won't publish": 'פוסטים מתוזמנים לא יתפרסמו',
  "Its Channels disconnect; what's already published stays on each platform":
    'הערוצים ינותקו; מה שכבר פורסם יישאר בכל רשת',
  '1 Member loses access and is told': 'חבר צוות אחד יאבד את הגישה ויקבל הודעה',
  '{members} Members lose access and are told': '{members} חברי צוות יאבדו את הגישה ויקבלו הודעה',
  "Type the Page's name to confirm": 'הקלידו את שם העמוד כדי לאשר',
  'Delete forever': 'למחוק לתמיד',
  '@{username} deleted {name}. Posts already published stay on each platform.':
    'העמוד ״{name}״ נמחק על ידי \u2068@{username}\u2069. פוסטים שכבר פורסמו נשארים בכל רשת.',
  'Deleting…': 'מוחקים…',

  // Refusals
  "read the Page's settings": 'לקרוא את הגדרות העמוד',
  "the Page's settings": 'הגדרות העמוד',
  'Only a Manager of the Page can open its settings': 'רק מנהל של העמוד יכול לפתוח את ההגדרות שלו',
  'save the Page': 'לשמור את העמוד',
  'Only a Manager of the Page can change it': 'רק מנהל של העמוד יכול לשנות אותו',
  'delete the Page': 'למחוק את העמוד',
  'Only a Manager of the Page can delete it': 'רק מנהל של העמוד יכול למחוק אותו',
  "Type the Page's name to delete it.": 'הקלידו את שם העמוד כדי למחוק אותו.',
  "The Page's name is not the one that was typed: it was renamed since this window read it. Look at its name again and type the new one.":
    'שם העמוד אינו השם שהוקלד: הוא שונה מאז שהחלון הזה קרא אותו. בדקו שוב את השם והקלידו את החדש.',

  // Its name and colour
  "A Page's name can be at most {most} characters.": 'שם של עמוד יכול להגיע ל-{most} תווים לכל היותר.',
  "A Page's name can't hold a line break or a character that does not show.":
    'בשם של עמוד לא יכולים להיות מעבר שורה או תו שלא רואים.',
  'Give the Page a name.': 'תנו לעמוד שם.',
  'Pick one of the colours.': 'בחרו אחד מהצבעים.',
  'First Pipeline': 'מסלול התוכן הראשון',

  // Answers of the online service that do not read
  "The online service's answer is not a Page's settings.": 'התשובה של השירות המקוון אינה הגדרות של עמוד.',
  'The online service answered with another Page than the one asked for.':
    'השירות המקוון השיב על עמוד אחר מזה שביקשנו.',
  'The Page has no name.': 'לעמוד אין שם.',
  'The Page has no colour.': 'לעמוד אין צבע.',
  'The Page has no time zone.': 'לעמוד אין אזור זמן.',
  'The Page has no time it was created.': 'לעמוד אין מועד יצירה.',
  'The Page does not say who created it.': 'לא כתוב מי יצר את העמוד.',
  "The answer does not list the Page's Managers.": 'התשובה לא מפרטת את מנהלי העמוד.',
  'Manager {number} of the Page is not a person this app can show.':
    'אי אפשר להציג את המנהל במקום {number} ברשימה של העמוד.',
  'The Page lists no Manager.': 'לעמוד אין אף מנהל.',
  "The Page's count of {key} is not a number.": 'הכמות של {key} בעמוד אינה מספר.',
  "The online service's answer is not a Page.": 'התשובה של השירות המקוון אינה עמוד.',
  'The online service answered with another Page than the one changed.':
    'השירות המקוון השיב על עמוד אחר מזה ששיניתם.',
  "The online service's answer does not say what the Page's name and colour are now.":
    'התשובה של השירות המקוון לא אומרת מה השם והצבע של העמוד עכשיו.',
  "The online service's answer does not list the person's Pages.":
    'התשובה של השירות המקוון לא מפרטת את העמודים שלכם.',
  "Page {number} in the online service's answer is not a Page with the person's access to it.":
    'בתשובה של השירות המקוון, העמוד במקום {number} אינו עמוד שיש לכם גישה אליו.',
  "The online service's answer is not a Pipeline.": 'התשובה של השירות המקוון אינה מסלול תוכן.',
  'The online service answered with a Pipeline of another Page than the one asked for.':
    'השירות המקוון השיב על מסלול תוכן של עמוד אחר מזה שביקשנו.',
  "The online service's answer does not say what the Pipeline is.":
    'התשובה של השירות המקוון לא אומרת מהו מסלול התוכן.',
  "The online service's answer does not list the Page's Channels.":
    'התשובה של השירות המקוון לא מפרטת את הערוצים של העמוד.',
  "Channel {number} in the online service's answer is not a Channel of this Page.":
    'בתשובה של השירות המקוון, הערוץ במקום {number} אינו ערוץ של העמוד הזה.',
}

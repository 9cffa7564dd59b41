import type { WordTable } from '@vellora/records/core/words.ts'

/** The Phone page, and the pages of the product's site. */
export const HEBREW_PHONE: WordTable = {
  'Needs you': 'מחכה לכם',
  'This page is not signed in. In Vellora, open Settings, then This computer, and open the Phone page from there.':
    'הדף הזה לא מחובר. ב-Vellora, פתחו את ההגדרות, עברו אל המחשב הזה ופתחו משם את דף הטלפון.',
  'Vellora was updated. Load this page again.': 'Vellora עודכנה. טענו את הדף הזה מחדש.',
  'Vellora cannot be reached just now. This page keeps trying.': 'אין כרגע חיבור ל-Vellora. הדף ממשיך לנסות.',
  'Vellora did not answer, so this press did not count. Press again in a moment.':
    'לא התקבלה תשובה מ-Vellora, ולכן הלחיצה הזאת לא נספרה. לחצו שוב עוד רגע.',
  'Vellora did not answer, so this page does not know yet whether this press counted. It asks again.':
    'לא התקבלה תשובה מ-Vellora, ולכן הדף עוד לא יודע אם הלחיצה הזאת נספרה. הוא שואל שוב.',
  'Open Vellora to look at it and approve it.': 'כדי לראות אותו ולאשר אותו, פתחו את Vellora.',
  'Nothing needs you right now.': 'שום דבר לא מחכה לכם כרגע.',
  'It needs a closer look. Open it in Vellora on your computer.':
    'צריך להסתכל עליו מקרוב. פתחו אותו ב-Vellora שבמחשב.',
  'Its cost may have changed. Start it again to see it.':
    'ייתכן שהעלות שלו השתנתה. התחילו אותו שוב כדי לראות אותה.',
  'Yes, post it': 'כן, לפרסם',
  '{computer} is picking it up.': 'המחשב {computer} אוסף אותו.',
  'Asking {computer} what it costs.': 'שואלים את המחשב {computer} כמה זה עולה.',
  'None of your computers is on and making Posts for this Page.':
    'אף מחשב שלכם לא פועל ויוצר פוסטים לעמוד הזה.',
  'Start on {computer}': 'להתחיל במחשב {computer}',
  'This computer could not pick it up.': 'המחשב הזה לא הצליח לאסוף אותו.',
  'read what the phone asked to pick up': 'לקרוא מה הטלפון ביקש לאסוף',
  'tell the phone what the Post costs': 'לומר לטלפון כמה הפוסט עולה',

  // The site
  'Getting started': 'איך מתחילים',
  'Phone page': 'דף הטלפון',
  'This online service belongs to a Vellora that runs from its source code. There is no download yet: its README says how to start it.':
    'השירות המקוון הזה שייך ל-Vellora שרצה מקוד המקור. עוד אין מה להוריד: ה-README שלה אומר איך מפעילים אותה.',
  'There are none yet. This online service runs on the computer of whoever started it, and nobody else provides it.':
    'עוד אין כאלה. השירות המקוון הזה רץ במחשב של מי שהפעיל אותו, ואף אחד אחר לא מספק אותו.',
  'The platforms, your AI plan and the paid tools that you connect have terms of their own.':
    'לרשתות החברתיות, למינוי ה-AI ולכלים בתשלום שתחברו יש תנאים משלהם.',
  'There is none yet. Accounts, Pages, Posts and files lie on the computer that runs this online service, and it sends them nowhere.':
    'עוד אין כזאת. החשבונות, העמודים, הפוסטים והקבצים נמצאים במחשב שמריץ את השירות המקוון הזה, והוא לא שולח אותם לשום מקום.',
  'Your AI plan and the paid tools that you connect get what a Post needs from them.':
    'מינוי ה-AI והכלים בתשלום שתחברו מקבלים את מה שהפוסט צריך מהם.',
  'Deleting your data': 'מחיקת הנתונים שלכם',
  'Page settings delete a Page. To delete all there is, end Vellora and remove its data folder.':
    'עמוד מוחקים בהגדרות העמוד. כדי למחוק הכול, סגרו את Vellora והסירו את תיקיית הנתונים שלה.',
}

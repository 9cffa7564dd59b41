import type { WordTable } from '@vellora/records/core/words.ts'

/** The catalogue's refusals, and the installer's labels, news and refusals. */
export const HEBREW_ADDON_INSTALLER: WordTable = {
  'The online service sent no Add-ons at all, so Vellora kept the ones it had.':
    'השירות המקוון לא שלח אף תוסף, ולכן Vellora שמרה את אלה שהיו לה.',
  'This computer is not allowed to read the Add-ons': 'למחשב הזה אין הרשאה לקרוא את התוספים',
  'The online service sent the Add-ons in a way this version of Vellora cannot read. Update Vellora; if it is up to date, the online service is at fault.':
    'השירות המקוון שלח את התוספים בצורה שהגרסה הזו של Vellora לא יודעת לקרוא. עדכנו את Vellora; אם היא מעודכנת, התקלה בשירות המקוון.',
  'The online service sent something that is not the Add-ons. If this computer is on a Wi-Fi that wants a sign-in, finish that, then try again.':
    'השירות המקוון שלח משהו שאינו התוספים. אם המחשב מחובר ל-Wi-Fi שדורש התחברות, השלימו אותה ונסו שוב.',
  'read the Add-ons': 'לקרוא את התוספים',
  'read the Add-ons kept on this computer': 'לקרוא את התוספים ששמורים במחשב הזה',
  "Vellora's Python": 'ה-Python של Vellora',
  "Vellora's Python and {name}": 'ה-Python של Vellora ו-{name}',
  'Getting {name} ready': 'מכין את {name}',
  'Getting {name} ready · {progress}': 'מכין את {name} · {progress}',
  'Downloading · {progress}': 'מוריד · \u2068{progress}\u2069',
  '{done} of {total} MB': '\u2067{done} מתוך \u2066{total} MB\u2069\u2069',
  '{done} of {total} GB': '\u2067{done} מתוך \u2066{total} GB\u2069\u2069',
  'Waiting for {name}': 'מחכה ל-{name}',
  'Unpacking {name}': 'פורס את {name}',
  'Updating {name}': 'מעדכן את {name}',
  'Removing {name}': 'מסיר את {name}',
  'Installing Python packages': 'מתקין חבילות Python',
  'Installing Python packages · {collected} of {total}': 'מתקין חבילות Python · {collected} מתוך {total}',
  'Checking that {name} starts': 'בודק ש-{name} עולה',
  '{name} is installed': '{name} הותקן',
  '{name} is updated': '{name} עודכן',
  '{name} removed': '{name} הוסר',
  '{name} was not installed': '{name} לא הותקן',
  '{name} was not updated': '{name} לא עודכן',
  '{name} was not removed': '{name} לא הוסר',
  '{name} is installed. Vellora can use it in new Recipes now.':
    '{name} הותקן. מעכשיו Vellora יכולה להשתמש בו במתכונים חדשים.',
  '{name} is updated to {version}. New Posts use it.':
    '{name} עודכן לגרסה \u2068{version}\u2069. פוסטים חדשים ישתמשו בה.',
  '{name} removed. {freed} freed.': '{name} הוסר. התפנו \u2068{freed}\u2069.',
  '{name} removed. {freed} freed, with {pieces}, which nothing else needed.':
    '{name} הוסר. התפנו \u2068{freed}\u2069, יחד עם {pieces}, שכבר אין בו צורך.',
  'press Install again': 'לחצו שוב על ״התקן״',
  'Press Install again': 'לחצו שוב על ״התקן״',
  'press Update again': 'לחצו שוב על ״עדכן״',
  'Press Update again': 'לחצו שוב על ״עדכן״',
  'That is not an Add-on Vellora knows.': 'Vellora לא מכירה את התוסף הזה.',
  'Vellora could not read its list of installed Add-ons on this computer. Try again in a moment. Nothing was changed.':
    'Vellora לא הצליחה לקרוא את רשימת התוספים שמותקנים במחשב הזה. נסו שוב בעוד רגע. שום דבר לא השתנה.',
  'This Computer does not have that Add-on in its list. Open the Add-ons page again to get the list, then try again. Nothing was changed.':
    'התוסף הזה לא ברשימה של המחשב הזה. פתחו שוב את מסך התוספים כדי לקבל את הרשימה, ונסו שוב. שום דבר לא השתנה.',
  '{name} is already installed on this Computer.': '{name} כבר מותקן במחשב הזה.',
  '{name} is already on its way.': '{name} כבר בדרך.',
  '{name} is busy. Wait until it is done.': '{name} עסוק. חכו שיסיים.',
  'It is still being installed. Wait until it is done.': 'ההתקנה עוד נמשכת. חכו שתסתיים.',
  'It is still being installed. Wait until it is done, then remove it.':
    'ההתקנה עוד נמשכת. חכו שתסתיים, ואז הסירו אותו.',
  'That Add-on is not installed on this Computer. Nothing was changed.':
    'התוסף הזה לא מותקן במחשב הזה. שום דבר לא השתנה.',
  'That Add-on is not installed on this Computer, so there is nothing to update. Nothing was changed.':
    'התוסף הזה לא מותקן במחשב הזה, ולכן אין מה לעדכן. שום דבר לא השתנה.',
  '{name} is already at the version Vellora pins, {version}. Nothing was changed.':
    '{name} כבר בגרסה ש-Vellora קבעה, \u2068{version}\u2069. שום דבר לא השתנה.',
  '{name} cannot be updated in this version of Vellora yet: the new version would be kept in the same place as the one on this Computer. Nothing was changed.':
    'עדיין אי אפשר לעדכן את {name} בגרסה הזו של Vellora: הגרסה החדשה הייתה נשמרת באותו מקום כמו זו שבמחשב. שום דבר לא השתנה.',
  '{name} cannot be installed in this version of Vellora yet: the {base} it comes with is not part of it yet. Nothing was changed.':
    'עדיין אי אפשר להתקין את {name} בגרסה הזו של Vellora: {base}, שמגיע איתו, עוד לא כלול בה. שום דבר לא השתנה.',
  '{name} cannot be updated in this version of Vellora yet: the {base} it comes with is not part of it yet. Nothing was changed.':
    'עדיין אי אפשר לעדכן את {name} בגרסה הזו של Vellora: {base}, שמגיע איתו, עוד לא כלול בה. שום דבר לא השתנה.',
  '{name} was pulled from Add-ons and is not offered any more. Nothing was changed.':
    '{name} הוצא מהתוספים וכבר לא מוצע. שום דבר לא השתנה.',
  '{name} is not installed from the Add-ons page. Nothing was changed.':
    'את {name} לא מתקינים ממסך התוספים. שום דבר לא השתנה.',
  '{name} has nothing to download. Nothing was changed.': 'ל-{name} אין מה להוריד. שום דבר לא השתנה.',
  '{name} cannot be installed here: it only comes for 64-bit Windows so far. Nothing was changed.':
    'אי אפשר להתקין כאן את {name}: בינתיים הוא קיים רק ל-Windows של 64 סיביות. שום דבר לא השתנה.',
  '{name} cannot be installed in this version of Vellora yet: the files it would download are not pinned to a fingerprint, so Vellora could not check them. Nothing was changed.':
    'עדיין אי אפשר להתקין את {name} בגרסה הזו של Vellora: לקבצים שהוא מוריד אין טביעת אצבע, ולכן Vellora לא יכולה לבדוק אותם. שום דבר לא השתנה.',
  '{name} cannot be installed: the Python packages it lists are not all pinned to a fingerprint. Nothing was changed.':
    'אי אפשר להתקין את {name}: לא לכל חבילות ה-Python שלו יש טביעת אצבע. שום דבר לא השתנה.',
  "{name} was installed but can't start: {cause}. Vellora will offer a fix in an update.":
    '{name} הותקן אבל לא עולה: \u2068{cause}\u2069. Vellora תציע תיקון בעדכון.',
  "{name} {version} was downloaded but can't start: {cause}.": '{name} ⁨{version}⁩ הורד אבל לא עולה: ⁨{cause}⁩.',
  'Vellora could not install {name}: something went wrong on this computer. Press Install to try again; what was already fetched is kept.':
    'Vellora לא הצליחה להתקין את {name}: משהו השתבש במחשב הזה. לחצו על ״התקן״ כדי לנסות שוב; מה שכבר ירד נשמר.',
  'Vellora could not update {name}: something went wrong on this computer.':
    'Vellora לא הצליחה לעדכן את {name}: משהו השתבש במחשב הזה.',
  '{name} stays at {version} and still works.': '{name} נשאר בגרסה \u2068{version}\u2069 וממשיך לעבוד.',
  'Press Update to try again; what was already fetched is kept.':
    'לחצו על ״עדכן״ כדי לנסות שוב; מה שכבר ירד נשמר.',
  'Vellora could not remove {name}: something on this computer is still using its files (is it running?). Close it, then press Remove again. Nothing else was changed.':
    'Vellora לא הצליחה להסיר את {name}: משהו במחשב הזה עדיין משתמש בקבצים שלו (אולי הוא פועל?). סגרו אותו ולחצו שוב על כפתור ההסרה. שום דבר אחר לא השתנה.',
  'The install was stopped.': 'ההתקנה נעצרה.',
  "Vellora did not install {name}'s Python packages: they are not all pinned to a fingerprint, so Vellora could not check them.":
    'Vellora לא התקינה את חבילות ה-Python של {name}: לא לכולן יש טביעת אצבע, ולכן אי אפשר לבדוק אותן.',
  'Vellora could not start its Python to set up {name}: a security program may be blocking it. Allow Vellora in the security program, then {again}.':
    'Vellora לא הצליחה להפעיל את ה-Python שלה כדי להכין את {name}: ייתכן שתוכנת אבטחה חוסמת אותו. אשרו את Vellora בתוכנת האבטחה, ואז {again}.',
  "Vellora stopped setting up {name}'s Python packages: it was taking far too long. Check that this computer is online, then {again}. What was fetched is kept.":
    'Vellora הפסיקה להכין את חבילות ה-Python של {name}: זה לקח יותר מדי זמן. ודאו שהמחשב מחובר לאינטרנט, ואז {again}. מה שכבר ירד נשמר.',
  'Vellora did not install {name}: a Python package that arrived was not the file Vellora expected (its fingerprint did not match), so pip refused it and nothing of {name} was kept. {Again}. If this keeps happening, a network that changes what it carries may be the cause.':
    'Vellora לא התקינה את {name}: חבילת Python שהגיעה לא הייתה הקובץ הצפוי (טביעת האצבע לא התאימה), ולכן pip דחה אותה ושום דבר מ-{name} לא נשמר. {Again}. אם זה חוזר, ייתכן שהרשת משנה את מה שעובר בה.',
  "There is no room left on this computer to set up {name}'s Python packages. Free some space, then {again}. What was fetched is kept.":
    'לא נשאר מקום במחשב הזה לחבילות ה-Python של {name}. פנו מקום, ואז {again}. מה שכבר ירד נשמר.',
  "Vellora could not set up {name}'s Python packages: pip, the program that fetches them, stopped before it was done. Check that this computer is online, then {again}. What was fetched is kept.":
    'Vellora לא הצליחה להכין את חבילות ה-Python של {name}: pip, התוכנה שמורידה אותן, נעצרה לפני שסיימה. ודאו שהמחשב מחובר לאינטרנט, ואז {again}. מה שכבר ירד נשמר.',
}

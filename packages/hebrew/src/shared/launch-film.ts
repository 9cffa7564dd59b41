import type { WordTable } from '@vellora/records/core/words.ts'

/** Launch films: the product they show, and what is in a finished one. */
export const HEBREW_LAUNCH_FILM: WordTable = {
  // The product's address and its demo sign-in
  "Type the product's web address.": 'הקלידו את כתובת האתר של המוצר.',
  'The web address is over {max} characters.': 'בכתובת האתר יש יותר מ-{max} תווים.',
  'A web address has no spaces in it.': 'בכתובת אתר אין רווחים.',
  'The web address has to start with https://.': 'כתובת האתר צריכה להתחיל ב-\u2066https://\u2069.',
  'The web address has a name or a password in it. Put the demo sign-in in the form under it.':
    'בכתובת האתר יש שם או סיסמה. כתבו את פרטי הכניסה לדמו בטופס שמתחתיה.',
  'That is not a web address.': 'זו לא כתובת אתר.',
  'The web address has to start with https://, so that the demo sign-in is not sent in the clear.':
    'כתובת האתר צריכה להתחיל ב-\u2066https://\u2069, כדי שפרטי הכניסה לדמו יישלחו מוצפנים.',
  "Type the demo sign-in's user: an email or a username.": 'הקלידו את המשתמש של הדמו: אימייל או שם משתמש.',
  'The user is over {max} characters.': 'בשם המשתמש יש יותר מ-{max} תווים.',
  'The user has a character that cannot be typed into a form.': 'בשם המשתמש יש תו שאי אפשר להקליד בטופס.',
  "Type the demo sign-in's password.": 'הקלידו את הסיסמה של הדמו.',
  'The password is over {max} characters.': 'בסיסמה יש יותר מ-{max} תווים.',
  'The password has a character that cannot be typed into a form.': 'בסיסמה יש תו שאי אפשר להקליד בטופס.',
  "The screens are the screenshots uploaded to the Pipeline's Library: no web address was given, so nothing was pressed and no box was kept.":
    'המסכים הם צילומי המסך שבספרייה של מסלול התוכן. לא ניתנה כתובת אתר, ולכן שום דבר לא נלחץ.',
  "The screens were captured from the product's web address by Vellora's browser, signed in with the demo sign-in kept on this computer.":
    'הדפדפן של Vellora צילם את המסכים באתר של המוצר, עם פרטי הכניסה לדמו ששמורים במחשב הזה.',
  "The screens were captured from the product's web address by Vellora's browser, with no sign-in.":
    'הדפדפן של Vellora צילם את המסכים באתר של המוצר, בלי להיכנס לחשבון.',
  'Feature "{heading}": Vellora\'s browser did not find the {role} "{name}" on the page.':
    'היכולת ״{heading}״: הדפדפן של Vellora לא מצא בדף את ״{name}״ (\u2066{role}\u2069).',

  // What is in a film
  Film: 'סרט',
  Features: 'יכולות',
  Screens: 'מסכים',
  'Self-check': 'בדיקה עצמית',
  'Frames sheet': 'גיליון תמונות',
  '{length}, {width}×{height}, wide': '{length}, \u2066{width}×{height}\u2069, לרוחב',
  '"{problem}", {slogan}, {url}': '״{problem}״, {slogan}, \u2066{url}\u2069',
  '{count} uploaded screenshots': '{count} צילומי מסך שהועלו',
  '{count} captured from the product': '{count} צולמו מהמוצר',
  '{presses} presses in {features} features, captured from the product':
    '{presses} לחיצות ב-{features} יכולות, צולמו מהמוצר',
  'None yet': 'עוד אין',
  '{title}, with key taps': '{title}, עם צלילי הקלדה',
  'Not run': 'לא רצה',
  'Found things it could not fix': 'מצאה דברים שלא הצליחה לתקן',
  'Passed, with notes': 'עברה, עם הערות',
  'Passed, {count} fixed, with notes': 'עברה, {count} תוקנו, עם הערות',
  Passed: 'עברה',
  'Passed, {count} fixed': 'עברה, {count} תוקנו',
  '{count} frames, one every {seconds} s': '{count} תמונות, אחת כל {seconds} שנ׳',

  // What its Checks say
  "A Launch film's plan is laid on the beat grid when the film is built; there is no list of sources to check.":
    'התוכנית של סרט השקה מסודרת לפי הקצב כבר כשבונים את הסרט, ואין רשימת מקורות לבדוק.',
  'The self-check is not built yet: nobody went through this film before it was shown.':
    'עוד אין בדיקה עצמית: אף אחד לא עבר על הסרט לפני שהוצג.',
  "Nothing is known of the film's sound: its sound file is missing, so no music or key taps are claimed.":
    'קובץ הקול של הסרט חסר, ולכן לא ידוע אם יש בו מוזיקה או צלילי הקלדה.',
  "The music does not fade out: the film's last {seconds} s are about as loud as the rest.":
    'המוזיקה לא נחלשת בסוף: {seconds} השניות האחרונות של הסרט חזקות כמו השאר.',
  'The self-check found things it could not fix.': 'הבדיקה העצמית מצאה דברים שלא הצליחה לתקן.',
  '{count} notes': { one: 'הערה אחת', two: 'שתי הערות', other: '{count} הערות' },
  "The AI's last look left {count} for you to judge: {problem}":
    'במבט האחרון של הסוכן נשארו {count} להחלטה שלכם: {problem}',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** Launch films: the product they show, and what is in a finished one. */
export const HEBREW_LAUNCH_FILM: WordTable = {
  'The feature "{heading}" is not on the product\'s page: its "shows" names nothing that is on it.':
    'היכולת ״{heading}״ לא נמצאת בדף המוצר: השדה ״shows״ שלה לא מזכיר שום דבר שמופיע בו.',

  // The product's address and its demo sign-in
  "Type the product's web address.": 'הקלידו את כתובת האתר של המוצר.',
  'The web address is over {max} characters.': 'בכתובת האתר יש יותר מ-{max} תווים.',
  'A web address has no spaces in it.': 'בכתובת אתר אין רווחים.',
  'The web address has to start with https://.': 'כתובת האתר צריכה להתחיל ב-\u2066https://\u2069.',
  'The web address has a name or a password in it. Put the demo sign-in in the form under it.':
    'בכתובת האתר יש שם או סיסמה. כתבו את פרטי ההתחברות לדמו בטופס שמתחתיה.',
  'That is not a web address.': 'זו לא כתובת אתר.',
  'The web address has to start with https://, so that the demo sign-in is not sent in the clear.':
    'כתובת האתר צריכה להתחיל ב-\u2066https://\u2069, כדי שפרטי ההתחברות לדמו יישלחו מוצפנים.',
  "Type the demo sign-in's user: an email or a username.": 'הקלידו את המשתמש של הדמו: אימייל או שם משתמש.',
  'The user is over {max} characters.': 'בשם המשתמש יש יותר מ-{max} תווים.',
  'The user has a character that cannot be typed into a form.': 'בשם המשתמש יש תו שאי אפשר להקליד בטופס.',
  "Type the demo sign-in's password.": 'הקלידו את הסיסמה של הדמו.',
  'The password is over {max} characters.': 'בסיסמה יש יותר מ-{max} תווים.',
  'The password has a character that cannot be typed into a form.': 'בסיסמה יש תו שאי אפשר להקליד בטופס.',
  "The screens are the screenshots uploaded to the Pipeline's Library: no web address was given, so nothing was pressed and no box was kept.":
    'המסכים הם צילומי המסך שבספרייה של מסלול התוכן. לא ניתנה כתובת אתר, ולכן שום דבר לא נלחץ.',
  "The screens were captured from the product's web address by Vellora's browser, signed in with the demo sign-in kept on this computer.":
    'הדפדפן של Vellora צילם את המסכים באתר של המוצר, עם פרטי ההתחברות לדמו ששמורים במחשב הזה.',
  "The screens were captured from the product's web address by Vellora's browser, with no sign-in.":
    'הדפדפן של Vellora צילם את המסכים באתר של המוצר, בלי להתחבר לחשבון.',
  'Feature "{heading}": Vellora\'s browser did not find the {role} "{name}" on the page.':
    'היכולת ״{heading}״: הדפדפן של Vellora לא מצא בדף את ״{name}״ (\u2066{role}\u2069).',

  // What is in a film
  Film: 'סרט',
  Features: 'יכולות',
  Screens: 'מסכים',
  'Self-check': 'בדיקה עצמית',
  'Frames sheet': 'דף תמונות',
  '{length}, {width}×{height}, wide': '{length}, \u2066{width}×{height}\u2069, לרוחב',
  '"{problem}", {slogan}': '״{problem}״, {slogan}',
  '"{problem}", {slogan}, {url}': '״{problem}״, {slogan}, \u2066{url}\u2069',
  '{count} uploaded screenshots': '{count} צילומי מסך שהועלו',
  '{count} captured from the product': '{count} צולמו מהמוצר',
  '{presses} presses in {features} features, captured from the product':
    '{presses} לחיצות ב-{features} יכולות, צולמו מהמוצר',
  'None yet': 'עוד אין',
  '{title}, with key taps': '{title}, עם צלילי הקלדה',
  'Not run': 'לא בוצעה',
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
    'בבדיקה האחרונה הסוכן השאיר {count} להחלטה שלכם: {problem}',

  // What is wrong with the settings of a step
  "needs folder, where the product's screens are put.": 'חסר folder, המקום של מסכי המוצר.',
  "needs address, the product's web address, as text.": 'חסר address, כתובת האתר של המוצר.',
  'has a web address that cannot be used: {problem}': 'אי אפשר להשתמש בכתובת האתר: {problem}',
  'renders a Launch film at {width}×{height}, which is what its Checks hold it to.':
    'סרט השקה צריך להיות בגודל \u2066{width}×{height}\u2069, כמו שהבדיקות שלו דורשות.',
  'needs video.fps, a whole number of frames a second from 1 to 60.':
    'חסר video.fps, מספר שלם של תמונות בשנייה מ-1 עד 60.',
  "needs outputs.{name}, where it puts it in the Post's folder.":
    'חסר outputs.{name}, המקום בתיקיית הפוסט שבו זה נשמר.',

  // What is wrong with the film's words
  'The brief is not an object.': 'התקציר אינו אובייקט.',
  'The brief has no {name} as text.': 'בתקציר חסר {name}.',
  "The brief's {name} is over {max} characters.": 'בתקציר, {name} ארוך מ{max} תווים.',
  'The brief has {count} features; a film has {min} to {max}.':
    'מספר היכולות בתקציר הוא {count}. בסרט יש {min} עד {max}.',
  "Feature {number}'s heading has {count} words; a heading has {min} to {max}.":
    'מספר המילים בכותרת של יכולת {number} הוא {count}. בכותרת יש {min} עד {max}.',
  'Feature {number} does not say what the screen shows.': 'לא כתוב מה רואים על המסך ביכולת {number}.',
  'The swapping line has no words before the word that swaps.': 'בשורה המתחלפת אין מילים לפני המילה שמתחלפת.',
  'The swapping line swaps through {count} words; it swaps through {min} to {max}.':
    'מספר המילים שמתחלפות בשורה הוא {count}. צריך {min} עד {max}.',
  '"{words}" has an ellipsis; no words on the screen have one.':
    'ב״{words}״ יש שלוש נקודות, ועל המסך אין כאלה.',
  '"{words}" is a stand-in word; every word on the screen is a real one.':
    '״{words}״ הוא טקסט זמני, ועל המסך צריך טקסט אמיתי.',

  // What is wrong with the way through the product
  'The tour has no list of features.': 'בסיור במוצר אין רשימת יכולות.',
  "The tour has {count} features and the brief has {expected}: the tour is one entry for each feature, in the brief's order.":
    'מספר היכולות בסיור הוא {count}, ובתקציר {expected}. בסיור צריכות להיות אותן יכולות, באותו סדר.',
  'The tour has {count} presses and a film needs at most {max}.':
    'מספר הלחיצות בסיור הוא {count}. לסרט צריך {max} לכל היותר.',
  'Feature "{heading}": {problem}': 'היכולת ״{heading}״: {problem}',
  'the tour has no list of actions.': 'אין בסיור רשימת פעולות.',
  'the tour has nothing to press.': 'אין בסיור על מה ללחוץ.',
  'the tour has {count} actions and a feature has at most {max}.':
    'מספר הפעולות בסיור הוא {count}. ביכולת אחת יש {max} לכל היותר.',
  'the tour has {count} more actions and the feature has {max} left.':
    'בסיור יש עוד {count} פעולות, וליכולת הזאת נשארו {max}.',
  'the tour presses "{name}", which Vellora never presses (it signs out, or deletes the account).':
    'הסיור לוחץ על ״{name}״, ו-Vellora אף פעם לא לוחצת על זה (זה מנתק מהחשבון או מוחק אותו).',
  'the tour presses "{name}", which Vellora never presses (it ends a subscription).':
    'הסיור לוחץ על ״{name}״, ו-Vellora אף פעם לא לוחצת על זה (זה מבטל מינוי).',
  'the tour presses "{name}", which Vellora never presses (it may buy or pay for something).':
    'הסיור לוחץ על ״{name}״, ו-Vellora אף פעם לא לוחצת על זה (זה עלול לקנות משהו או לשלם).',
  'an action is not a click, a type or a wait.': 'אחת הפעולות אינה לחיצה, הקלדה או המתנה.',
  'a wait is between {min} and {max} milliseconds.': 'המתנה נמשכת {min} עד {max} אלפיות שנייה.',
  'a type needs the role and the name of a field that takes text.': 'להקלדה צריך סוג ושם של שדה טקסט.',
  'a type needs a text of 1 to {max} characters.': 'להקלדה צריך טקסט, עד {max} תווים.',
  'a click needs the role and the name of the control.': 'ללחיצה צריך סוג ושם של מה שלוחצים עליו.',
  'the part to highlight needs a role and a name.': 'לחלק שמדגישים צריך סוג ושם.',
  'The page has "{name}" as a {role}.': 'בדף, ״{name}״ הוא \u2066{role}\u2069.',
  'The page has no {role} at all.': 'בדף אין אף \u2066{role}\u2069.',
  'What the page has with the role {role}: {names}.': 'מה שיש בדף מסוג \u2066{role}\u2069: {names}.',
  '{list}, and {count} more': '{list}, ועוד {count}',

  // Keeping the demo sign-in
  'The product asks for it on {host}. Allow that only if your product signs in there.':
    'המוצר מבקש את פרטי הכניסה באתר \u2066{host}\u2069. אשרו רק אם המוצר שלכם מתחבר שם.',
  Allow: 'אישור',
  'Vellora does not know which Pipeline this sign-in is for.':
    'Vellora לא יודעת לאיזה מסלול תוכן שייכים פרטי ההתחברות האלה.',
  "Vellora could not look in this computer's password store.":
    'Vellora לא הצליחה לבדוק במאגר הסיסמאות של המחשב הזה.',
  "Vellora could not keep the demo sign-in in this computer's password store, so nothing was kept. Try again.":
    'Vellora לא הצליחה לשמור את פרטי ההדגמה במאגר הסיסמאות של המחשב הזה, ולכן דבר לא נשמר. נסו שוב.',
  "Vellora could not remove the demo sign-in from this computer's password store. Try again.":
    'Vellora לא הצליחה להסיר את פרטי ההדגמה ממאגר הסיסמאות של המחשב הזה. נסו שוב.',

  // What can be wrong with the plan of a film and its track. A person reads it when the agent failed at it twice
  'The list of what is in the film has no lines and no frames.': 'ברשימה של מה שיש בסרט אין שורות ותמונות.',
  'The list of what is in the film is too long.': 'הרשימה של מה שיש בסרט ארוכה מדי.',
  'A line of the list of what is in the film is not a label and its words.':
    'ברשימה של מה שיש בסרט יש שורה בלי שם או בלי מילים.',
  'A frame of the film is not a moment within it.': 'אחת התמונות של הסרט אינה רגע בתוכו.',
  "The plan's bpm is {given}, and the film is cut to the track's {bpm}: use exactly {bpm2}.":
    'הקצב בתוכנית הוא {given}, והסרט נחתך לפי הקצב של המוזיקה: {bpm}.',
  'The plan has {bars} bars; at {bpm} BPM the film has {least} to {most}.':
    'בתוכנית יש {bars} תיבות, ובקצב של {bpm} BPM צריכות להיות בסרט {least} עד {most}.',
  'The plan has no scene with the id "{id}". {rule}.': 'בתוכנית חסרה הסצנה ״{id}״, שמציגה את השם והלוגו.',
  "The plan's scene \"{id}\" is the film's {first} scene. {rule}, after the problem line's scene.":
    'הסצנה ״{id}״, שמציגה את השם והלוגו, צריכה לבוא אחרי הסצנה של הבעיה, ולא בהתחלה או בסוף של הסרט.',
  'The plan\'s scene "{id}" is {seconds} s long; the word "Meet" and the logo, which animates once and holds, take at least {least} s (a bar or two).':
    'הסצנה ״{id}״ היא {seconds} שניות, והשם והלוגו צריכים לפחות {least}.',
  "The plan's results are not a list of each feature's scene and the second its result lands.":
    'בתוכנית לא כתוב מתי רואים את התוצאה של כל יכולת.',
  'A result of the plan is not { scene, lands }.': 'אחת התוצאות בתוכנית אינה \u2066{ scene, lands }\u2069.',
  'The result of "{scene}"': 'התוצאה של ״{scene}״',
  '{result} names no scene of the plan.': '{result}: אין סצנה כזאת בתוכנית.',
  '{result} lands at {lands} s, outside its scene ({start} to {end} s).':
    '{result}: היא מופיעה בשנייה {lands}, מחוץ לסצנה שלה ({start} עד {end}).',
  '{result} lands at {lands} s and its scene ends at {end} s, so it stays {stay} s; a result stop lasts {least} to {most} s (rule 17). {advice}':
    '{result}: היא נשארת על המסך {stay} שניות, וצריך {least} עד {most}. {advice}',
  'Give the feature more of its steps (presses through its flow) before the result, or a shorter scene, never a longer hold.':
    'צריך להראות עוד צעדים לפני התוצאה, או סצנה קצרה יותר.',
  'Give the result time to be read: land it earlier or end the scene later.':
    'צריך זמן לקרוא את התוצאה: שתופיע מוקדם יותר, או שהסצנה תימשך.',
  'The swap word "{word}" has its last letter at {last} s and is replaced by "{next}" at {start} s, so it is read for only {seconds} s; each swap word is read for at least {least} s after its last letter (rule 8). Start "{next2}" at {from} s or later, or type the swap words faster.':
    'המילה ״{word}״ מתחלפת ב״{next}״ אחרי {seconds} שניות בלבד, וצריך לפחות {least} כדי לקרוא אותה.',
  'The input line "{text}" starts at {start} s, {gap} s after the last letter of the heading "{heading}" ({last} s); the heading holds {hold} s and leaves in {leave} s before the screen is seen, and the input\'s placeholder is read for {placeholder} s before its first letter (rules 8 and 10). Start "{text2}" at {from} s or later, or end the heading sooner.':
    'השורה ״{text}״ מוקלדת מוקדם מדי אחרי הכותרת ״{heading}״: היא צריכה להתחיל בשנייה {from} או אחריה.',
  'The film data places the line "{text}", which is not a typed line of the plan; only the plan\'s typed lines are typed.':
    'בנתונים של הסרט יש שורה ״{text}״, והיא לא אחת השורות המוקלדות בתוכנית.',
  'The film data\'s shot "{shot}" shows {given}, which is not one of the list of screens; use a screen of the list, at exactly the path it gives.':
    'השוט ״{shot}״ מראה את {given}, שלא נמצא ברשימת המסכים.',
  'The input line "{text}" has no {part}: it is typed as a heading. Give it the shot it is typed in and the placeholder\'s box.':
    'לא כתוב איפה מוקלדת השורה ״{text}״, ולכן היא מופיעה ככותרת.',
  'The review does not say pass or fix.': 'בביקורת של הסוכן לא כתוב אם הסרט עבר.',
  'The review says pass and lists fixes.': 'לפי הביקורת של הסוכן הסרט עבר, ויש בה תיקונים.',
  'The review says to fix something and lists no fix.': 'לפי הביקורת של הסוכן צריך לתקן, ואין בה תיקונים.',
  'The track is {bpm} BPM, too far from the {least} to {most} BPM of a launch film.':
    'הקצב של המוזיקה הוא {bpm} BPM, וסרט השקה צריך {least} עד {most}.',
  'The track has {seconds} s from its first bar, too little for a launch film of at least {least} s.':
    'מהתיבה הראשונה נשארות במוזיקה {seconds} שניות, וסרט השקה צריך לפחות {least}.',
  'The track has no sound, or less than a second of it.': 'במוזיקה אין קול, או שיש פחות משנייה.',
  "The plan's bpm {given} is not a tempo between {least} and {most}.":
    'הקצב בתוכנית הוא {given}, והוא צריך להיות בין {least} ל-{most}.',
  "The plan's bars {given} is not a whole number of at least {least}.":
    'מספר התיבות בתוכנית הוא {given}, והוא צריך להיות מספר שלם, לפחות {least}.',
  "The plan's sound.open is not a number of seconds from 0 to 1.":
    'sound.open בתוכנית אינו בין 0 לשנייה אחת.',
  "The plan's sound.fadeBars is not a whole number from 1 to 4.":
    'sound.fadeBars בתוכנית אינו מספר שלם בין 1 ל-4.',
  '{bars} bars at {bpm} BPM make a {seconds} s film; a launch film is {least} to {most} s.':
    '{bars} תיבות בקצב {bpm} BPM הן סרט של {seconds} שניות, וסרט השקה הוא {least} עד {most}.',
  'The plan is not an object.': 'התוכנית אינה אובייקט.',
  "The plan's sound is not an object.": 'sound בתוכנית אינו אובייקט.',
  "The plan's sound.{key} is not a list.": 'sound.{key} בתוכנית אינו רשימה.',
  "The plan's sound.{key} has {count} items; at most {most} are read.":
    'ב-sound.{key} בתוכנית יש {count} פריטים, ונקראים עד {most}.',
  'Scene {number} has no id.': 'לסצנה {number} אין id.',
  'Scene {number} ("{id}") {why}': 'סצנה {number} (״{id}״): {why}',
  'has to say when it starts, by its start in seconds or by its bar.':
    'לא כתוב מתי היא מתחילה, בשניות או בתיבות.',
  'starts at {start} s, but its bar {bar} starts at {at} s: give one of them, or two that agree.':
    'היא מתחילה בשנייה {start}, והתיבה שלה ({bar}) מתחילה בשנייה {at}.',
  'has a start that is not a time in seconds from 0, or a bar from 1.': 'ההתחלה שלה אינה זמן בשניות או תיבה.',
  'starts at {start} s, after the film ends at {end} s.':
    'היא מתחילה בשנייה {start}, אחרי הסוף של הסרט ({end}).',
  'Typed line {number} ("{text}")': 'שורה מוקלדת {number} (״{text}״)',
  'Typed line {number} has no text.': 'בשורה המוקלדת {number} אין טקסט.',
  'Typed line {number} has {count} letters; at most {most} are read.':
    'בשורה המוקלדת {number} יש {count} אותיות, ונקראות עד {most}.',
  '{line} does not start at a time inside the film.': '{line}: היא לא מתחילה בתוך הסרט.',
  '{line} takes {frames} frames a letter, not {least} to {most}.':
    '{line}: כל אות לוקחת {frames} תמונות, וצריך {least} עד {most}.',
  "The track's beats wander {ms} ms from a steady grid (it was played live, or its tempo moves), so a film cannot be cut to its bars.":
    'הקצב של המוזיקה לא יציב, ולכן אי אפשר לחתוך סרט לפיו.',
  'The track is too short to hold two bars.': 'המוזיקה קצרה משתי תיבות.',
  'The track is {track} BPM and the film is {film} BPM: more than 4 % apart, which would be heard.':
    'הקצב של המוזיקה הוא {track} BPM ושל הסרט {film}. את ההבדל ישמעו.',
  'The track has no whole bar.': 'במוזיקה אין תיבה שלמה.',
  'The track has {seconds} s from its first bar, and the film needs {needed} s: it is too short to play to the end without being cut off.':
    'מהתיבה הראשונה נשארות במוזיקה {seconds} שניות, והסרט צריך {needed}: היא קצרה מדי.',
  'The scene "{id}" would start at {start} s, on the last bar of a {seconds} s film, where the music is fading out.':
    'הסצנה ״{id}״ תתחיל בשנייה {start}, בתיבה האחרונה של סרט של {seconds} שניות, כשהמוזיקה כבר נחלשת.',
}

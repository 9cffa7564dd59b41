import type { WordTable } from '@vellora/records/core/words.ts'

/** A Recipe, its versions, and what is wrong with its steps. */
export const HEBREW_RECIPES: WordTable = {
  // Steps that ask Grok for plates
  'has a setting "{key}" that a Grok plates step does not have (it has {known}).':
    'כוללת הגדרה ״{key}״, ששלב תמונות של Grok לא מקבל (הוא מקבל {known}).',
  'has action {given}, and a Grok step can only paint "plates".':
    'הפעולה היא {given}, ושלב של Grok יכול רק לצייר "plates".',
  'needs via in its settings, the plates repository as owner/name.':
    'חסר בהגדרות via, מאגר התמונות בצורה owner/name.',
  "needs reference in its settings, the path of the character's picture in the plates repository.":
    'חסר בהגדרות reference, הנתיב של תמונת הדמות במאגר התמונות.',
  'has fallback {given}, and the plates Grok does not paint can only be painted by "klein".':
    'fallback הוא {given}, ותמונות ש-Grok לא מצייר יכול לצייר רק "klein".',
  'reads exactly one file, the list of plates to ask Grok for, and it reads {length}.':
    'צריך לקרוא קובץ אחד בדיוק, את רשימת התמונות לבקש מ-Grok, והוא קורא {length}.',
  "needs grok in its settings, the Example's plates/grok.json.":
    'חסר בהגדרות grok, הקובץ plates/grok.json של הדוגמה.',
  'has a repository that is not owner/name': 'המאגר שלו אינו בצורה owner/name',
  'has a commit that is not a hash': 'ה-commit שלו אינו hash',
  'has a time it was sent that is not a time': 'מועד השליחה שלו אינו זמן תקין',
  'has plates that are not a list of keys and shots': 'התמונות שלו אינן רשימה של מפתחות ושוטים',

  // Grok's plates
  "The online service's answer is for another request.": 'התשובה של השירות המקוון היא לבקשה אחרת.',
  "The online service's answer does not say the Post waits for Grok's plates.":
    'השירות המקוון לא אמר שהפוסט מחכה לתמונות של Grok.',
  "The online service's answer names no repository.": 'בתשובה של השירות המקוון אין מאגר.',
  "The online service's answer names no commit.": 'בתשובה של השירות המקוון אין commit.',
  "The online service's answer says no time the request was sent.":
    'בתשובה של השירות המקוון לא כתוב מתי נשלחה הבקשה.',
  "The online service's answer does not say how the file was written.":
    'בתשובה של השירות המקוון לא כתוב איך נכתב הקובץ.',

  // Sending to Grok and collecting
  'This Post is not being made any more, so its plates are not sent to Grok.':
    'הפוסט הזה כבר לא בהכנה, ולכן התמונות שלו לא נשלחות ל-Grok.',
  "Only this Post's Maker's computer can send its plates to Grok.":
    'רק המחשב של היוצר יכול לשלוח ל-Grok את התמונות של הפוסט הזה.',
  "This Post's Maker is not on this Page any more, so nobody can send its plates to Grok.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול לשלוח את התמונות שלו ל-Grok.',
  "This Post is not being made any more, so Grok's plates are not collected.":
    'הפוסט הזה כבר לא בהכנה, ולכן התמונות לא נאספות מ-Grok.',
  "Only this Post's Maker's computer can collect its plates from Grok.":
    'רק המחשב של היוצר יכול לאסוף מ-Grok את התמונות של הפוסט הזה.',
  "This Post's Maker is not on this Page any more, so nobody can collect its plates from Grok.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול לאסוף את התמונות שלו מ-Grok.',
  "This Post waits for other plates by now, so these plates of Grok's are not collected.":
    'הפוסט הזה כבר מחכה לתמונות אחרות, ולכן התמונות האלה לא נאספות מ-Grok.',

  // Steps that take from the Library
  'needs settings.action "{picturesAction}" or "{scenesAction}", the actions that make pictures from the Library (it has {given}).':
    'צריך settings.action "{picturesAction}" או "{scenesAction}", הפעולות שיוצרות תמונות מהספרייה (כתוב {given}).',
  'has settings.seconds {given}, which is not a whole number of seconds from {min} to {max}.':
    'settings.seconds הוא {given}, ולא מספר שלם של שניות מ{min} עד {max}.',
  'has settings.fps {given}, which is not a whole number from 12 to 60.':
    'settings.fps הוא {given}, ולא מספר שלם מ-12 עד 60.',
  'has the setting "{key}", which a step that makes pictures from the Library does not take (only {known}).':
    'יש בו ההגדרה ״{key}״, ששלב תמונות מהספרייה לא מקבל (רק {known}).',
  'reads exactly one file, the list of shots, and it reads {length}.':
    'צריך לקרוא קובץ אחד בדיוק, את רשימת השוטים, והוא קורא {length}.',
  'needs settings.action "{action}", the action that makes the bed from the Library\'s music (it has {given}).':
    'צריך settings.action "{action}", הפעולה שלוקחת מוזיקה מהספרייה (כתוב {given}).',
  'has settings.tailSeconds {given}, which is not a whole number of seconds from 0 to 60.':
    'settings.tailSeconds הוא {given}, ולא מספר שלם של שניות מ-0 עד 60.',
  'has the setting "{key}", which the Library music step does not take (only {known}).':
    'יש בו ההגדרה ״{key}״, ששלב המוזיקה מהספרייה לא מקבל (רק {known}).',
  'reads exactly two files, the brief and the voice, and it reads {length}.':
    'צריך לקרוא שני קבצים בדיוק, את התקציר ואת הקול, והוא קורא {length}.',
  'has settings.{name} {given}, which is not an even whole number of pixels from {min} to {max}.':
    'settings.{name} הוא {given}, ולא מספר זוגי שלם של פיקסלים מ{min} עד {max}.',

  // Saving a Recipe
  'Tick at most {most} Pipelines to also apply the Recipe to.':
    'סמנו עד {most} מסלולי תוכן שיקבלו גם הם את המתכון.',
  'The Recipe edit does not say which version it was made from.':
    'בשינוי לא כתוב מאיזו גרסה של המתכון הוא יצא.',
  'The Recipe edit has no steps.': 'בשינוי של המתכון אין שלבים.',
  "The Recipe's Blueprint is not one Vellora can read.": 'Vellora לא יכולה לקרוא את תוכנית הסרטון של המתכון.',
  "The tools of the Recipe's steps are not ones Vellora can read.":
    'Vellora לא יכולה לקרוא את הכלים של שלבי המתכון.',
  'The Recipe says how it was made in a way Vellora cannot read.': 'Vellora לא יכולה לקרוא איך נוצר המתכון.',
  'The Pipelines to also apply the Recipe to are not ones Vellora can name.':
    'Vellora לא מזהה את מסלולי התוכן שיקבלו גם הם את המתכון.',
  'Someone saved this Recipe after you opened it, so your changes were not saved. Open it again and make them on the newest version.':
    'מישהו שמר את המתכון הזה אחרי שפתחתם אותו, ולכן השינויים שלכם לא נשמרו. פתחו אותו שוב ושנו את הגרסה החדשה.',
  'Nothing in the Recipe is different, so there was nothing to save. Change something first.':
    'שום דבר במתכון לא השתנה, ולכן לא היה מה לשמור. קודם שנו משהו.',
  'One of the ticked Pipelines cannot take this Recipe, so nothing was saved. Untick it and save again.':
    'אחד ממסלולי התוכן שסימנתם לא יכול לקבל את המתכון הזה, ולכן שום דבר לא נשמר. בטלו את הסימון ושמרו שוב.',

  // Versions
  "The online service's answer is not a Recipe.": 'התשובה של השירות המקוון אינה מתכון.',
  'The answer lists a Pipeline this app cannot show.': 'בתשובה יש מסלול תוכן שהאפליקציה לא יכולה להציג.',
  'The answer does not say how many versions the Recipe has.': 'בתשובה לא כתוב כמה גרסאות יש למתכון.',
  'The answer does not list the Pipelines the Recipe could also be applied to.':
    'התשובה לא מפרטת אילו עוד מסלולי תוכן יכולים לקבל את המתכון.',
  "The online service's answer is not a saved Recipe.": 'התשובה של השירות המקוון אינה מתכון שנשמר.',
  'The Recipe is not a saved version.': 'המתכון אינו גרסה שנשמרה.',
  'The Recipe has no version number.': 'למתכון אין מספר גרסה.',
  'The Recipe started from an Example this app does not know.':
    'האפליקציה לא מכירה את הדוגמה שממנה התחיל המתכון.',
  'The Recipe says how it was made in a way this app cannot read.':
    'האפליקציה לא יכולה לקרוא איך נוצר המתכון.',
  'The Recipe says where it was copied from in a way this app cannot read.':
    'האפליקציה לא יכולה לקרוא מאיפה הועתק המתכון.',
  'The Recipe says who saved it in a way this app cannot read.': 'האפליקציה לא יכולה לקרוא מי שמר את המתכון.',
  'The Recipe has no time it was saved.': 'לא כתוב מתי נשמר המתכון.',
  "The Recipe's steps cannot be run by this app ({problem}).":
    'האפליקציה לא יכולה להפעיל את שלבי המתכון ({problem}).',
  "The Recipe's tools cannot be read by this app ({problem}).":
    'האפליקציה לא יכולה לקרוא את הכלים של המתכון ({problem}).',

  // What is wrong with a Recipe
  'The Recipe is not an object with steps.': 'המתכון אינו אובייקט עם שלבים.',
  'The Recipe has no steps.': 'במתכון אין שלבים.',
  'Step {number} is not an object.': 'שלב {number} אינו אובייקט.',
  'has no name.': 'אין לו שם.',
  'kind {given} is not one of {known}.': 'הסוג {given} אינו אחד מאלה: {known}.',
  'does is not text.': 'does אינו טקסט.',
  'settings is not an object.': 'settings אינו אובייקט.',
  'names a tool, which only a Tool step does.': 'יש בו כלי, ורק לשלב של כלי יש כזה.',
  'Step "{id}"': 'שלב ״{id}״',
  'Step {number}': 'שלב {number}',
  'id {given} is not a plain folder name (lower case letters, digits, - and _, and not a name a computer keeps for a device).':
    'id {given} אינו שם פשוט של תיקייה (אותיות קטנות באנגלית, ספרות, - ו-_, ולא שם שהמחשב שומר להתקן).',
  'id is used by more than one step, so the steps would share a folder.':
    'יותר משלב אחד משתמש ב-id הזה, והם היו חולקים תיקייה.',
  '{field} is not text.': '{field} אינו טקסט.',
  'writes {given} is not a path in the Post folder.': 'writes {given} אינו נתיב בתיקיית הפוסט.',
  'writes "{writes}", which is outside its own folder "{id}".':
    'הוא כותב ל-"{writes}", מחוץ לתיקייה שלו "{id}".',
  'reads is not a list of paths.': 'reads אינו רשימה של נתיבים.',
  'reads {given}, which is not in the folder of an earlier step.':
    'הוא קורא את {given}, שלא נמצא בתיקייה של שלב קודם.',
  "takes a file from the Maker's computer, which no Recipe can do. The Maker hands it in, when they make a Post by hand.":
    'לוקח קובץ מהמחשב של היוצר, ומתכון לא יכול לעשות את זה. היוצר בוחר את הקובץ בעצמו, כשהוא יוצר פוסט ידנית.',
  'takes its page from step "{from}", and only an AI step or the Self-check gives one.':
    'לוקח את הדף שלו מהשלב "{from}", ורק שלב AI או הבדיקה העצמית נותנים דף.',
  'from names step {step}, which is not a step of the Recipe.': 'from מפנה לשלב {step}, שלא נמצא במתכון.',
  'Part {id}': 'חלק {id}',
  '{label}, item {number}': '{label}, פריט {number}',

  // A step's inputs
  'needs the {name} among its inputs, as {what}.': 'צריך בין הקלטים שלו את {name}, בתור {what}.',
  'has {name} {given} in its inputs, but does not read it.':
    'בקלטים שלו {name} הוא {given}, אבל הוא לא קורא אותו.',
  'one of the paths it reads': 'אחד הנתיבים שהוא קורא',

  // Steps to run again
  'needs owners.{name}, the id of the step to run again for it.':
    'צריך owners.{name}, ה-id של השלב שרץ שוב בשבילו.',
  'has owners.{name} {given}, which is not an earlier step.': 'owners.{name} הוא {given}, ולא שלב קודם.',

  // Kinds of steps
  "has no action {given} that Vellora knows how to make. A {kind} step's action is one of: {actions}.":
    'Vellora לא יודעת ליצור את הפעולה {given}. הפעולה של שלב מסוג {kind} היא אחת מאלה: {actions}.',
  "has no action, so Vellora does not know which step it is. A {kind} step's action is one of: {actions}.":
    'אין לו פעולה, ולכן Vellora לא יודעת איזה שלב הוא. הפעולה של שלב מסוג {kind} היא אחת מאלה: {actions}.',
  AI: 'AI',
  Tool: 'כלי',
  'Built-in': 'מובנה',
  Check: 'בדיקה',

  // Steps that call a tool
  'needs a tool, the Tool Account it calls ({known}).': 'צריך כלי, את חשבון הכלי שהוא פונה אליו ({known}).',
  'has tool {given}, which Vellora has no calls for (it knows {known}).':
    'הכלי הוא {given}, ו-Vellora לא יודעת לפנות אליו (היא מכירה את {known}).',

  // A Reel of pictures
  'needs settings.action "{action}" to make the Post\'s Reel (it has {given}).':
    'כדי ליצור את הריל של הפוסט צריך settings.action "{action}" (כתוב {given}).',
  'has the setting "{key}", which the Reel does not have (only {known}).':
    'יש כאן הגדרה ״{key}״, שלא קיימת בריל (רק {known}).',
  'has the input "{name}", which the Reel does not have (only {known}).':
    'יש כאן קלט ״{name}״, שלא קיים בריל (רק {known}).',
  'needs the {name} among its inputs, as one of the paths it reads.':
    'צריך בין הקלטים את {name}, בתור אחד הנתיבים שהשלב קורא.',
  "The Reel's file is not {video}.": 'הקובץ של הריל אינו {video}.',
  "The Reel's length is not between 0 and 90 seconds.": 'האורך של הריל אינו בין 0 ל-90 שניות.',
  "The Reel's size is not a number of bytes the online service takes.":
    'השירות המקוון לא מקבל ריל בגודל הזה.',
  'The Reel does not say how many pictures it is made of.': 'לא כתוב מכמה תמונות נוצר הריל.',
  'The Reel does not name its track.': 'לא כתוב איזו מוזיקה יש בריל.',
  "The Reel's track is an Asset with an id that is no id.": 'המזהה של קובץ המוזיקה בריל אינו תקין.',

  // A Story
  'needs settings.action "{action}" to make the video Story (it has {given}).':
    'כדי ליצור את הסטורי צריך settings.action "{action}" (כתוב {given}).',
  'needs seconds, how long the video runs: a number above 0 and up to {most} (a Story must run {min} to {max} s, which the Checks hold it to).':
    'חסר seconds, אורך הסרטון: מספר גדול מ-0, עד {most} (לפי הבדיקות, סטורי נמשך {min} עד {max} שנ׳).',

  // Pictures with words
  'the path of the file the AI step wrote': 'הנתיב של הקובץ ששלב ה-AI כתב',
  'has SAFE missing or not left, right, top and bottom numbers in {where}.':
    'ב{where} חסר SAFE, או שאין בו מספרים ל-left, right, top ו-bottom.',
  'has SAFE in {where} with its left after its right or its top below its bottom.':
    'ב-SAFE שב{where}, ‏left אחרי right או top מתחת ל-bottom.',
  'has {key} {given} in {file}, which must be {what}.': '{key} ב{file} הוא {given}, וצריך {what}.',
  'has MARGIN_L, MARGIN_R and EDGE in {file} that leave no room for a word in W.':
    'MARGIN_L, MARGIN_R ו-EDGE שב{file} לא משאירים ב-W מקום למילה.',
}

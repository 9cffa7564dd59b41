import type { WordTable } from '@vellora/records/core/words.ts'

/** What is wrong with the settings of a Check, which follows its step, and with what a Check wrote. */
export const HEBREW_CHECK_STEPS: WordTable = {
  // What a Check has to be given
  'needs settings.action "{action}" to check the Post\'s pictures (it has {given}).':
    'כדי לבדוק את התמונות של הפוסט צריך settings.action "{action}" (כתוב {given}).',
  'has the setting "{key}", which the Checks for pictures do not have (only {known}).':
    'יש כאן הגדרה ״{key}״, שלא קיימת בבדיקות לתמונות (רק {known}).',
  'has the input "{name}", which the Checks for pictures do not have (only pictures, words).':
    'יש כאן קלט ״{name}״, שלא קיים בבדיקות לתמונות (רק pictures ו-words).',
  "needs inputs in its settings: which of its reads is the pictures' manifest and which the Post's words.":
    'חסר inputs בהגדרות: איזה מהקבצים שהשלב קורא הוא רשימת התמונות, ואיזה המילים של הפוסט.',
  'needs inputs in its settings: which of its reads is the {inputs}.':
    'חסר inputs בהגדרות: איזה מהקבצים שהשלב קורא הוא {inputs}.',
  'needs inputs.{name}, one of the paths it reads.': 'חסר inputs.{name}, אחד הנתיבים שהשלב קורא.',
  "needs inputs.script, where the script is in the Post's folder.":
    'חסר inputs.script, המקום של התסריט בתיקיית הפוסט.',
  'needs owners in its settings: the step to run again for the pictures and for the words.':
    'חסר owners בהגדרות: איזה שלב רץ שוב בשביל התמונות, ואיזה בשביל המילים.',
  'needs owners in its settings: the step to run again for the narration, the script, the director and the layout.':
    'חסר owners בהגדרות: איזה שלב רץ שוב בשביל הקריינות, התסריט, הבימוי וסידור התמונה.',
  'needs owners.words and owners.render: the steps a problem with the words and with the drawing sends the Post back to.':
    'חסרים owners.words ו-owners.render: השלבים שהפוסט חוזר אליהם כשיש בעיה במילים או בציור.',
  'needs owners.words and owners.render: the steps a problem with the words and with the film sends the Post back to.':
    'חסרים owners.words ו-owners.render: השלבים שהפוסט חוזר אליהם כשיש בעיה במילים או בסרט.',
  'needs rules.{key}, a number.': 'חסר rules.{key}, מספר.',

  // The numbers it measures by; {what} is one of them
  'needs measured in its settings: RATIO, MAX_MB, MIN_TEXT and EDGE.':
    'חסר measured בהגדרות: RATIO, MAX_MB, MIN_TEXT ו-EDGE.',
  "needs measured in its settings: the Example's publisher/measured-checks.json.":
    'חסר measured בהגדרות: הקובץ publisher/measured-checks.json של הדוגמה.',
  'has {name} {given} in measured, which must be {what}.': '{name} ב-measured הוא {given}, וצריך {what}.',
  'has RATIO {given} in measured, which must be "4:5" or "9:16".':
    'RATIO ב-measured הוא {given}, וצריך "4:5" או "9:16".',
  'has MIN_SECONDS {minSeconds} above MAX_SECONDS {maxSeconds} in measured.':
    'ב-measured, ‏MIN_SECONDS ({minSeconds}) גדול מ-MAX_SECONDS ({maxSeconds}).',
  'has HOLD_MIN {holdMin} above HOLD_MAX {holdMax} in measured.':
    'ב-measured, ‏HOLD_MIN ({holdMin}) גדול מ-HOLD_MAX ({holdMax}).',
  "has a video's numbers in measured and RATIO {given}: only a Story, 9:16, has a video.":
    'ב-measured יש מספרים של סרטון, ו-RATIO הוא {given}. סרטון יש רק בסטורי, ביחס 9:16.',
  'a number of megabytes above 0': 'מספר מגה-בייט גדול מ-0',
  'a whole number of pixels above 0': 'מספר שלם של פיקסלים, גדול מ-0',
  'a whole number of pixels, 0 or more': 'מספר שלם של פיקסלים, 0 או יותר',
  'a whole number of frames a second above 0': 'מספר שלם של תמונות בשנייה, גדול מ-0',
  'a number of seconds above 0': 'מספר שניות גדול מ-0',
  'a share above 0 and at most 1': 'חלק גדול מ-0, עד 1',
  '{what} (a video Story has all of {numbers})': '{what} (לסטורי של סרטון יש את כל אלה: {numbers})',

  // Captions, and how the video is heard again
  'has caption_tolerance.{name} {given}, which must be {what}.':
    'caption_tolerance.{name} הוא {given}, וצריך {what}.',
  'has caption_tolerance.{name}, which Check 3 does not take (only {known}).':
    'יש כאן caption_tolerance.{name}, שבדיקה 3 לא מקבלת (רק {known}).',
  'needs transcribe in its settings: how the transcriber hears the finished video again, such as { "model": "small.en" }.':
    'חסר transcribe בהגדרות: איך מקשיבים שוב לסרטון המוכן, למשל { "model": "small.en" }.',

  // The agent's look
  "needs a prompt: the publisher's prompt, which Check 5 sends to the AI with the sheets.":
    'חסר prompt: ההנחיה שבדיקה 5 שולחת ל-AI עם התמונות.',
  'needs a prompt: what Check 5 sends the agent with the pictures.':
    'חסר prompt: ההנחיה שבדיקה 5 שולחת לסוכן עם התמונות.',
  'has a prompt that names {name}, which the Checks for pictures do not fill in (only {known}).':
    'ב-prompt כתוב {name}, והבדיקות לתמונות לא ממלאות את זה (רק {known}).',
  'has a prompt with a { or } that belongs to no place (write {{ or }} for a brace in the words).':
    'ב-prompt יש { או } שלא שייכים לשום דבר (לסוגריים בתוך הטקסט כותבים {{ או }}).',
  'has the id {shared} in both picture_checks and script_checks.':
    'ה-id {shared} מופיע גם ב-picture_checks וגם ב-script_checks.',
  'has {name}.{key} that is not text.': '{name}.{key} אינו טקסט.',
  "needs narration_checks in its settings: the ids of the script checks that are the narration's, as a list.":
    'חסר narration_checks בהגדרות: רשימת ה-id של הבדיקות ששייכות לקריינות.',
  'has narration_checks {given}, which is not one of its script_checks.':
    'ב-narration_checks כתוב {given}, שלא נמצא ב-script_checks.',
  "needs contact_sheets in its settings: the sizes of the sheets Check 5 shows the AI (the Example's publisher/contact-sheets.json).":
    'חסר contact_sheets בהגדרות: הגודל של דפי התמונות שבדיקה 5 מראה ל-AI (הקובץ publisher/contact-sheets.json של הדוגמה).',
  'needs look in its settings: the points the agent judges by, as { picture, words, order }.':
    'חסר look בהגדרות: הנקודות שהסוכן בודק, בצורה { picture, words, order }.',
  'needs look.{name} in its settings: the points the agent judges by, as { "id": "what the point holds the Post to" }.':
    'חסר look.{name} בהגדרות: הנקודות שהסוכן בודק, בצורה { "id": "מה צריך להתקיים בפוסט" }.',
  'has look settings other than picture, words and order.':
    'ב-look יש עוד משהו חוץ מ-picture, words ו-order.',
  'has the point {repeated} twice in look.': 'הנקודה {repeated} מופיעה פעמיים ב-look.',
  'has look.{name} point {given}, which is not a short id such as P1.':
    'ב-look.{name} יש נקודה {given}, שאינה id קצר כמו P1.',
  'has look.{name}.{id} that is not text.': 'look.{name}.{id} אינו טקסט.',

  // Steps that measure
  'needs settings.sound, "voice" or "music": the sound it measures.':
    'חסר settings.sound, "voice" או "music": הצליל שהשלב מודד.',
  'reads the one sound it measures, and reads {count}.':
    'השלב צריך לקרוא רק את הצליל שהוא מודד, והוא קורא {count}.',
  'reads the one video it measures, and reads {count}.':
    'השלב צריך לקרוא רק את הסרטון שהוא מודד, והוא קורא {count}.',
  'reads the video it measures and then its Beat grid, and reads {count}.':
    'השלב צריך לקרוא את הסרטון שהוא מודד ואחריו את הקצב שלו, והוא קורא {count}.',
  'has settings.maxStill that is not a number of seconds.': 'settings.maxStill אינו מספר שניות.',
  'has settings.cuts that is not "beat" or "bar".': 'settings.cuts אינו "beat" או "bar".',
  'has settings.start that is not a number of seconds.': 'settings.start אינו מספר שניות.',
  'The Beat grid is not an object with beats.': 'קובץ הקצב אינו אובייקט עם פעימות.',
  'The Beat grid has no beats, a list of seconds.': 'בקובץ הקצב אין פעימות, רשימה של שניות.',
  "The Beat grid's downbeats are not a list of seconds.": 'תחילות התיבות בקובץ הקצב אינן רשימה של שניות.',

  // The script, and the Post's words
  'The script is not an object.': 'התסריט אינו אובייקט.',
  'The beat sheet has no line or title.': 'בסדר הפעימות חסרה השורה או הכותרת.',
  'The script has no {name} as text.': 'בתסריט חסר טקסט של {name}.',
  'The script has no narration as text.': 'בתסריט חסר הטקסט של הקריינות.',
  "The script's hashtags are not a list of text.": 'ההאשטאגים בתסריט אינם רשימה של טקסטים.',
  "The file with the Post's words is not an object.": 'הקובץ עם המילים של הפוסט אינו אובייקט.',
  "The Post's words have no title as text.": 'במילים של הפוסט חסרה כותרת.',
  "The Post's caption is not text.": 'הכיתוב של הפוסט אינו טקסט.',
  "The Post's hashtags are not a list of text.": 'ההאשטאגים של הפוסט אינם רשימה של טקסטים.',
  "The Post's YouTube description is not text.": 'התיאור ל-YouTube אינו טקסט.',

  // The cover
  "The cover's moment is not a whole number of milliseconds.":
    'הרגע של תמונת השער אינו מספר שלם של אלפיות שנייה.',
  "The cover's frames are not a list of at most {most} whole numbers of milliseconds.":
    'התמונות לשער אינן רשימה של עד {most} מספרים שלמים של אלפיות שנייה.',
  "The cover's source is not {known}.": 'המקור של תמונת השער אינו {known}.',

  // The report
  'The report has no Checks in it.': 'בדוח אין בדיקות.',
  "The report's top line does not agree with its Checks.": 'השורה הראשונה בדוח לא מתאימה לבדיקות שבו.',
  'Check {number} of the report': 'בדיקה {number} בדוח',
  '{label} repeats Check {check}.': '{label} חוזרת על בדיקה {check}.',
  '{label} is not ( check, name, passed, problems ).':
    '{label} אינה בצורה ( check, name, passed, problems ).',
  '{label} has a problem that is not ( step, problem, fix ).':
    'ב{label} יש בעיה שאינה בצורה ( step, problem, fix ).',
  '{label} says it {said} and {counted} problems.': 'התוצאה של {label} לא מתאימה לבעיות שבה.',
  "The report's Checks that were not run are not a list.": 'הבדיקות שלא רצו אינן רשימה.',
  'A Check the report says was not run is not { check, why }.':
    'אחת הבדיקות שלא רצו אינה בצורה { check, why }.',
  'Check {check} is in the report twice, as run and as not run.':
    'בדיקה {check} מופיעה בדוח פעמיים: פעם כבדיקה שרצה ופעם כבדיקה שלא רצה.',
  'The layout cannot be checked:': 'אי אפשר לבדוק את הפריסה:',
  'The word timings cannot be checked:': 'אי אפשר לבדוק את תזמון המילים:',
}

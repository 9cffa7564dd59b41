import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * Why a paid step stopped, and what became of the money. What a tool said stands in it as it is, set apart from the
 * Hebrew around it.
 */
export const HEBREW_PAID_STEPS: WordTable = {
  // What is bought
  narration: 'קריינות',
  video: 'סרטון',
  plate: 'תמונה',
  picture: 'תמונה',
  audio: 'קובץ שמע',
  'presenter video': 'סרטון המגיש',
  'the narration': 'הקריינות',
  'the music': 'המוזיקה',
  'the plate': 'התמונה',
  'these plates': 'התמונות האלה',
  'a presenter video of about {seconds} seconds': 'סרטון עם מגיש, באורך של כ-{seconds} שניות',
  '1 more plate': 'תמונה אחת נוספת',
  '{number} more plates': 'עוד {number} תמונות',

  // What may have been charged
  '{name} may have {did} and charged for the {what}.': {
    by: 'did',
    when: { made: 'ייתכן ש{name} כבר יצר את ה{what} וחייב על כך.' },
    other: 'ייתכן ש{name} כבר התחיל וחייב על ה{what}.',
  },
  '{name} may have made and charged for these plates.': 'ייתכן ש{name} כבר יצר את התמונות האלה וחייב עליהן.',
  'Nothing was ordered again.': 'שום דבר לא הוזמן שוב.',
  "Retry step checks {name}'s credits and recent jobs before it orders again.":
    'כשתנסו את השלב שוב, Vellora תבדוק את הקרדיטים ואת העבודות האחרונות ב{name} לפני שתזמין מחדש.',
  "The {what} was paid for ({price}), and its job ({job}) is in the Post's journal.":
    'על ה{what} כבר שולם ({price}), והעבודה (\u2068{job}\u2069) רשומה אצל הפוסט.',
  "The {what} was paid for ({price}), but Vellora could not write its job ({job}) to the Post's journal ({problem}).":
    'על ה{what} כבר שולם ({price}), אבל Vellora לא הצליחה לרשום את העבודה (\u2068{job}\u2069) אצל הפוסט (\u2068{problem}\u2069).',
  'Keep these ids: {name} can find the {what} by them.':
    'שמרו את המזהים האלה: {name} יכול למצוא לפיהם את ה{what}.',
  'Keep these ids: {name} can find the plates by them. {jobs}.':
    'שמרו את המזהים האלה: {name} יכול למצוא לפיהם את התמונות. \u2068{jobs}\u2069.',
  "Vellora could not write a job to the Post's journal ({problem}).":
    'Vellora לא הצליחה לרשום עבודה אצל הפוסט (\u2068{problem}\u2069).',
  "Vellora could not write jobs to the Post's journal ({problem}).":
    'Vellora לא הצליחה לרשום עבודות אצל הפוסט (\u2068{problem}\u2069).',
  'Vellora could not note {lost} of them on this computer.': {
    by: 'lost',
    when: { 1: 'Vellora לא הצליחה לרשום אחת מהן במחשב הזה.' },
    other: 'Vellora לא הצליחה לרשום {lost} מהן במחשב הזה.',
  },
  '{name} {did} the {what} when it was only asked the price, so it may have charged for it.': {
    by: 'did',
    when: { made: 'Vellora רק שאלה את {name} מה המחיר, והוא כבר יצר את ה{what}. ייתכן שהוא חייב על כך.' },
    other: 'Vellora רק שאלה את {name} מה המחיר, והוא כבר התחיל ליצור את ה{what}. ייתכן שהוא חייב על כך.',
  },
  "Look in {name}'s history before making it again.": 'בדקו בהיסטוריה של {name} לפני שתיצרו את זה שוב.',

  // An order whose answer was lost
  'The last attempt was ordering {them} from {name} when it ended, and the answer never came back.':
    'הניסיון הקודם נקטע בזמן ש-Vellora הזמינה את {them} מ{name}, והתשובה לא הגיעה.',
  '{name} does not show Vellora its credits or its recent jobs, so there is no way to tell whether it charged for {them}.':
    '{name} לא מראה ל-Vellora את הקרדיטים ואת העבודות האחרונות שלו, ולכן אי אפשר לדעת אם הוא חייב על {them}.',
  '{balance}, and {jobs}.': '{balance}, ו{jobs}.',
  "{name}'s credits went down since the order": 'הקרדיטים ב{name} ירדו מאז ההזמנה',
  "{name}'s credits went up since the order, which could hide a charge":
    'הקרדיטים ב{name} עלו מאז ההזמנה, וזה יכול להסתיר חיוב',
  "Vellora could not compare {name}'s credits from before and after the order":
    'Vellora לא הצליחה להשוות את הקרדיטים ב{name} מלפני ההזמנה ומאחריה',
  'Vellora could not read its recent jobs': 'Vellora לא הצליחה לקרוא את העבודות האחרונות שלו',
  'its recent jobs do not clearly show all of {them}': 'בעבודות האחרונות שלו לא רואים בבירור את כל {them}',
  'none of its recent jobs is clearly {them}': 'לא ברור שאחת מהעבודות האחרונות שלו היא {them}',

  // What a tool could not do
  '{name} could not make the {what}: {said}': '{name} לא הצליח ליצור את ה{what}: \u2068{said}\u2069',
  'It counts as paid for: HeyGen does not show that the money came back.':
    'הוא נחשב כמשולם: HeyGen לא מראה שהכסף חזר.',
  'it did not say why.': 'הוא לא אמר למה.',
  '{name} had not finished the {what} after {time}, so Vellora stopped waiting for it.':
    '{name} לא סיים את ה{what} אחרי {time}, ולכן Vellora הפסיקה לחכות.',
  'Vellora could not order the {what} within {time}.': 'Vellora לא הצליחה להזמין את ה{what} תוך {time}.',
  'Vellora could not order the plates within {time}.': 'Vellora לא הצליחה להזמין את התמונות תוך {time}.',
  '{name} had not finished the plates after {time}, so Vellora stopped waiting for them.':
    '{name} לא סיים את התמונות אחרי {time}, ולכן Vellora הפסיקה לחכות.',
  'Making was stopped before the {what} was ready.': 'היצירה נעצרה לפני סיום ה{what}.',
  'Making was stopped before HeyGen had room for the video.': 'היצירה נעצרה לפני של-HeyGen היה מקום לסרטון.',
  '{step} needs HeyGen, but the HeyGen API balance is empty. Add to it at {page}, then press Retry. ({detail})':
    'השלב ״{step}״ צריך את HeyGen, אבל יתרת ה-API ב-HeyGen ריקה. הוסיפו לה בכתובת \u2068{page}\u2069, ואז נסו שוב. (\u2068{detail}\u2069)',
  'no key is kept': 'לא שמור מפתח',
  "the key's time has passed": 'תוקף המפתח פג',
  'Higgsfield would not paint plate "{name}": {said}':
    'Higgsfield לא הסכים לצייר את התמונה ״\u2068{name}\u2069״: \u2068{said}\u2069',
  "{name}'s answer did not say what became of plate {names}.":
    'בתשובה של {name} לא נאמר מה קרה לתמונה \u2068{names}\u2069.',
  "Vellora could not send the hero's picture to {name}, so nothing was ordered. Check this computer's internet connection, then try again.":
    'Vellora לא הצליחה לשלוח אל {name} את התמונה של הגיבור, ולכן שום דבר לא הוזמן. בדקו את חיבור האינטרנט של המחשב ונסו שוב.',
  "{name} did not take the hero's picture (it answered {status}), so nothing was ordered.":
    '{name} לא קיבל את התמונה של הגיבור (התשובה הייתה {status}), ולכן שום דבר לא הוזמן.',
  'The journal\'s job for plate "{name}" has no job_id.':
    'בעבודה שרשומה אצל הפוסט לתמונה ״\u2068{name}\u2069״ חסר המזהה של Higgsfield.',

  // What was bought and did not arrive
  'Vellora could not download the {what}.': 'Vellora לא הצליחה להוריד את ה{what}.',
  'The download broke off. Try again.': 'ההורדה נקטעה. נסו שוב.',
  "The tool's file storage": 'אחסון הקבצים של הכלי',
  '{address} sent {type} instead of {wanted}.':
    '\u2068{address}\u2069 שלח \u2068{type}\u2069 במקום {wanted}.',
  '{address} sent something of no known type instead of {wanted}.':
    '\u2068{address}\u2069 שלח משהו מסוג לא ידוע במקום {wanted}.',
  '{address} sent more than {most} for the {what}, which is not one.':
    '\u2068{address}\u2069 שלח יותר מ-{most} בתור ה{what}, וזה לא יכול להיות נכון.',
  '{address} sent an empty file instead of {wanted}.': '\u2068{address}\u2069 שלח קובץ ריק במקום {wanted}.',
  "Vellora could not write the {what} to this computer's disk ({problem}).":
    'Vellora לא הצליחה לשמור את ה{what} בדיסק של המחשב (\u2068{problem}\u2069).',

  // What Vellora did not order
  'Vellora could not ask the online service whether this Post is still made on this computer, so it ordered nothing.':
    'Vellora לא הצליחה לשאול את השירות המקוון אם הפוסט הזה עדיין נוצר במחשב הזה, ולכן היא לא הזמינה כלום.',
  "Vellora could not write to the Post's journal ({problem}), so {consequence}.":
    'Vellora לא הצליחה לרשום את ההזמנה אצל הפוסט (\u2068{problem}\u2069), ולכן {consequence}.',
  'it did not order the {what}: nothing was paid for': 'היא לא הזמינה את ה{what}: לא שולם על דבר',
  'it did not order these plates: nothing more was paid for':
    'היא לא הזמינה את התמונות האלה: לא שולם על שום דבר נוסף',
  '{name} asks {price} for {item}, which cannot be right, so Vellora ordered nothing.':
    '{name} דורש {price} על {item}. זה לא יכול להיות נכון, ולכן Vellora לא הזמינה כלום.',
  'Vellora cannot ask for an OK to pay {tool}: cost approval has no total for it.':
    'Vellora לא יכולה לבקש אישור לתשלום ל{tool}: אין לו סכום באישור העלויות.',
  '{credits} of that was spent before this step was made again.':
    '{credits} מתוכם נוצלו לפני שהשלב הזה נוצר שוב.',
  'Step "{id}" paints a batch of plates, and Vellora has no Higgsfield credit cap to hold it to, so nothing was ordered.':
    'השלב ״{id}״ מצייר כמה תמונות, ול-Vellora אין תקרת קרדיטים של Higgsfield בשבילו, ולכן שום דבר לא הוזמן.',
  'Step "{id}" calls {tool} to {action}, which is not {wanted}.':
    'השלב ״{id}״ מבקש מ-\u2068{tool}\u2069 את הפעולה \u2068{action}\u2069, והיא לא \u2068{wanted}\u2069.',
  'Step "{id}" calls {other}, which is not a call to {tool}.':
    'השלב ״{id}״ פונה אל \u2068{other}\u2069 ולא אל \u2068{tool}\u2069.',
  'Step "{id}": the script is empty, so there is nothing for the presenter to say.':
    'שלב ״{id}״: התסריט ריק, ולכן למגיש אין מה לומר.',
  'Step "{id}": {file} has no sound with a length, so the music cannot be made as long as the voice.':
    'שלב ״{id}״: בקובץ \u2068{file}\u2069 אין צליל שיש לו אורך, ולכן אי אפשר להתאים את אורך המוזיקה לקול.',

  // Answers of the tools that Vellora cannot read. Their fields mean nothing to a person
  "ElevenLabs' price was {seen}, with no estimate.": 'בתשובה של ElevenLabs לא היה מחיר.',
  "ElevenLabs' price had no estimate.credits ({seen}), so Vellora did not make the call.":
    'בתשובה של ElevenLabs לא היה מחיר, ולכן Vellora לא הזמינה.',
  'ElevenLabs answered the price call (estimate_only) with a job ({seen}), so it started the {what} although it was only asked the price.':
    'Vellora רק שאלה את ElevenLabs מה המחיר, והוא כבר התחיל ליצור את ה{what}.',
  'ElevenLabs says the {what} cannot be made: {reasons}.':
    'לפי ElevenLabs אי אפשר ליצור את ה{what}: \u2068{reasons}\u2069.',
  'ElevenLabs started the {what}, but its answer had no flow_id and session_ids ({seen}).':
    'ElevenLabs התחיל ליצור את ה{what}, אבל בתשובה שלו חסרים המזהים של העבודה.',
  "ElevenLabs' answer about the {what} said neither all_completed nor has_failures ({seen}).":
    'בתשובה של ElevenLabs לא נאמר מה קורה עם ה{what}.',
  'ElevenLabs said the {what} was made, but none of its generations has a content_url for the audio ({seen}).':
    'ElevenLabs סיים ליצור את ה{what}, אבל לא מסר את הכתובת של הקובץ.',
  'ElevenLabs added the music node, but its answer had no flow_id and one node in node_ids ({answered}).':
    'ElevenLabs התחיל להכין את המוזיקה, אבל בתשובה שלו חסרים המזהים שלה.',
  "The journal's job for the {what} has no flow_id and session_ids (it has {names}).":
    'בעבודה שרשומה אצל הפוסט חסרים המזהים של ה{what}.',
  "The journal's job for the plate has no job_id (it has {names}).":
    'בעבודה שרשומה אצל הפוסט חסר המזהה של התמונה.',
  "Higgsfield did not give an address to send the hero's picture to (it answered {shown}), so nothing was ordered.":
    'Higgsfield לא נתן כתובת לשלוח אליה את התמונה של הגיבור, ולכן שום דבר לא הוזמן.',
  "Higgsfield did not take the hero's picture (it answered {shown}), so nothing was ordered.":
    'Higgsfield לא קיבל את התמונה של הגיבור, ולכן שום דבר לא הוזמן.',
  'Higgsfield answered the price call (get_cost) with a job ({shown}), so it ordered the plate although it was only asked the price.':
    'Vellora רק שאלה את Higgsfield מה המחיר, והוא כבר התחיל לצייר את התמונה.',
  'Higgsfield did not say what the plate costs (it answered {shown}), so nothing was ordered.':
    'Higgsfield לא אמר כמה עולה התמונה, ולכן שום דבר לא הוזמן.',
  'Higgsfield did not make a job for the plate (it answered {shown}).':
    'Higgsfield לא התחיל לצייר את התמונה.',
  "Higgsfield's answer about job {jobId} could not be read (it answered {shown}).":
    'Vellora לא הצליחה לקרוא את התשובה של Higgsfield על עבודה \u2068{jobId}\u2069.',
  'The script file is not JSON, so Vellora cannot find the narration in it.':
    'קובץ התסריט לא כתוב כ-JSON, ולכן Vellora לא מוצאת בו את הקריינות.',
  'The script has no "narration" text to read aloud.': 'בתסריט אין טקסט להקראה.',
  'The plate list is not JSON, so Vellora cannot find the plates in it.':
    'רשימת התמונות לא כתובה כ-JSON, ולכן Vellora לא מוצאת בה את התמונות.',
  'The plate list has no "plates" list to paint.': 'ברשימת התמונות אין מה לצייר.',
  'The plate list has no plates to paint.': 'ברשימת התמונות אין תמונות לצייר.',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** What a Post costs, and the OK to it. */
export const HEBREW_COSTS: WordTable = {
  // The OK to a cost
  'OK, pick up': 'לאשר ולאסוף',
  'This Post needs {amount} and you have {costFigure}. Top up on {toolName}, then turn Autopilot on.':
    'הפוסט הזה צריך {amount}, ויש לכם {costFigure}. הוסיפו קרדיטים ב{toolName}, ואז הפעילו את הטייס האוטומטי.',
  'This Post needs {amount} and you have {costFigure}. Top up on {toolName}, then pick it up.':
    'הפוסט הזה צריך {amount}, ויש לכם {costFigure}. הוסיפו קרדיטים ב{toolName}, ואז אספו אותו.',
  'More than the {creditCapName}.': 'מעל {creditCapName}.',
  'This Post needs {need} at {toolName}, and the cap is {cap}. Your OK lets this Post pass it.':
    'הפוסט הזה צריך {need} ב-{toolName}, והתקרה היא {cap}. האישור שלכם מתיר לפוסט הזה לעבור אותה.',
  'Each Post needs {need} at {toolName}, and the cap is {cap}. Your OK lets each of them pass it.':
    'כל פוסט צריך {need} ב-{toolName}, והתקרה היא {cap}. האישור שלכם מתיר לכל אחד מהם לעבור אותה.',
  'Everything else': 'כל השאר',
  'Every step': 'כל השלבים',
  '{job}, less those you ordered': '{job}, בלי אלה שכבר הזמנתם',

  // Amounts
  'up to {words}': 'עד {words}',
  'about {words}': 'בערך {words}',
  '{amount} credits': '{amount} קרדיטים',
  'balance not shown by {tool}': '{tool} לא מציג את היתרה',
  'balance {balance}': 'יתרה {balance}',
  'Connect {tool} first': 'קודם צריך לחבר את {tool}',
  '{gigabytes} GB': '\u2066{gigabytes} GB\u2069',
  '{megabytes} MB': '\u2066{megabytes} MB\u2069',
  'Downloads once on this computer: {parts}.': 'הורדה חד-פעמית למחשב הזה: {parts}.',
  'Downloads {downloadSizeText} once on this computer: {parts}.':
    'הורדה חד-פעמית של {downloadSizeText} למחשב הזה: {parts}.',

  // HeyGen videos
  'A presenter video of about {seconds} {unit}': 'סרטון עם מגיש, באורך של כ{seconds} {unit}',
  second: 'שנייה',
  seconds: 'שניות',

  // What is bought
  'A music bed under the voice, if ElevenLabs makes it': 'מוזיקת רקע לקול, אם ElevenLabs ייצור אותה',
  '{costNumber} 3D pictures': {
    one: 'תמונת תלת-ממד אחת',
    two: 'שתי תמונות תלת-ממד',
    other: '{costNumber} תמונות תלת-ממד',
  },
  'Narration, about {costNumber} credits': 'קריינות, בערך {costNumber} קרדיטים',
  '{plates}, {look}': '{plates}, {look}',
  'at {shape}': 'ביחס {shape}',

  // Why a cost can't be worked out, or why this Computer may not start a Post
  'work out what picking that Post up costs': 'לחשב כמה יעלה לאסוף את הפוסט',
  'work out what taking that Post over costs': 'לחשב כמה יעלה להמשיך את הפוסט במחשב הזה',
  'work out what making the {test} costs': 'לחשב כמה יעלה ליצור את פוסט הבדיקה',
  'work out what Autopilot costs': 'לחשב כמה יעלה הטייס האוטומטי',

  "Vellora's free voice needs eSpeak NG, which is not installed on this Computer. Install it with this system's package manager, then try again.":
    'הקול החינמי של Vellora צריך את eSpeak NG, שלא מותקן במחשב הזה. צריך להתקין אותו במנהל החבילות של המערכת, ואז לנסות שוב.',
  'This Pipeline needs a download that Vellora does not have for this Computer yet: {name}.':
    'בשביל הפוסט הזה צריך הורדה שעוד אין ל-Vellora למחשב הזה: {name}.',

  'Home has not been read yet, so Vellora cannot tell whether {question}.':
    'מסך הבית עוד לא נקרא, ולכן Vellora לא יודעת אם {question}.',
  'that Post can be picked up': 'אפשר לאסוף את הפוסט',
  'the {test} can be made': 'אפשר ליצור את פוסט הבדיקה',
  'Autopilot can be switched on': 'אפשר להפעיל את הטייס האוטומטי',

  'Only an Editor or a Manager of the Page can {what}.': 'רק עורך או מנהל של העמוד יכול {what}.',
  'Making is off on this computer for {pageName}, so it cannot {what}. Turn it on in Members.':
    'היצירה כבויה במחשב הזה עבור ״\u2068{pageName}\u2069״, ולכן אי אפשר {what}. הפעילו אותה במסך חברי הצוות.',
  'pick that Post up': 'לאסוף את הפוסט הזה',
  'pick this Post up': 'לאסוף את הפוסט הזה',
  'take this Post over': 'להמשיך כאן את הפוסט הזה',
  'switch Autopilot on': 'להפעיל את הטייס האוטומטי',
  'make its {test}': 'ליצור את פוסט הבדיקה שלו',
  "make Autopilot's Posts": 'ליצור את הפוסטים של הטייס האוטומטי',

  'This Pipeline has no Recipe yet, so there is nothing to make. Start its Recipe on the Recipe tab first.':
    'למסלול התוכן הזה עוד אין מתכון, ולכן אין מה ליצור. קודם התחילו מתכון בלשונית המתכון.',
  "Vellora could not read this Pipeline's {what}, so it cannot say what making the Post may cost. {why}":
    'Vellora לא הצליחה לקרוא את הנתונים של מסלול התוכן ({what}), ולכן היא לא יודעת כמה יצירת הפוסט עשויה לעלות. {why}',
  'Credit caps': 'תקרות קרדיטים',
  Recipe: 'מתכון',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** What a Post costs, and the OK to it. */
export const HEBREW_COSTS: WordTable = {
  // The OK to a cost
  'OK, pick up': 'לאשר ולאסוף',
  'This Post needs {amount} and you have {costFigure}. Top up on {toolName}, then turn Autopilot on.':
    'הפוסט הזה צריך {amount}, ויש לכם {costFigure}. הוסיפו קרדיטים ב{toolName}, ואז הפעילו את הטייס האוטומטי.',
  'This Post needs {amount} and you have {costFigure}. Top up on {toolName}, then pick it up.':
    'הפוסט הזה צריך {amount}, ויש לכם {costFigure}. הוסיפו קרדיטים ב{toolName}, ואז אספו אותו.',
  'Everything else': 'כל השאר',
  'Every step': 'כל השלבים',

  // Amounts
  'up to {words}': 'עד {words}',
  'about {words}': 'בערך {words}',
  'balance not shown by {value}': '{value} לא מציג את היתרה',
  'balance {value}': 'יתרה {value}',
  'Connect {value} first': 'קודם צריך לחבר את {value}',
  '{value} GB': '{value} GB',
  '{value} MB': '{value} MB',
  'Downloads once on this computer: {parts}.': 'הורדה חד-פעמית למחשב הזה: {parts}.',
  'Downloads {downloadSizeText} once on this computer: {parts}.':
    'הורדה חד-פעמית של {downloadSizeText} למחשב הזה: {parts}.',

  // HeyGen videos
  'A presenter video of about {seconds} {value}': 'סרטון עם מגיש, באורך של כ{seconds} {value}',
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
}

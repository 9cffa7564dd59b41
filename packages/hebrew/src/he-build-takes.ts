import type { WordTable } from '@vellora/records/core/words.ts'

/** The takes of a Build: other ways to see the same Post. */
export const HEBREW_BUILD_TAKES: WordTable = {
  'Slow and moody': 'איטי ואווירתי',
  'Long shots in slow motion.': 'שוטים ארוכים בהילוך איטי.',
  'A small line at the bottom.': 'שורה קטנה למטה.',
  'On the beat': 'על הקצב',
  'Quick cuts with the music.': 'חיתוכים מהירים עם המוזיקה.',
  'A big line in the middle.': 'שורה גדולה באמצע.',
  'Up close': 'מקרוב',
  'Faces and hands, held a little longer.': 'פנים וידיים, לרגע ארוך יותר.',
  'The line at the top.': 'השורה למעלה.',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** What Vellora read from the video that somebody likes. */
export const HEBREW_READING_CARD: WordTable = {
  'Tell me in words how the Posts should look.': 'ספרו לי במילים איך הפוסטים צריכים להיראות.',
  'The video you like has no picture, so there is no style to take.':
    'אין תמונה בסרטון שאהבתם, ולכן אין סגנון לקחת ממנו.',
  'The video you like is longer than {minutes} minutes, so I did not read it.':
    'הסרטון שאהבתם ארוך מ-{minutes} דקות, ולכן לא הסתכלתי עליו.',
  'I could not open the video you like, so nothing was taken from it.':
    'לא הצלחתי לפתוח את הסרטון שאהבתם, ולכן לא לקחתי ממנו דבר.',
  'Vellora could not look at the video you like just now. Press Try again.':
    'Vellora לא הצליחה להסתכל עכשיו על הסרטון שאהבתם. לחצו על ״לנסות שוב״.',
}

/*
 * Hebrew for the full-size Post viewer: playback, sound and moving between Posts.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * 'Show it as on' ends in a Hebrew prefix that joins the next word.
 */
export const VIEWER_WORDS: WordTable = {
  'This video could not be played.': 'אי אפשר להפעיל את הסרטון הזה.',
  'Previous Post': 'הפוסט הקודם',
  Play: 'הפעלה',
  Pause: 'השהיה',
  Position: 'מיקום',
  '{clock} of {clock2}': '{clock} מתוך {clock2}',
  'Turn sound on': 'הפעלת הצליל',
  'Turn sound off': 'השתקת הצליל',
  'Next Post': 'הפוסט הבא',
  'Show it as on': 'להציג כמו ב',
  'Downloading the Post': 'הפוסט בהורדה',
}

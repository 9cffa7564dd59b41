import type { WordTable } from '@vellora/records/core/words.ts'

/** What a Post needs from the Member's Library. */
export const HEBREW_MATERIALS: WordTable = {
  'Needs: {list}': 'צריך: {list}',
  'your videos': 'הסרטונים שלכם',
  'your song': 'השיר שלכם',
  "the song's lyrics": 'מילות השיר',
  'a clip of you talking': 'קטע שבו אתם מדברים',
  'your photos': 'התמונות שלכם',
  'Each Post gets free background music from your Library. {link} to use your own.':
    'כל פוסט מקבל מוזיקת רקע חינמית מהספרייה שלכם. {link} כדי להשתמש בשיר משלכם.',
  'Link a song': 'קשרו שיר',
}

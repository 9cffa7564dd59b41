import type { WordTable } from '@vellora/records/core/words.ts'

/** The viewer of Posts, their thumbnails and downloads. */
export const HEBREW_VIEWER: WordTable = {
  'This video could not be played.': 'אי אפשר להפעיל את הסרטון הזה.',
  'Previous Post': 'הפוסט הקודם',
  Play: 'הפעלה',
  Pause: 'השהיה',
  Position: 'מיקום',
  '{at} of {length}': '{at} מתוך {length}',
  'Turn sound on': 'הפעלת הצליל',
  'Turn sound off': 'השתקת הצליל',
  'Next Post': 'הפוסט הבא',
  'Show it as on': 'להציג כמו ב',
  'Downloading the Post': 'הפוסט בהורדה',

  // Thumbnails and downloads
  'Not made yet': 'עוד לא נוצר',
  'Being made': 'ביצירה',
  'Expired Story': 'סטורי שפג תוקפו',
  'Open {name} full screen': 'פתיחת ״{name}״ במסך מלא',
  'Play the preview': 'הפעלת התצוגה המקדימה',
  'Pause the preview': 'השהיית התצוגה המקדימה',
  'The Post was not saved': 'הפוסט לא נשמר',
  'Download finished': 'ההורדה הסתיימה',
  '{count} pictures saved to {folder}': '{count} תמונות נשמרו בתיקייה {folder}',
  'Saved to {folder}: {file}': 'נשמר בתיקייה {folder}: {file}',
}

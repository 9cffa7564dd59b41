import type { WordTable } from '@vellora/records/core/words.ts'

/** Building a Pipeline again, with what should be different. */
export const HEBREW_BUILD_CHANGE: WordTable = {
  'Build again': 'לבנות שוב',
  'Build again with this change': 'לבנות שוב עם השינוי הזה',
  'What changes': 'מה משתנה',
  "This Build can't be made again from here any more. Open the Pipeline to see how it stands.":
    'כבר אי אפשר לבנות את זה שוב מכאן. פתחו את מסלול התוכן כדי לראות מה המצב.',
}

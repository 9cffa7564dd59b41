/*
 * Hebrew names of the app's sections, with the prompt to choose one Page.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * Keys match the English exactly, capitals included.
 */
export const SECTION_WORDS: WordTable = {
  Calendar: 'לוח שנה',
  Pipelines: 'מסלולי תוכן',
  Library: 'ספרייה',
  Members: 'חברי צוות',
  'Page settings': 'הגדרות העמוד',
  Connections: 'חיבורים',
  'Add-ons': 'תוספים',
  Agent: 'סוכן',
  'This screen shows one Page at a time. Choose one.': 'המסך הזה מציג עמוד אחד בכל פעם. בחרו עמוד.',
}

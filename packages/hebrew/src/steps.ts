import type { WordTable } from '@vellora/records/core/words.ts'

/** What can be wrong with the steps of a Recipe. One line serves the steps that say it alike. */
export const HEBREW_STEPS: WordTable = {
  'needs settings.action "{action}" to {purpose} (it has {given}).':
    'ב-settings.action צריך להיות ״{action}״ (עכשיו: {given}).',
  'needs settings.action "{action}", the action that {purpose} (it has {given}).':
    'ב-settings.action צריך להיות ״{action}״ (עכשיו: {given}).',
  'has the setting "{key}", which {step} does not have (only {known}).':
    'יש כאן הגדרה ״{key}״, שהשלב הזה לא מכיר (רק {known}).',
  'has the setting "{key}", which {step} do not have (only {known}).':
    'יש כאן הגדרה ״{key}״, שהשלב הזה לא מכיר (רק {known}).',
  'has the setting "{key}", which {step} does not take (only {known}).':
    'יש כאן הגדרה ״{key}״, שהשלב הזה לא מכיר (רק {known}).',
  'has the input "{key}", which {step} does not have (only {known}).':
    'יש כאן קובץ ״{key}״, שהשלב הזה לא קורא (רק {known}).',
  'needs inputs in its settings: which of its reads is the {known}.':
    'חסר inputs בהגדרות: איזה מהקבצים שהשלב קורא הוא כל אחד מאלה: {known}.',
  missing: 'חסר',
  'has {file} missing or not an object.': '{file} חסר, או שאינו אובייקט.',
}

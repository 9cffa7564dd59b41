import type { WordTable } from '@vellora/records/core/words.ts'

/** The agent's changes to who is on a Page. */
export const HEBREW_AGENT_MEMBERS: WordTable = {
  'Someone has changed their access since, so Undo left it as it is.':
    'מישהו שינה את ההרשאה הזאת מאז, ולכן הביטול השאיר אותה כמו שהיא.',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** The agent's changes to a Page's name and look. */
export const HEBREW_AGENT_PAGE_LOOK: WordTable = {
  'Someone has changed the Page since, so Undo left it as it is.':
    'מישהו שינה את העמוד מאז, ולכן הביטול השאיר אותו כמו שהוא.',
}

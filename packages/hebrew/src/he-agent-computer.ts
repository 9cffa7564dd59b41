import type { WordTable } from '@vellora/records/core/words.ts'

/** The agent's changes to this Computer's settings. */
export const HEBREW_AGENT_COMPUTER: WordTable = {
  'This was changed again since, so Undo left it as it is.':
    'זה השתנה שוב מאז, ולכן הביטול השאיר את זה כמו שזה.',
}

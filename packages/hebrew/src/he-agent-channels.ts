import type { WordTable } from '@vellora/records/core/words.ts'

/** The agent's changes to Channels. */
export const HEBREW_AGENT_CHANNELS: WordTable = {
  'The sign-in did not finish in time, so nothing was connected.':
    'ההתחברות לא הסתיימה בזמן, ולכן שום דבר לא חובר.',
  'The message was stopped, so Vellora stopped waiting for the sign-in.':
    'ההודעה נעצרה, ולכן Vellora הפסיקה לחכות להתחברות.',
}

import type { WordTable } from '@vellora/records/core/words.ts'

/** The chat with the agent. */
export const HEBREW_AGENT_PAGE: WordTable = {
  'New chat': 'צ׳אט חדש',
  'Type a message to send.': 'כתבו הודעה כדי לשלוח.',
  'A message can be {most} characters at most; this one is {count}.':
    'הודעה יכולה להגיע ל{most} תווים לכל היותר, ובזו יש {count}.',
  'Vellora was closed before the agent answered.': 'Vellora נסגרה לפני שהסוכן ענה.',
  'A chat file holds something other than a chat.': 'בקובץ של צ׳אט יש משהו אחר.',
  'A chat file has no id of a chat.': 'לקובץ של צ׳אט אין מזהה.',
}

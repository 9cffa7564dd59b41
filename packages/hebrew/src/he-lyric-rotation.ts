import type { WordTable } from '@vellora/records/core/words.ts'

/** Songs that take turns. */
export const HEBREW_LYRIC_ROTATION: WordTable = {
  "The song's lyrics are too short to make a clip from. Delete this Post and make a new one, and Vellora makes it from another of the Pipeline's songs. To use this song again, put its whole lyrics in its lyrics file in the Library.":
    'מילות השיר קצרות מכדי ליצור מהן קליפ. מחקו את הפוסט הזה וצרו חדש, ו-Vellora תיצור אותו משיר אחר של מסלול התוכן. כדי להשתמש שוב בשיר הזה, שמרו את כל המילים שלו בקובץ המילים בספרייה.',
  "The song's lyrics are too short to make a clip from. Put the whole song's lyrics in its lyrics file in the Library, then delete this Post and make a new one.":
    'מילות השיר קצרות מכדי ליצור מהן קליפ. שמרו את כל מילות השיר בקובץ המילים בספרייה, ואז מחקו את הפוסט הזה וצרו חדש.',
}

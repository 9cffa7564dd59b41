import { expect, test } from 'vitest'
import { addWords, spokenIn } from '../core/words.ts'
import { STOPPED_REASON_FALLBACK, stoppedPartWayForAgent, stoppedReason } from './failure-words.ts'

const REACH =
  "Vellora could not reach the online service to {what}. Check this computer's internet connection, then try again."
const OVER = "That Page's Library is over its storage: it {over}, so it takes no copy until it fits."

addWords('he', {
  [STOPPED_REASON_FALLBACK]: 'FALLBACK',
  [REACH]: 'אין קשר כדי {what}.',
  'read the Calendar': 'לקרוא את היומן',
  'Vellora could not {what}. {why}': 'לא הצלחנו {what}. {why}',
  [OVER]: 'הספרייה {over}.',
  'holds {holds} and the Plan has {has}': 'מחזיקה {holds} מתוך {has}',
  'Vellora could not pay. Try again.': 'התשלום נכשל',
  'The {test} is being made already.': '{test} כבר בהכנה.',
  'test reel': 'ריל בדיקה',
  'The folder "{name}" has no files to file.': 'בתיקייה ״{name}״ אין קבצים.',
  Music: 'מוזיקה',
  'Vellora could not start {app}: {problem}': '{app} לא עלה: {problem}',
  'Nothing was paid.': 'לא שולם דבר.',
  'send part {part} of {file} to the Library': 'לשלוח את {file}',
  'The Post still needs {missing}.': 'לפוסט חסרים {missing}.',
  'a song': 'שיר',
  'a video, or two': 'סרטון או שניים',
  'Vellora could not take back the {count} files.': { one: 'קובץ אחד נשאר.', other: '{count} קבצים נשארו.' },
})

test.each([
  ['a form with a known action', REACH.replace('{what}', 'read the Calendar'), 'אין קשר כדי לקרוא את היומן.'],
  ['an unknown action', REACH.replace('{what}', 'fly'), 'FALLBACK'],
  ['many known failures before one', `${'Vellora could not read the Calendar. '.repeat(18)}Fly.`, 'FALLBACK'],
  [
    'a form inside a form',
    OVER.replace('{over}', 'holds 5.2 GB and the Plan has 5 GB'),
    'הספרייה מחזיקה 5.2 GB מתוך 5 GB.',
  ],
  [
    'a file by its whole name',
    REACH.replace('{what}', 'send part 2 of my holiday.mp4 to the Library'),
    'אין קשר כדי לשלוח את my holiday.mp4.',
  ],
  ['a sentence known whole', 'Vellora could not pay. Try again.', 'התשלום נכשל'],
  [
    'any known text that was filled in English',
    'The test reel is being made already.',
    'ריל בדיקה כבר בהכנה.',
  ],
  ['a quoted name as it is', 'The folder "Music" has no files to file.', 'בתיקייה ״Music״ אין קבצים.'],
  [
    'a list of what is missing',
    'The Post still needs Music, a song, a video, or two.',
    'לפוסט חסרים מוזיקה, שיר, סרטון או שניים.',
  ],
  ['a counted text', 'Vellora could not take back the 7 files.', '7 קבצים נשארו.'],
  [
    'sentences that were joined, with a code',
    'Vellora could not pay. Try again. The test reel is being made already. (ENOSPC)',
    'התשלום נכשל ריל בדיקה כבר בהכנה. (ENOSPC)',
  ],
  [
    'what comes after a reason',
    'Vellora could not start Claude: spawn EACCES. Nothing was paid.',
    'Claude לא עלה: spawn EACCES. לא שולם דבר.',
  ],
  ['one that is Hebrew already', 'הקובץ a.mp4 חסר', 'הקובץ a.mp4 חסר'],
])('a Hebrew window shows %s', (_, reason, shown) => {
  expect(spokenIn('he', () => stoppedReason(reason))).toBe(shown)
})

test('the agent is told what stands of a change that stopped part way', () => {
  expect(stoppedPartWayForAgent({ done: 3, total: 10, reason: 'Not allowed', at: 'Brief' })).toBe(
    '3 of 10 done. It stopped at ⟦Brief⟧: ⟦Not allowed⟧. The 3 done stand; the other 7 were not done.',
  )
})

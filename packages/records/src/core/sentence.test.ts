import { afterEach, expect, test } from 'vitest'
import { englishText, type Sentence, sentence, sentenceBy, sentenceText } from './sentence.ts'
import { addWords, speakAlways, t, tn } from './words.ts'

addWords('he', {
  'Could not {what}. {why}': 'לא הצלחנו {what}. {why}',
  'open {name}': 'לפתוח את {name}',
  'It is in use.': 'הוא בשימוש.',
  '{count} files': { one: 'קובץ אחד', other: '{count} קבצים' },
  'Vellora keeps {files}.': 'Vellora שומרת {files}.',
})
afterEach(() => speakAlways('en'))

const files = (count: number) =>
  t('Vellora keeps {files}.', { files: tn(count, '{count} file', '{count} files') })

test.each<[Sentence | string, string, string]>([
  [
    sentence('Could not {what}. {why}', {
      what: sentence('open {name}', { name: 'It is in use.' }),
      why: { form: 'It is in use.' },
    }),
    'Could not open It is in use.. It is in use.',
    'לא הצלחנו לפתוח את It is in use.. הוא בשימוש.',
  ],
  ['It is in use.', 'It is in use.', 'הוא בשימוש.'],
  [
    // Stored when its places had other names.
    sentence('Could not {value}. {what}', { value: 'wait', what: { form: 'It is in use.' } }),
    'Could not wait. It is in use.',
    'לא הצלחנו wait. הוא בשימוש.',
  ],
  [sentenceBy(() => files(1)), 'Vellora keeps 1 file.', 'Vellora שומרת קובץ אחד.'],
  [sentenceBy(() => files(3)), 'Vellora keeps 3 files.', 'Vellora שומרת 3 קבצים.'],
  [
    sentenceBy(() => t('Vellora keeps {files}.', { files: [files(1), files(3)].join(', ') })),
    'Vellora keeps Vellora keeps 1 file., Vellora keeps 3 files..',
    'Vellora שומרת Vellora שומרת קובץ אחד., Vellora שומרת 3 קבצים..',
  ],
  [sentenceBy(() => 'Nobody worded {this}.'), 'Nobody worded {this}.', 'Nobody worded {this}.'],
])('a sentence is stored and then said in each language: %j', (worded, english, hebrew) => {
  const stored = JSON.parse(JSON.stringify(worded))
  speakAlways('he')
  expect(sentenceText(stored)).toBe(hebrew)
  expect(englishText(stored)).toBe(english)
})

/*
 * Checks how the record of a handmade Post is read from untrusted JSON and changed by functions
 * that return a new record. Each expectation compares whole records or their lists, so a leftover
 * OK or change would show.
 */
import { expect, test } from 'vitest'
import {
  addChange,
  backToSteps,
  chooseUploadedVideo,
  EMPTY_MANUAL_RECORD,
  forgetOkedFrom,
  manualRecordDamaged,
  okStep,
  parseManualRecord,
} from './manual-record.ts'

const uploaded = { source: '/videos/a.mp4', name: 'a.mp4' }

// Only a value that is no record, or an unreadable uploaded video, counts as damaged. Bad or
// repeated entries in the lists, and a choice without its effort, are dropped silently.
test.each([
  [null, EMPTY_MANUAL_RECORD, true],
  [[], EMPTY_MANUAL_RECORD, true],
  [{}, EMPTY_MANUAL_RECORD, false],
  [{ uploaded: 5 }, EMPTY_MANUAL_RECORD, true],
  [{ uploaded: { ...uploaded, size: 1 } }, { ...EMPTY_MANUAL_RECORD, uploaded }, false],
  [
    { oked: ['a', 'a', '', 3, 'b'], changes: [{ step: 'a', note: '' }, null], choice: { model: 'opus' } },
    { oked: ['a', 'b'], changes: [] },
    false,
  ],
])('%j reads without what is damaged in it', (value, record, isDamaged) => {
  expect(parseManualRecord(value)).toEqual(record)
  expect(manualRecordDamaged(value)).toBe(isDamaged)
})

test('the latest 200 changes are kept', () => {
  const changes = Array.from({ length: 250 }, (_, place) => ({ step: 'a', note: `${place}` }))
  // Reading keeps notes 50 to 249, and adding one more pushes out 50, so 51 comes first.
  const record = addChange(parseManualRecord({ changes }), { step: 'a', note: 'last' })
  expect(record.changes).toHaveLength(200)
  expect([record.changes[0]?.note, record.changes.at(-1)?.note]).toEqual(['51', 'last'])
})

test('OKs are taken back from a step on', () => {
  const record = ['a', 'clip', 'b', 'a', 'c'].reduce(okStep, EMPTY_MANUAL_RECORD)
  expect(record.oked).toEqual(['a', 'clip', 'b', 'c'])
  // Place 1 takes back b and c. The OK of clip stays because clip is not among the listed steps.
  expect(forgetOkedFrom(record, ['a', 'b', 'c'], 1).oked).toEqual(['a', 'clip'])
})

test("a finished video leaves what was said about the Pipeline's steps", () => {
  const own = addChange(okStep(EMPTY_MANUAL_RECORD, 'a'), { step: 'a', note: 'Shorter.' })
  const chosen = chooseUploadedVideo(okStep(own, 'clip'), uploaded, ['clip', 'clip_text'])
  expect(chosen).toEqual({ ...own, uploaded })
  // Work on the video's steps must vanish on the way back, while the OK and the note of step a
  // survive both switches.
  const worked = addChange(okStep(chosen, 'clip'), { step: 'clip_text', note: 'Longer.' })
  expect(backToSteps(worked)).toEqual(own)
})

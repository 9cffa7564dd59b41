import { expect, test } from 'vitest'
import { readLookStep, withPipelineLook } from './look-settings.ts'

const step = {
  prompt: 'Look at {sheets}.',
  settings: {
    picture_checks: { P1: 'No letters in the pictures.' },
    script_checks: { S1: 'It tells one story.', S2: 'It is easy to say.' },
    narration_checks: ['S2'],
    contact_sheets: { TILE: [270, 480], SHOTS_PER_SHEET: 4, STRIP: [135, 240], STRIP_COLS: 8 },
  },
}
const read = (settings: object, prompt: unknown = step.prompt) => {
  const problems: string[] = []
  const look = readLookStep({ prompt, settings: { ...step.settings, ...settings } }, problems)
  return { look, problems }
}

test.each([
  [{ picture_checks: {} }, 'needs picture_checks in its settings'],
  [{ picture_checks: { P1: '' } }, 'has picture_checks.P1 that is not text.'],
  [{ picture_checks: { S1: 'x' } }, 'has the id S1 in both picture_checks and script_checks.'],
  [{ narration_checks: ['S3'] }, 'has narration_checks "S3", which is not one of its script_checks.'],
  [{ contact_sheets: { ...step.settings.contact_sheets, TILE: [270] } }, 'has contact_sheets that are not'],
])('a look with %j is refused', (settings, problem) => {
  const { look, problems } = read(settings)
  expect([look, problems]).toEqual([undefined, [expect.stringContaining(problem)]])
})

test('the own look and voice of the Pipeline join the points, in place of any with their ids', () => {
  const { look } = read({ picture_checks: { L1: 'old', P1: 'x' } })
  if (!look) throw new Error('The look does not read.')
  const own = withPipelineLook(look, { captions: 'short', colours: ['red', 'gold'], voice: 'warm' })
  expect([...own.picture]).toEqual([
    [
      'L1',
      "The Pipeline's own look, set by the people who run this page: the colours are red, gold. The frames keep to it.",
    ],
    ['P1', 'x'],
  ])
  expect([...own.script.keys()]).toEqual(['S1', 'S2', 'L2', 'L3'])
  // A note on the captions says nothing about the frames.
  expect(own.script.get('L3')).toContain('captions that go with the Post read')
  expect(own.narration).toEqual(['S2', 'L2'])
  expect(withPipelineLook(look, { captions: '', colours: [], voice: '' })).toEqual(look)
})

/*
 * Tests `prepareLinePlan` from the prompt it fills to the plan that its `finish` accepts or
 * refuses. Songs are generated with regular timings, so that each expected length and limit can be
 * worked out by hand. Most tests go through `prepare`, which supplies defaults and lets a test
 * replace just the input it is about.
 */
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { AGENT_CAPTIONS_EXAMPLE } from '../asked-captions.ts'
import { LyricsTooShort, prepareLinePlan } from './line-plan.ts'
import { LINE_PLAN_PROMPT } from './line-plan-prompt.ts'

/** A song of lines that are sung for 4 s each, 5 s after one another, from the 10th second on. */
function song(sections: readonly (string | undefined)[]) {
  // Each line has two words of 2 s. The first runs from 10 to 14, the second from 15 to 19, the
  // sixth from 35 to 39. The lines carry no times of their own, so those have to come from the
  // words.
  const lines = sections.map((section, index) => {
    const start = 10 + index * 5
    const words = ['Hold', 'me'].map((word, place) => ({
      word,
      start: start + 2 * place,
      end: start + 2 * place + 2,
      heard: true,
    }))
    return { n: index + 1, text: 'Hold me', section, words }
  })
  return { seconds: 15 + sections.length * 5, lines }
}

const verses = song(['Verse', 'Verse', 'Chorus', 'Chorus', 'Outro', 'Outro'])
/**
 * A clip adds 0.6 s before its first line and 1 s after its last. Two lines make 9 + 1.6 = 10.6 s
 * and four make 20.6 s, which fit; one line makes 5.6 s and all six make 30.6 s, which do not.
 */
const settings = { clip: { minSeconds: 10, maxSeconds: 21 } }
/**
 * Gives one row for each line from `from` to `to`, so the rows match the range whatever a test
 * asks for.
 */
const answer = (from: number, to: number) => ({
  title: 'Neon chorus',
  caption: 'A night',
  hashtags: ['night'],
  accent: 'gold',
  from,
  to,
  lines: Array.from({ length: to - from + 1 }, (_, index) => ({
    n: from + index,
    motion: 'rise',
    zone: 'lower',
    emphasis: [],
  })),
  ...JSON.parse(`{${AGENT_CAPTIONS_EXAMPLE}}`),
})

/**
 * The prompt is only `{notes}`, so the result holds the notes and nothing else to match by
 * accident.
 */
const prepare = (more: Partial<Parameters<typeof prepareLinePlan>[0]> = {}) =>
  prepareLinePlan({ prompt: '{notes}', settings, lyrics: verses, ...more })

test("the AI reads the song's lines, each part named where it begins", () => {
  const lyrics = song(['Verse', 'Verse', 'Chorus'])
  const lines = lyrics.lines.map((line, index) =>
    index === 2 ? { ...line, instrumentalBefore: ['Solo'], text: 'Hold {me}' } : line,
  )
  const { prompt } = prepare({ prompt: LINE_PLAN_PROMPT, lyrics: { ...lyrics, lines } })
  expect(prompt).toContain(`
1 [0:10.0 to 0:14.0] (Verse) Hold me
2 [0:15.0 to 0:19.0] Hold me
3 [0:20.0 to 0:24.0] (Solo, then Chorus) Hold {me}
`)
  expect(prompt).toContain('a clip of 10 to 21 seconds, counting the 0.6 s')
  // The braces in the sung words survive, and no place of the real prompt is left unfilled.
  expect(prompt.match(/\{[a-z_]+\}/g)).toEqual(['{me}'])
})

test('whole parts of the song are offered, those nearest to the length wanted first', () => {
  const { prompt, schema, finish } = prepare()
  expect(prompt.match(/^- .*/gm)).toEqual([
    '- lines 1 to 2, 10.6 s (Verse)',
    '- lines 3 to 4, 10.6 s (Chorus)',
    '- lines 5 to 6, 10.6 s (Outro)',
    '- lines 1 to 4, 20.6 s (Verse, Chorus)',
    '- lines 3 to 6, 20.6 s (Chorus, Outro)',
  ])
  expect(checkAgainstSchema(answer(3, 4), schema)).toEqual([])
  expect(checkAgainstSchema({ ...answer(3, 7), hashtags: [] }, schema)).toHaveLength(1)
  expect(finish(answer(3, 4))).toMatchObject({ start: 19.4, end: 30, captions: { x: {} } })
  expect(() => finish(answer(2, 3))).toThrow(/^got a line plan that cannot be drawn: .* not one of the parts/)
})

test('the AI may take a part that was not listed for want of room', () => {
  const { prompt, finish } = prepare({ lyrics: song(Array.from({ length: 12 })) })
  expect(prompt.match(/^- /gm)).toHaveLength(12)
  expect(prompt).not.toContain('- lines 9 to 12')
  expect(finish(answer(9, 12)).seconds).toBe(20.6)
})

test('once every part was taken, the song starts over', () => {
  const used = [{ from: 3, to: 4, title: 'Neon' }]
  const some = prepare({ memory: { used, idea: ' the end ' } })
  expect(some.prompt).toMatch(/\n- lines 3 to 4, "Neon"\nA Member asked for this, .*: the end\n\n$/)
  expect(() => some.finish(answer(3, 4))).toThrow('overlaps a part already made')

  // The used part covers the whole song and leaves nothing to offer, so the memory is dropped and
  // the prompt equals one without it.
  const all = prepare({ memory: { used: [{ from: 1, to: 6 }] } })
  expect(all.prompt).toBe(prepare().prompt)
  expect(all.finish(answer(3, 4)).from).toBe(3)
})

test.each([
  { footageSeconds: 31, lastLine: 4 },
  { footageSeconds: 15, lastLine: 6 },
  { footageSeconds: 45, lastLine: 6 },
])('with footage up to $footageSeconds s, line $lastLine is the last', ({ footageSeconds, lastLine }) => {
  const { prompt, schema } = prepare({ footageSeconds })
  expect(fieldsOf(schema.properties).to).toMatchObject({ minimum: 1, maximum: lastLine })
  expect(prompt.includes('The performance video ends at 0:31.0')).toBe(lastLine === 4)
})

test('a line that goes on after the footage is never offered, though a later one ends before it', () => {
  const lines = verses.lines.map(line =>
    line.n === 4 ? { ...line, words: line.words.map(word => ({ ...word, end: 36 })) } : line,
  )
  const { prompt } = prepare({ lyrics: { ...verses, lines }, footageSeconds: 35 })
  expect(prompt.match(/^- .*/gm)).toEqual(['- lines 1 to 2, 10.6 s (Verse)'])
})

test('lyrics that make no clip are told of by an error of their own', () => {
  // One line makes a clip of 5.6 s, under the 10 s minimum.
  expect(() => prepare({ lyrics: song(['Verse']) })).toThrow(LyricsTooShort)
  expect(() => prepare({ lyrics: {} })).toThrow(/^cannot use the lyric timings: The lyric timings are not/)
  expect(() => prepare({ settings: {} })).toThrow(/^needs settings\.clip/)
})

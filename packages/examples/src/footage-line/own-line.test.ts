import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { AGENT_CAPTIONS_EXAMPLE } from '../asked-captions.ts'
import { footageLineRecipe } from './footage-line-recipe.ts'
import { type OwnLineFacts, prepareOwnLine } from './own-line.ts'
import { OWN_LINE_SCHEMA } from './own-line-prompt.ts'

const about = { name: 'Ladle', goal: 'Soup for {page} people' }
const facts: OwnLineFacts = {
  sources: { songSeconds: 60, loudness: Array.from({ length: 60 }, (_, second) => (second < 30 ? -20 : -8)) },
  seed: 'post-1',
  sees: true,
}
const line = { text: 'a'.repeat(70), motion: 'type', zone: 'upper', emphasis: [] }
const answer = {
  title: 'T'.repeat(69),
  caption: 'Soup',
  hashtags: ['a', 'b', 'c', 'd', 'e'],
  accent: 'mint',
  lines: [line, line, line],
  ...JSON.parse(`{${AGENT_CAPTIONS_EXAMPLE}}`),
}

function prepare(more: Partial<OwnLineFacts> = {}, project = about) {
  const step = footageLineRecipe(project).steps.find(({ id }) => id === 'plan')
  return prepareOwnLine({
    prompt: step?.prompt ?? '',
    settings: fieldsOf(step?.settings),
    facts: { ...facts, ...more },
  })
}

test("a Member's braces make no place in the prompt, and values keep theirs", () => {
  const { prompt } = prepare({
    page: ' {song} ',
    earlier: ['{footage}', ' ', ...Array.from({ length: 12 }, (_, n) => `Line ${n}`)],
    idea: ' late nights ',
  })
  expect(prompt).toContain('Soup for (page) people')
  expect(prompt).toContain('About the Page the video is posted on:\n{song}\n')
  expect(prompt).toMatch(
    /from its loudest part\. Earlier videos .*:\n- \{footage\}\n(- Line \d+\n){11}A Member asked .*: late nights\n\nWrite 1 to 3 lines/,
  )
})

test('a Pipeline that nobody described is told of in one line', () => {
  const { prompt } = prepare({ sees: false }, { name: ' ', goal: '' })
  expect(prompt).toMatch(/\n\nNobody has said yet what the Pipeline is for: .*\n\n\n\n/)
  expect(prompt).toContain('You cannot be shown the footage')
  expect(prompt).toContain('from its loudest part. Write 1 to 3 lines')
})

test('a Post has always the same 15 seconds of the loud part', () => {
  const { stretch } = prepare()
  expect(stretch.seconds).toBe(15)
  expect(stretch).toEqual(prepare().stretch)
  expect(() => prepare({ sources: { songSeconds: 0 } })).toThrow(/^cannot tell how long the song is/)
})

test("a shop's cards end the prompt and the plan", () => {
  const { prompt, finish } = prepare({ cards: ['Lamp "One" · $20', ' '] })
  expect(prompt).toMatch(/with this card, .*: "Lamp \\"One\\" · \$20"\. Your lines lead up to it\. .*$/)
  expect(finish(answer).lines.map(({ text }) => text)).toEqual([
    line.text,
    line.text,
    line.text,
    'Lamp "One" · $20',
  ])
  expect(() => finish({ ...answer, accent: 'red' })).toThrow(/^wrote lines that cannot be drawn: The accent/)
})

test('the schema holds an answer to what can be drawn', () => {
  expect(checkAgainstSchema(answer, OWN_LINE_SCHEMA)).toEqual([])
  const refused = { ...answer, title: 'T'.repeat(70), lines: [line, line, line, line] }
  expect(checkAgainstSchema(refused, OWN_LINE_SCHEMA)).toHaveLength(2)
})

import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { AGENT_CAPTIONS_EXAMPLE, AGENT_CAPTIONS_RULE, withAgentCaptions } from './asked-captions.ts'

test('no platform is asked for more hashtags than it takes', () => {
  expect(AGENT_CAPTIONS_RULE).toContain('4 to 5 hashtags (Instagram takes up to 5 hashtags, so never more).')
  expect(AGENT_CAPTIONS_RULE).toMatch(/- facebook: .*; 3 to 5 hashtags\.$/m)
  expect(AGENT_CAPTIONS_RULE).toMatch(/- x: .*; 1 to 2 hashtags \(X takes up to 2 .*\)\. Never put a link/m)
})

test('an answer needs a caption for every platform, and no hashtags where people want none', () => {
  const schema = withAgentCaptions({
    type: 'object',
    additionalProperties: false,
    properties: { title: { type: 'string' } },
    required: ['captions', 'title'],
  })
  const example: { captions: Record<string, object> } = JSON.parse(`{${AGENT_CAPTIONS_EXAMPLE}}`)
  expect(schema.required).toEqual(['captions', 'title'])
  expect(checkAgainstSchema({ title: 'Soup', ...example }, schema)).toEqual([])

  const { tiktok: _, ...others } = example.captions
  const refused = { title: 'Soup', captions: { ...others, x: { caption: '', hashtags: [] } } }
  expect(checkAgainstSchema(refused, schema)).toHaveLength(2)
})

test('a schema without any fields is given the captions', () => {
  expect(withAgentCaptions({})).toMatchObject({ properties: { captions: {} }, required: ['captions'] })
})

import { expect, test } from 'vitest'
import type { Step } from '../../recipes/recipe.ts'
import { withPipelineAi } from './pipeline-ai.ts'

test('steps for an AI run with what the Pipeline chose, unless they name their own', () => {
  const step = (kind: Step['kind'], own: Partial<Step> = {}): Step => ({
    id: kind,
    name: kind,
    kind,
    settings: {},
    reads: [],
    writes: `${kind}/a`,
    ...own,
  })
  const ai = { claude: { model: 'opus', effort: 'high' }, codex: { model: 'gpt', effort: 'low' } }
  const steps = [step('ai', { model: 'haiku' }), step('tool'), step('check')]
  expect(withPipelineAi({ steps }, ai, 'codex').steps).toEqual([
    step('ai', { model: 'haiku', effort: 'low' }),
    step('tool'),
    step('check', ai.codex),
  ])
})

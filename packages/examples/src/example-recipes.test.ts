import { fieldsOf, valueRead } from '@vellora/records/core/parsed.ts'
import { parseClipRules } from '@vellora/records/footage/lyric/lyric-parts.ts'
import { EXAMPLE_BLUEPRINTS } from '@vellora/records/pipelines/recipe/example-blueprints.ts'
import { expect, test } from 'vitest'
import { bundledExampleRecipes } from './bundled-recipes.ts'
import { recipeWithTools, withStandIns, withTool } from './example-recipes.ts'
import { hollowfernFiles } from './storybook/sample-files.ts'

const project = { name: 'Ladle', goal: ' ' }
const need = { step: 'voice', words: 'Speak the narration', hebrew: false } as const

test('a slot is made with the tool chosen for it, and with its own again', () => {
  const base = bundledExampleRecipes('storybook', project)
  const chosen = [
    { stepId: 'voice', tool: 'kokoro', need },
    { stepId: 'script', tool: 'kokoro', need },
  ]
  const free = recipeWithTools('storybook', project, hollowfernFiles, chosen)
  expect(
    free.steps.filter((step, place) => step.kind !== base.steps[place]?.kind).map(({ id }) => id),
  ).toEqual(['voice'])
  expect(free.steps.flatMap(({ reads }) => reads)).not.toContain('voice/voice.mp3')
  expect(withTool(free, base, 'storybook', 'voice', 'elevenlabs')).toEqual(base)
})

test('a voice that was chosen stays when its step gets the tool that it has', () => {
  const base = bundledExampleRecipes('storybook', project)
  const { steps } = recipeWithTools('storybook', project, hollowfernFiles, [
    { stepId: 'voice', tool: 'kokoro', need },
  ])
  const british = {
    steps: steps.map(step =>
      step.id === 'voice' ? { ...step, settings: { ...step.settings, voice: 'bm_george' } } : step,
    ),
  }
  expect(withTool(british, base, 'storybook', 'voice', 'kokoro')).toEqual(british)
})

test('Kokoro does not speak a Hebrew narration', () => {
  const chosen = [{ stepId: 'voice', tool: 'kokoro', need: { ...need, hebrew: true } }]
  const recipe = bundledExampleRecipes('motion_promo', project, chosen)
  expect(recipe.steps.find(({ id }) => id === 'voice')?.tool).toBe('elevenlabs')
})

test('a Recipe keeps its Blueprint when Stand-ins make its steps', () => {
  const recipe = {
    ...bundledExampleRecipes('motion_promo', project),
    blueprint: EXAMPLE_BLUEPRINTS.motion_promo,
  }
  const uses = [
    { stepId: 'music', step: 'music_and_sound', standIn: 'stand-in:library-music' },
    { stepId: 'gone', step: 'voice', standIn: 'kokoro' },
    { stepId: 'plan', step: 'ideas', standIn: 'stand-in:ai-account-ideas' },
  ] as const
  const made = withStandIns(recipe, uses)
  expect(made.blueprint).toBe(recipe.blueprint)
  expect(made.steps.filter(step => !recipe.steps.includes(step)).map(({ settings }) => settings)).toEqual([
    { action: 'library_music' },
  ])
})

test.each([10, 30, 60])('clips of %s seconds are cut as long as their Checks let them be', seconds => {
  const { steps } = bundledExampleRecipes('footage_line', { ...project, seconds })
  const clips = steps.flatMap(({ settings }) => valueRead(parseClipRules(settings.clip)) ?? [])
  const most = fieldsOf(steps.find(({ id }) => id === 'checks')?.settings.rules).maxSeconds
  for (const { minSeconds, maxSeconds } of clips) {
    expect([minSeconds, seconds, maxSeconds, most]).toEqual(
      [minSeconds, seconds, maxSeconds, most].toSorted((one, other) => Number(one) - Number(other)),
    )
  }
  expect(clips).toHaveLength(1)
})

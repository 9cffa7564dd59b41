import { expect, test } from 'vitest'
import type { StepJournal } from '../making/journal/step-journal.ts'
import type { Recipe } from '../recipes/recipe.ts'
import { DEFAULT_TEXT_STYLE } from '../text-style/text-style.ts'
import { DRAFT, step } from './fixtures/example-draft.ts'
import { journalGoingOn, type MadeBy, type PipelineWishes, stepsMadeAlikeToday } from './still-fits.ts'

const WISHES: PipelineWishes = {
  colours: ['#101010'],
  letters: { ...DEFAULT_TEXT_STYLE },
  words: { goal: 'Be seen', captions: '', picturesTo: 6 },
  linked: [],
}
const built_in = (action: string) => ({ settings: { action } })
const tool = (name: string, action: string) => ({ tool: name, settings: { action } })

/** Words that move over music. */
const KINETIC: Recipe = {
  steps: [
    step('beats', 'ai'),
    step('music', 'built_in', ['beats/out.mp4'], built_in('kinetic_music')),
    step('render', 'built_in', ['beats/out.mp4', 'music/out.mp4'], {
      settings: { action: 'kinetic_render', palettes: { night: {} } },
    }),
  ],
}
/** A story that is read aloud over painted plates. */
const STORY: Recipe = {
  steps: [
    step('script', 'ai'),
    step('voice', 'tool', ['script/out.mp4'], tool('elevenlabs', 'text_to_speech')),
    step('visual', 'ai', ['script/out.mp4', 'voice/out.mp4']),
    step('plates', 'tool', ['visual/out.mp4'], tool('higgsfield', 'plates')),
    step('music', 'tool', ['script/out.mp4', 'voice/out.mp4'], tool('elevenlabs', 'compose_music')),
    step('render', 'built_in', ['plates/out.mp4', 'music/out.mp4'], built_in('storybook_render')),
  ],
}

const CAROUSEL: Recipe = {
  steps: [step('beats', 'ai'), step('render', 'built_in', ['beats/out.mp4'], built_in('swipe_pictures'))],
}
const pictures = (count: number) => ({ ...WISHES, words: { ...WISHES.words, picturesTo: count } })

const withStep = (recipe: Recipe, id: string, does: string): Recipe => ({
  ...recipe,
  steps: recipe.steps.map(each => (each.id === id ? { ...each, does } : each)),
})

test.each<[string, Recipe, Partial<MadeBy>, string]>([
  ['nothing', KINETIC, {}, ''],
  ['the colours', KINETIC, { wishes: { ...WISHES, colours: ['#ffffff'] } }, 'render'],
  ['the font', KINETIC, { wishes: { ...WISHES, letters: { font: 'anton' } } }, 'render'],
  ['the music', KINETIC, { wishes: { ...WISHES, linked: [{ assetId: 'song' }] } }, 'music render'],
  ['the goal', KINETIC, { wishes: { ...WISHES, words: { goal: 'Sell' } } }, 'beats music render'],
  ['how many pictures its first Recipe made', KINETIC, { wishes: pictures(3) }, ''],
  ['how many pictures a carousel has', CAROUSEL, { wishes: pictures(3) }, 'beats render'],
  ['all, of an older Build', { ...KINETIC }, { wishes: undefined }, ''],
  ['the colours of painted plates', STORY, { wishes: { ...WISHES, colours: [] } }, 'visual plates render'],
  ['the goal of what was bought', STORY, { wishes: { ...WISHES, words: { goal: 'Sell' } } }, ''],
  ['what the last step does', STORY, { recipe: withStep(STORY, 'render', 'Slower') }, 'render'],
  ['what the plates show', STORY, { recipe: withStep(STORY, 'visual', 'Trees') }, 'visual plates render'],
  [
    'the plan of a drawing',
    DRAFT,
    { recipe: { ...DRAFT, blueprint: { ...DRAFT.blueprint, length: 9 } } },
    'draw',
  ],
])('after a change of %s, only what hangs on it is made again', (_, recipe, changed, madeAgain) => {
  const isBought = recipe === STORY
  const journal: StepJournal = {
    steps: Object.fromEntries(
      recipe.steps.map(({ id, kind }) => [
        id,
        {
          state: 'done',
          attempts: 1,
          ...(isBought &&
            kind === 'tool' && { jobs: [{ tool: 'elevenlabs', ids: { job: id }, credits: 5 }] }),
        },
      ]),
    ),
  }
  const built = { recipe, wishes: WISHES }
  const now = { ...built, ...changed }
  const fitting = stepsMadeAlikeToday(built, now, journal)
  const ids = recipe.steps.map(({ id }) => id)
  expect(ids.filter(id => !fitting.includes(id)).join(' ')).toBe(madeAgain)
  expect(Object.keys(journalGoingOn(journal, now.recipe.steps, fitting)?.steps ?? {})).toEqual(fitting)
})

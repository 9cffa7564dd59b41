import { expect, test } from 'vitest'
import { EXAMPLE_BLUEPRINTS } from '../pipelines/recipe/example-blueprints.ts'
import type { ProposalCard } from './proposal-card.ts'
import { cardInMakersWorld, cardWithLibraryMusic, pipelineFromProposal } from './proposal-card-uses.ts'

const CARD: ProposalCard = {
  name: 'Surf',
  goal: '',
  example: 'motion_promo',
  channels: [{ id: 'c1', platform: 'tiktok', name: 'Waves' }],
  cadence: [{ period: 'day', time: '12:00', channelTimes: [] }],
  autonomy: 'manual',
  endsOn: null,
  format: 'reel',
  picturesFrom: 1,
  picturesTo: 1,
  storyKind: 'picture',
  alsoStory: false,
}
const COPY = { ...CARD, recipeFrom: { pipelineId: 'l1', name: 'Words' } }
const ROUTED = cardInMakersWorld(CARD)
const MUSIC = { id: 'music', name: 'music', assets: 2, kinds: '2 tracks', tracks: 2 }
const TEN = Array.from({ length: 10 }, (_, place) => ({ id: `f${place}`, name: 'F' }))

test('tools are picked once, and keep what the Member needs of a step', () => {
  const earlier = (ROUTED.tools ?? []).map(tool => ({ ...tool, need: { words: 'Drums', hebrew: true } }))
  const again = cardInMakersWorld({ ...CARD, example: 'storybook' }, undefined, earlier)
  expect(again.tools?.map(({ step, need }) => `${step} ${need.words}`)).toEqual([
    'voice Drums',
    'pictures Pictures for the scenes',
    'music_and_sound Drums',
  ])
  for (const card of [ROUTED, COPY]) expect(cardInMakersWorld(card)).toBe(card)
})

const FRESH: ProposalCard = {
  ...CARD,
  start: 'built_fresh',
  blueprint: {
    blueprint: 1,
    size: [1080, 1920],
    length: 9,
    parts: [{ id: 'song', kind: 'sound', role: 'music', from: { linked: 'music' } }],
  },
}

test.each([
  ['can do without, and there are none', ROUTED, [{ ...MUSIC, tracks: 0 }], {}],
  [
    'can do without',
    { ...ROUTED, folders: TEN },
    [MUSIC],
    { folders: [...TEN.slice(0, 9), { id: 'music', name: 'music' }] },
  ],
  ['needs, and there are none', FRESH, [], { musicNeedsTracks: true }],
  [
    'needed, and there are some now',
    { ...FRESH, musicNeedsTracks: true },
    [{ ...MUSIC, name: 'מוזיקה' }],
    { folders: [{ id: 'music', name: 'מוזיקה' }] },
  ],
  ['has linked', { ...ROUTED, folders: [MUSIC] }, [MUSIC], { folders: [MUSIC] }],
  ['does not use', { ...CARD, start: 'built_fresh', blueprint: EXAMPLE_BLUEPRINTS.story }, [MUSIC], {}],
] as const)('a card with songs that it %s', (_, card, folders, more) => {
  const { folders: own, musicNeedsTracks, ...rest }: ProposalCard = card
  expect(cardWithLibraryMusic(card, folders)).toEqual({ ...rest, ...more })
})

test('an accepted card asks for the Pipeline that the Member chose', () => {
  expect(pipelineFromProposal(CARD, 'clips')).toMatchObject({ autonomy: 'approve_first', madeFrom: 'clips' })
  const story = pipelineFromProposal({ ...CARD, format: 'story', example: 'story' }, 'clips')
  expect(story).toMatchObject({ autonomy: 'manual', recipe: { example: 'story' } })
  expect(story).not.toHaveProperty('madeFrom')
  const copy = pipelineFromProposal({ ...COPY, brief: 'Short lines', folders: TEN.slice(0, 1) })
  expect(copy).toMatchObject({ recipe: { copyFrom: 'l1' }, linkFolders: ['f0'], channelIds: ['c1'] })
  expect(copy).not.toHaveProperty('brief')
})

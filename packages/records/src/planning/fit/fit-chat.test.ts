import { expect, test } from 'vitest'
import { referenceReading } from '../../checks/reference/reference-reading.ts'
import { EXAMPLE_BLUEPRINTS } from '../../pipelines/recipe/example-blueprints.ts'
import { CARD as PROMO } from '../fixtures/proposal-card.ts'
import type { ExampleAnswer, FitAnswer, RequestPart } from './fit-answer.ts'
import { cardWithFit, type FitMessage, fitPlanningLine, fitRequestOf, type NamedCard } from './fit-chat.ts'
import { fitTest } from './fit-test.ts'

function wrote(text: string, more: Partial<FitMessage> = {}): FitMessage {
  return { role: 'person', text, ...more }
}

const LIKED = referenceReading(
  {
    seconds: 27.4,
    cuts: { count: 19, perSecond: 0.7, shotSeconds: { average: 1.37, shortest: 1, longest: 2 } },
    beat: { found: true, bpm: 120, onBeatShare: 0.6 },
    slowMotion: { share: 0.5, segments: [] },
    zooms: { count: 0, segments: [] },
  },
  {
    picture: 'talking',
    popups: false,
    words: {
      sit: ['middle', 'lower'],
      size: 'small',
      look: 'plain',
      font: 'bold',
      arrive: 'type',
      line: 'speech',
    },
    sound: 'voice',
    colours: ['#4b2e83', '#ffffff'],
  },
)

test('a request lists the files of the chat, then the video that the Member likes with its style', () => {
  const messages = [
    wrote(' Like this ', { videos: [{ name: 'b.mp4', role: 'reference' }, { name: 'c.mp4' }] }),
    { role: 'agent', text: 'Fine' } as const,
    wrote('', { files: [{ name: 'a.png', type: 'image' }] }),
  ]
  const { says, files } = fitRequestOf(messages, undefined, LIKED)
  expect(says).toBe('Like this')
  expect(files[0]).toBe('a.png: a picture')
  expect(files.slice(1)).toEqual([
    expect.stringMatching(
      /^b\.mp4: a video the Member likes.* Its style, read by Vellora: a person talking straight to the camera; 27 s long, quick cuts \(a new shot about every 1\.4 s\), cuts that land on the beat; captions of what is said in the middle or in the lower third, arriving by type; sound: a voice; its colours, the most used first: #4b2e83, #ffffff$/,
    ),
  ])
})

test.each([
  [2500, 'Then my own song', /^a{1900,}\nVellora answered: No\.\nThe Member then said:\nThen my own song$/],
  [2500, 'b'.repeat(2500), /^Vellora answered: No\.\nThe Member then said:\nb+$/],
])(
  'what was said since a decline outlasts an early request of %i characters (%#)',
  (length, since, expected) => {
    const { says } = fitRequestOf([wrote('a'.repeat(length)), wrote(since)], { after: 1, text: 'No.' })
    expect(says).toMatch(expected)
    expect(says).toHaveLength(2000)
  },
)

const footage: RequestPart = { kind: 'footage', what: 'videos', from: 'member', point: true, cannot: false }
const song: RequestPart = { kind: 'sound', what: 'a song', from: 'member', point: false, cannot: false }
const bear: RequestPart = {
  kind: 'scene',
  what: 'a dancing bear',
  from: 'vellora',
  point: false,
  cannot: true,
}

function decided(more: Partial<FitAnswer>, changes: ExampleAnswer['changes'] = []) {
  const example = { example: 'footage_line', for: 'yes', notFor: 'no', files: 'yes', changes } as const
  return fitTest({ refused: [], parts: [footage, song], namesKind: true, examples: [example], ...more })
}

test('the agent is told what to propose, and of what not to speak again', () => {
  const swap = { change: 'swap', what: 'the song' } as const
  const line = fitPlanningLine(decided({ refused: [{ rule: 'no_rights', part: 1 }] }, [swap]))
  expect(line).toContain(
    'as these parts: videos (the point). The Example footage_line fits it with one change',
  )
  expect(line).toContain('(swap: the song)')
  expect(line).toContain('(Music, video or pictures the Member has no right to use) and that the rest waits')
  expect(fitPlanningLine(decided({ refused: [{ rule: 'real_person' }] }))).toMatch(/Propose nothing/)
})

const card: NamedCard = { ...PROMO, example: 'lyric_motion', tools: [] }

test('a card takes the Example that fits, and waits when part of its request was declined', () => {
  const fit = decided({ refused: [{ rule: 'no_rights', part: 1 }] })
  const fitted = cardWithFit(card, fit, 'reel')
  expect(fitted).toMatchObject({ example: 'footage_line', start: 'as_it_is', partDeclined: 'waiting' })
  expect(fitted).not.toHaveProperty('tools')
  expect(cardWithFit(card, fit, 'story')).toMatchObject({ example: 'lyric_motion', tools: [] })
})

test('a card of pictures that no Example fits has as many as were composed', () => {
  const fit = decided({ examples: [] })
  const composed = { ...EXAMPLE_BLUEPRINTS.quote_picture, length: { pages: 4 } }
  const pictures = cardWithFit({ ...card, format: 'picture' }, fit, 'picture', undefined, composed)
  expect(pictures).toMatchObject({ start: 'built_fresh', picturesFrom: 4, picturesTo: 4 })
})

test('a card names what its Posts go without, by the Recipe that was composed for it', () => {
  const asked = (wanted: string) => ({ wanted, summary: wanted, topic: 'surfing' })
  const leftOutNamed = [{ name: 'The bear', asked: asked('bears') }, { asked: asked('fast cuts') }]
  const fit = decided({ parts: [footage, bear] })
  const named = { ...card, leftOutNamed }
  const cuts = {
    kind: 'footage',
    point: false,
    fromVideo: true,
    trait: 'beat_cuts',
    asked: asked('fast cuts'),
  }
  const slow = { kind: 'footage', point: true, fromVideo: true, trait: 'slow_motion' }
  const first = { kind: 'scene', point: false, ...leftOutNamed[0] }
  expect(cardWithFit(named, fit, 'reel', LIKED).leftOut).toEqual([first, cuts])
  expect(cardWithFit(named, fit, 'reel', LIKED, EXAMPLE_BLUEPRINTS.talking).leftOut).toEqual([
    first,
    cuts,
    slow,
  ])
})

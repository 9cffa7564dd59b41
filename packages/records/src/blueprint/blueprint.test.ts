import { expect, test } from 'vitest'
import { allowedMove, isTextBox, keptInside } from '../text-style/text-place.ts'
import { beatCutSlowShare, hasBeatCut, isPaged } from './blueprint.ts'
import { parseBlueprint } from './parse-blueprint.ts'

const song = { id: 'song', kind: 'sound', role: 'music', from: { linked: 'music' } }
const card = (item: object) => ({ id: 'card', kind: 'scene', draws: 'card', items: [item] })
const blueprintOf = (parts: unknown, more: object = {}) => ({
  blueprint: 1,
  size: [1080, 1920],
  fps: 30,
  length: 10,
  parts,
  ...more,
})

function problemsOf(value: unknown): readonly string[] {
  const read = parseBlueprint(value)
  return read.ok ? [] : read.problems
}

test('a Blueprint comes back as written, with what its words lack filled in', () => {
  const words = { id: 'lines', kind: 'words', from: { step: 'plan' } }
  const footage = {
    id: 'shots',
    kind: 'footage',
    from: { linked: 'videos' },
    items: { rule: 'beat_cut', to: 'song', slow: 0.3, burn: 1 },
  }
  const scene = card({ from: { end: 'song' }, to: { end: -0.4 }, colours: ['red'] })
  const written = blueprintOf([footage, scene, words, song])
  const read = parseBlueprint(written)
  expect(read).toEqual({
    ok: true,
    value: {
      ...written,
      parts: [footage, scene, { ...words, items: [] }, song],
    },
  })
  if (!read.ok) return
  expect([hasBeatCut(read.value), isPaged(read.value)]).toEqual([true, false])
  expect(beatCutSlowShare({ rule: 'beat_cut', slow: 'all' })).toBe(1)
})

test.each<[string, unknown, readonly string[]]>([
  ['no object', [], ['The Blueprint is not an object with Parts.']],
  [
    'no Parts',
    blueprintOf([], { size: undefined, length: { of: 'nobody' } }),
    ['The Blueprint: size undefined is not a width and a height in pixels.', 'The Blueprint has no Parts.'],
  ],
  [
    'pages with a rate',
    blueprintOf([card({})], { length: { pages: 6 } }),
    ['The Blueprint: counts pages, so it has no fps.'],
  ],
  [
    'a tail below 0',
    blueprintOf([song], { length: { of: 'song', tail: -1 } }),
    [
      'The Blueprint: length {"of":"song","tail":-1} is not seconds, the length of a Part ({ "of": "song" }) or a number of pages ({ "pages": 6 }).',
    ],
  ],
  [
    'ids',
    blueprintOf([{ ...song, id: 7 }, song, song]),
    [
      'Part 1: id 7 is not a plain name (lower case letters, digits, - and _).',
      'Part "song": id is used by more than one Part.',
    ],
  ],
  [
    'a time past the end',
    blueprintOf([card({ from: { end: 0.5 } })]),
    [
      'Part "card", item 1: from counts 0.5 seconds back from the end as a number above 0; write it below 0, as -0.4.',
    ],
  ],
  [
    'pointers',
    blueprintOf([
      card({ from: { beat: 0, of: 'card' }, to: { start: 'card' } }),
      { ...song, under: 'voice' },
    ]),
    [
      'Part "card", item 1: from points at Part "card" for beats and bars, but it is scene; only a sound Part has them.',
      'Part "card", item 1: to points at itself.',
      'Part "song": under points at Part "voice", which is not in the Blueprint.',
    ],
  ],
  [
    'a source that is none, in a Part that has none',
    blueprintOf([{ ...card({}), from: 'plates' }]),
    [
      'Part "card": has a field "from" a scene Part does not have.',
      'Part "card": from "plates" is not where material comes from: write the Linked assets ({ "linked": "videos" }) or a step ({ "step": "plates", "n": 1 }).',
    ],
  ],
  [
    'a rule that pictures have not',
    blueprintOf([{ id: 'p', kind: 'pictures', items: { rule: 'beat_cut' } }]),
    ['Part "p": pictures has no Part rule, so its items are written out one by one.'],
  ],
  [
    'a stretch without seconds',
    blueprintOf([{ ...song, part: { choose: 'loudest' } }]),
    [
      'Part "song": part.seconds undefined is not two numbers of seconds.',
      'Part "song": part is not a choice of a stretch ({ "choose": "loudest", "seconds": [10, 20] }).',
    ],
  ],
])('%s: every problem is reported at its place', (_, value, problems) => {
  expect(problemsOf(value)).toEqual(problems)
})

test('a Blueprint keeps the edition that it was approved with, and one of a later Vellora is refused', () => {
  const editionRead = (edition?: number) => {
    const read = parseBlueprint(blueprintOf([song], { edition }))
    return read.ok ? read.value.edition : read.problems
  }
  expect([undefined, 2].map(editionRead)).toEqual([undefined, 2])
  expect(editionRead(99)).toEqual(['The Blueprint: edition 99 is not one that this Vellora knows.'])
})

test('a text box is moved into the safe part of the frame', () => {
  expect(keptInside({ x: 0.5, y: 0.9, width: 0.3, height: 0.05 })).toEqual({
    x: 0.5,
    y: 0.71,
    width: 0.4,
    height: 0.1,
  })
  expect(isTextBox({ x: 0.5, y: 0.9, width: 0.3, height: 0.05 })).toBe(false)
  expect(isTextBox({ x: 0.5, y: 0.44, width: 0.84, height: 0.64 })).toBe(true)
})

test('a move that a style forbids becomes one it allows', () => {
  expect([allowedMove('slam', ['rise', 'fade'], 3), allowedMove('slam', [], 3)]).toEqual(['fade', 'slam'])
})

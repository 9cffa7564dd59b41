import type { GuideRecord } from '@vellora/records/help/guides/guide-record.ts'
import { GUIDES } from '@vellora/records/help/guides/guides.ts'
import { ALL_PAGES, pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { expect, test } from 'vitest'
import { distanceToBox, grown, overlap } from './boxes.ts'
import { keepGuideRecord } from './guide-record-keeper.ts'
import { guideSteps } from './guide-steps.ts'
import { type ShowMeSituation, showMeWay } from './help-ways.ts'
import { placeNote, placeNotes } from './note-placement.ts'
import { arrowEndOnLoop, handArrow, roughLoop, shapeOf } from './pencil-lines.ts'

const ROOM = { x: 0, y: 0, w: 1200, h: 800 }
const NOTE = { w: 230, h: 60, wordsH: 60 }
const MIDDLE = { x: 500, y: 380, w: 200, h: 40 }

test('a Viewer gets the steps and the words for a Viewer', () => {
  const steps = guideSteps(GUIDES.home, 'viewer', false)
  expect(steps.map(step => step.target)).toEqual(['home.switcher', 'home.waiting', 'home.help'])
  expect(steps[1]?.note).toContain('You can look')
})

test.each([
  [false, 2],
  [true, 3],
])('with Autopilot open %s the Autonomy step has %i parts', (isOpen, parts) => {
  expect(guideSteps(GUIDES.pipelines, 'editor', isOpen)[1]?.parts).toHaveLength(parts)
})

test('a record that could not be read is not overwritten: the next change reads it again', async () => {
  const reads = [
    () => Promise.reject(new Error('away')),
    async () => ({ seen: ['home'], showOnNewScreens: false }),
  ]
  const kept: GuideRecord[] = []
  const keeper = keepGuideRecord(
    { read: async () => reads.shift()?.(), keep: async record => void kept.push(record) },
    () => {},
  )
  const seeing = (id: string) => (old: GuideRecord) => ({ ...old, seen: [...old.seen, id] })
  keeper.change(seeing('stats'))
  await keeper.read()
  expect(kept).toEqual([])
  keeper.change(seeing('bell'))
  await expect.poll(() => kept).toEqual([{ seen: ['home', 'stats', 'bell'], showOnNewScreens: false }])
})

test('a loop hugs its target, the same each time, and an arrow ends just outside it', () => {
  const shape = shapeOf(MIDDLE)
  const points = roughLoop(shape, 3)
  expect(roughLoop(shape, 3)).toEqual(points)
  expect(
    points.every(point => distanceToBox(point, MIDDLE) < 7 && distanceToBox(point, grown(MIDDLE, -10)) > 0),
  ).toBe(true)
  const end = arrowEndOnLoop({ shape, points }, { x: 900, y: 400 })
  expect(end.x).toBeGreaterThan(703)
  expect(end.x).toBeLessThan(715)
})

test.each([1, 2, 3, 4])('an arrow along the edge of the room bends into it (seed %i)', seed => {
  expect(handArrow({ x: 100, y: 1 }, { x: 400, y: 1 }, seed, ROOM).shaft).toBe(
    'M100.0 1.0 Q250.0 41.0 400.0 1.0',
  )
})

test.each([
  ['r', MIDDLE, {}],
  ['l', MIDDLE, { rightToLeft: true }],
  ['l', { ...MIDDLE, x: 990 }, {}],
  ['b', MIDDLE, { avoid: [{ x: 0, y: 380, w: 1200, h: 40 }] }],
])('a note goes to side %s of %j with %j', (side, target, surroundings) => {
  const note = placeNote(target, NOTE, ROOM, surroundings)
  expect(note.side).toBe(side)
  expect(overlap({ ...note, ...NOTE }, target)).toBe(false)
})

test.each([
  [MIDDLE, ROOM, ['r', 'b', 'l']],
  [{ x: 136, y: 205, w: 114, h: 20 }, { x: 16, y: 16, w: 608, h: 420 }, ['r', 'b', 'r']],
])(
  'the notes of three parts on one chip cover neither the chip nor each other: %j in %j',
  (chip, room, sides) => {
    const { head, parts } = placeNotes(chip, [chip, chip, chip], NOTE, [NOTE, NOTE, NOTE], room)
    const boxes = [chip, ...[head, ...parts].map(({ x, y }) => ({ x, y, ...NOTE }))]
    expect(parts.map(part => part.side)).toEqual(sides)
    expect(boxes.filter(box => boxes.some(other => other !== box && overlap(box, other)))).toEqual([])
  },
)

const ON_PAGE: ShowMeSituation = {
  scope: pageScopeOf('p1'),
  access: 'editor',
  pipeline: undefined,
  autopilotOpen: false,
}

test.each<[string, Partial<ShowMeSituation>, object | undefined]>([
  [
    'builder.goal',
    { pipeline: { id: 'x', name: 'Tips' } },
    { guide: 'builder', place: 'Pipelines · Tips · Overview', pipeline: { id: 'x' } },
  ],
  ['builder.goal', {}, { target: 'pipelines.card', orPipeline: { target: 'builder.goal' } }],
  ['builder.rows', {}, { orPipeline: { tab: 'cadence', states: ['live', 'paused'] } }],
  ['members.invite', {}, undefined],
  ['library.views', { scope: ALL_PAGES }, undefined],
  ['calendar.slot', { scope: ALL_PAGES }, { screen: 'calendar' }],
  ['bell.count', {}, undefined],
])('"Show me where" for %s with %j', (id, situation, way) => {
  expect({ way: showMeWay({ source: 'guide', id }, { ...ON_PAGE, ...situation }) }).toMatchObject({ way })
})

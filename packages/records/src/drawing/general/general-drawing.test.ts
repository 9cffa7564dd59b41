import { expect, test } from 'vitest'
import type {
  MeasuredBlueprint,
  MeasuredFootage,
  MeasuredItem,
  MeasuredPart,
  MeasuredPictures,
  MeasuredScene,
} from '../../blueprint/measured-blueprint.ts'
import { drawingPage } from './general-drawing.ts'
import { interpolate } from './general-drawing-burn.ts'
import { frameAt, frameSeconds, mediaSeconds } from './general-drawing-frame.ts'

const blueprint = (...parts: readonly MeasuredPart[]): MeasuredBlueprint => ({
  size: [1080, 1920],
  fps: 30,
  frames: 90,
  safe: { left: 80, right: 1000, top: 200, bottom: 1500 },
  parts,
})
const item = (file?: string, from = 0, to = 90, more: object = {}): MeasuredItem => ({
  from,
  to,
  ...(file !== undefined && { file }),
  data: {},
  ...more,
})
const span = { from: 0, to: 90 }
const footage = (...items: readonly MeasuredItem[]): MeasuredFootage => ({
  ...span,
  id: 'shots',
  kind: 'footage',
  sound: 'off',
  items,
})
const pictures = (id: string, ...items: readonly MeasuredItem[]): MeasuredPictures => ({
  ...span,
  id,
  kind: 'pictures',
  items,
})
const scene = (draws: string, data: object = {}): MeasuredScene => ({
  ...span,
  id: 'end',
  kind: 'scene',
  draws,
  items: [item(undefined, 0, 90, { data })],
})

function htmlOf(...parts: readonly MeasuredPart[]): string {
  const page = drawingPage(blueprint(...parts))
  return page.ok ? page.value.html : page.problems.join('\n')
}

test('frames become seconds that fall where they are meant to', () => {
  expect([frameSeconds(45, 30), frameSeconds(1, 30), frameAt(0, 30), mediaSeconds(0, 30)]).toEqual([
    1.5, 0.033333, 0, 0.008333,
  ])
})

test('each file has one path on the page', () => {
  const page = drawingPage(
    blueprint(
      footage(item('clips/Shot.MP4', 0, 30), item('clips/Shot.MP4', 30, 60)),
      pictures('a', item('a.b/c')),
    ),
  )
  expect(page.ok && page.value.media).toEqual([
    { path: 'media/0.mp4', file: 'clips/Shot.MP4' },
    { path: 'media/1', file: 'a.b/c' },
  ])
})

test('everything that cannot be drawn is reported', () => {
  expect(
    htmlOf(footage(item('a.mp4'), item()), pictures('cover', item()), scene('title')).split('\n'),
  ).toEqual([
    'Part "shots", item 2: has no video file to draw; bring the footage before the Drawing.',
    'Part "cover", item 1: has no picture file to draw; bring the picture before the Drawing.',
    'Part "end": draws "title", which the general Drawing does not draw; it draws card.',
  ])
})

test('a burn lies over its cut, within the Post', () => {
  const html = htmlOf(
    footage(
      item('a.mp4', 0, 4, { burn: true }),
      item('a.mp4', 4, 80, { burn: true }),
      item('a.mp4', 80, 90, { burn: true }),
    ),
  )
  const burns = [...html.matchAll(/id="(p0-burn-\d)" [^>]*data-start="([\d.]+)" data-duration="([\d.]+)"/g)]
  expect(burns.map(([, id, start, length]) => [id, start, length])).toEqual([
    ['p0-burn-1', '0', '1'],
    ['p0-burn-2', '2.333333', '0.666667'],
  ])
  expect(html).toContain('tl.set("#p0-burn-1-glow", {"opacity":0,"--hx":"-10%","--hy":"15%"}, 0);')
  expect(interpolate(5, [0, 4, 8], [0, 1, 3])).toBe(1.5)
})

test('a logo is a mark over other pictures and whole everywhere else', () => {
  const logo = pictures('logo', item('l.png'))
  const isMark = (...parts: readonly MeasuredPart[]) => htmlOf(...parts, logo).includes('max-width: 36%')
  expect(isMark(footage(item('a.mp4')))).toBe(true)
  expect(isMark(footage(item('a.mp4')), scene('card'))).toBe(false)
  expect(isMark(pictures('other', item('brand\\Logo.png')))).toBe(false)
  expect(isMark(pictures('other', item('logos/a.png')))).toBe(true)
})

test.each([
  [{ colours: ['#112233', '#445566'] }, ', linear-gradient(160deg, #112233, #445566); '],
  [{ colours: ['#112233', 'red'], colour: '#AABBCC' }, 'background: #AABBCC"'],
  [{ colours: ['#112233', '#445566', '#778899'], colour: 'red;}' }, 'background: #111111"'],
])('a card of %j', (data, background) => {
  expect(htmlOf(scene('card', data))).toContain(background)
})

test('what a person wrote stays text', () => {
  expect(htmlOf(pictures('"><script>', item('a.png')))).toContain('data-part="&quot;&gt;&lt;script&gt;"')
})

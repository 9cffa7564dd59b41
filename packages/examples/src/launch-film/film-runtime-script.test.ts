import type {
  LaunchFilmSchedule,
  ScheduledLine,
  ScheduledShot,
} from '@vellora/records/launch-film/film-schedule.ts'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findBrowser } from '../../../../apps/desktop/src/runtime/chromium/find-browser.ts'
import { THIS_SYSTEM } from '../../../../apps/desktop/src/runtime/this-system.ts'
import { LAUNCH_FILM_RUNTIME_SCRIPT } from './film-runtime-script.ts'
import { RUNTIME_STYLE } from './film-runtime-style.ts'

let browser: Browser
let page: Page
let html = ''

beforeAll(async () => {
  browser = await chromium.launch({
    executablePath: findBrowser(THIS_SYSTEM, process.env),
    args: ['--no-sandbox'],
  })
  page = await browser.newPage({ viewport: { width: 1920, height: 1080 } })
  await page.route('**', route => route.fulfill({ contentType: 'text/html', body: html }))
})
afterAll(() => browser.close())

/** A heading on frames 0 to 60, then the screen "list", and "form" that wipes in over it at 120. */
const FILM: LaunchFilmSchedule = {
  version: '6',
  width: 1920,
  height: 1080,
  fps: 30,
  frames: 300,
  look: { font: 'sans-serif', color: '#111111', size: 80 },
  shots: [
    { ...shot('list', 30, 132), n: 0 },
    { ...shot('form', 120, 300), n: 1, wipe: [120, 132] },
  ],
  hide: [[0, 60]],
  blocks: [
    {
      rows: [[line(0, 'Made for', 0, 60), line(1, 'teams', 16, 30), line(2, 'schools', 30, 60)]],
      from: 0,
      out: 48,
      end: 60,
      caret: [[44, 48]],
    },
  ],
  inputs: [
    {
      shot: 1,
      line: line(3, 'Every Monday at nine', 150, 300),
      box: [100, 100, 120, 40],
      size: 20,
      color: '#111111',
      bg: '#ffffff',
      cover: [148, 300],
      caret: [[150, 300]],
    },
  ],
}

/** A timeline as GSAP's is called, with its registering. */
const TIMELINE = `const timeline = {
  at: 0,
  duration: () => 10,
  seek(to) { this.at = to },
  progress(to) { this.at = to * 10 },
}
window.__timelines = { main: timeline }`

const BACKDROP = '<div data-backdrop style="position: absolute; inset: 0; background: #eee"></div>'

function shot(id: string, from: number, end: number): Omit<ScheduledShot, 'n'> {
  const cam = Array.from({ length: end - from }, (_, frame) => [-frame, 0, 2] as const)
  return {
    id,
    src: 'data:,',
    natural: [3840, 2160],
    page: [1920, 1080],
    card: false,
    from,
    end,
    cam,
    stops: [],
  }
}

/** A line with a letter on each frame. */
function line(n: number, text: string, first: number, to: number): ScheduledLine {
  const due = Array.from(text, (_, place) => first + place)
  return { n, text, dir: 'ltr', due, first, last: first + text.length - 1, from: first, to }
}

async function openFilm({ film = FILM, body = BACKDROP, head = '', script = TIMELINE } = {}) {
  html = `<!doctype html><meta charset="utf-8"><style>body { margin: 0 } ${RUNTIME_STYLE}</style>
<script>${head}; __VELLORA_FILM = ${JSON.stringify(film)}</script><script>${LAUNCH_FILM_RUNTIME_SCRIPT}</script>
<div data-composition-id="main" style="position: relative; width: 1920px; height: 1080px">${body}</div>
<script>${script}</script>`
  await page.goto('https://film.example/')
}

/** The screens and the typed words that are seen after a move of the timeline. */
async function seenAfter(move: string): Promise<readonly string[]> {
  await page.evaluate(`void __timelines.main.${move}`)
  return page
    .locator('.vf-shot, .vf-line, .vf-text, .vf-caret')
    .evaluateAll(elements =>
      elements
        .filter(element => element.checkVisibility({ opacityProperty: true }))
        .map(({ className, textContent, dataset }) =>
          className === 'vf-shot' ? `screen ${dataset.item}` : textContent || className,
        ),
    )
}

function seenAt(frame: number): Promise<readonly string[]> {
  return seenAfter(`seek(${frame / FILM.fps})`)
}

test('each frame shows its screens and as much of its lines as is typed, whatever was drawn before', async () => {
  await openFilm()
  const frames: readonly (readonly [frame: number, seen: readonly string[]])[] = [
    [3, ['Made']],
    [18, ['Made for', 'tea']],
    [45, ['Made for', 'schools', 'vf-caret']],
    [60, ['screen 0']],
    [125, ['screen 0', 'screen 1']],
    [132, ['screen 1']],
    [154, ['screen 1', 'Every']],
    [300, []],
  ]
  for (const [frame, seen] of [...frames, ...frames.toReversed()]) {
    expect(await seenAt(frame), `frame ${frame}`).toEqual(seen)
  }
})

test('the camera moves a screen, and a wipe brings the next one in from the right', async () => {
  await openFilm()
  await seenAt(125)
  const cuts = await page.locator('.vf-shot').evaluateAll(boxes => boxes.map(box => box.style.clipPath))
  expect(cuts).toEqual(['none', 'inset(0px 0px 0px 50%)'])
  const places = await page.locator('.vf-page').evaluateAll(all => all.map(each => each.style.transform))
  expect(places).toEqual(['translate(-95px, 0px) scale(2)', 'translate(-5px, 0px) scale(2)'])
})

test('a text that is wider than its input keeps its end and the caret inside', async () => {
  await openFilm()
  await seenAt(200)
  const ends = await page
    .locator('.vf-input, .vf-icaret')
    .evaluateAll(all => all.map(each => Math.round(each.getBoundingClientRect().right)))
  expect(ends[1]).toBe(ends[0])
})

test('a heading too wide for the frame is set smaller before its first letter, by its longest word', async () => {
  const long = 'a team that has a very long name and then some more of it to say'
  const rows = [[line(0, 'Made for', 0, 60), line(1, long, 10, 20), line(2, 'you', 20, 60)]]
  await openFilm({ film: { ...FILM, blocks: FILM.blocks.map(block => ({ ...block, rows })) } })
  const sizeAt = async (frame: number) => {
    await seenAt(frame)
    return page.locator('.vf-block').evaluate(block => Number.parseFloat(block.style.fontSize))
  }
  const size = await sizeAt(0)
  expect(size).toBeGreaterThan(20)
  expect(size).toBeLessThan(80)
  expect(await sizeAt(55)).toBe(size)
})

test('a long line takes two rows, so that it stays readable', async () => {
  const rows = [[line(0, 'You watered the cactus twice this week and forgot the fern again.', 0, 60)]]
  await openFilm({ film: { ...FILM, blocks: FILM.blocks.map(block => ({ ...block, rows })) } })
  const shown = page.locator('.vf-line')
  await seenAt(9)
  const top = (await shown.boundingBox())?.y
  await seenAt(45)
  expect((await shown.boundingBox())?.y).toBe(top)
  await seenAt(59)
  const block = page.locator('.vf-block')
  expect(await block.evaluate(one => Number.parseFloat(one.style.fontSize))).toBe(80)
  expect(await shown.textContent()).toContain('twice this\nweek and')
})

test('a long web address, which has no second row, stands in the middle', async () => {
  const rows = [[line(0, `www.bakery.example/${'bread-and-'.repeat(6)}butter`, 0, 60)]]
  await openFilm({ film: { ...FILM, blocks: FILM.blocks.map(block => ({ ...block, rows })) } })
  await seenAt(45)
  const { y = 0, height = 0 } = (await page.locator('.vf-line').boundingBox()) ?? {}
  expect(Math.abs(y + height / 2 - 540)).toBeLessThan(2)
})

test('headings stand where they are asked to', async () => {
  const tops: number[] = []
  for (const place of ['top', 'middle', 'bottom'] as const) {
    await openFilm({ film: { ...FILM, look: { ...FILM.look, place } } })
    await seenAt(45)
    tops.push(
      await page
        .locator('.vf-row')
        .first()
        .evaluate(row => row.getBoundingClientRect().top),
    )
  }
  expect(tops).toEqual([135, 492, 849])
})

test.each([
  ['registered before the script', { head: TIMELINE, script: '' }, 'seek(4.4)'],
  [
    'set on its registry later',
    { script: '__timelines = {}; __timelines.main = { seek() {} }' },
    'seek(4.4)',
  ],
  ['in a frozen registry', { script: '__timelines = Object.freeze({ main: { seek() {} } })' }, 'seek(4.4)'],
  ['moved by its progress', {}, 'progress(0.44)'],
])('a timeline is followed that is %s', async (_, film, move) => {
  await openFilm(film)
  expect(await seenAfter(move)).toEqual(['screen 1'])
})

const FULL = 'position: absolute; inset: 0'
test.each([
  ['over the marked backdrop', `<i id="a" data-backdrop style="${FULL}; z-index: 3"></i><p>Hi</p>`, 'a', '3'],
  [
    'over a painted full frame',
    `<i id="a" style="${FULL}; background: #eee"></i><b style="${FULL}"></b>`,
    'a',
    '0',
  ],
  ['under all when nothing is painted', `<i id="a" style="${FULL}"></i>`, undefined, '0'],
  ['under all when the lowest layer is small', '<p id="a">Hi</p>', undefined, '0'],
])('the screens lie %s', async (_, body, under, level) => {
  await openFilm({ body })
  const stage = page.locator('.vf-stage')
  expect(await stage.evaluate(element => element.previousElementSibling?.id)).toBe(under)
  expect(await stage.evaluate(element => element.style.zIndex)).toBe(level)
})

test("the page's own parts ride with their screen, and its own headings are never seen", async () => {
  await openFilm({
    body: '<i data-shot="form"></i><i data-shot="gone"></i><h1 data-film="heading">Own</h1>',
  })
  expect(await page.locator('.vf-page > [data-shot]').count()).toBe(1)
  expect(await page.locator('h1').isVisible()).toBe(false)
})

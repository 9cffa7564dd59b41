/*
 * Draws Kinetic films and judges them by their pixels, so the tests hold for what is seen and not
 * for what the layout claims. The helper pixelsAt paints one frame onto a canvas in memory, and
 * inkAt reduces it to the box and the rows of its light pixels, which works because the usual
 * palette is white on black. The emoji test paints its own frame to look at colours. The last test
 * renders a whole video and has FFmpeg search it for black and frozen stretches.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { KINETIC_PALETTES } from '@vellora/examples/kinetic/kinetic-sheet-prompt.ts'
import {
  blackFrameArguments,
  readBlackFrames,
  readFrozenFrames,
} from '@vellora/records/checks/black-and-freeze.ts'
import type { KineticProps, KineticShot } from '@vellora/records/compositions/kinetic/kinetic-props.ts'
import { expect, test } from 'vitest'
import { NO_EMOJI_OF_OURS } from '../../../../testing/system-gaps.ts'
import { fontsOnlyBundle, runFfmpeg, SHIPPED_FONTS, testFolder } from '../fixtures/test-drawing.ts'
import { fromJson, openFilm } from './composition.ts'
import { kineticComposition } from './composition-kinetic.ts'
import { readRendererArguments, renderComposition } from './film-renderer.ts'
import { canvasStage, contextOf } from './renderer/canvas-stage.ts'

/**
 * The area is 740 wide and 1040 high, and its middle is at x = 510, not at the frame's 540.
 */
const SAFE = { left: 140, right: 880, top: 340, bottom: 1380 }
const SHOT: KineticShot = {
  from: 0,
  frames: 30,
  lines: ['GO.'],
  size: 300,
  move: 'slam',
  side: 'base',
  landsAt: 0,
}
const WHITE_ON_BLACK = { background: '#000000', ink: '#ffffff', shade: '#000000' }
const PROPS: KineticProps = {
  width: 1080,
  height: 1920,
  fps: 30,
  frames: 30,
  palette: { base: WHITE_ON_BLACK, alt: WHITE_ON_BLACK },
  safe: SAFE,
  shots: [SHOT],
  font: { family: 'Bricolage Grotesque', weight: 800, width: 1 },
  look: 'plain',
}

/**
 * The first argument changes the single standard shot. Shots given in the second one replace that
 * shot altogether.
 */
async function pixelsAt(frame: number, shot: Partial<KineticShot>, more: Partial<KineticProps> = {}) {
  const film = kineticComposition({ ...PROPS, shots: [{ ...SHOT, ...shot }], ...more })
  const stage = await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' })
  const canvas = createCanvas(PROPS.width, PROPS.height)
  film.prepare(stage).paint(contextOf(canvas), frame)
  return canvas.data()
}

/** The box of the white pixels of one frame, and into how many rows blank lines part them. */
async function inkAt(...drawn: Parameters<typeof pixelsAt>) {
  const pixels = await pixelsAt(...drawn)
  const ink = { left: Infinity, right: 0, top: Infinity, bottom: -Infinity, rows: 0 }
  // The canvas gives four bytes a pixel, row by row from the top. With white on black the red byte
  // alone tells ink from ground.
  for (let at = 0; at < pixels.length / 4; at++) {
    if ((pixels[4 * at] ?? 0) < 128) continue
    const [x, y] = [at % PROPS.width, Math.floor(at / PROPS.width)]
    Object.assign(ink, { left: Math.min(ink.left, x), right: Math.max(ink.right, x) })
    Object.assign(ink, { top: Math.min(ink.top, y), bottom: y, rows: ink.rows + Number(y > ink.bottom + 1) })
  }
  return ink
}

test('the first frame shows the first words whole, as wide as they were fitted', async () => {
  const { left, right } = await inkAt(0, { lines: ['HHHHHH'], size: 160, move: 'whip', landsAt: 15 })
  // Six advances of 0.627 em, less the side bearings. The family's static file would be a tenth wider.
  expect(right - left).toBeGreaterThan(570)
  // Six advances at size 160 are 6 × 0.627 × 160, about 602 pixels, so the wider static file could
  // not stay below this.
  expect(right - left).toBeLessThan(603)
  expect(Math.abs((left + right) / 2 - 510)).toBeLessThan(4)
})

test.each<[string, Partial<KineticShot>, Partial<KineticProps>]>([
  ['far wider than their estimate', { lines: ['WWWWWWWWWWWW'], move: 'extrude' }, {}],
  ['in Hebrew with a Latin name', { lines: ['רק ב-NEW YORK'] }, {}],
  ['in too many rows', { lines: ['I', 'I', 'I', 'I'], size: 320 }, {}],
  ['in another font', { lines: ['MOMENTUM'] }, { font: { family: 'Syne', weight: 800, width: 1 } }],
])('words %s rest inside the safe area to the end of their shot', async (_, shot, more) => {
  // Frame 29 is the last of the shot's 30, when its move has to have come to rest.
  const { left, right, top, bottom } = await inkAt(29, shot, more)
  // The smallest of the four margins decides, and one below zero by less than a pixel is let
  // through.
  expect(
    Math.min(left - SAFE.left, SAFE.right - right, top - SAFE.top, SAFE.bottom - bottom),
  ).toBeGreaterThan(-1)
  // Words made tiny would stay inside as well, so they also have to fill more than 650 pixels one
  // way.
  expect(Math.max(right - left, bottom - top)).toBeGreaterThan(650)
})

test.each(['25 °C', '-20 %', '₪49', '10–20%', '−5°', '10:30–12:00', '24/12–31/12', 'VELLORA.'])(
  '%s looks alike in a Hebrew video and an English one',
  async text => {
    // The two films differ only in the words of a shot that begins at frame 30. Frame 29 still
    // shows the same text, so a difference would come from the language of the whole film.
    const [hebrew, english] = await Promise.all(
      ['כל יום', 'EVERY DAY'].map(then =>
        pixelsAt(
          29,
          {},
          {
            shots: [
              { ...SHOT, lines: [text] },
              { ...SHOT, from: 30, lines: [then] },
            ],
          },
        ),
      ),
    )
    expect(english && hebrew?.equals(english)).toBe(true)
  },
)

test('a number after an amount keeps its place in a Hebrew row', async () => {
  // The second line has an invisible right-to-left mark before the 3, which keeps the number apart
  // from the amount. The plain line has to look the same without it.
  const [mixed, apart] = await Promise.all(
    ['-20% 3 ימים', '-20% \u200F3 ימים'].map(line => pixelsAt(29, { lines: [line] })),
  )
  expect(apart && mixed?.equals(apart)).toBe(true)
})

test('rows of tall letters do not run into each other, neither the large nor the small ones', async () => {
  const font = { family: 'Rock Salt', weight: 400, width: 1 }
  const shots = [
    { ...SHOT, lines: ['QUICK DOG, JOLLY DAY'] },
    { ...SHOT, lines: ['JUMPING FOR JOY'] },
    { ...SHOT, from: 30, size: 150, lines: ['JOLLY', 'QUICK'] },
  ]
  // Frame 45 shows the two large rows of the third shot, which leaves two for the small words
  // before it. Rows that touched would be counted as one.
  expect((await inkAt(45, {}, { font, shots })).rows).toBe(4)
})

test.each([
  ['Rubik Scribble', 'Rubik'],
  ['Great Vibes', 'Playfair Display'],
  ['Rubik', 'Rubik'],
])('the small words of %s are set in %s', (family, small) => {
  const film = kineticComposition({ ...PROPS, font: { family, weight: 400, width: 1 } })
  // The font of the small words is the last in the film's list.
  expect(film.fonts.at(-1)?.family).toBe(small)
})

test.skipIf(NO_EMOJI_OF_OURS)(
  'an emoji is drawn in its colours, also where the computer has none',
  async () => {
    // The props go through JSON text and openFilm here, as a film that is opened by its name does.
    const props = JSON.stringify({ ...PROPS, shots: [{ ...SHOT, lines: ['🔥'] }] })
    const film = openFilm({ Kinetic: fromJson(kineticComposition) }, 'Kinetic', props)
    const stage = await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' })
    const canvas = createCanvas(PROPS.width, PROPS.height)
    film.prepare(stage).paint(contextOf(canvas), 29)
    const pixels = canvas.data()
    // Much red with little blue leaves out white ink, whose blue is as high as its red.
    const isOrange = (at: number) => (pixels[at] ?? 0) > 200 && (pixels[at + 2] ?? 0) < 100
    expect(pixels.filter((_, at) => at % 4 === 0 && isOrange(at)).length).toBeGreaterThan(10_000)
  },
)

test('the words before stand small above a later shot, or stay away where there is no room', async () => {
  const shots = (lines: readonly string[]) => [SHOT, { ...SHOT, from: 30, lines }]
  // Large words stand lower in the area, so ink within 60 pixels of its top shows the small ones.
  const short = await inkAt(45, {}, { shots: shots(['NOW.']) })
  expect(short.top - SAFE.top).toBeGreaterThan(0)
  expect(short.top - SAFE.top).toBeLessThan(60)
  // Four rows leave no room above them, so the ink has to be the same as when no shot came before.
  const tall = await inkAt(45, {}, { shots: shots(['I', 'I', 'I', 'I']) })
  const alone = await inkAt(45, {}, { shots: [{ ...SHOT, from: 30, lines: ['I', 'I', 'I', 'I'] }] })
  expect(tall).toEqual(alone)
})

test.each(Object.entries(KINETIC_PALETTES))(
  'short words that hold on %s are never still or black',
  async (_, palette) => {
    const folder = await testFolder()
    const shots = [
      { ...SHOT, size: 80 },
      { ...SHOT, size: 80, from: 30, side: 'alt', move: 'flip', lines: ['כן'] },
    ]
    // The frame is a quarter of the usual 1080 by 1920, and so is its area: 140 / 4 = 35 and 880 /
    // 4 = 220.
    const safe = { left: 35, right: 220, top: 85, bottom: 345 }
    const props = join(folder, 'props.json')
    await writeFile(
      props,
      JSON.stringify({ ...PROPS, width: 270, height: 480, frames: 60, safe, palette, shots }),
    )
    const video = join(folder, 'video.mp4')
    const args = [
      'render',
      await fontsOnlyBundle(folder),
      'Kinetic',
      video,
      `--props=${props}`,
      '--log=error',
    ]
    await renderComposition(readRendererArguments(args))

    const output = (await runFfmpeg(blackFrameArguments(video))).toString()
    // The 60 frames at 30 a second make a film of 2 seconds. One run of FFmpeg serves both
    // readers, and joining their results shows in a failure which of the two found something.
    expect([...readBlackFrames(output, 2), ...readFrozenFrames(output, 2)]).toEqual([])
  },
)

/*
 * Opens drawings in a real browser and checks what the probe reports from them. A handwritten page
 * covers the measuring rules, a generated project covers the path from Blueprint to Self-check,
 * and a bundle built on the spot covers seeking in a Remotion composition with footage. The last
 * cases check what is said when a page does not open. The tests need FFmpeg and a browser that
 * `findFilmBrowser` can find.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { measureBlueprint } from '@vellora/records/blueprint/measure-blueprint.ts'
import type { DrawingMoment } from '@vellora/records/drawing/drawing-marks.ts'
import { drawingFindings, drawingFrame, drawingMoments } from '@vellora/records/drawing/drawing-self-check.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { buildVideoBundles } from '../../../build-video.ts'
import { argv } from '../../programs/argv.ts'
import { usable } from '../../runner/step-io.ts'
import { findFilmBrowser } from '../launch-film/find-film-browser.ts'
import {
  filesIn,
  measureDrawing,
  type OpenedDrawing,
  openRemotionDrawing,
  openTimelineDrawing,
} from './drawing-probe.ts'
import { writeDrawingProject } from './drawing-project.ts'
import { coloursAt, NEVER, runFfmpeg, SHIPPED_FONTS, testFolder } from './fixtures/test-drawing.ts'

const PAGE = {
  browser: findFilmBrowser(process.env.VELLORA_CHROMIUM),
  width: 540,
  height: 960,
  fps: 30,
  signal: NEVER,
}

/**
 * Closes the drawing when the test ends, even if an expectation fails. If opening fails, the
 * `await` throws first and there is nothing to close.
 */
async function opened(opening: Promise<OpenedDrawing>): Promise<OpenedDrawing> {
  const drawing = await opening
  onTestFinished(drawing.close)
  return drawing
}

/**
 * Things with the same label fall together and the last one stays, so the labels in a test page
 * must differ. Without a moment the result is empty.
 */
function labelled(moment: DrawingMoment | undefined) {
  return Object.fromEntries((moment?.things ?? []).map(thing => [thing.label, thing]))
}

test('the probe measures what shows, how far letters are cut off, and what covers them', async () => {
  // Each element stands for one rule: too faint, fully transparent, only a border, letters cut off
  // at the left, letters in a scroller, and a text under an SVG that ignores the pointer.
  // `data-item="7"` sits outside the part on purpose. The pictures and the script's
  // `console.error` give the page something to report.
  const html = `<style>div, span, svg { position: absolute; white-space: nowrap; font: 40px sans-serif }</style>
    <div data-drawing data-item="7"><div data-part="a">
      <div id="faint" style="opacity: .04">Faint</div>
      <div id="clear" style="width: 9px; height: 9px; background: rgba(0,0,0,0)"></div>
      <div id="framed" style="width: 9px; height: 9px; border: 1px solid"></div>
      <div style="top: 100px; width: 200px; height: 60px; overflow: hidden"><span id="cut" style="left: -12px">Cut</span></div>
      <div data-scrolls style="top: 200px; width: 50px; height: 60px; overflow: hidden"><span id="typed">A long typed text</span></div>
      <div id="line" data-item="0" style="top: 300px">Covered</div>
      <svg id="cover" style="top: 300px; pointer-events: none" width="90" height="50"><rect width="90" height="50"/></svg>
    </div></div>
    <img src="gone.png"><img src="https://example.com/a.png">
    <script>window.__timelines = { main: { seek() {} } }; console.error('Oh', 1)</script>`
  // With no files handed over, the relative picture has to turn up as missing; the one with a full
  // address has to be listed as network use.
  const drawing = await opened(openTimelineDrawing({ ...PAGE, html, files: new Map() }))

  const [moment] = await measureDrawing(drawing, [3])

  const things = labelled(moment)
  // The faint and the clear element are absent, and so are the wrappers without an id, which paint
  // nothing and have no letters of their own. The order is that of the document.
  expect(Object.keys(things)).toEqual(['div#framed', 'span#cut', 'span#typed', 'div#line', 'svg#cover'])
  // The span starts 12 px left of a box that hides its overflow, so 12 px of its letters are cut
  // off.
  expect(things['span#cut']).toMatchObject({ kind: 'text', clipped: 12, part: 'a', item: null })
  expect([things['span#typed']?.ink?.[2], things['span#typed']?.clipped]).toEqual([50, 0])
  // Places in the list above: the SVG, at 4, lies over the line, at 3.
  expect(moment).toMatchObject({ frame: 3, over: [[4, 3]] })
  const { missing, network, errors } = drawing.page
  expect([missing, network, errors]).toEqual([['gone.png'], ['https://example.com/a.png'], ['Oh 1']])
  // The clean-up in `opened` calls `close` once more after this, so closing has to bear a second
  // call.
  await drawing.close()
  await expect(drawing.goTo(0)).rejects.toThrow('The browser has been closed.')
})

test('a drawn Hebrew line passes the Self-check, and a Latin name in it keeps its order', async () => {
  const post = await testFolder()
  const parts = [
    { id: 'line', kind: 'words', items: [{ text: 'בוקר ב-New York, שלום לכולם כאן היום' }] },
  ] as const
  const blueprint = usable(measureBlueprint({ blueprint: 1, size: [540, 960], fps: 30, length: 4, parts }))
  const project = join(post, 'project')
  await writeDrawingProject({ blueprint, post, project, fonts: SHIPPED_FONTS })
  const html = await readFile(join(project, 'index.html'), 'utf8')
  const drawing = await opened(openTimelineDrawing({ ...PAGE, html, files: await filesIn(project) }))

  const moments = await measureDrawing(drawing, drawingMoments(blueprint))

  // Without this, a page on which nothing was found could pass the next check with no findings.
  expect(moments[0]?.things.length).toBeGreaterThan(6)
  expect(drawingFindings(drawingFrame(blueprint), moments)).toEqual([])
  // Left edges of the words in the order they should stand from left to right. The line runs from
  // right to left, so word 0 is furthest right, while "New" in word 1 must still come before
  // "York" in word 2.
  const lefts = await drawing.page.evaluate(
    `[1, 2, 0].map(word => document.querySelector('[data-word="' + word + '"]').getBoundingClientRect().left)`,
  )
  // Compares the edges with a sorted copy. A result that is no array is compared with false, and
  // so fails.
  expect(lefts).toEqual(Array.isArray(lefts) && lefts.toSorted((one, other) => one - other))
})

test("a bundle's page shows any frame of a composition, with its words marked", async () => {
  const folder = await testFolder()
  const bundle = join(folder, 'bundle')
  await buildVideoBundles([bundle], join(import.meta.dirname, 'fixtures/test-bundle-script.ts'))
  const clip = join(folder, 'clip.mp4')
  // Every frame is one flat grey of 8 times its number, up to 232 for frame 29, so that a single
  // pixel tells which frame is shown.
  await runFfmpeg(
    argv`-f lavfi -i color=s=320x180:r=30,format=gbrp,geq=r=8*N:g=8*N:b=8*N -frames:v 30 -pix_fmt yuv420p ${clip}`,
  )
  // One entry for each frame of the composition, naming the footage's frame of the same number.
  const footage = Array.from({ length: 30 }, (_, frame) => ({ file: 'a b.mp4', frame }))
  const props = { width: 540, height: 960, fps: 30, frames: 30, footage, failsAt: 29 }
  const publicFiles = new Map([['a b.mp4', clip]])
  const drawing = await opened(
    openRemotionDrawing({ ...PAGE, bundle, publicFiles, composition: 'Scene', props, frames: 30 }),
  )

  // The second frame lies before the first, so the page has to go backwards as well.
  for (const frame of [20, 7]) {
    const [moment] = await measureDrawing(drawing, [frame])
    expect(moment?.things.map(({ part, item }) => `${part} ${item}`)).toEqual([
      'footage null',
      'lines 0',
      'lines 1',
    ])
    // A busy browser may give the footage's last frame once more.
    await vi.waitFor(async () => {
      // Each try seeks again and takes a new screenshot; looking at the old one again could not
      // change the outcome.
      await drawing.goTo(frame)
      await writeFile(join(folder, 'still.png'), await drawing.page.screenshot('png'))
      const [[red = 0] = []] = await coloursAt(join(folder, 'still.png'), 20, 20)
      // Frame 20 is painted as grey 160, and 160 / 8 is 20. Rounding forgives a colour that video
      // compression has moved by less than 4.
      expect(Math.round(red / 8)).toBe(frame)
    })
  }
  // `failsAt` makes the scene throw at frame 29, and the error has to name the frame, the
  // composition and the scene's own words.
  await expect(drawing.goTo(29)).rejects.toThrow(
    'Remotion could not draw frame 29 of Scene: Error: The scene broke.',
  )
})

// Three ways to fail: a program that does not exist, one that starts but is no browser, and a real
// browser with an empty page. The second is Node itself, which refuses options it does not know
// with "bad option" and exit code 9.
test.each([
  ['/no/browser', /^The browser could not be started: /],
  [process.execPath, /^The browser ended \(9\) before the page was looked at\. .*bad option/],
  [PAGE.browser, /^The Drawing's page did not register its timeline in 5 s\.$/],
])('a page that does not open says why (%#)', async (browser, words) => {
  await expect(openTimelineDrawing({ ...PAGE, browser, html: '', files: new Map() })).rejects.toThrow(words)
})

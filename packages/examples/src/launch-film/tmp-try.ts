/*
 * Draws a made-up ten second film in Chromium and saves stills of it, to try the film runtime by
 * hand. The film data and the runtime are inlined into one HTML page, which is written to disk,
 * opened in the browser and moved through time by its GSAP timeline. The steps run top to bottom
 * at module level. `/tmp/film` must exist before the run, as must the GSAP bundle that the page
 * inlines.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { LAUNCH_FILM_RUNTIME_SCRIPT } from './film-runtime-script.ts'
import { RUNTIME_STYLE } from './film-runtime-style.ts'

writeFileSync('/tmp/film/runtime.js', LAUNCH_FILM_RUNTIME_SCRIPT)
/**
 * Gives each character of the text the frame it is due on, `per` frames apart. "Made for" from
 * frame 5 has eight characters, due at 5, 7 and so on up to 19, which becomes `last`. A fraction
 * for `per` gives fractional frames. The text must not be empty, or there is no last entry to
 * read.
 */
const line = (n: number, text: string, first: number, to: number, per = 2) => {
  const due = Array.from(text, (_, i) => first + i * per)
  return { n, text, due, first, last: due.at(-1)!, from: first, to }
}
/**
 * The markup is percent-encoded because a bare `#`, as in the colors, would start a URL fragment
 * and cut the image off. The picture is 3840 by 2160 over a 1920 by 1080 view box, so it has two
 * image pixels for each page pixel.
 */
const svg = (color: string, label: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="3840" height="2160" viewBox="0 0 1920 1080"><rect width="1920" height="1080" fill="${color}"/><rect x="500" y="380" width="500" height="60" fill="#fff" stroke="#999"/><text x="512" y="418" font-size="24" fill="#999">Type here</text><text x="100" y="120" font-size="60">${label}</text></svg>`)}`
/**
 * Holds one entry for each frame of a shot, so `n` must equal `end - from`: 192 - 90 = 102 for the
 * first shot and 300 - 180 = 120 for the second.
 */
const cam = (n: number, f: (i: number) => [number, number, number]) =>
  Array.from({ length: n }, (_, i) => f(i))
/**
 * Times are in frames: 300 at 30 a second make the 10 s that the page declares. The shots overlap
 * from 180 to 192, the span of the second one's wipe. The input's box lies 2 px inside the field
 * drawn in the SVG, whose corner is at 500, 380.
 */
const film = {
  version: '6',
  width: 1920,
  height: 1080,
  fps: 30,
  frames: 300,
  look: { font: 'Inter, sans-serif', color: '#16131d', size: 96 },
  shots: [
    {
      id: 'one',
      n: 0,
      src: svg('#dbeafe', 'First'),
      natural: [3840, 2160],
      page: [1920, 1080],
      card: false,
      from: 90,
      end: 192,
      cam: cam(102, i => [-i * 4, -i * 2, 1 + i / 200]),
      stops: [],
    },
    {
      id: 'two',
      n: 1,
      src: svg('#fde68a', 'Second'),
      natural: [3840, 2160],
      page: [1920, 1080],
      card: false,
      from: 180,
      end: 300,
      wipe: [180, 192],
      cam: cam(120, () => [0, 0, 1]),
      stops: [],
    },
  ],
  hide: [[0, 92]],
  blocks: [
    {
      rows: [
        [
          line(0, 'Made for', 5, 92),
          line(1, 'teams', 25, 60),
          line(2, 'very long names of schools and studios everywhere', 60, 92, 0.3),
        ],
      ],
      from: 5,
      out: 80,
      end: 92,
      caret: [
        [24, 25],
        [36, 51],
      ],
    },
  ],
  inputs: [
    {
      shot: 1,
      line: line(3, 'Monday, 9:00, and a text that runs on past its box to the right of it', 210, 300, 1),
      box: [502, 382, 496, 56],
      size: 24,
      color: '#111111',
      bg: '#ffffff',
      cover: [208, 300],
      caret: [[210, 300]],
    },
  ],
}
/**
 * Each `<` in the film data becomes a JavaScript escape, so that a `</script>` inside a string
 * cannot end the script element early. The data is set before the runtime's script runs. The empty
 * 10 s tween stretches the timeline to the whole film; without it the timeline would end with the
 * pill at 7.5 s.
 */
const html = `<!doctype html><html><head><style>${RUNTIME_STYLE}</style><script>__VELLORA_FILM = ${JSON.stringify(film).replaceAll('<', '\\u003c')};</script><script>${LAUNCH_FILM_RUNTIME_SCRIPT}</script>
<script>${readFileSync('/tmp/gsap/package/dist/gsap.min.js', 'utf8')}</script>
<style>body{margin:0} #root{position:relative;width:1920px;height:1080px;overflow:hidden}</style></head>
<body><div id="root" data-composition-id="main" data-start="0" data-duration="10" data-width="1920" data-height="1080">
<div data-backdrop style="position:absolute;inset:0;background:linear-gradient(#fff,#eef)"></div>
<h1 data-film="heading">never seen</h1>
<div data-shot="two" id="cursor" style="position:absolute;left:900px;top:500px;width:30px;height:30px;background:red"></div>
<div id="pill" data-film="pill" style="position:absolute;left:800px;top:900px;background:#111;color:#fff;padding:20px;opacity:0">Saved</div>
</div>
<script>
window.__timelines = window.__timelines || {}
const tl = gsap.timeline({ paused: true })
tl.to('#pill', { opacity: 1, duration: .5 }, 7).to('#cursor', { x: -200, duration: 1 }, 6).to({}, { duration: 10 }, 0)
window.__timelines['main'] = tl
</script></body></html>`
writeFileSync('/tmp/film/page.html', html)
/**
 * `playwright-core` brings no browser of its own, so the path to an installed one is given.
 */
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } })
// Both listeners are attached before the page opens, so that errors and messages from loading are
// printed too.
page.on('pageerror', e => console.log('ERR', e))
page.on('console', m => console.log(m.text()))
await page.goto('file:///tmp/film/page.html')
// The times fall on different phases of the film. For example, 2.8 s is frame 84, between the
// block's `out` and `end`, and 6.2 s is frame 186, in the middle of the wipe.
for (const t of [0.5, 1, 1.4, 2.2, 2.8, 4, 6.2, 7.6, 9]) {
  await page.evaluate(s => (window as any).__timelines.main.seek(s), t)
  await page.screenshot({ path: `/tmp/film/${t}.png` })
}
// Besides seeking, the film is tried while it plays: it starts at 5 s, runs for about 0.7 s, and
// then the page's transform and the timeline's time are printed.
await page.evaluate(() => (window as any).__timelines.main.play(5))
await page.waitForTimeout(700)
console.log(
  await page.evaluate(() => [
    (document.querySelector('.vf-page') as HTMLElement).style.transform,
    (window as any).__timelines.main.time(),
  ]),
)
await browser.close()

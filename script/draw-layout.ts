/*
 * Draws layouts as PNG sheets to look at, one for each module in `layouts` or for those named on
 * the command line. A module's `pictures` become SVG figures on one HTML page, which Chromium
 * photographs into `dist/layouts`. Pictures made of subtitles first go through FFmpeg, which
 * leaves its frame in the temporary folder `work`, and are embedded as images. The browser and
 * that folder serve all sheets and are given up at the end.
 */
import { execFileSync } from 'node:child_process'
import { globSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { familyFolder } from '@vellora/fonts/packaged-files.ts'
import { writeWordCloudFonts } from '@vellora/fonts/stand-in-fonts.ts'
import { chromium } from 'playwright-core'
import { findBrowser } from '../apps/desktop/src/runtime/chromium/find-browser.ts'
import { THIS_SYSTEM } from '../apps/desktop/src/runtime/this-system.ts'
import { type LayoutPicture, type PictureFace, svgText } from './layout-picture.ts'

/** The most that a picture takes on its sheet. */
const SHOWN = { width: 1800, height: 640 }

const layouts = join(import.meta.dirname, 'layouts')
const results = join(import.meta.dirname, '../apps/desktop/dist/layouts')
const asked = process.argv.slice(2)
/**
 * Names go without `.ts`, which the import below adds.
 */
const names = asked.length > 0 ? asked : globSync('*.ts', { cwd: layouts }).map(file => basename(file, '.ts'))

mkdirSync(results, { recursive: true })
const work = mkdtempSync(join(tmpdir(), 'vellora-layouts-'))
const browser = await chromium.launch({
  executablePath: findBrowser(THIS_SYSTEM, process.env),
  args: ['--no-sandbox'],
})
try {
  // Needed before the first subtitles are drawn: FFmpeg looks for its fonts in this folder.
  writeWordCloudFonts(join(work, 'fonts'))
  // The body's margins take 24 of the 40 extra pixels, so a picture of the full 1800 still fits.
  const page = await browser.newPage({ viewport: { width: SHOWN.width + 40, height: SHOWN.height } })
  for (const name of names) {
    // A layout that fails is reported and sets the exit code, while the others are still drawn.
    try {
      const layout: { readonly pictures: readonly LayoutPicture[] } = await import(
        join(layouts, `${name}.ts`)
      )
      await page.setContent(sheetOf(layout.pictures))
      // Even embedded fonts load asynchronously; without the wait the picture could show fallback
      // letters.
      await page.evaluate(() => document.fonts.ready)
      const path = join(results, `${name}.png`)
      await page.screenshot({ path, fullPage: true })
      console.log(path)
    } catch (error) {
      console.error(`${name}: ${error}`)
      process.exitCode = 1
    }
  }
} finally {
  await browser.close()
  rmSync(work, { recursive: true })
}

function sheetOf(pictures: readonly LayoutPicture[]): string {
  const faces = pictures.flatMap(({ drawing }) => ('svg' in drawing ? (drawing.faces ?? []) : []))
  // Compared as finished style sheets, so a face that several pictures use is embedded once.
  const styles = new Set(faces.map(faceStyle))
  return `<!doctype html><meta charset="utf-8"><style>${[...styles].join('\n')}
    body { display: flex; flex-wrap: wrap; gap: 12px; margin: 12px; font: 14px sans-serif }
    figure { margin: 0 }
    svg { display: block; background: #24445c }
  </style>${pictures.map(figureOf).join('')}`
}

function figureOf(picture: LayoutPicture): string {
  const { name, width, height, drawing, boxes = [] } = picture
  // In the picture's own units, and placed after the drawing so that they lie on top of it.
  const outlines = boxes.map(
    box =>
      `<rect x="${box.x}" y="${box.y}" width="${box.width}" height="${box.height}" fill="none" stroke="#ff6a00" stroke-width="2"/>`,
  )
  const inside =
    'svg' in drawing
      ? drawing.svg
      : `<image width="${width}" height="${height}" href="data:image/png;base64,${drawSubtitles(picture, drawing)}"/>`
  // Fits both limits and keeps the proportions: 1080 × 1920 would be 3200 high at full width, so
  // it gets 640; 1920 × 480 gets 450.
  const shownHeight = Math.min(SHOWN.height, (SHOWN.width * height) / width)
  return `<figure><svg viewBox="0 0 ${width} ${height}" height="${shownHeight}">${inside}${outlines.join('')}</svg>${svgText(name)}</figure>`
}

/** One second of a subtitle file, as FFmpeg burns it into a video. */
function drawSubtitles(
  { width, height }: LayoutPicture,
  { ass, at }: { readonly ass: string; readonly at: number },
): string {
  writeFileSync(join(work, 'layout.ass'), ass)
  // The generated frame starts at time 0. Moving it to `at` seconds makes the filter draw the
  // lines that are shown then.
  const filters = [`setpts=PTS+${at}/TB`, 'subtitles=layout.ass:fontsdir=fonts']
  const input = ['-f', 'lavfi', '-i', `color=0x24445c:s=${width}x${height}:d=1`]
  // Running in `work` lets the filter use bare file names, with no path to escape.
  execFileSync(
    'ffmpeg',
    ['-v', 'error', '-y', ...input, '-vf', filters.join(','), '-frames:v', '1', 'layout.png'],
    { cwd: work, stdio: 'inherit' },
  )
  return readFileSync(join(work, 'layout.png'), 'base64')
}

/** A face's style sheet with its files in it. */
function faceStyle({ family, weight }: PictureFace): string {
  const folder = dirname(familyFolder(family))
  // The page has no address that relative font files could be found from, so each becomes a data
  // URL.
  return readFileSync(join(folder, `${weight}.css`), 'utf8').replace(
    /url\('?([^')]+\.woff2)'?\)/g,
    (_, file: string) => `url(data:font/woff2;base64,${readFileSync(join(folder, file), 'base64')})`,
  )
}

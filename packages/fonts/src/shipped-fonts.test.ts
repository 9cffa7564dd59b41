import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import {
  WORD_CLOUD_FONTS,
  wordCloudFontName,
} from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'
import { PLAIN_EMOJI_FONT } from '@vellora/records/text-style/emoji-font.ts'
import { POST_FONTS } from '@vellora/records/text-style/post-fonts.ts'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { writeShippedFonts } from './shipped-fonts.ts'

const folder = mkdtempSync(join(tmpdir(), 'vellora-fonts-'))
beforeAll(() => writeShippedFonts(join(folder, 'fonts')))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

type Line = { readonly family: string; readonly text: string }

/** The families that libass draws with a font from outside the folder, which it names by a path. */
function swappedByLibass(fontsDir: string, lines: readonly Line[]): readonly string[] {
  const events = lines.map(({ family, text }) => `Dialogue: 0,0:00:00.00,0:00:01.00,{\\fn${family}}${text}`)
  const ass = [
    '[Script Info]',
    'ScriptType: v4.00+',
    '[Events]',
    'Format: Layer, Start, End, Text',
    ...events,
  ]
  writeFileSync(join(folder, 'lines.ass'), ass.join('\n'))
  const args = ['-f', 'lavfi', '-i', `color=size=64x64,subtitles=lines.ass:fontsdir=${fontsDir}`]
  const { stderr } = spawnSync('ffmpeg', [...args, '-frames:v', '1', '-f', 'null', '-'], {
    cwd: folder,
    encoding: 'utf8',
  })
  const picks = [...stderr.matchAll(/fontselect: \((.+?), \d+, \d+\) -> (.+?), \d+/g)]
  const isOwn = (family: string) => {
    const files = picks.filter(([, asked]) => asked === family).map(([, , file = '']) => file)
    return files.length > 0 && files.every(file => !/[\\/]/.test(file))
  }
  return lines.map(({ family }) => family).filter(family => !isOwn(family))
}

test('libass draws every Post font under its family name, also in Hebrew', () => {
  const lines = POST_FONTS.map(({ family, hebrew }) => ({ family, text: hebrew ? 'Bread לחם' : 'Bread' }))
  const unknown = { family: 'No Such Family', text: 'Bread' }
  expect(swappedByLibass('fonts/captions', [...lines, unknown])).toEqual([unknown.family])
})

test('libass draws the faces of captions and of the word cloud', () => {
  const families = [
    'Anton',
    'Bricolage Grotesque',
    'Space Grotesk',
    ...WORD_CLOUD_FONTS.map(wordCloudFontName),
  ]
  const lines = [
    ...families.map(family => ({ family, text: 'Bread' })),
    { family: 'Rubik', text: 'לחם' },
    { family: PLAIN_EMOJI_FONT.family, text: '🔥' },
  ]
  expect(swappedByLibass('fonts', lines)).toEqual([])
})

test.each([
  ['Bricolage Grotesque', 125],
  ['Space Grotesk', 112],
  ['Anton', 149],
])('a full row of captions in %s fills most of its 840 pixels', (family, size) => {
  const text = family === 'Anton' ? 'WARM BREAD I' : 'warm bread i'
  const ass = [
    '[Script Info]',
    'PlayResX: 1080',
    'PlayResY: 400',
    '[Events]',
    'Format: Layer, Start, End, Text',
    `Dialogue: 0,0:00:00.00,0:00:01.00,{\\an5\\b1\\bord0\\shad0\\fn${family}\\fs${size}}${text}`,
  ]
  writeFileSync(join(folder, 'row.ass'), ass.join('\n'))
  const drawing = 'color=size=1080x400,subtitles=row.ass:fontsdir=fonts,bbox'
  const args = ['-f', 'lavfi', '-i', drawing, '-frames:v', '1', '-f', 'null', '-']
  const { stderr } = spawnSync('ffmpeg', args, { cwd: folder, encoding: 'utf8' })
  const width = Number(/ w:(\d+)/.exec(stderr)?.[1])
  expect(width).toBeGreaterThan(600)
  expect(width).toBeLessThan(840)
})

/*
 * Runs the whole storybook render on small generated plates and sounds, then reads pixels and
 * files from its output folder. The helper lays out the input files and returns the run unstarted,
 * so a test can first add plates or leftovers. The cases cover the painting over of marks, the
 * burned word cloud and the checks before drawing.
 */
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import { storybookRecipe } from '@vellora/examples/storybook/storybook-recipe.ts'
import type { CaptionStyle } from '@vellora/records/compositions/reel/storybook-render.ts'
import { expect, test } from 'vitest'
import { ffmpeg, mediaFolder, SHIPPED_FONTS, tone } from '../../../runner/fixtures/test-media.ts'
import { fontsOnlyBundle, testFolder } from '../../drawing/fixtures/test-drawing.ts'
import { storybookVideoIn } from '../../drawing/video-code-sources.ts'
import { storybookRender } from './storybook-render.ts'

const SHOT = { frames: 8, plate: 'a.png', camera: 'locked' }
const WORDS = [{ word: 'Light.', start: 0, end: 0.4 }]

async function reelPost(captionStyle: CaptionStyle, shots: readonly object[]) {
  const media = await mediaFolder()
  // The step comes from the example recipe, so the files below have to lie where its settings look
  // for them.
  const step = storybookRecipe(hollowfernFiles, { captionStyle }).steps.find(({ id }) => id === 'render')
  if (!step) throw new Error('The Example has no render.')
  await media.write('layout/layout.json', { shots })
  await media.write('timings/words.json', WORDS)
  await media.write('script/script.json', { quote: 'Light.' })
  await media.make('voice/voice.mp3', tone(0.5))
  await media.make('music/music.mp3', tone(2))
  // A dark plate, level 64, with a white mark of 16x16 pixels at 100, 300. The mark is what the
  // first test covers.
  await media.make('plates/a.png', 'color=0x404040:s=216x384,drawbox=100:300:16:16:white:fill')
  const bundle = await fontsOnlyBundle(await testFolder())
  await writeFile(join(bundle, 'index.html'), '')
  const render = storybookRender({
    ffmpeg,
    fonts: { shipped: SHIPPED_FONTS },
    code: storybookVideoIn(bundle),
  })
  return { media, run: () => media.run(render, step) }
}

test("a covered plate hides its mark and takes no other plate's name, and the captions are told", async () => {
  // In fractions of the plate. At 216x384 the box reaches from about 93 to 123 across and 292 to
  // 323 down, which takes in the whole mark.
  const cover = [{ x: 0.43, y: 0.76, w: 0.14, h: 0.08 }]
  // The second plate already has the name a covered "a.png" would get first, so the covered one
  // has to become "a-covered-1.png".
  const { media, run } = await reelPost('sky', [
    { ...SHOT, cover },
    { ...SHOT, plate: 'a-covered.png' },
  ])
  await media.make('plates/a-covered.png', 'color=0xc0c0c0:s=384x216')
  // The "sky" style burns no subtitles, so this file must be gone after the run.
  await media.write('render/captions.ass', 'of an earlier run')
  await run()
  // In a frame of 1080x1920 the plate is shown five times as large, which puts the middle of the
  // mark at 540, 1540. The crop is centred there.
  const levelAt = async (second: number) =>
    (await media.grey('render/final.mp4', 'crop=20:20:530:1530,scale=1:1', second))[0]
  // The plate's own grey is 64, and a mark still showing would be near 255.
  expect(await levelAt(0)).toBeLessThan(80)
  // This moment falls in the second shot, whose grey is 192. A dark level would mean the covered
  // plate had replaced it.
  expect(await levelAt(0.4)).toBeGreaterThan(180)
  // The exact list also shows that no working file is left beside the results.
  expect(await readdir(media.path('render'))).toEqual([
    'captions.json',
    'cover.jpg',
    'cover.json',
    'final.mp4',
  ])
  expect(await media.json('render/captions.json')).toMatchObject({
    drawn: true,
    captions: [{ text: 'Light.', start: 0 }],
  })
})

test('a word cloud is burned in where its captions file says', async () => {
  const { media, run } = await reelPost('word_cloud', [{ ...SHOT, frames: 16 }])
  await run()
  const { style, captions } = await media.json('render/captions.json')
  const { x, y, w, h } = captions[0]
  // Cuts out the box that the captions file gives. Levels over 150 are far above the plate's 64,
  // and more than a fiftieth of the box must reach them.
  const inBox = await media.grey('render/final.mp4', `crop=${w}:${h}:${x}:${y}`, 0.45)
  expect([style, inBox.filter(level => level > 150).length > inBox.length / 50]).toEqual(['word_cloud', true])
  expect(await readFile(media.path('render/captions.ass'), 'utf8')).toContain('Dialogue: 0,')
})

test('a plate that is missing or no picture fails before anything is drawn', async () => {
  // No "b.png" exists yet, so the first run stops at the check of names. Once a text file has that
  // name, the second run gets past it and stops at the decoding.
  const { media, run } = await reelPost('sky', [SHOT, { ...SHOT, plate: 'b.png' }])
  await expect(run()).rejects.toThrow('Shot 2\'s plate "b.png" is not in the plates folder.')
  await media.write('plates/b.png', 'no picture')
  await expect(run()).rejects.toThrow("Shot 2's plate b.png could not be read as a picture.")
})

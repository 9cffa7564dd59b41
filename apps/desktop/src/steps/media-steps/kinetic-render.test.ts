import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { pulseBeats } from '@vellora/records/timings/beat-grid.ts'
import { expect, test } from 'vitest'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { writeJson } from '../../runner/step-io.ts'
import {
  colourDistance,
  coloursAt,
  drawingContext,
  fontsOnlyBundle,
  NEVER,
  testFolder,
} from '../drawing/fixtures/test-drawing.ts'
import { motionPromoVideoIn } from '../drawing/video-code-sources.ts'
import { makeOwnBeat } from '../music/own-beat.ts'
import { kineticRender } from './kinetic-render.ts'

const LINE = 'Good bread takes one whole night.'
const SHEET = {
  line: LINE,
  beats: LINE.split(' ').map(words => ({ words, move: 'slam' })),
  palette: 'mint',
  title: 'One night',
  caption: 'Good bread takes time.',
  hashtags: ['bread'],
}
const SMALL = {
  video: { width: 216, height: 384, fps: 10 },
  safe: { left: 28, right: 176, top: 68, bottom: 276 },
  type: { max: 64, min: 14 },
}

async function kineticPost({ sheet = SHEET, musicSeconds = 12 } = {}) {
  const folder = await testFolder()
  const { steps } = bundledExampleRecipes('kinetic', { name: 'Bread', goal: 'Bread.' })
  const step = steps.find(({ settings }) => settings.action === 'kinetic_render')
  if (!step) throw new Error('The Example has no render.')
  await writeJson(join(folder, 'beats/sheet.json'), sheet)
  await writeJson(join(folder, 'music/beats.json'), {
    bpm: 120,
    beats: pulseBeats(120, musicSeconds),
    source: 'pulse',
  })
  const music = join(folder, 'music/music.wav')
  await makeOwnBeat(findFfmpeg(), { bpm: 120, seconds: musicSeconds, output: music }, NEVER)
  const bundle = await fontsOnlyBundle(folder)
  await writeFile(join(bundle, 'index.html'), '')
  const { context, fills } = await drawingContext(folder, step.writes)
  const small = { ...step, settings: { ...step.settings, ...SMALL } }
  const run = () => kineticRender({ code: motionPromoVideoIn(bundle) })(small, context)
  return { run, music, fills, rendered: join(folder, step.id) }
}

test("the Reel gets a cover in the palette's own colours, and no work files stay", async () => {
  const { run, fills, rendered } = await kineticPost({
    sheet: { ...SHEET, beats: SHEET.beats.with(1, { words: 'bread', move: 'flip' }) },
  })
  await run()
  expect((await readdir(rendered)).sort()).toEqual(['cover.jpg', 'cover.json', 'final.mp4'])
  expect(JSON.parse(await readFile(join(rendered, 'cover.json'), 'utf8'))).toEqual({ seconds: 5.9 })
  const [background] = await coloursAt(join(rendered, 'cover.jpg'), 4, 110)
  expect(colourDistance(background, [0x2e, 0xe6, 0xa6])).toBeLessThan(6)
  expect(fills).toEqual(fills.toSorted((one, other) => one - other))
  expect(fills.at(-1)).toBeGreaterThan(0.9)
})

test('music that cannot be read fails the step, and leaves nothing', async () => {
  const { run, music, rendered } = await kineticPost()
  await writeFile(music, 'no sound')
  await expect(run()).rejects.toThrow(/^Putting the music under the picture failed/)
  expect(await readdir(rendered)).toEqual([])
})

test.each([
  [{ sheet: { ...SHEET, palette: 'teal' } }, /^The beat sheet \(beats\/sheet\.json\) cannot be used: /],
  [{ musicSeconds: 3 }, /^The Kinetic Reel cannot be drawn: The music's beats end/],
])('what cannot be drawn is refused (%#)', async (post, refusal) => {
  await expect((await kineticPost(post)).run()).rejects.toThrow(refusal)
})

import { readdir, readFile, stat, truncate } from 'node:fs/promises'
import { bundledClipRecipe } from '@vellora/examples/bundled-recipes.ts'
import { type Clip, type ClipBox, readClip } from '@vellora/records/footage/clip/clip.ts'
import { clipFraming } from '@vellora/records/footage/clip/clip-framing.ts'
import { CLIP_FILES } from '@vellora/records/footage/clip/clip-recipe.ts'
import { expect, onTestFinished, test } from 'vitest'
import { useFirstUse } from '../../../first-use/step-kits.ts'
import { clipJson } from '../../../handoff/fixtures/test-clips.ts'
import { argv } from '../../../programs/argv.ts'
import { usualColours } from '../../../programs/fill-frame.ts'
import { measureLoudness } from '../../../programs/loudness.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { useEngineStandIns } from '../../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, moving, RUN, SHIPPED_FONTS, tone } from '../../../runner/fixtures/test-media.ts'
import { usable } from '../../../runner/step-io.ts'
import { clipFramingStep } from './clip-framing-step.ts'
import { clipFilterGraph, clipVideoCeiling } from './clip-graph.ts'
import { clipTakeStep } from './clip-take-step.ts'

const ID = '2026-03-02_twitch_mira_a1'
const [take, , framing] = bundledClipRecipe({ name: 'Moments' }).steps
if (!take || !framing) throw new Error('The Clip Recipe has lost its steps.')

function clipWith(facecam: ClipBox | null): Clip {
  return usable(readClip(ID, clipJson(ID, { facecam })))
}

async function framed(facecam: ClipBox | null, ...sources: readonly string[]) {
  const media = await mediaFolder()
  await media.make(CLIP_FILES.clip, ...sources)
  await media.write(CLIP_FILES.words, [{ word: 'Look', start: 0.1, end: 0.5 }])
  if (framing) {
    await media.run(
      clipFramingStep({ ffmpeg, clip: clipWith(facecam), fonts: { shipped: SHIPPED_FONTS } }),
      framing,
    )
  }
  return media
}

test('a camera over the game is set on top and blurred below, and the sound is brought to its loudness', async () => {
  const facecam = { x: 260, y: 20, w: 100, h: 90 }
  const media = await framed(facecam, moving(1, '640x360'), tone(1, 'volume=0.2'))
  expect(await media.json(CLIP_FILES.framing)).toMatchObject({
    kind: 'stacked_given',
    cover: facecam,
    subtitles: 1,
  })
  const { lufs } = await measureLoudness(ffmpeg.ffmpeg, media.path(CLIP_FILES.video), RUN)
  expect(Math.abs(lufs - Number(framing.settings.loudness))).toBeLessThanOrEqual(0.5)
  expect((await readFile(media.path(CLIP_FILES.video))).includes('elst')).toBe(false)
  expect((await readdir(media.path('cp_framing'))).sort()).toEqual([
    'cover.jpg',
    'cover.json',
    'final.mp4',
    'framing.json',
  ])
})

test('a silent Clip without a camera is looked at, and fitted whole', async () => {
  useEngineStandIns()
  const media = await framed(null, 'color=blue:size=320x180:rate=20:duration=1')
  expect(await media.json(CLIP_FILES.framing)).toMatchObject({
    kind: 'fitted',
    looked: { frames: 8, saw: 0 },
  })
  expect(await media.probe(CLIP_FILES.video)).toEqual({
    video: expect.objectContaining({ width: 1080, height: 1920 }),
  })
})

test('a Clip is fitted whole on a computer for which there is no face finder', async () => {
  const { arch } = process
  const playArch = (value: string) => Object.defineProperty(process, 'arch', { value })
  onTestFinished(() => {
    playArch(arch)
    useFirstUse({})
  })
  playArch('other')
  useFirstUse({ root: (await mediaFolder()).path('') })
  const media = await framed(null, 'color=blue:size=320x180:rate=20:duration=1')
  expect(await media.json(CLIP_FILES.framing)).toMatchObject({ kind: 'fitted' })
})

test.each([
  [608, 1080, false],
  [640, 1080, true],
  [1920, 1080, true],
])('a Clip of %i by %i lies over a blurred copy of itself: %s', (width, height, isOverCopy) => {
  const graph = clipFilterGraph({ framing: { kind: 'fitted' }, picture: { width, height, fps: 30 } })
  expect(graph.includes('overlay')).toBe(isOverCopy)
})

test('an HDR Clip gets its usual colours, with a camera on top and without', () => {
  const picture = { width: 640, height: 360, fps: 30, isHlg: true } as const
  const stacked = clipFraming(picture, { x: 260, y: 20, w: 100, h: 90 })
  const colours = usualColours(picture)
  expect(stacked.kind).toBe('stacked_given')
  for (const framing of [stacked, { kind: 'fitted' }] as const)
    expect(clipFilterGraph({ framing, picture })).toContain(colours)
})

test('a Clip whose copy is missing, no video or half of one fails for good', async () => {
  const media = await mediaFolder()
  const run = () =>
    media.run(clipTakeStep({ ffmpeg, clip: clipWith(null), clipsFolder: media.path('clips') }), take)
  await expect(run()).rejects.toThrow("This Clip's video is not on this computer.")
  await media.write(`clips/${ID}/clip.mp4`, 'not a video')
  await expect(run()).rejects.toThrow('cannot be read as a video')
  const whole = await media.make('whole.mp4', moving(8))
  const half = media.path(`clips/${ID}/clip.mp4`)
  const args = argv`-y -v error -i ${whole} -c copy -movflags +faststart ${half}`
  await runToEnd('Writing', ffmpeg.ffmpeg, args, RUN)
  await truncate(half, Math.floor((await stat(half)).size / 2))
  await expect(run()).rejects.toThrow(/ends after 0:0[2-6] of its 0:08/)
})

test.each([
  [30, 100, 24_973_824],
  [600, 4, 1_000_000],
])('%i s within %i MB may take %i bits a second', (seconds, megabytes, bits) => {
  expect(clipVideoCeiling(seconds, megabytes, 192_000)).toBe(bits)
})

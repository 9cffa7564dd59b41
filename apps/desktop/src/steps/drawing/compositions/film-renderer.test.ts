import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { argv } from '../../../programs/argv.ts'
import type { SceneProps } from '../fixtures/test-compositions.ts'
import { colourDistance, coloursAt, runFfmpeg, SHIPPED_FONTS, testFolder } from '../fixtures/test-drawing.ts'
import { type RenderOrder, renderComposition } from './film-renderer.ts'

const SIZE = { width: 90, height: 160, fps: 30 }

async function render(folder: string, props: Partial<SceneProps>, order: Partial<RenderOrder> = {}) {
  const output = join(folder, 'video.mp4')
  await writeFile(join(folder, 'props.json'), JSON.stringify({ ...SIZE, frames: 12, ...props }))
  await renderComposition({
    compositionsModule: new URL('../fixtures/test-compositions.ts', import.meta.url).href,
    composition: 'Scene',
    propsFile: join(folder, 'props.json'),
    fontsFolder: join(SHIPPED_FONTS, 'post'),
    publicFolder: folder,
    ffmpeg: 'ffmpeg',
    output,
    crf: '1',
    concurrency: 4,
    ...order,
  })
  return output
}

test('each frame shows the footage frame it asks for: in order, slowed, after a jump and past the end', async () => {
  const folder = await testFolder()
  // Frame n is a grey of 6n.
  const counting = 'color=s=320x180:r=30,format=gbrp,geq=r=6*N:g=6*N:b=6*N'
  await runFfmpeg(argv`-f lavfi -i ${counting} -frames:v 40 -pix_fmt yuv420p -crf 1 ${join(folder, 'a.mp4')}`)
  const asked = [0, 1, 2, 2, 3, 3, 7, 25, 26, 10, 38, 39, 40, 41, 5, 70, 71]
  const footage = asked.map(frame => ({ file: 'a.mp4', frame }))

  const greys = await coloursAt(await render(folder, { frames: asked.length, footage }), 20, 20)

  expect(greys.map(([red = 0]) => Math.round(red / 6))).toEqual(asked.map(frame => Math.min(frame, 39)))
})

test.each([
  ['BT.709 that says so', 'bt709', '-colorspace bt709'],
  ['BT.709 that says nothing', 'bt709', '-an'],
  ['BT.601 that says so', 'bt601', '-colorspace smpte170m'],
])('footage in %s keeps its colours', async (_, matrix, tag) => {
  const folder = await testFolder()
  const source = `color=0xff4d2e:s=320x180,format=rgb24,scale=out_color_matrix=${matrix},format=yuv420p`
  await runFfmpeg(argv`-f lavfi -i ${source} -frames:v 3 ${tag.split(' ')} ${join(folder, 'a.mp4')}`)

  const video = await render(folder, { frames: 1, footage: [{ file: 'a.mp4', frame: 0 }] })

  expect(colourDistance((await coloursAt(video, 20, 20))[0], [0xff, 0x4d, 0x2e])).toBeLessThan(6)
})

test('one thread and four draw the same video', async () => {
  const folder = await testFolder()
  await runFfmpeg(argv`-f lavfi -i testsrc2=s=180x320 -frames:v 1 ${join(folder, 'picture.png')}`)
  const bytes = async (concurrency: number) =>
    readFile(await render(folder, { picture: 'picture.png' }, { concurrency }))
  expect((await bytes(1)).equals(await bytes(4))).toBe(true)
})

test.each<[string, Partial<SceneProps>, Partial<RenderOrder>, RegExp]>([
  ['a frame that cannot be painted', { failsAt: 6 }, {}, /The scene broke/],
  ['a missing picture', { picture: 'gone.png' }, {}, /gone\.png/],
  [
    'missing footage',
    { footage: [{ file: 'gone.mp4', frame: 0 }] },
    {},
    /Decoding gone\.mp4 ended with code/,
  ],
  ['a missing font', {}, { fontsFolder: import.meta.dirname }, /Archivo Narrow 700 is not in the video code/],
  ['a missing FFmpeg', {}, { ffmpeg: '/no/ffmpeg' }, /The encoder could not be started/],
  ['an output that cannot be written', {}, { output: '/no/video.mp4' }, /The encoder ended with code/],
  ['an unknown composition', {}, { composition: 'toString' }, /no composition called "toString"/],
])('%s fails the render', async (_, props, order, words) => {
  await expect(render(await testFolder(), props, order)).rejects.toThrow(words)
})

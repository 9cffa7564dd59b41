import { expect, test } from 'vitest'
import { ffmpeg, mediaFolder, signal, tone } from '../runner/fixtures/test-media.ts'
import { measureTryReel } from './try-rhythm.ts'

const measure = measureTryReel(() => ffmpeg)

test("a try's cuts are counted, and a file that is no video has no rhythm", async () => {
  const post = await mediaFolder()
  const flashing =
    "color=size=64x64:rate=10:duration=3,format=yuv420p,geq=lum='30+mod(floor(T),2)*180':cb=128:cr=128"
  expect(await measure(await post.make('reel.mp4', flashing, tone(3)), signal)).toMatchObject({
    seconds: 3,
    cuts: { count: 2 },
  })
  await post.write('text.mp4', 'Not a video')
  expect(await measure(post.path('text.mp4'), signal)).toBeUndefined()
})

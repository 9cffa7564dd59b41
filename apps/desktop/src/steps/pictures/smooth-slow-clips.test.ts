/*
 * Checks, with real FFmpeg and a generated clip, where a scene change lands in a shot slowed to
 * half speed.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { argv } from '../../programs/argv.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { coloursAt, NEVER, runFfmpeg, testFolder } from '../drawing/fixtures/test-drawing.ts'
import { smoothSlowClips } from './smooth-slow-clips.ts'

test('a slow shot that ends with a scene of its footage shows nothing of the next', async () => {
  const folder = await testFolder()
  const file = join(folder, 'footage.mp4')
  // Pictures 0 to 13 show the test pattern, and from 14 on all is white.
  const scenes = "testsrc2=s=96x64:r=30:d=1,drawbox=t=fill:color=white:enable='gte(n,14)'"
  await runFfmpeg(argv`-f lavfi -i ${scenes} -pix_fmt yuv420p ${file}`)
  // 2 / 30 rounds up, past the frame that starts then.
  const [copy = ''] = await smoothSlowClips(
    findFfmpeg(),
    [{ file, from: 2 / 30, seconds: 14 / 30, rate: 0.5 }],
    { folder, fps: 30, name: () => 'slow.mp4', signal: NEVER, atOnce: 1 },
  )
  const isWhite = (colour: readonly number[]) => Math.min(...colour) > 240
  const frames = await coloursAt(join(folder, copy), 30, 30)
  // The shot starts at picture 2, so 12 pictures come before the white, and half speed makes them
  // 24: places 0 to 23.
  expect(frames.findIndex(isWhite)).toBe(24)
})

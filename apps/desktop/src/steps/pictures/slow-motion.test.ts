/*
 * Runs slow motion from end to end with real FFmpeg, while shell scripts stand in for the graphics
 * card tools. `slowDown` puts the scripts in a fresh folder, makes a small clip, doubles it, and
 * returns what the tests compare: the way taken, the picture count, what is left beside the
 * output, and the kept answer of the card check. `putTools` points module-wide settings at that
 * folder, so it must run before anything that looks for a tool.
 */
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../../testing/system-gaps.ts'
import { argv } from '../../programs/argv.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { installerTool, useInstallerToolsFolder } from '../../programs/installer-tools.ts'
import { useVulkanAnswerFile, vulkanWorks } from '../../programs/vulkan-check.ts'
import { NEVER, runFfmpeg, testFolder } from '../drawing/fixtures/test-drawing.ts'
import { slowMotion2x } from './slow-motion.ts'
import { countVideoFrames } from './video-frames.ts'

const ffmpeg = findFfmpeg()

/** Both tools take "-i IN -o OUT" first. */
const COPIES = 'cp "$2" "$4"'
/**
 * Writes each picture twice under a running number: the first becomes 00000001.png and
 * 00000002.png, the second 00000003.png and 00000004.png.
 */
const DOUBLES =
  'n=0; for f in "$2"/*; do for _ in 1 2; do n=$((n+1)); cp "$f" "$4/$(printf %08d $n).png"; done; done'
/**
 * Fails as a program does, with words on stderr and a code other than 0.
 */
const NO_CARD = 'echo invalid gpu device >&2; exit 255'

async function slowDown(tools: Readonly<Record<string, string>>, frames = 6) {
  // FFmpeg reads a "%" in a path of numbered pictures as a pattern.
  const folder = join(await testFolder(), '100%d')
  await putTools(folder, tools)
  const [input, output] = [join(folder, 'clip.mp4'), join(folder, 'made/slow.mp4')]
  await runFfmpeg(
    argv`-f lavfi -i testsrc2=s=96x64:r=30000/1001 -frames:v ${frames} -pix_fmt yuv420p ${input}`,
  )
  const { way } = await slowMotion2x({ input, output, ffmpeg, signal: NEVER })
  return {
    way,
    frames: await countVideoFrames(ffmpeg.ffprobe, output, { signal: NEVER, timeoutMs: 60_000 }),
    left: await readdir(dirname(output)),
    kept: await keptAnswer(folder),
  }
}

async function putTools(folder: string, tools: Readonly<Record<string, string>>) {
  await mkdir(folder, { recursive: true })
  for (const [id, script] of Object.entries(tools)) {
    const tool = installerTool(id)
    // Every file listed for the tool gets the script, so it does not matter which of them is
    // started.
    for (const { path } of tool.files) {
      const file = join(folder, 'tools', tool.folder, path)
      await mkdir(dirname(file), { recursive: true })
      await writeFile(file, `#!/bin/sh\n${script}\n`, { mode: 0o755 })
    }
  }
  useInstallerToolsFolder(join(folder, 'tools'))
  useVulkanAnswerFile(join(folder, 'vulkan.json'))
}

/**
 * Without a file there is no kept answer, which `undefined` tells apart from a kept `false`.
 */
function keptAnswer(folder: string): Promise<boolean | undefined> {
  return readFile(join(folder, 'vulkan.json'), 'utf8').then(
    text => JSON.parse(text).vulkan,
    () => undefined,
  )
}

// In the last row the check passes and RIFE itself fails: FFmpeg takes over, yet the kept answer
// stays true. Finding only slow.mp4 shows that the working folder is gone in each case.
test.skipIf(NO_SHELL_SCRIPTS).each<[string, Readonly<Record<string, string>>, string, boolean]>([
  ['a card that works', { realesrgan: COPIES, rife: DOUBLES }, 'rife', true],
  ['a card that fails the check', { realesrgan: NO_CARD, rife: DOUBLES }, 'ffmpeg', false],
  ['a card that refuses after the check', { realesrgan: COPIES, rife: NO_CARD }, 'ffmpeg', false],
])('with %s a clip gets twice its pictures', async (_, tools, way, kept) => {
  expect(await slowDown(tools)).toEqual({ way, kept, frames: 12, left: ['slow.mp4'] })
})

test('without the tools FFmpeg does it, if the clip is long enough', async () => {
  // With no tools, no answer about the card is written at all.
  expect(await slowDown({})).toEqual({ way: 'ffmpeg', kept: undefined, frames: 12, left: ['slow.mp4'] })
  await expect(slowDown({}, 1)).rejects.toThrow(/^The clip is too short to slow down/)
})

// One copy for each picture gives 6 where 12 are due. This error reaches the caller instead of
// leading to FFmpeg.
test.skipIf(NO_SHELL_SCRIPTS)('too few pictures from the card fail it', async () => {
  await expect(slowDown({ realesrgan: COPIES, rife: 'cp "$2"/* "$4"' })).rejects.toThrow(
    /without making all the pictures/,
  )
})

test.skipIf(NO_SHELL_SCRIPTS)(
  'a check of the graphics card that took too long once is made again by the next making process',
  async () => {
    const folder = await testFolder()
    await putTools(folder, { realesrgan: 'exec sleep 600' })
    // The script sleeps far beyond the limit of 1, so the answer is false but is not kept.
    expect(await vulkanWorks(NEVER, 1)).toBe(false)
    expect(await keptAnswer(folder)).toBeUndefined()
    await putTools(folder, { realesrgan: COPIES })
    expect(await vulkanWorks(NEVER)).toBe(true)
  },
)

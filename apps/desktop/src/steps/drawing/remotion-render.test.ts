import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { englishText } from '@vellora/records/core/sentence.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { expect, onTestFinished, test } from 'vitest'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { renderSystemOf, storybookRenderPaths } from '../../programs/storybook-render-paths.ts'
import { NEVER, testFolder } from './fixtures/test-drawing.ts'
import { readRemotionProgress, remotionFailure } from './remotion-output.ts'
import { type RemotionJob, renderWithRemotion } from './remotion-render.ts'
import { drawingWith, renderFolder, useInstallerRenderFolder } from './video-code.ts'
import { motionPromoVideoFromEnvironment } from './video-code-sources.ts'

/** Renders with a script in the renderer's place, and returns the flags of each try. */
async function tries(script: string, job: Partial<RemotionJob> = {}) {
  const folder = await testFolder()
  const remotionCli = join(folder, 'renderer.cjs')
  await writeFile(
    remotionCli,
    `require('fs').appendFileSync('tries', process.argv.slice(6).join(' ') + '\\n');${script}`,
  )
  const error = await renderWithRemotion({
    code: { folder, entry: folder, remotionCli },
    ...{ composition: 'Kinetic', output: 'out.mp4', props: 'props.json', ffmpeg: 'ffmpeg', concurrency: 2 },
    ...{ timeoutMs: 30_000, signal: NEVER, ...job },
  }).catch((thrown: Error) => thrown)
  return { error, flags: (await readFile(join(folder, 'tries'), 'utf8')).trim().split('\n') }
}

test('a render that fails on the graphics card is tried once more without it', async () => {
  const plain =
    '--props=props.json --codec=h264 --crf=18 --max-rate=7000k --buffer-size=7000k --concurrency=2 --log=error'
  expect(
    await tries(`process.exit(+process.argv.includes('--gl=angle'))`, { maxBitsPerSecond: 7_000_999 }),
  ).toEqual({
    error: undefined,
    flags: [`${plain} --gl=angle`, plain],
  })
})

test('a stopped render is not tried again', async () => {
  const stop = new AbortController()
  const progress = { frames: 10, report: ({ fill }: StepProgress) => void (fill && stop.abort()) }
  const script = `console.log('Rendered 1/10'); setInterval(() => {}, 1000)`
  const { error, flags } = await tries(script, { signal: stop.signal, progress })
  expect([error?.message, flags.length]).toEqual(['Making was stopped.', 1])
})

test('progress is read across pieces and colours, and never passes its total', () => {
  const reports: StepProgress[] = []
  const listener = readRemotionProgress(progress => reports.push(progress))
  for (const piece of [
    '\x1b[32mRendered 5',
    '/10\x1b[0m\rRendered 0/0\nRendered 12/10\n',
    'Encoded\nEncoded 10/10\n',
  ])
    listener(piece)
  expect(reports).toEqual([
    { count: { unit: 'frames', done: 5, total: 10 }, fill: 0.45 },
    { count: { unit: 'frames', done: 10, total: 10 }, fill: 0.9 },
    { note: 'Putting the frames into a video', fill: 1 },
  ])
})

test.each([
  ['Broken\n    at paint (a.ts:1)\n', null, /^Broken$/],
  ['x'.repeat(500), null, /^x{500}$/],
  ['x'.repeat(501), null, /^x{300} \(the middle of .+\) x{200}$/],
  ['', 'SIGKILL', /^Something stopped a program/],
  ['The encoder ended with signal SIGKILL:', null, /SIGKILL: Something stopped a program/],
])('a failure is told shortly (%#)', (output, signal, words) => {
  expect(englishText(remotionFailure(output, signal))).toMatch(words)
})

test("the installer's render folder is used once it is whole, and never written to", async () => {
  const folder = await testFolder()
  const system = renderSystemOf('win32', 'x64')
  const paths = storybookRenderPaths(folder, system)
  useInstallerRenderFolder(folder, undefined, system)
  onTestFinished(() => useInstallerRenderFolder(undefined))
  const drawer = () => drawingWith('lyric-motion', {}, motionPromoVideoFromEnvironment)
  const put = async (file = '') => {
    await mkdir(dirname(file), { recursive: true })
    await writeFile(file, '')
  }

  for (const [file, refusal] of [
    [
      join(paths.bundle('lyric-motion'), 'index.html'),
      /^The prebuilt video code .+ the Lyric motion video\. Installing/,
    ],
    [paths.remotionCli, /its command line is missing/],
    [paths.browser, /^The browser Vellora draws videos in/],
  ] as const) {
    expect(drawer).toThrow(refusal)
    await put(file)
  }
  await put(paths.ffmpeg)
  expect(findFfmpeg().ffmpeg).not.toBe(paths.ffmpeg)
  await put(paths.ffprobe)
  expect(findFfmpeg().ffmpeg).toBe(paths.ffmpeg)

  const { publicFolder, job } = await renderFolder(drawer().code, join(folder, 'work'))
  expect([publicFolder, job.publicDir]).toEqual([join(job.code.entry, 'public'), undefined])
  expect(await readdir(paths.bundle('lyric-motion'))).toEqual(['index.html'])
})

test.each([
  ['', /^Vellora does not have the promo's video code/],
  [import.meta.dirname, /^The promo's video code on this computer is not complete .+ here yet\.$/],
])('a run from source refuses the video code folder "%s"', (folder, refusal) => {
  expect(() => motionPromoVideoFromEnvironment({ VELLORA_MOTION_PROMO_VIDEO: folder })).toThrow(refusal)
})

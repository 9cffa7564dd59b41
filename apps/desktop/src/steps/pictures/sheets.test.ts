import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../../testing/system-gaps.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { makeSheet, sheetTile, takeFrame, takeFrames } from './cover-frames.ts'
import { readCoverMoment, writeCoverMoment } from './cover-moment.ts'
import { createLabels, LABEL_WHITE } from './labels.ts'
import { makeContactSheet } from './plates-sheet.ts'

const { ffmpeg, ffprobe } = findFfmpeg()
const { signal } = new AbortController()
const options = { signal, timeoutMs: 20_000 }

test('plates of any shape stand on one sheet, with their numbers on black', async () => {
  const folder = await newFolder()
  const plate = join(folder, 'plate.png')
  const output = join(folder, 'sheet.jpg')
  await draw('color=c=red:s=64x64', plate)
  await makeContactSheet({ plates: Array(5).fill(plate), output, ffmpeg, signal })
  expect((await probeMedia(ffprobe, output, options)).video).toMatchObject({ width: 1440, height: 1280 })
  expect(await colourAt(output, 190, 300)).toBe('red')
  expect(await colourAt(output, 30, 640 + 20)).toBe('black')
  expect(await colourAt(output, 540, 940)).toBe('white')
  expect((await readdir(folder)).toSorted()).toEqual(['plate.png', 'sheet.jpg'])
})

test('a plate that cannot be read is named', async () => {
  const folder = await newFolder()
  const [plate, output] = [join(folder, 'a.png'), join(folder, 'sheet.jpg')]
  const sheet = { plates: [plate], output, ffmpeg, signal }
  await expect(makeContactSheet(sheet)).rejects.toThrow("Shot 1's plate a.png is not in the plates folder.")
  await writeFile(plate, 'hello')
  await expect(makeContactSheet(sheet)).rejects.toThrow(
    "Shot 1's plate a.png could not be read as a picture.",
  )
})

test('frames are taken and numbered, whatever their folder is called', async () => {
  const folder = join(await newFolder(), '50% off')
  await mkdir(join(folder, 'frames'), { recursive: true })
  const video = join(folder, 'video.mp4')
  await draw('color=c=red:s=108x192:duration=1', video, [])
  await takeFrame(ffmpeg, video, 0.5, join(folder, 'frames', '1.jpg'), signal)
  const tile = sheetTile(1080, 1920)
  expect(tile).toEqual({ width: 240, height: 426 })
  const sheet = await makeSheet(ffmpeg, folder, 1, tile, signal)
  expect(await colourAt(sheet, 3, 3)).toBe('black')
  expect(await colourAt(sheet, 120, 200)).toBe('red')
})

test.skipIf(NO_SHELL_SCRIPTS).each([
  ['HD', { width: 1080, height: 1920 }, 4],
  ['4K', { width: 2160, height: 3840 }, 8],
])('of a video in %s, eight frames take few starts or little memory', async (_, size, starts) => {
  const folder = await newFolder()
  const [program, log] = [join(folder, 'ffmpeg'), join(folder, 'starts')]
  const writesAll = 'for each; do case $each in *.jpg) echo picture >"$each";; esac; done'
  await writeFile(program, `#!/bin/sh\necho >>'${log}'\n${writesAll}\n`, { mode: 0o755 })
  const frames = Array.from({ length: 8 }, (_, at) => ({ seconds: at, file: join(folder, `${at}.jpg`) }))
  await takeFrames(program, 'video.mp4', frames, signal, size)
  expect(await readFile(log, 'utf8')).toHaveLength(starts)
})

test('a cover keeps the moment that it shows', async () => {
  const cover = join(await newFolder(), 'cover.jpg')
  expect(await readCoverMoment(cover)).toBeUndefined()
  await writeCoverMoment(cover, 3.14189)
  expect(await readCoverMoment(cover)).toBe(3142)
  await writeFile(cover.replace('.jpg', '.json'), '{"seconds":-1}')
  expect(await readCoverMoment(cover)).toBeUndefined()
})

test('a label is painted from its first corner on, and what falls outside is left out', () => {
  const labels = createLabels(2, 1)
  labels.rectangle(1, -1, 5, 5, LABEL_WHITE)
  const head = 'P7\nWIDTH 2\nHEIGHT 1\nDEPTH 4\nMAXVAL 255\nTUPLTYPE RGB_ALPHA\nENDHDR\n'
  expect(labels.toPam()).toEqual(
    Buffer.concat([Buffer.from(head), Buffer.from([0, 0, 0, 0, 255, 255, 255, 255])]),
  )
})

async function newFolder(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-sheets-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  return folder
}

async function draw(picture: string, file: string, most = ['-frames:v', '1']): Promise<void> {
  await runToEnd('Drawing', ffmpeg, ['-f', 'lavfi', '-i', picture, ...most, file], options)
}

/** The plain colour that a pixel is nearest to. */
async function colourAt(picture: string, x: number, y: number): Promise<string> {
  const pixel = ['-vf', `format=rgb24,crop=1:1:${x}:${y}:exact=1`, '-f', 'rawvideo', '-']
  const { stdout } = await runToEnd('Looking', ffmpeg, ['-v', 'error', '-i', picture, ...pixel], options)
  const [red = 0, green = 0, blue = 0] = stdout
  if (red < 128) return 'black'
  return green > 128 && blue > 128 ? 'white' : 'red'
}

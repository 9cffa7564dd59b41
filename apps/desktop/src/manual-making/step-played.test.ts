import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { stepPlayedFileOf } from './step-played.ts'

test.each([
  ['voice/voice.mp3', 'voice/voice.mp3'],
  ['music', 'music/beat.wav'],
  ['clip/clip.json', 'clip/final.mp4'],
  ['script/script.json', undefined],
])('of a step that writes %s, the Maker can play %s', async (output, played) => {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-played-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  for (const name of [
    'voice/voice.mp3',
    'music/beat.wav',
    'clip/final.mp4',
    'clip/clip.json',
    'script/script.json',
  ]) {
    await mkdir(dirname(join(folder, name)), { recursive: true })
    await writeFile(join(folder, name), '.')
  }
  expect(await stepPlayedFileOf(join(folder, output))).toBe(played && join(folder, played))
})

import { readdir } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import type { ManualPlayed } from '@vellora/records/making/manual/manual-making-state.ts'
import { playedTypeOf } from '@vellora/records/window/made-media.ts'
import { manualStepPlayedAddress } from '@vellora/records/window/manual-media.ts'
import { fileIfThere, versionOf } from './step-pictures.ts'

/** What the Maker can play of a step's output before saying OK to it. */
export async function stepPlayedOf(output: string, stepId: string): Promise<ManualPlayed | undefined> {
  const file = await stepPlayedFileOf(output)
  const version = file && (await versionOf(file))
  if (!version) return undefined
  const kind = playedTypeOf(file)?.startsWith('audio/') ? 'sound' : 'video'
  return { kind, src: manualStepPlayedAddress(stepId, version) }
}

/** The output itself, the first sound or video of its folder, or the video that a data file tells of. */
export async function stepPlayedFileOf(output: string): Promise<string | undefined> {
  if (playedTypeOf(output)) return fileIfThere(output)
  if (extname(output) === '.json') return fileIfThere(join(dirname(output), 'final.mp4'))
  const names = await readdir(output).catch(() => [])
  const first = names.sort().find(playedTypeOf)
  return first && fileIfThere(join(output, first))
}

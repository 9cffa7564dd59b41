import { readdir } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import type { ManualPlayable } from '@vellora/records/making/manual/manual-making-state.ts'
import { playableTypeOf } from '@vellora/records/window/made-media.ts'
import { manualStepPlayableAddress } from '@vellora/records/window/manual-media.ts'
import { fileIfThere, versionOf } from './step-pictures.ts'

/** What the Maker can play of a step's output before saying OK to it. */
export async function stepPlayedOf(output: string, stepId: string): Promise<ManualPlayable | undefined> {
  const file = await stepPlayedFileOf(output)
  const version = file && (await versionOf(file))
  if (!version) return undefined
  const kind = playableTypeOf(file)?.startsWith('audio/') ? 'sound' : 'video'
  return { kind, src: manualStepPlayableAddress(stepId, version) }
}

/** The output itself, the first sound or video of its folder, or the video that a data file tells of. */
export async function stepPlayedFileOf(output: string): Promise<string | undefined> {
  if (playableTypeOf(output)) return fileIfThere(output)
  if (extname(output) === '.json') return fileIfThere(join(dirname(output), 'final.mp4'))
  const names = await readdir(output).catch(() => [])
  const first = names.sort().find(playableTypeOf)
  return first && fileIfThere(join(output, first))
}

import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { pythonProgram } from '../private-python.ts'
import { OFFLINE_MODELS, pythonEnv } from './addon-python.ts'
import { writeScript } from './addon-scripts.ts'

/** A program of an Add-on, ready to run. `env` is its whole environment. */
export type AddonCommand = {
  readonly program: string
  readonly args: readonly string[]
  readonly cwd: string
  readonly env: Readonly<Record<string, string>>
}

/** The Add-ons root, and the Add-on's own folder. */
export type AddonPlace = {
  readonly root: string
  readonly folder: string
  readonly environment?: NodeJS.ProcessEnv | undefined
}

/**
 * The program through which Vellora runs Chatterbox: `--check` proves that it loads, `--join` puts a voice together
 * from listening tracks, and anything else speaks a script. A changed text makes every Computer check the Add-on again.
 */
export const CHATTERBOX_VOICE_PY = readFileSync(join(import.meta.dirname, 'chatterbox_voice.py'), 'utf8')

export function chatterboxCheckCommand(place: AddonPlace): Promise<AddonCommand> {
  return chatterboxCommand(place, ['--check'])
}

/** Writes Chatterbox's wrapper, and returns the command that runs it with `args`. */
export async function chatterboxCommand(
  { root, folder, environment }: AddonPlace,
  args: readonly string[],
): Promise<AddonCommand> {
  const script = await writeScript(folder, 'chatterbox_voice.py', CHATTERBOX_VOICE_PY)
  const env = pythonEnv(folder, OFFLINE_MODELS, environment)
  return { program: pythonProgram(root), args: ['-I', script, ...args], cwd: folder, env }
}

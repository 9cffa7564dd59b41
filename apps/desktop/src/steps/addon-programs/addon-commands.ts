/*
 * Puts together the program, arguments, working folder and environment for the Chatterbox voice,
 * Lyric timing and Blender, and leaves running them to the caller. The Lyric timing and Blender
 * builders first write their Python script into the Add-on's folder and then name it in the
 * arguments, so the script is there before the command is handed back. Flags that may be missing
 * go through `optional`, which tells a missing value from a zero.
 */
import { readFileSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { delimiter, join } from 'node:path'
import { ADDON_LAYOUT } from '@vellora/records/addons/addon-layout.ts'
import { pythonProgram } from '../../addons/private-python.ts'
import { OFFLINE_MODELS, pythonEnv } from '../../addons/run/addon-python.ts'
import { writeScript } from '../../addons/run/addon-scripts.ts'
import { type AddonCommand, type AddonPlace, chatterboxCommand } from '../../addons/run/chatterbox-check.ts'
import { isFileOnDisk } from '../../files/is-file.ts'
import { fileIn } from '../../first-use/kit-records.ts'
import { programEnvironment } from '../../first-use/program-environment.ts'
import { argv } from '../../programs/argv.ts'

export type ChatterboxSpeech = {
  readonly textFile: string
  readonly out: string
  readonly language?: string
  /** A voice to copy. */
  readonly sample?: string
  /**
   * Zero is a real setting and is passed on; only a missing value leaves the flag out.
   */
  readonly exaggeration?: number
  /** Writes the pieces apart, for the transcriber, in place of the finished voice. */
  readonly listening?: boolean
  /** The numbers of the pieces to say. */
  readonly only?: readonly number[]
  readonly seed?: number
}

/**
 * All but `ffmpegFolder` become arguments; that one changes the search path of the environment
 * instead.
 */
export type LyricTimingFiles = {
  readonly song: string
  readonly textFile: string
  readonly out: string
  readonly heard?: string
  readonly work: string
  readonly language?: string | undefined
  readonly ffmpegFolder?: string
}

/** Run by Blender's own Python. Any change to its text has every model drawn again. */
export const BLENDER_RENDER_MODEL_PY = readFileSync(
  join(import.meta.dirname, 'blender_render_model.py'),
  'utf8',
)

/** Run by the private Python. Times are in seconds, levels in dB. */
const LYRIC_TIMING_PY = readFileSync(join(import.meta.dirname, 'lyric_timing.py'), 'utf8')

/**
 * Without a language the voice speaks `he`. The piece numbers travel as one argument, so `[3, 7]`
 * becomes `--only 3,7`.
 */
export function chatterboxVoiceCommand(job: AddonPlace & ChatterboxSpeech): Promise<AddonCommand> {
  const weights = fileIn(job.folder, ADDON_LAYOUT.chatterbox.weights)
  return chatterboxCommand(job, [
    ...argv`--weights ${weights} --text-file ${job.textFile} --out ${job.out} --language ${job.language ?? 'he'}`,
    ...optional('--sample', job.sample),
    ...optional('--exaggeration', job.exaggeration),
    ...(job.listening ? ['--listening'] : []),
    ...optional('--only', job.only?.join(',')),
    ...optional('--seed', job.seed),
  ])
}

export function chatterboxJoinCommand(
  job: AddonPlace & { readonly plan: string; readonly out: string },
): Promise<AddonCommand> {
  return chatterboxCommand(job, argv`--join ${job.plan} --out ${job.out}`)
}

/**
 * Python's `-I` makes it ignore `PYTHONPATH` and the user's own packages, so what is installed on
 * the computer cannot get in among the Add-on's libraries. The language falls back to `en` here,
 * unlike the voice's.
 */
export async function lyricTimingCommand(job: AddonPlace & LyricTimingFiles): Promise<AddonCommand> {
  const script = await writeScript(job.folder, 'lyric_timing.py', LYRIC_TIMING_PY)
  const args = argv`-I ${script} --song ${job.song} --text-file ${job.textFile} --out ${job.out}
    ${optional('--heard', job.heard)} --work ${job.work} --language ${job.language ?? 'en'}`
  const settings = { ...OFFLINE_MODELS, ...ffmpegFirst(job.ffmpegFolder, job.environment) }
  return {
    program: pythonProgram(job.root),
    args,
    cwd: job.folder,
    env: pythonEnv(job.folder, settings, job.environment),
  }
}

/** The program of the newest Blender in the 3D Add-on's folder. */
export async function findBlender(folder: string): Promise<string | undefined> {
  const versions = fileIn(folder, ADDON_LAYOUT.blender.folder)
  // A folder that is missing or can't be read counts as empty, which ends in `undefined` and not
  // in an error.
  const entries = await readdir(versions, { withFileTypes: true }).catch(() => [])
  const names = entries.filter(entry => entry.isDirectory()).map(({ name }) => name)
  // Newest first, comparing runs of digits as numbers: 4.10.0 comes before 4.2.3 because 10 is
  // more than 2.
  for (const name of names.sort((a, b) => b.localeCompare(a, 'en', { numeric: true }))) {
    const program = join(versions, name, 'blender.exe')
    // A version folder without the program is passed over, so an empty 5.0.0 does not hide a
    // working 4.10.0.
    if (await isFileOnDisk(program)) return program
  }
  return undefined
}

/** Returns `undefined` when the Add-on holds no Blender. */
export async function blenderRenderCommand(
  job: Omit<AddonPlace, 'root'> & { readonly model: string; readonly out: string; readonly size: number },
): Promise<AddonCommand | undefined> {
  const { folder } = job
  const program = await findBlender(folder)
  // Comes before the script is written, so nothing is left in a folder that has no Blender.
  if (program === undefined) return undefined
  const script = await writeScript(folder, 'blender_render_model.py', BLENDER_RENDER_MODEL_PY)
  // Blender handles its arguments in order, so `--python-exit-code` has to stand before
  // `--python`. Without it, an exception in the script would still let Blender end with code 0 and
  // pass for a success. Blender reads nothing after `--`; the model, the output and the size there
  // are for the script.
  return {
    program,
    args: argv`--background --offline-mode --factory-startup --python-exit-code 1 --python ${script}
      -- ${job.model} ${job.out} ${job.size}`,
    cwd: folder,
    // Keeps its settings away from any Blender of the Member's.
    env: programEnvironment(job.environment, { BLENDER_USER_RESOURCES: join(folder, 'blender-user') }),
  }
}

/**
 * Compares with `undefined` and not by truth, so a seed of 0 gives `['--seed', '0']`.
 */
function optional(flag: string, value: string | number | undefined): readonly string[] {
  return value === undefined ? [] : [flag, String(value)]
}

/** The Lyric timing libraries look for FFmpeg on the search path. */
function ffmpegFirst(folder: string | undefined, environment = process.env): Record<string, string> {
  if (folder === undefined) return {}
  // Windows usually spells it `Path`, and a plain copy of the environment tells upper from lower
  // case, so the name is compared in capitals.
  const path = Object.entries(environment).find(([name]) => name.toUpperCase() === 'PATH')?.[1]
  // Leaves out a missing or empty path, since a trailing delimiter would add an empty entry, which
  // many systems take for the current folder.
  return { PATH: [folder, path].filter(Boolean).join(delimiter) }
}

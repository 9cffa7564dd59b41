import { createReadStream } from 'node:fs'
import { basename, join } from 'node:path'
import { text } from 'node:stream/consumers'
import {
  HYPERFRAMES_PRESET_PACKS,
  LAUNCH_FILM_PRESET_PACKS,
  type Preset,
  type PresetPack,
} from '@vellora/examples/preset-packs.ts'
import { presetNamedIn, presetsGuide } from '@vellora/examples/presets-guide.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFileOnDisk } from '../../files/is-file.ts'

export type StepPresets = {
  /** Goes after the prompt. */
  readonly guide: string
  /** The AI must be allowed to read these. */
  readonly folders: readonly string[]
  /** The film style that the brief names. */
  readonly style: Preset | undefined
}

type PresetsWanted = {
  readonly launchFilm?: boolean
  readonly packs?: readonly PresetPack[]
  readonly brief?: string | undefined
}

const BRIEF_FILE = /^brief\.(?:json|md|txt)$/i
const BRIEF_BYTES = 64 * 1024

/** The motion presets that a step which writes a HyperFrames page is shown. */
export async function stepPresets(
  root: string | undefined,
  {
    launchFilm = false,
    packs = launchFilm ? LAUNCH_FILM_PRESET_PACKS : HYPERFRAMES_PRESET_PACKS,
    brief,
  }: PresetsWanted = {},
): Promise<StepPresets> {
  if (!root) {
    throw new PermanentStepFailure(
      'This step writes a HyperFrames page, and Vellora was not told where its motion presets are on this computer. Installing Vellora again puts them back.',
    )
  }
  const placeOf = (pack: PresetPack, path = '') => join(root, pack.id, path)
  for (const pack of packs) {
    if (await isFileOnDisk(placeOf(pack, pack.index))) continue
    throw new PermanentStepFailure(
      sentence(
        `Vellora's motion presets, "{name}", are missing from this computer. Installing Vellora again puts them back.`,
        { name: pack.name },
      ),
    )
  }
  const styles = packs.filter(pack => pack.chooseOne).flatMap(pack => pack.presets)
  const style = brief === undefined ? undefined : presetNamedIn(brief, styles)
  return {
    guide: presetsGuide(packs, placeOf, style, { launchFilm }),
    folders: packs.map(pack => placeOf(pack)),
    style,
  }
}

/** The start of every brief among a step's reads. One that can't be read is skipped. */
export async function readBrief(inputs: readonly string[]): Promise<string | undefined> {
  const texts = await Promise.all(
    inputs
      .filter(file => BRIEF_FILE.test(basename(file)))
      .map(file => text(createReadStream(file, { end: BRIEF_BYTES - 1 })).catch(() => undefined)),
  )
  const read = texts.filter(brief => brief !== undefined)
  return read.length > 0 ? read.join('\n') : undefined
}

import {
  fieldsOf,
  isNumber,
  isPositive,
  isRecord,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../../core/read-fields.ts'
import { readStepInputs, type StepInputs } from '../../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import { contrastRatio, TEXT_CONTRAST } from '../../text-style/contrast.ts'
import type { SafeArea, VideoSize } from '../../text-style/safe-area.ts'
import { isTextColour } from '../../text-style/text-look.ts'
import { KINETIC_TEMPO } from '../../timings/beat-grid.ts'

export const KINETIC_RENDER_ACTION = 'kinetic_render'
export const KINETIC_MUSIC_ACTION = 'kinetic_music'

const RENDER_INPUTS = ['sheet', 'beats', 'music'] as const
const RENDER_SETTINGS = [
  'inputs',
  'video',
  'safe',
  'type',
  'min_word_seconds',
  'end_seconds',
  'loudness',
  'max_true_peak',
  'palettes',
]
const MUSIC_SETTINGS = ['inputs', 'seconds', 'bpm']
const BED_SECONDS = { min: 10, max: 180 } as const

const COLOURS = ['background', 'ink', 'shade'] as const
/** The colours of a picture; the ink is the letters'. */
export type KineticColours = Readonly<Record<(typeof COLOURS)[number], string>>
const SIDES = ['base', 'alt'] as const
/** A flip swaps the two sides. */
export type KineticPalette = Readonly<Record<(typeof SIDES)[number], KineticColours>>

export type KineticRender = VideoSize & {
  readonly inputs: StepInputs<(typeof RENDER_INPUTS)[number]>
  readonly safe: SafeArea
  /** The largest and the smallest letters, in pixels. */
  readonly type: { readonly max: number; readonly min: number }
  /** The least time from one landing to the next. */
  readonly minWordSeconds: number
  /** How long the Reel runs on after its last beat. */
  readonly endSeconds: number
  readonly loudness: number
  readonly maxTruePeak: number
  readonly palettes: Readonly<Record<string, KineticPalette>>
}

export type KineticMusic = {
  /** The path of the beat sheet. */
  readonly sheet: string
  readonly seconds: number
  /** The tempo of Vellora's own beat. */
  readonly bpm: number
}

export function parseKineticRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<KineticRender> {
  const settings = fieldsOf(written)
  return readFields(addProblem => {
    if (settings.action !== KINETIC_RENDER_ACTION) {
      addProblem(
        `needs settings.action "kinetic_render" to draw the Kinetic Reel (it has ${jsonText(settings.action)}).`,
      )
    }
    for (const name of otherSettings(settings, ['action', ...RENDER_SETTINGS])) {
      addProblem(
        `has the setting "${name}", which the Kinetic render does not have (only ${RENDER_SETTINGS.join(', ')}).`,
      )
    }
    const inputs = isRecord(settings.inputs)
      ? unwrap(readStepInputs(settings.inputs, reads, RENDER_INPUTS), addProblem)
      : addProblem(`needs inputs in its settings: which of its reads is the ${RENDER_INPUTS.join(', ')}.`)
    const video = fieldsOf(settings.video)
    const pixels = (name: keyof VideoSize) => {
      const value = video[name]
      return isWholePositive(value) ? value : addProblem(`needs video.${name} as a whole number above 0.`)
    }
    const above0 = (name: 'min_word_seconds' | 'end_seconds') => {
      const value = settings[name]
      return isPositive(value) ? value : addProblem(`needs ${name} as a number of seconds above 0.`)
    }
    const { loudness, max_true_peak: maxTruePeak } = settings
    return {
      inputs,
      width: pixels('width'),
      height: pixels('height'),
      fps: pixels('fps'),
      safe: readSafe(settings.safe, addProblem),
      type: readType(settings.type, addProblem),
      minWordSeconds: above0('min_word_seconds'),
      endSeconds: above0('end_seconds'),
      loudness: isNumber(loudness) ? loudness : addProblem('needs loudness as a number of LUFS.'),
      maxTruePeak: isNumber(maxTruePeak) ? maxTruePeak : addProblem('needs max_true_peak as a number of dB.'),
      palettes: unwrap(parseKineticPalettes(settings.palettes), addProblem),
    }
  })
}

export function parseKineticMusic({ settings: written, reads = [] }: WrittenStep): ReadResult<KineticMusic> {
  const settings = fieldsOf(written)
  const { action, seconds, bpm } = settings
  const { sheet } = fieldsOf(settings.inputs)
  return readFields(addProblem => {
    if (action !== KINETIC_MUSIC_ACTION) {
      addProblem(
        `needs settings.action "kinetic_music" to make the music and find its beat (it has ${jsonText(action)}).`,
      )
    }
    for (const name of otherSettings(settings, ['action', ...MUSIC_SETTINGS])) {
      addProblem(
        `has the setting "${name}", which the Kinetic music step does not have (only ${MUSIC_SETTINGS.join(', ')}).`,
      )
    }
    if (typeof sheet === 'string' && !reads.includes(sheet)) {
      addProblem(`has sheet ${jsonText(sheet)} in its inputs, but does not read it.`)
    }
    return {
      sheet: typeof sheet === 'string' ? sheet : addProblem('needs inputs.sheet, the beat sheet it reads.'),
      seconds: isWithin(BED_SECONDS, seconds)
        ? seconds
        : addProblem('needs seconds, how long a bed it makes, from 10 to 180.'),
      bpm: isWithin(KINETIC_TEMPO, bpm)
        ? bpm
        : addProblem("needs bpm, the tempo of Vellora's own beat, from 80 to 160."),
    }
  })
}

/** Reads palettes by name. On each side, the letters have to stand out from their background. */
export function parseKineticPalettes(value: unknown): ReadResult<KineticRender['palettes']> {
  const entries = Object.entries(fieldsOf(value))
  if (entries.length === 0) return unreadable('needs palettes: at least one name with its two sides.')
  const problems: string[] = []
  const palettes = entries.flatMap(([name, palette]) => {
    const [base, alt] = SIDES.map(side => readSide(fieldsOf(palette)[side], name, side, problems))
    return base && alt ? [[name, { base, alt }] as const] : []
  })
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: Object.fromEntries(palettes) }
}

function readSide(
  value: unknown,
  name: string,
  side: string,
  problems: string[],
): KineticColours | undefined {
  const { background, ink, shade } = fieldsOf(value)
  if (!isTextColour(background) || !isTextColour(ink) || !isTextColour(shade)) {
    const bad = COLOURS.filter(colour => !isTextColour(fieldsOf(value)[colour]))
    problems.push(
      `has palette "${name}" whose ${side} side has ${bad.join(', ')} missing or not a colour like #16131d.`,
    )
    return undefined
  }
  const contrast = contrastRatio(ink, background)
  if (contrast < TEXT_CONTRAST) {
    problems.push(
      `has palette "${name}" whose ${side} letters have a contrast of ${contrast.toFixed(1)}:1, under the ${TEXT_CONTRAST}:1 they must have.`,
    )
  }
  return { background, ink, shade }
}

function readSafe(value: unknown, addProblem: AddProblem): SafeArea | undefined {
  const area = fieldsOf(value)
  const edge = (name: keyof SafeArea) => {
    const pixels = area[name]
    return isNumber(pixels) ? pixels : addProblem(`needs safe.${name} as a number.`)
  }
  const [left, right, top, bottom] = [edge('left'), edge('right'), edge('top'), edge('bottom')]
  if (left === undefined || right === undefined || top === undefined || bottom === undefined) return undefined
  return right > left && bottom > top
    ? { left, right, top, bottom }
    : addProblem('has a safe area with no room in it.')
}

function readType(value: unknown, addProblem: AddProblem): KineticRender['type'] | undefined {
  const { max, min } = fieldsOf(value)
  return isWholePositive(max) && isWholePositive(min) && min <= max
    ? { max, min }
    : addProblem(
        'needs type.max and type.min as whole numbers above 0, the smaller no bigger than the larger.',
      )
}

function isWithin(
  { min, max }: { readonly min: number; readonly max: number },
  value: unknown,
): value is number {
  return isNumber(value) && value >= min && value <= max
}

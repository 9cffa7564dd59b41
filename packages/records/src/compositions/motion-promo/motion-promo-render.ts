/*
 * Reads the untyped settings of a promo render step into a typed value, or into a list of what is
 * wrong with them. `parseMotionPromoRender` hands one `addProblem` callback to a reader for each
 * part, and a failed reader reports and yields undefined so that the others still run. Messages
 * appear in the order of the checks, and are phrased without a subject ("needs …", "has …").
 * `parsePalettes` gathers its own problems and can be called by itself; the render parser unwraps
 * its result into the shared list.
 */
import {
  fieldsOf,
  isNumber,
  isOneOf,
  isRecord,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../../core/read-fields.ts'
import { readStepInputs, type StepInputs } from '../../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import { ACCENT_CONTRAST, contrastRatio, TEXT_CONTRAST } from '../../text-style/contrast.ts'
import { readEdges, type SafeArea, type VideoSize } from '../../text-style/safe-area.ts'
import { isTextColour } from '../../text-style/text-look.ts'
import { WORDS_PLACES, type WordsPlace } from '../pictures/picture-settings.ts'

export const MOTION_PROMO_RENDER_ACTION = 'motion_promo_render'
export const MOTION_PROMO_CHECKS_ACTION = 'motion_promo_checks'

/**
 * Gives both the required keys of the palette type and the names listed when some are missing, so
 * a colour added here also needs reading in `readPalette`.
 */
const COLOURS = ['background', 'ink', 'accent', 'onAccent'] as const
/** The colours of a promo; the ink stands on the background, and `onAccent` on the accent. */
export type PromoPalette = Readonly<Record<(typeof COLOURS)[number], string>> & {
  /** Of the shapes without letters, when the accent is not theirs: a colour too faint to be read is still seen. */
  readonly shapes?: string
}

const NEEDED_INPUTS = ['brief', 'timings', 'plan', 'voice'] as const
const OPTIONAL_INPUTS = ['music'] as const
/**
 * Needed names come first; the messages list the inputs in this order.
 */
const INPUTS = [...NEEDED_INPUTS, ...OPTIONAL_INPUTS]
/**
 * The names as written in the settings, hence `max_true_peak`. `action` is left out and added
 * where unknown names are looked for, so messages list just what configures the render.
 */
const SETTINGS = ['inputs', 'video', 'safe', 'loudness', 'max_true_peak', 'palettes', 'place']

type PromoInputs = StepInputs<(typeof NEEDED_INPUTS)[number], (typeof OPTIONAL_INPUTS)[number]>

/**
 * The settings once checked: `safe` lies within the frame, and the palettes have passed their
 * contrast limits.
 */
export type MotionPromoRender = VideoSize & {
  readonly inputs: PromoInputs
  readonly safe: SafeArea
  readonly loudness: number
  readonly maxTruePeak: number
  readonly palettes: Readonly<Record<string, PromoPalette>>
  /** Where the captions stand: under the scenes, unless it is the top. */
  readonly place?: WordsPlace
}

/**
 * Letters on their ground need the stricter limit, 4.5:1, while the accent against the background
 * needs 3:1. `shapes` has no entry, since it colours nothing that has to be read.
 */
const CONTRASTS = [
  { colour: 'ink', ground: 'background', least: TEXT_CONTRAST },
  { colour: 'onAccent', ground: 'accent', least: TEXT_CONTRAST },
  { colour: 'accent', ground: 'background', least: ACCENT_CONTRAST },
] as const

export function parseMotionPromoRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<MotionPromoRender> {
  const settings = fieldsOf(written)
  const { action, loudness, max_true_peak: maxTruePeak, place } = settings
  return readFields(addProblem => {
    // A wrong action is noted without stopping, so the remaining settings are still checked in the
    // same run.
    if (action !== MOTION_PROMO_RENDER_ACTION) {
      addProblem(
        `needs settings.action "motion_promo_render" to draw the promo (it has ${jsonText(action)}).`,
      )
    }
    for (const name of otherSettings(settings, ['action', ...SETTINGS])) {
      addProblem(
        `has the setting "${name}", which the promo render does not have (only ${SETTINGS.join(', ')}).`,
      )
    }
    const inputs = readInputs(settings.inputs, reads, addProblem)
    const video = readVideo(settings.video, addProblem)
    // Leaving `place` out is fine; a value that is present but unknown is a problem.
    if (place !== undefined && !isOneOf(WORDS_PLACES, place)) {
      addProblem(`has the place ${jsonText(place)}, which is not one of ${WORDS_PLACES.join(', ')}.`)
    }
    // Fields may be undefined at this point, but each such gap has been reported through
    // `addProblem`, and a reported problem makes the whole result a failure.
    return {
      inputs,
      width: video?.width,
      height: video?.height,
      fps: video?.fps,
      safe: readSafe(settings.safe, fieldsOf(settings.video), addProblem),
      loudness: isNumber(loudness)
        ? loudness
        : addProblem('needs loudness in its settings, the loudness in LUFS the sound is brought to.'),
      maxTruePeak: isNumber(maxTruePeak)
        ? maxTruePeak
        : addProblem('needs max_true_peak in its settings, the true peak in dB the sound must stay under.'),
      palettes: unwrap(parsePalettes(settings.palettes), addProblem),
      ...(isOneOf(WORDS_PLACES, place) && { place }),
    }
  })
}

/** Reads palettes by name; their letters and shapes have to stand out. */
export function parsePalettes(value: unknown): ReadResult<MotionPromoRender['palettes']> {
  const entries = Object.entries(fieldsOf(value))
  // An empty object and a missing setting get the same message, as neither offers a palette to
  // choose.
  if (entries.length === 0) return unreadable('needs palettes: at least one name with its colours.')
  const problems: string[] = []
  const palettes = entries.flatMap(([name, colours]) => {
    // The callback puts the palette's name in front, so `readPalette` can word its problems
    // without knowing it. It returns undefined because readers pass that on as their own result.
    const palette = readPalette(colours, problem => {
      problems.push(`has palette "${name}" ${problem}`)
      return undefined
    })
    return palette ? [[name, palette] as const] : []
  })
  // The problem list decides, not the number of palettes read: one with too little contrast is
  // still returned by `readPalette`. One bad palette therefore refuses the whole set.
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: Object.fromEntries(palettes) }
}

function readInputs(
  value: unknown,
  reads: readonly string[],
  addProblem: AddProblem,
): PromoInputs | undefined {
  if (!isRecord(value)) {
    return addProblem(`needs inputs in its settings: which of its reads is the ${INPUTS.join(', ')}.`)
  }
  // Checks that needed inputs are there and that the paths are among the step's reads. Unknown
  // names are looked for afterwards, so their messages come second.
  const inputs = unwrap(readStepInputs(value, reads, NEEDED_INPUTS, OPTIONAL_INPUTS), addProblem)
  for (const name of otherSettings(value, INPUTS)) {
    addProblem(`has the input "${name}", which the promo render does not have (only ${INPUTS.join(', ')}).`)
  }
  return inputs
}

function readVideo(value: unknown, addProblem: AddProblem): VideoSize | undefined {
  const { width, height, fps } = fieldsOf(value)
  // All three count together: a width of 1080.5 yields the one message and no size at all, even if
  // height and fps are right.
  return isWholePositive(width) && isWholePositive(height) && isWholePositive(fps)
    ? { width, height, fps }
    : addProblem('needs video in its settings: width, height and fps, each a whole number above 0.')
}

function readSafe(
  value: unknown,
  { width, height }: Readonly<Record<string, unknown>>,
  addProblem: AddProblem,
): SafeArea | undefined {
  const safe = readEdges(value)
  if (!safe) return addProblem('needs safe in its settings: left, right, top and bottom numbers.')
  const { left, right, top, bottom } = safe
  // Equal edges are refused as well, since an area without width or height has no room for words.
  if (left < 0 || top < 0 || left >= right || top >= bottom) {
    return addProblem('has safe with its left after its right or its top below its bottom.')
  }
  // Each side is compared only when its video size is valid, which keeps a broken video from
  // causing a misleading message here. Checking right and bottom is enough, because left and top
  // are already known to be smaller.
  const isOutside = (isWholePositive(width) && right > width) || (isWholePositive(height) && bottom > height)
  return isOutside ? addProblem('has safe outside the frame.') : safe
}

function readPalette(value: unknown, addProblem: AddProblem): PromoPalette | undefined {
  if (!isRecord(value)) return addProblem('that is not an object of colours.')
  const { background, ink, accent, onAccent, shapes } = value
  if (!isTextColour(background) || !isTextColour(ink) || !isTextColour(accent) || !isTextColour(onAccent)) {
    // Goes over the keys again to name each bad colour in one message, rather than stopping at the
    // first.
    const bad = COLOURS.filter(colour => !isTextColour(value[colour]))
    return addProblem(`with ${bad.join(', ')} missing or not a colour like #16131d.`)
  }
  // Copies the known colours alone, so other keys in the written palette are dropped. `shapes`
  // joins them when it is a valid colour.
  const palette = { background, ink, accent, onAccent, ...(isTextColour(shapes) && { shapes }) }
  // Runs after the colours are known to be valid, as a ratio needs two real colours. The loop does
  // not stop at a faint pair, so one palette can get several messages.
  for (const { colour, ground, least } of CONTRASTS) {
    const contrast = contrastRatio(palette[colour], palette[ground])
    if (contrast < least) {
      addProblem(
        `whose ${colour} has a contrast of ${contrast.toFixed(1)}:1 on its ${ground}, under the ${least}:1 it must have.`,
      )
    }
  }
  return palette
}

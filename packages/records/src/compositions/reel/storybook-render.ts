/*
 * Turns the loosely typed settings of a storybook render step into StorybookRenderSettings, or
 * into a list of what is wrong with them. One addProblem callback is handed to every reader; a
 * reader that meets a bad value reports it and yields undefined, so reading goes on and one pass
 * gathers the problems of all blocks. Inputs come first, then the director's numbers, the cover,
 * the word cloud, the measured limits and the safe area, and that order is the order of the
 * problems.
 */
import {
  fieldsOf,
  isNotNegative,
  isNumber,
  isOneOf,
  isPositive,
  isRecord,
  isWholePositive,
  jsonText,
  type ReadResult,
  valueRead,
} from '../../core/parsed.ts'
import { type AddProblem, isComplete, readFields, unwrap } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { inputProblem, readStepInputs, type StepInputs } from '../../recipes/step-inputs.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import { readSafeArea, type SafeArea } from '../../text-style/safe-area.ts'
import { parseWordCloudRules, type WordCloudRules } from '../word-cloud/word-cloud-rules.ts'

export const STORYBOOK_RENDER_ACTION = 'storybook_render'

/** Sentences in the sky of each painting, or the narration's words as a cloud. */
export const CAPTION_STYLES = ['sky', 'word_cloud'] as const
/**
 * Taken from the list, so a style added there widens this type, the check and the wording of the
 * problem together.
 */
export type CaptionStyle = (typeof CAPTION_STYLES)[number]

export type StorybookRenderSettings = {
  readonly captionStyle: CaptionStyle
  /**
   * Music and script may be left out; the needed names follow NEEDED_INPUTS.
   */
  readonly inputs: StepInputs<(typeof NEEDED_INPUTS)[number], 'music' | 'script'>
  readonly width: number
  readonly height: number
  readonly fps: number
  /**
   * Edges in pixels, not sizes: with left 140 and right 880, the word cloud zone is 740 wide.
   */
  readonly safe: SafeArea
  /** In pixels. */
  readonly caption: { readonly size: number; readonly line: number; readonly tracking: number }
  /** The least heights of figures: the hero's as a share of the frame, the others' as shares of the hero. */
  readonly heights: { readonly hero: number; readonly other: number; readonly child: number }
  readonly fit: FigureRules
  /** The shares of edges in the word area at which the veil behind the word cloud begins and is full. */
  readonly veil: { readonly from: number; readonly full: number }
  /**
   * In pixels; set only when the step's cover is a record with a FEATHER above 0.
   */
  readonly coverFeather?: number
  readonly wordCloud?: WordCloudRules
  /**
   * In LUFS, with the true peak below in dB; both may be negative.
   */
  readonly loudness: number
  readonly maxTruePeak: number
  readonly maxMegabytes: number
}

/** How figures are fitted to the paintings that they stand in. */
export type FigureRules = {
  /** The pose in which each sitting pose sits on the ground. */
  readonly groundSit: Readonly<Record<string, string>>
  /** The angle at which each turn shows a figure. */
  readonly turns: Readonly<Record<string, number>>
  /** The shortest walk into the picture, and the smallest figure at its end, as shares of the frame. */
  readonly awayMin: number
  readonly figMin: number
}

/**
 * Gives the order of the checks and of the names in the problem about missing inputs. The script
 * is kept out of it, so that sentence does not ask for one.
 */
const INPUTS = ['layout', 'timings', 'voice', 'music', 'plates'] as const
const NEEDED_INPUTS = ['layout', 'timings', 'voice', 'plates'] as const

export function parseStorybookRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<StorybookRenderSettings> {
  const settings = fieldsOf(written)
  // The default stands in for undefined alone; a null is checked like any other value and
  // reported.
  const { captionStyle = 'sky' } = settings
  return readFields(addProblem => {
    const style = isOneOf(CAPTION_STYLES, captionStyle)
      ? captionStyle
      : addProblem(
          `has captionStyle ${jsonText(captionStyle)}, which is not one of ${CAPTION_STYLES.join(', ')}.`,
        )
    const inputs = readInputs(settings.inputs, reads, addProblem)
    // Both missing blocks are reported before either is read, so these problems come ahead of
    // those about single numbers.
    if (!isRecord(settings.director)) {
      addProblem("needs director in its settings: the Example's director/settings.json.")
    }
    if (!isRecord(settings.measured)) {
      addProblem("needs measured in its settings: the Example's publisher/measured-checks.json.")
    }
    const director = isRecord(settings.director) ? readDirector(settings.director, addProblem) : undefined
    // A cover that is absent or not a record is passed over without a problem.
    const coverFeather = isRecord(settings.cover)
      ? numberReader(settings.cover, 'director/cover.json', addProblem)(
          'FEATHER',
          isPositive,
          'a number of pixels above 0',
        )
      : undefined
    // Absent rules are fine, but anything else, even null, is parsed, and its problems join the
    // same list.
    const wordCloud =
      settings.wordCloud === undefined
        ? undefined
        : unwrap(parseWordCloudRules(settings.wordCloud), addProblem)
    const measured = isRecord(settings.measured) ? readMeasured(settings.measured, addProblem) : undefined
    const safe = isRecord(settings.director) ? readSafe(settings.director.SAFE, addProblem) : undefined
    // Any field may still be undefined here if its reader reported a problem; the optional two are
    // left out rather than set to undefined.
    return {
      captionStyle: style,
      inputs,
      width: director?.width,
      height: director?.height,
      fps: measured?.fps,
      safe,
      caption: director?.caption,
      heights: director?.heights,
      fit: director?.fit,
      veil: director?.veil,
      ...(coverFeather !== undefined && { coverFeather }),
      ...(wordCloud && { wordCloud }),
      loudness: measured?.loudness,
      maxTruePeak: measured?.maxTruePeak,
      maxMegabytes: measured?.maxMegabytes,
    }
  })
}

function readInputs(
  value: unknown,
  reads: readonly string[],
  addProblem: AddProblem,
): StorybookRenderSettings['inputs'] | undefined {
  if (!isRecord(value)) {
    return addProblem(`needs inputs in its settings: which of its reads is the ${INPUTS.join(', ')}.`)
  }
  for (const name of [...INPUTS, 'script']) {
    // An optional input that is left out is skipped, while a needed one goes on to be reported.
    if (value[name] === undefined && !isOneOf(NEEDED_INPUTS, name)) continue
    // A script that is present but not a string gets its own sentence; a string is checked against
    // the reads like the other inputs.
    const problem =
      name === 'script' && typeof value.script !== 'string'
        ? 'needs the script among its inputs, when it has one, as one of the paths it reads.'
        : inputProblem(name, value[name], reads)
    if (problem) addProblem(problem)
  }
  // The loop has already worded the problems, so this second read only supplies the typed value.
  return valueRead(readStepInputs(value, reads, NEEDED_INPUTS, ['music', 'script']))
}

/**
 * Reads each number before putting groups together, so one bad number does not hide the next. A
 * group with a gap becomes undefined as a whole, and no half-filled caption, heights, fit or veil
 * gets out.
 */
function readDirector(director: Readonly<Record<string, unknown>>, addProblem: AddProblem) {
  const number = numberReader(director, 'director', addProblem)
  const width = number('W', isWholePositive, 'a whole number of pixels above 0')
  const height = number('H', isWholePositive, 'a whole number of pixels above 0')
  const caption = {
    size: number('CAP_SIZE', isPositive, 'a size in pixels above 0'),
    line: number('CAP_LINE', isPositive, 'a line height in pixels above 0'),
    tracking: number('CAP_TRACK', isNotNegative, 'a number of pixels, 0 or more'),
  }
  const heights = {
    hero: number('HERO_MIN', isPositive, 'a share of the frame above 0'),
    other: number('OTHER_MIN', isPositive, "a share of the hero's height above 0"),
    child: number('CHILD_MIN', isPositive, "a share of the hero's height above 0"),
  }
  const awayMin = number('AWAY_MIN', isPositive, 'a share of the frame above 0')
  const figMin = number('FIG_MIN', isPositive, 'a share of the frame above 0')
  const from = number('VEIL_FROM', isVeilStart, 'a share of the word area, from 0 to under 1')
  // If VEIL_FROM was itself refused, 0 stands in for it, so a sound VEIL_FULL is not blamed too.
  // Equal values fail: 0.5 after 0.5 leaves no span between start and full.
  const full = number(
    'VEIL_FULL',
    (value): value is number => isPositive(value) && value > (from ?? 0) && value <= 1,
    'a share of the word area above VEIL_FROM, up to 1',
  )
  // An empty record passes, as only a missing map or an entry of the wrong type is a problem.
  const groundSit =
    readMap(director.GROUND_SIT, value => typeof value === 'string') ??
    addProblem('has GROUND_SIT missing or not a pose for each pose in director.')
  const turns =
    readMap(director.TURNS, isNumber) ??
    addProblem('has TURNS missing or not a number of degrees for each turn in director.')
  return {
    width,
    height,
    caption: isComplete(caption) ? caption : undefined,
    heights: isComplete(heights) ? heights : undefined,
    fit:
      groundSit && turns && awayMin !== undefined && figMin !== undefined
        ? { groundSit, turns, awayMin, figMin }
        : undefined,
    veil: from !== undefined && full !== undefined ? { from, full } : undefined,
  }
}

function readMeasured(measured: Readonly<Record<string, unknown>>, addProblem: AddProblem) {
  const number = numberReader(measured, 'measured', addProblem)
  return {
    fps: number('FPS', isWholePositive, 'a whole number of frames a second above 0'),
    loudness: number('LOUDNESS', isNumber, 'a loudness in LUFS'),
    maxTruePeak: number('MAX_TRUE_PEAK', isNumber, 'a true peak in dB'),
    maxMegabytes: number('MAX_MB', isPositive, 'a number of megabytes above 0'),
  }
}

/**
 * readSafeArea collects into an array, so its problems are passed on one by one to the shared
 * callback.
 */
function readSafe(value: unknown, addProblem: AddProblem): SafeArea | undefined {
  const problems: string[] = []
  const safe = readSafeArea(value, 'director', problems)
  for (const problem of problems) addProblem(problem)
  return safe
}

/** Reads single numbers out of what the problems call `file`. */
function numberReader(values: Readonly<Record<string, unknown>>, file: string, addProblem: AddProblem) {
  // A missing key needs no check of its own: undefined fails `fits` and is worded as missing. W
  // 1080.5 gives "has W 1080.5 in director, which must be a whole number of pixels above 0."
  return (key: string, fits: (value: unknown) => value is number, what: string): number | undefined => {
    const value = values[key]
    return fits(value)
      ? value
      : addProblem(
          t('has {key} {given} in {file}, which must be {what}.', {
            key,
            given: jsonText(value),
            file,
            what: t(what),
          }),
        )
  }
}

/** A copy of a record all of whose values fit. */
function readMap<Value>(
  value: unknown,
  fits: (entry: unknown) => entry is Value,
): Readonly<Record<string, Value>> | undefined {
  if (!isRecord(value)) return undefined
  const entries = Object.entries(value).flatMap(([name, entry]) =>
    fits(entry) ? [[name, entry] as const] : [],
  )
  // Entries that do not fit were dropped above, so a lower count means at least one was bad, and
  // the whole map is refused rather than thinned out.
  return entries.length === Object.keys(value).length ? Object.fromEntries(entries) : undefined
}

/**
 * Stays under 1 so that VEIL_FULL, which ends at 1, has room above it.
 */
function isVeilStart(value: unknown): value is number {
  return isNotNegative(value) && value < 1
}

/*
 * Checks the written settings of the step that draws a lyric motion video and turns them into
 * typed settings or a list of problems. One `addProblem` callback passes through the readers of
 * the inputs, the whole numbers and the look; a field that fails is reported there and read as
 * `undefined`, so reading goes on and later faults are reported too. A separate entry point picks
 * a reader by a step's kind and action, and keeps just the problems it finds.
 */
import {
  fieldsOf,
  isNotNegative,
  isNumber,
  isRecord,
  isText,
  isWholePositive,
  jsonText,
  type ReadResult,
} from '../../core/parsed.ts'
import { type AddProblem, isComplete, readFields } from '../../core/read-fields.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import { parseClipRules } from './lyric-parts.ts'
import { LYRIC_ZONES, type LyricZone } from './lyric-plan.ts'
import { LYRIC_SOURCES_ACTION, parseLyricSourcesStep } from './lyric-sources.ts'
import { ALIGN_LYRICS_ACTION, parseAlignLyricsStep } from './lyric-timings.ts'
import type { TypeSizes } from './lyric-type.ts'
import { OWN_LINE_KIND } from './own-line.ts'

export const LYRIC_RENDER_ACTION = 'lyric_motion_render'
/** Marks the AI step that picks a part of the song. */
export const LINE_PLAN_KIND = 'line_plan'
/** What the render drew with, beside its video. */
export const LYRIC_PROPS_FILE = 'props.json'

/**
 * `loudness` is in LUFS and below 0, and `maxTruePeak` is in dB and may be 0 itself. The keys of
 * `inputs` come from the `INPUTS` list, so the type follows that list.
 */
export type LyricRenderSettings = {
  readonly inputs: Readonly<Record<(typeof INPUTS)[number], string>>
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly loudness: number
  readonly maxTruePeak: number
  readonly look: TypeSizes & {
    /** The centre of each zone, as a share of the picture's height. */
    readonly zones: Readonly<Record<LyricZone, number>>
    /** The pixels kept clear at each side. */
    readonly safeX: number
  }
}

/**
 * A name added here changes the type of `inputs`, the checks in `readInputs` and the inputs it
 * accepts, but the object that `readInputs` returns is written out by hand and has to be extended
 * as well.
 */
const INPUTS = ['plan', 'song', 'footage'] as const
/**
 * `action` is not in this list because the list is also printed as the settings to choose from;
 * the check for unknown settings adds it back.
 */
const SETTINGS = ['inputs', 'width', 'height', 'fps', 'loudness', 'maxTruePeak', 'look']
const LOOK_SETTINGS = ['size', 'minSize', 'lineHeight', 'maxLines', 'zones', 'safeX']
/**
 * A multiple of the type size. The problem text in `readLook` spells out 0.8 and 2, so a new bound
 * has to be changed there too.
 */
const LINE_HEIGHT = { min: 0.8, max: 2 } as const

/** The readers of the built-in steps that make a lyric motion Post. */
const BUILT_IN_STEPS = new Map<unknown, (step: WrittenStep) => ReadResult<unknown>>([
  [LYRIC_SOURCES_ACTION, parseLyricSourcesStep],
  [ALIGN_LYRICS_ACTION, parseAlignLyricsStep],
  [LYRIC_RENDER_ACTION, parseLyricRender],
])

export function parseLyricRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<LyricRenderSettings> {
  const settings = fieldsOf(written)
  const { action, loudness, maxTruePeak } = settings
  return readFields(addProblem => {
    if (action !== LYRIC_RENDER_ACTION) {
      addProblem(`needs settings.action "lyric_motion_render" (it has ${jsonText(action)}).`)
    }
    // The fields are read in the order written here, which is also the order in which their
    // problems are added.
    const read = {
      inputs: readInputs(fieldsOf(settings.inputs), reads, addProblem),
      width: readWhole(settings, 'width', 'settings', addProblem),
      height: readWhole(settings, 'height', 'settings', addProblem),
      fps: readWhole(settings, 'fps', 'settings', addProblem),
      loudness:
        isNumber(loudness) && loudness < 0
          ? loudness
          : addProblem(
              `needs settings.loudness, in LUFS below 0, such as -14 (it has ${jsonText(loudness)}).`,
            ),
      maxTruePeak:
        isNumber(maxTruePeak) && maxTruePeak <= 0
          ? maxTruePeak
          : addProblem(
              `needs settings.maxTruePeak, in dB at or below 0, such as -1 (it has ${jsonText(maxTruePeak)}).`,
            ),
    }
    // A misspelt name gives two problems: the right setting is absent and the wrong one is
    // unknown.
    for (const name of otherSettings(settings, ['action', ...SETTINGS])) {
      addProblem(
        `has the setting "${name}", which the lyric render does not take (only ${SETTINGS.join(', ')}).`,
      )
    }
    // The look comes after the other fields because its side margins are checked against the width
    // just read. A look that is no record gives this one problem instead of one for each of its
    // fields.
    const look = isRecord(settings.look)
      ? readLook(settings.look, read.width, addProblem)
      : addProblem('needs settings.look, how the type is set.')
    return { ...read, look }
  })
}

/** What is wrong with a step of a lyric motion Post; nothing with any other step. */
export function lyricMotionStepProblems(step: WrittenStep & { readonly kind?: unknown }): readonly string[] {
  const { lyricMotion, clip, action } = fieldsOf(step.settings)
  // An AI step without `lyricMotion` is not part of a lyric motion Post: it falls through, finds
  // no reader below and gives no problems.
  if (step.kind === 'ai' && lyricMotion !== undefined) {
    return lyricMotion === LINE_PLAN_KIND || lyricMotion === OWN_LINE_KIND
      ? problemsIn(parseClipRules(clip))
      : [`has lyricMotion ${jsonText(lyricMotion)}, which is not "line_plan" or "own_line".`]
  }
  // An action that is not in the map gives `undefined`, so other built-in steps pass without
  // problems.
  const read = step.kind === 'built_in' ? BUILT_IN_STEPS.get(action) : undefined
  return read ? problemsIn(read(step)) : []
}

function problemsIn(result: ReadResult<unknown>): readonly string[] {
  return result.ok ? [] : result.problems
}

function readInputs(
  inputs: Readonly<Record<string, unknown>>,
  reads: readonly string[],
  addProblem: AddProblem,
): LyricRenderSettings['inputs'] | undefined {
  const { plan, song, footage } = inputs
  // This loop reports inputs that are no text, and the next one reports paths the step does not
  // list among its reads. A name can fail just one of the two, since the second loop skips
  // whatever is not text.
  for (const name of INPUTS) {
    if (!isText(inputs[name])) addProblem(`needs settings.inputs.${name}, the path of the ${name} it reads.`)
  }
  for (const name of INPUTS) {
    const path = inputs[name]
    if (isText(path) && !reads.includes(path)) {
      addProblem(
        `has inputs.${name} "${path}", which it does not read (it reads ${reads.join(', ') || 'nothing'}).`,
      )
    }
  }
  for (const name of otherSettings(inputs, INPUTS)) {
    addProblem(`has the input "${name}", which the render does not take.`)
  }
  // A path outside `reads` is still returned here; the problem added above is what speaks against
  // it.
  return isText(plan) && isText(song) && isText(footage) ? { plan, song, footage } : undefined
}

/**
 * `where` just names the place in the message, so the same check serves both the settings and the
 * look. A fraction such as 29.97 is refused, not rounded.
 */
function readWhole(
  values: Readonly<Record<string, unknown>>,
  name: string,
  where: string,
  addProblem: AddProblem,
): number | undefined {
  const value = values[name]
  return isWholePositive(value)
    ? value
    : addProblem(`needs ${where}.${name}, a whole number above 0 (it has ${jsonText(value)}).`)
}

function readLook(
  look: Readonly<Record<string, unknown>>,
  width: number | undefined,
  addProblem: AddProblem,
): LyricRenderSettings['look'] | undefined {
  const { lineHeight, safeX } = look
  const sizes = {
    size: readWhole(look, 'size', 'look', addProblem),
    minSize: readWhole(look, 'minSize', 'look', addProblem),
    maxLines: readWhole(look, 'maxLines', 'look', addProblem),
  }
  // The sizes are compared once both are valid, so a bad size is not reported a second time. Equal
  // sizes are allowed.
  if (sizes.size !== undefined && sizes.minSize !== undefined && sizes.minSize > sizes.size) {
    addProblem(`has look.minSize ${sizes.minSize}, bigger than look.size ${sizes.size}.`)
  }
  // Both bounds are allowed values.
  const isHeight = isNumber(lineHeight) && lineHeight >= LINE_HEIGHT.min && lineHeight <= LINE_HEIGHT.max
  const read = {
    ...sizes,
    lineHeight: isHeight
      ? lineHeight
      : addProblem(`needs look.lineHeight between 0.8 and 2 (it has ${jsonText(lineHeight)}).`),
    safeX: isNotNegative(safeX)
      ? safeX
      : addProblem(`needs look.safeX, the pixels kept clear at the sides (it has ${jsonText(safeX)}).`),
    zones: readZones(fieldsOf(look.zones), addProblem),
  }
  for (const name of otherSettings(look, LOOK_SETTINGS)) {
    addProblem(`has the look "${name}", which the lyric render does not take.`)
  }
  // The margin counts twice, once for each side: at a width of 1080, a `safeX` of 540 is refused
  // and 539 leaves 2 pixels. Without a valid width there is nothing to compare with, and the width
  // has its own problem.
  if (width !== undefined && isNumber(safeX) && 2 * safeX >= width) {
    addProblem('has look.safeX, which leaves no room for any type across the picture.')
  }
  return isComplete(read) ? read : undefined
}

function readZones(
  zones: Readonly<Record<string, unknown>>,
  addProblem: AddProblem,
): LyricRenderSettings['look']['zones'] | undefined {
  // The centres get their names by position, so `LYRIC_ZONES` has to list upper, middle and lower
  // in this order.
  const [upper, middle, lower] = LYRIC_ZONES.map(zone => {
    const centre = zones[zone]
    return isNumber(centre) && centre > 0 && centre < 1
      ? centre
      : addProblem(
          `needs look.zones.${zone}, its centre as a share of the height above 0 and below 1 (it has ${jsonText(centre)}).`,
        )
  })
  // A plain truth test is enough because a centre of 0 was refused above, so no valid centre is
  // falsy.
  return upper && middle && lower ? { upper, middle, lower } : undefined
}

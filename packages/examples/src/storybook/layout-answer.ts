/*
 * Reads a stored visual script strictly and an AI's placements leniently, and joins them into the
 * layout that the render takes. A wrong script throws with the shot and the field, while a wrong
 * placement is clamped, ignored or replaced by what the script had. The same script has to serve
 * the prompt and the answer, because shots are matched by their position in it. Figures are
 * matched by position too, living details by kind.
 */
import { EPSILON } from '@vellora/records/checks/code-measures.ts'
import {
  type CoverBox,
  type LayoutFigure,
  type LifeDetail,
  POINT_LIFE,
} from '@vellora/records/compositions/reel/reel-layout.ts'
import {
  type Fields,
  fieldsOf,
  isNumber,
  isOneOf,
  isRecord,
  isString,
  recordsIn,
} from '@vellora/records/core/parsed.ts'
import { roundTo4 } from '@vellora/records/core/rounding.ts'
import { isPlainName } from '@vellora/records/recipes/post-folder-paths.ts'
import { formatLikePython } from '../prompt-filling.ts'
import { clampedNumber, writtenNumber } from './answer-values.ts'
import type { ShotLife } from './living-details.ts'
import type { VisualFigure } from './visual-figure.ts'
import type { VisualShot } from './visual-script.ts'

/** How the prompt words the way in which the narration is shown; the names are the prompt's places. */
export type TextRules = Readonly<
  Record<'text_look' | 'text_area' | 'text_rule' | 'caption_rule' | 'text_check', string>
> & { readonly cover_rule?: string }

/** What a layout needs of a visual script. */
export type PlannedShots = { readonly shots: readonly Omit<VisualShot, 'lines'>[] }

export type LayoutRules = {
  /** The names of the turns that a figure may be given. */
  readonly turns: readonly string[]
  /** The largest share of the frame that one cover box may take; without it nothing is covered. */
  readonly coverMost?: number
}

type PlacedFigure = Omit<LayoutFigure, 'fitted'>
/**
 * A planned shot already fits this type, so shots with and without placements can stand in one
 * list.
 */
type PlacedShot = Omit<VisualShot, 'lines' | 'figures' | 'life'> & {
  readonly figures: readonly PlacedFigure[]
  readonly life: readonly LifeDetail[]
  readonly caption_y?: number
  readonly cover?: readonly CoverBox[]
}

/**
 * Used when a placement gives no y and the figure has none either. A figure without a placement is
 * left without y.
 */
const FIGURE_Y = 0.84
const SIDES = ['x', 'y', 'w', 'h'] as const

/** Reads a visual script back from its file. Throws what is wrong with it, as the end of a sentence. */
export function readVisualScript(data: unknown): PlannedShots {
  const { shots } = fieldsOf(data)
  if (!Array.isArray(shots) || shots.length === 0) throw new Error('reads a visual script without shots.')
  // Shots are counted from 1, as in the messages. Array.from also visits holes in a list, which
  // map would skip.
  return { shots: Array.from(shots, (shot: unknown, index) => readShot(shot, index + 1)) }
}

export function layoutPrompt(prompt: string, script: PlannedShots, sheet: string, text: TextRules): string {
  const shots = script.shots.map(shotLine).join('\n')
  // A {note} place in the prompt is filled with nothing.
  return formatLikePython(prompt, { sheet, shots, note: '', ...text })
}

/** Puts an AI's placements into the shots. What it cannot use leaves them as they are. */
export function applyLayout(script: PlannedShots, answer: unknown, rules: LayoutRules) {
  // Works on a copy of the list, so the script stays as it was read and another answer can be
  // applied to it.
  const shots: PlacedShot[] = [...script.shots]
  for (const decision of recordsIn(fieldsOf(answer).shots)) {
    // An unreadable number becomes 0 and so position -1, where there is no shot; "2" becomes
    // position 1. Several decisions for one shot build on each other, and the later one wins.
    const place = (writtenNumber(decision.n) ?? 0) - 1
    const shot = shots[place]
    if (shot) shots[place] = placed(shot, decision, rules)
  }
  return { shots: shots.map(layoutShot) }
}

function readShot(value: unknown, number: number): PlannedShots['shots'][number] {
  const label = `shot ${number} of the visual script`
  if (!isRecord(value)) throw new Error(`reads ${label}, which is not an object.`)
  // Returns the field in its checked type or throws, so the order of the calls decides which of
  // several wrong fields is named.
  const read = <Value>(key: string, fits: (value: unknown) => value is Value): Value => {
    const field = value[key]
    if (fits(field)) return field
    throw new Error(`reads ${label} without ${key}.`)
  }
  const texts = {
    text: read('text', isString),
    place: read('place', isString),
    plate: read('plate', isString),
    camera: read('camera', isString),
    why: read('why', isString),
  }
  // The slash is refused as well, since the plate has to lie directly in the plates folder.
  if (!isPlainName(texts.plate) || texts.plate.includes('/')) {
    throw new Error(`reads ${label} with a plate that is not a file name in the plates folder.`)
  }
  // Fields of the shot that are not read here are dropped, but figures and details are passed on
  // whole, with any further fields they carry. A painted_in that is present counts as true only
  // when it is exactly true.
  return {
    ...texts,
    n: read('n', isNumber),
    start: read('start', isNumber),
    end: read('end', isNumber),
    frames: read('frames', isNumber),
    figures: read('figures', areFigures),
    life: read('life', areDetails),
    ...(value.painted_in !== undefined && { painted_in: value.painted_in === true }),
  }
}

function shotLine({
  n,
  text,
  place,
  figures,
  life,
  why,
  painted_in: isPaintedIn,
}: PlannedShots['shots'][number]) {
  const people = figures.map(
    ({ role, accents, pose, to, walk_to: walk }) =>
      `${role} (${accents.map(({ kind }) => kind).join(', ') || 'plain'}): ${pose} -> ${to}${walk ? ', walks' : ''}`,
  )
  return [
    `${n}. "${text}"`,
    `place: ${place}`,
    `figures: ${people.join('; ') || 'no figure'}`,
    `life: ${life.map(({ kind, where }) => `${kind} (${where})`).join(', ')}`,
    `why: ${why}`,
    ...(isPaintedIn
      ? [
          'FIGURES PAINTED INTO THE PICTURE (no figure is drawn on top: give it no figures, only place its living details and covers)',
        ]
      : []),
  ].join(' | ')
}

function placed(shot: PlacedShot, decision: Fields, { turns, coverMost }: LayoutRules): PlacedShot {
  const { figures, life, caption_y: captionY, cover } = decision
  // Every part is replaced only when the answer has it in a usable form. Painted-in figures are
  // never moved. An empty life list is still an answer and removes the details that need a source.
  return {
    ...shot,
    ...(Array.isArray(figures) &&
      !shot.painted_in && {
        figures: shot.figures.map((figure, index) => {
          // The shot's own figures are walked through, so surplus placements are ignored and a
          // missing one leaves its figure unchanged.
          const placement: unknown = figures[index]
          return isRecord(placement) ? placedFigure(figure, placement, turns) : figure
        }),
      }),
    ...(Array.isArray(life) && { life: placedLife(shot.life, recordsIn(life)) }),
    ...(isNumber(captionY) && { caption_y: clampedNumber(captionY, 0.18, 0.6, captionY) }),
    ...(Array.isArray(cover) &&
      coverMost !== undefined && { cover: coverBoxes(recordsIn(cover), coverMost) }),
  }
}

function placedFigure(figure: PlacedFigure, placement: Fields, turns: readonly string[]): PlacedFigure {
  const { turn, walk_to: walk } = placement
  const x = clampedNumber(placement.x, 0.04, 0.96, figure.x)
  const y = clampedNumber(placement.y, 0.3, 0.99, figure.y ?? FIGURE_Y)
  const height = clampedNumber(placement.height, 0.04, 0.55, figure.height)
  // Steps and seat follow the placement alone: any truthy value, even the text "no", sets them,
  // and leaving them out clears them.
  return {
    ...figure,
    x,
    y,
    height,
    on_steps: Boolean(placement.on_steps),
    seat: Boolean(placement.seat),
    ...(isOneOf(turns, turn) && { turn }),
    ...(figure.walk_to &&
      isRecord(walk) && {
        walk_to: {
          x: clampedNumber(walk.x, 0.02, 0.98, x),
          y: clampedNumber(walk.y, 0.3, 0.99, y),
          height: clampedNumber(walk.height, 0.03, 0.55, height),
        },
      }),
  }
}

/** Places the details that the shot has. One that needs its source in the painting goes when none is given for it. */
function placedLife(life: readonly LifeDetail[], given: readonly Fields[]): readonly LifeDetail[] {
  // Each detail that finds its kind takes that entry out of this copy, so two smokes need two
  // entries.
  const left = [...given]
  return life.flatMap(detail => {
    const found = left.findIndex(({ kind }) => kind === detail.kind)
    // Without an entry, a detail of the POINT_LIFE kinds is removed, as it would have no source to
    // rise from; other kinds stay as planned.
    if (found < 0) return isOneOf(POINT_LIFE, detail.kind) ? [] : [detail]
    const [placement = {}] = left.splice(found, 1)
    // Only sides given as numbers are written, so the fallback 0 in the clamp is never used. The
    // range goes past the frame by 0.2 on both ends.
    const sides = SIDES.filter(side => isNumber(placement[side]))
    return [
      {
        ...detail,
        ...Object.fromEntries(sides.map(side => [side, clampedNumber(placement[side], -0.2, 1.2, 0)])),
      },
    ]
  })
}

/** The boxes inside the frame that are small enough; a larger one would hide the painting. */
function coverBoxes(given: readonly Fields[], most: number): readonly CoverBox[] {
  return given.flatMap(box => {
    if (!SIDES.every(side => isNumber(box[side]))) return []
    const x = clampedNumber(box.x, 0, 1, 0)
    const y = clampedNumber(box.y, 0, 1, 0)
    // The limit depends on the clamped x, so the box ends at the frame's edge: x 0.9 and w 0.3
    // give about 0.1. The position therefore has to be clamped first.
    const w = clampedNumber(box.w, 0, 1 - x, 0)
    const h = clampedNumber(box.h, 0, 1 - y, 0)
    // The margin lets a box of exactly the limit through: 0.2 * 0.2 comes out slightly above 0.04
    // in floating point. The area is judged before the sides are rounded.
    const isKept = w * h > 0 && w * h <= most + EPSILON
    return isKept ? [{ x: roundTo4(x), y: roundTo4(y), w: roundTo4(w), h: roundTo4(h) }] : []
  })
}

/** A shot as the layout file holds it; the render fits the figures. */
function layoutShot(shot: PlacedShot) {
  const { n, text, start, end, frames, plate, camera, figures, life, cover = [] } = shot
  // Place and why end here, as they only serve the prompt. Empty covers are left out instead of
  // written as an empty list.
  return {
    n,
    text,
    start,
    end,
    frames,
    plate,
    camera,
    figures,
    life,
    ...(shot.caption_y !== undefined && { caption_y: shot.caption_y }),
    fitted: false,
    ...(shot.painted_in !== undefined && { painted_in: shot.painted_in }),
    ...(cover.length > 0 && { cover }),
  }
}

function areFigures(value: unknown): value is readonly VisualFigure[] {
  return Array.isArray(value) && Array.from(value).every(isFigure)
}

function isFigure(value: unknown): value is VisualFigure {
  const { role, pose, to, at, x, height, facing, child, accents, walk_to: walk } = fieldsOf(value)
  // Without a walk the figure's own x and height stand in, so the number check below passes or
  // fails on those alone. A walk needs both as numbers.
  const end = fieldsOf(walk ?? { x, height })
  return (
    [role, pose, to].every(isString) &&
    [at, x, height, facing, end.x, end.height].every(isNumber) &&
    typeof child === 'boolean' &&
    Array.isArray(accents) &&
    Array.from(accents).every(accent => isString(fieldsOf(accent).kind))
  )
}

function areDetails(value: unknown): value is readonly ShotLife[] {
  // Array.from turns holes into undefined, which fails the check, whereas every would skip them.
  return (
    Array.isArray(value) &&
    Array.from(value).every(detail => isString(fieldsOf(detail).kind) && isString(fieldsOf(detail).where))
  )
}

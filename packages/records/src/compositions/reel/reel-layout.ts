import {
  allRead,
  fieldsOf,
  firstProblems,
  isAbsent,
  isBoolean,
  isNotNegative,
  isNumber,
  isPositive,
  isRecord,
  isShare,
  isString,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../../core/read-fields.ts'
import {
  by,
  ifAbsent,
  ifGiven,
  needs,
  optional,
  orNull,
  type Read,
  readerOf,
  resultReaderOf,
  wholeList,
} from '../../core/shape.ts'
import { isPlainName } from '../../recipes/post-folder-paths.ts'

/** The living details that are drawn at a point. */
export const POINT_LIFE = ['smoke', 'steam', 'glow'] as const

/** A living detail of a painting, such as smoke or birds; its numbers are shares of the frame. */
export type LifeDetail = Readonly<Record<string, unknown>> & { readonly kind: string }

/** A figure that is drawn over a painting. Places and heights are shares of the frame. */
export type LayoutFigure = Read<ReturnType<typeof figureReader>> & { readonly fitted?: FittedValues }

const readWalk = readerOf({ x: isNumber, y: ifGiven(isNumber), height: ifGiven(isNumber) })
export type FigureWalk = Read<typeof readWalk>

/** What else the drawing is told of a figure. */
export type FittedValues = Readonly<Partial<Record<(typeof FITTED)[number], unknown>>>

/** A part of a painting that is covered, in shares of its width and height. */
const readCoverBox = readerOf({ x: isShare, y: isShare, w: isShare, h: isShare })
export type CoverBox = Read<typeof readCoverBox>

export type LayoutShot = {
  readonly frames: number
  /** The names of the painting and of its depth map in the plates folder. */
  readonly plate: string | null
  readonly depth?: string
  readonly camera: string
  readonly figures: readonly LayoutFigure[]
  readonly life: readonly LifeDetail[]
  /** The middle of the captions, as a share of the frame's height. */
  readonly captionY: number
  /** The narration of the shot, and its seconds. */
  readonly text?: string
  readonly start?: number
  readonly end?: number
  /** Whether the figures are placed to fit already. */
  readonly fitted: boolean
  /** Whether the figures are part of the painting. */
  readonly paintedIn: boolean
  /** What is painted over, as shares of the frame. */
  readonly coverBoxes: readonly CoverBox[]
}

export type ReelLayout = { readonly shots: readonly LayoutShot[] }

const FITTED = ['path', 'light', 'occ', 'occ_end', 'view'] as const
const DEFAULT_CAPTION_Y = 0.3
const MAX_PROBLEMS = 8

export function parseReelLayout(value: unknown): ReadResult<ReelLayout> {
  const { shots } = fieldsOf(value)
  if (!Array.isArray(shots) || shots.length === 0) return unreadable('The layout has no shots.')
  const read = allRead(Array.from(shots, (shot: unknown, index) => readShot(shot, `Shot ${index + 1}`)))
  return read.ok ? { ok: true, value: { shots: read.value } } : firstProblems(read, MAX_PROBLEMS)
}

function readShot(value: unknown, label: string): ReadResult<LayoutShot> {
  if (!isRecord(value)) return unreadable(`${label} is not an object.`)
  const { camera = 'locked', caption_y: captionY = DEFAULT_CAPTION_Y, text } = value
  return readFields(addProblem => {
    const wrong: AddProblem = problem => addProblem(`${label} ${problem}`)
    const frames = isWholePositive(value.frames)
      ? value.frames
      : wrong('has no frames: a whole number above 0.')
    const plate = readFile('plate', value.plate, wrong)
    const depth = readFile('depth', value.depth, wrong)
    if (typeof camera !== 'string') wrong('has a camera that is not text.')
    if (!isShare(captionY)) wrong('has a caption_y that is not a share of the frame, from 0 to 1.')
    const fitted = readSwitch('fitted', value.fitted, wrong)
    const paintedIn = readSwitch('painted_in', value.painted_in, wrong)
    if (text !== undefined && typeof text !== 'string') wrong('has a text that is not text.')
    const coverBoxes = readCover(value.cover, wrong)
    const times = readTimes(value, wrong)
    return {
      frames,
      plate,
      ...(depth && { depth }),
      camera: typeof camera === 'string' ? camera : undefined,
      figures: readFigures(value.figures, label, addProblem),
      life: readLife(value.life, wrong),
      captionY: isShare(captionY) ? captionY : undefined,
      ...(typeof text === 'string' && { text }),
      ...times,
      fitted: fitted === true,
      paintedIn: paintedIn === true,
      coverBoxes,
    }
  })
}

/** Reads the name of a file in the plates folder, which may be left out. */
function readFile(key: string, value: unknown, wrong: AddProblem): string | null | undefined {
  if (value === undefined || value === null) return null
  const isName = typeof value === 'string' && isPlainName(value) && !value.includes('/')
  return isName
    ? value
    : wrong(`has ${key} ${jsonText(value)}, which is not a file name in the plates folder.`)
}

function readSwitch(key: string, value: unknown, wrong: AddProblem): boolean | undefined {
  if (value === undefined || typeof value === 'boolean') return value
  return wrong(`has a ${key} that is not true or false.`)
}

function readCover(value: unknown, wrong: AddProblem): readonly CoverBox[] | undefined {
  return value === undefined
    ? []
    : (wholeList(value, readCoverBox) ??
        wrong('has a cover that is not a list of { x, y, w, h } shares of the frame.'))
}

function readTimes(
  { start, end }: Readonly<Record<string, unknown>>,
  wrong: AddProblem,
): Pick<LayoutShot, 'start' | 'end'> {
  if (start !== undefined && !isNotNegative(start)) wrong('has a start that is not a number of seconds.')
  if (end !== undefined && !isNotNegative(end)) wrong('has a end that is not a number of seconds.')
  if (isNumber(start) && isNumber(end) && end < start) {
    wrong(`ends at ${end} s, before it starts at ${start} s.`)
  }
  return { ...(isNumber(start) && { start }), ...(isNumber(end) && { end }) }
}

function readFigures(
  value: unknown,
  label: string,
  addProblem: AddProblem,
): readonly LayoutFigure[] | undefined {
  if (value === undefined) return []
  return Array.isArray(value)
    ? unwrap(
        allRead(
          Array.from(value, (figure: unknown, index) => readFigure(figure, `${label}, figure ${index + 1}`)),
        ),
        addProblem,
      )
    : addProblem(`${label} has figures that are not a list.`)
}

function readLife(value: unknown, wrong: AddProblem): readonly LifeDetail[] | undefined {
  if (value === undefined) return []
  if (!Array.isArray(value)) return wrong('has life that is not a list.')
  return Array.from(value, (detail: unknown, index) =>
    isLifeDetail(detail) ? detail : wrong(`has living detail ${index + 1} with no kind.`),
  ).filter(detail => detail !== undefined)
}

function readFigure(value: unknown, label: string): ReadResult<LayoutFigure> {
  const figure = figureReader(label)(value)
  const given = fieldsOf(value)
  const fitted = FITTED.filter(key => !isAbsent(given[key])).map(key => [key, given[key]])
  return figure.ok && fitted.length > 0
    ? { ok: true, value: { ...figure.value, fitted: Object.fromEntries(fitted) } }
    : figure
}

function figureReader(label: string) {
  return resultReaderOf(
    {
      role: needs(isString, `${label} has no role.`),
      /** The pose in which the shot starts, the one in which it ends, and at which share of the shot it changes. */
      pose: needs(isString, `${label} has no pose.`),
      to: needs(isString, `${label} has no \`to\`, the pose it ends in.`),
      at: needs(isNumber, `${label} has no \`at\`, when in the shot its pose changes.`),
      /** The point under its feet. */
      x: needs(isNumber, `${label} has no x.`),
      y: optional(needs(isNumber, `${label} has a y that is not a number.`)),
      height: needs(isPositive, `${label} has no height above 0.`),
      /** 1 to the right, -1 to the left. */
      facing: needs(isNumber, `${label} has no facing.`),
      child: needs(isBoolean, `${label} has no child true or false.`),
      accents: needs(ifAbsent(areRecords, []), `${label} has accents that are not a list of objects.`),
      /** Where it walks to, and its height there. */
      walk_to: optional(
        needs(orNull(by(readWalk)), `${label} has a walk_to that is not null or { x, y, height }.`),
      ),
      turn: optional(needs(isString, `${label} has a turn that is not text.`)),
      on_steps: optional(needs(isBoolean, `${label} has an on_steps that is not true or false.`)),
      seat: optional(needs(isBoolean, `${label} has a seat that is not true or false.`)),
    },
    `${label} is not an object.`,
  )
}

function areRecords(value: unknown): value is readonly Readonly<Record<string, unknown>>[] {
  return Array.isArray(value) && Array.from(value).every(isRecord)
}

function isLifeDetail(value: unknown): value is LifeDetail {
  return isRecord(value) && typeof value.kind === 'string'
}

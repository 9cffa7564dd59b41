import {
  allRead,
  fieldsOf,
  firstProblems,
  isNotNegative,
  isNumber,
  isPositive,
  isRecord,
  isShare,
  isWholePositive,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../../core/read-fields.ts'
import { isPlainName } from '../../recipes/post-folder-paths.ts'

/** The living details that are drawn at a point. */
export const POINT_LIFE = ['smoke', 'steam', 'glow'] as const

/** A living detail of a painting, such as smoke or birds; its numbers are shares of the frame. */
export type LifeDetail = Readonly<Record<string, unknown>> & { readonly kind: string }

/** A figure that is drawn over a painting. Places and heights are shares of the frame. */
export type LayoutFigure = {
  readonly role: string
  /** The pose in which the shot starts, the one in which it ends, and at which share of the shot it changes. */
  readonly pose: string
  readonly to: string
  readonly at: number
  /** The point under its feet. */
  readonly x: number
  readonly y?: number
  readonly height: number
  /** 1 to the right, -1 to the left. */
  readonly facing: number
  readonly child: boolean
  readonly accents: readonly Readonly<Record<string, unknown>>[]
  /** Where it walks to, and its height there. */
  readonly walk_to?: FigureWalk | null
  readonly turn?: string
  readonly on_steps?: boolean
  readonly seat?: boolean
  readonly fitted?: FittedValues
}

export type FigureWalk = { readonly x: number; readonly y?: number; readonly height?: number }

/** What else the drawing is told of a figure. */
export type FittedValues = Readonly<Partial<Record<(typeof FITTED)[number], unknown>>>

/** A part of a painting that is covered, in shares of its width and height. */
export type CoverBox = Readonly<Record<'x' | 'y' | 'w' | 'h', number>>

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

function readSwitch(key: string, value: unknown, wrong: AddProblem, article = 'a'): boolean | undefined {
  if (value === undefined || typeof value === 'boolean') return value
  return wrong(`has ${article} ${key} that is not true or false.`)
}

function readCover(value: unknown, wrong: AddProblem): readonly CoverBox[] | undefined {
  if (value === undefined) return []
  const boxes = Array.isArray(value)
    ? Array.from(value, (box: unknown) => {
        const { x, y, w, h } = fieldsOf(box)
        return isShare(x) && isShare(y) && isShare(w) && isShare(h) ? { x, y, w, h } : undefined
      })
    : [undefined]
  const read = boxes.filter(box => box !== undefined)
  return read.length === boxes.length
    ? read
    : wrong('has a cover that is not a list of { x, y, w, h } shares of the frame.')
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
  if (!isRecord(value)) return unreadable(`${label} is not an object.`)
  const { role, pose, to, at, x, y, height, facing, child, turn } = value
  return readFields(addProblem => {
    const wrong: AddProblem = problem => addProblem(`${label} ${problem}`)
    const needed = {
      role: typeof role === 'string' ? role : wrong('has no role.'),
      pose: typeof pose === 'string' ? pose : wrong('has no pose.'),
      to: typeof to === 'string' ? to : wrong('has no `to`, the pose it ends in.'),
      at: isNumber(at) ? at : wrong('has no `at`, when in the shot its pose changes.'),
      x: isNumber(x) ? x : wrong('has no x.'),
    }
    if (y !== undefined && !isNumber(y)) wrong('has a y that is not a number.')
    const shape = {
      height: isPositive(height) ? height : wrong('has no height above 0.'),
      facing: isNumber(facing) ? facing : wrong('has no facing.'),
      child: typeof child === 'boolean' ? child : wrong('has no child true or false.'),
      accents: readAccents(value.accents, wrong),
    }
    const walk = readWalk(value.walk_to, wrong)
    if (turn !== undefined && typeof turn !== 'string') wrong('has a turn that is not text.')
    const onSteps = readSwitch('on_steps', value.on_steps, wrong, 'an')
    const seat = readSwitch('seat', value.seat, wrong)
    const fitted = FITTED.flatMap(key =>
      value[key] === undefined || value[key] === null ? [] : [[key, value[key]] as const],
    )
    return {
      ...needed,
      ...(isNumber(y) && { y }),
      ...shape,
      ...(walk !== undefined && { walk_to: walk }),
      ...(typeof turn === 'string' && { turn }),
      ...(onSteps !== undefined && { on_steps: onSteps }),
      ...(seat !== undefined && { seat }),
      ...(fitted.length > 0 && { fitted: Object.fromEntries(fitted) }),
    }
  })
}

function readAccents(value: unknown, wrong: AddProblem): LayoutFigure['accents'] | undefined {
  if (value === undefined) return []
  return Array.isArray(value) && Array.from(value).every(isRecord)
    ? value
    : wrong('has accents that are not a list of objects.')
}

function readWalk(value: unknown, wrong: AddProblem): FigureWalk | null | undefined {
  if (value === undefined || value === null) return value
  const { x, y, height } = fieldsOf(value)
  const isPlace = (y === undefined || isNumber(y)) && (height === undefined || isNumber(height))
  return isNumber(x) && isPlace
    ? { x, ...(y !== undefined && { y }), ...(height !== undefined && { height }) }
    : wrong('has a walk_to that is not null or { x, y, height }.')
}

function isLifeDetail(value: unknown): value is LifeDetail {
  return isRecord(value) && typeof value.kind === 'string'
}

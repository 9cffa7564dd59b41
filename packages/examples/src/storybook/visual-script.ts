import { firstCharacters } from '@vellora/records/core/cut-text.ts'
import { fieldsOf, isOneOf, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import { milliseconds, roundHalfEven } from '@vellora/records/core/rounding.ts'
import { plateSeed } from '@vellora/records/steps/tools/grok-plates.ts'
import { writtenNumber } from './answer-values.ts'
import { type LifeRules, moreLife, type ShotLife } from './living-details.ts'
import { type PlateRules, paintedPlace, plateName, platePrompt } from './plate-prompts.ts'
import { type FigureNames, readFigure, type VisualFigure } from './visual-figure.ts'

const CAMERAS = ['locked', 'push', 'drift_left', 'drift_right'] as const
const MOST = { world: 400, place: 900, why: 300, where: 120, figures: 4, life: 5 }

/** The film behind the voice, as its file holds it. */
export type VisualScript = {
  readonly version: 1
  /** What ties the places of the reel together. */
  readonly world: string
  readonly shots: readonly VisualShot[]
  /** What is painted, a plate for each shot. */
  readonly plates: readonly VisualPlate[]
}

export type VisualShot = {
  readonly n: number
  /** The lines of the narration that it covers, from 1. */
  readonly lines: readonly number[]
  readonly text: string
  /** In seconds, on whole frames. */
  readonly start: number
  readonly end: number
  readonly frames: number
  readonly place: string
  readonly figures: readonly VisualFigure[]
  readonly life: readonly ShotLife[]
  readonly camera: string
  readonly why: string
  readonly plate: string
  /** Whether its figures are part of the painting; only where figures are painted at all. */
  readonly painted_in?: boolean
}

type VisualPlate = {
  readonly name: string
  readonly prompt: string
  readonly place: string
  readonly seed: number
  readonly character: boolean
}

export type VisualRules = FigureNames & {
  /** The kinds of living details that a shot may have. */
  readonly life: readonly string[]
  /** How long the last shot goes on after the voice, and the shortest shot, in seconds. */
  readonly tail: number
  readonly minShot: number
  readonly fps: number
  readonly plates: PlateRules
  readonly moreLife?: LifeRules
}

/** The script as it is spoken. */
export type VisualNarration = {
  readonly sentences: readonly string[]
  /** The places of the sentences that are no pauses: the lines of the narration. */
  readonly keep: readonly number[]
  /** When each sentence starts. */
  readonly starts: readonly number[]
  /** When the last word ends. */
  readonly duration: number
}

/** A shot of an AI's plan, on the clock of the voice. */
type Stretch = {
  readonly plan: Readonly<Record<string, unknown>>
  readonly lines: readonly number[]
  readonly start: number
  readonly end: number
}

/** Makes the visual script out of an AI's plan. Throws when the plan covers no line of the narration. */
export function visualScriptFile(
  answer: unknown,
  narration: VisualNarration,
  rules: VisualRules,
): VisualScript {
  const { world, shots: planned } = fieldsOf(answer)
  const { cast } = rules.plates
  const stretches = withoutShort(timed(planned, narration, rules.tail), rules.minShot)
  const shots = stretches.map((stretch, index) => shotOf(stretch, index + 1, narration, rules))
  return {
    version: 1,
    world: firstCharacters(typedText(world), MOST.world),
    shots,
    plates: shots.map((shot, index) => {
      const place = paintedPlace(shot, cast)
      return {
        name: plateName(shot.n),
        prompt: platePrompt(place, rules.plates),
        place,
        seed: plateSeed(index),
        character: shot.painted_in === true,
      }
    }),
  }
}

/** Gives each planned shot the lines that no shot before it has, up to the last one it asks for. */
function timed(
  planned: unknown,
  { keep, starts, duration }: VisualNarration,
  tail: number,
): readonly Stretch[] {
  const covering: { readonly plan: Stretch['plan']; readonly first: number; last: number }[] = []
  for (const plan of recordsIn(planned)) {
    const seen = covering.at(-1)?.last ?? 0
    const asked = (Array.isArray(plan.lines) ? plan.lines : []).map(line => writtenNumber(line) ?? 0)
    const last = asked.filter(line => line <= keep.length).reduce((most, line) => Math.max(most, line), 0)
    if (last > seen) covering.push({ plan, first: seen + 1, last })
  }
  const end = covering.at(-1)
  if (!end) throw new Error('got a plan with no shot that covers a line of the script.')
  end.last = keep.length
  const startOf = (line: number) => starts[keep[line - 1] ?? 0] ?? 0
  return covering.map(({ plan, first, last }, index) => ({
    plan,
    lines: Array.from({ length: last - first + 1 }, (_, place) => first + place),
    start: index === 0 ? 0 : startOf(first),
    end: last === keep.length ? duration + tail : startOf(last + 1),
  }))
}

/** Joins a shot that is too short to the one before it, and a first one to the second. */
function withoutShort(stretches: readonly Stretch[], least: number): readonly Stretch[] {
  const isShort = ({ start, end }: Stretch) => milliseconds(end - start) < least
  const kept: Stretch[] = []
  for (const stretch of stretches) {
    const before = isShort(stretch) ? kept.pop() : undefined
    kept.push(before ? { ...joined(before, stretch), plan: before.plan } : stretch)
  }
  const [first, second, ...others] = kept
  return first && second && isShort(first)
    ? [{ ...joined(first, second), plan: second.plan }, ...others]
    : kept
}

function joined(one: Stretch, next: Stretch): Omit<Stretch, 'plan'> {
  return { lines: [...one.lines, ...next.lines], start: one.start, end: next.end }
}

function shotOf(
  { plan, lines, start, end }: Stretch,
  n: number,
  { sentences, keep }: VisualNarration,
  rules: VisualRules,
): VisualShot {
  const [from, to] = [roundHalfEven(start * rules.fps), roundHalfEven(end * rules.fps)]
  const place = firstCharacters(typedText(plan.place), MOST.place)
  const figures = recordsIn(plan.figures).slice(0, MOST.figures)
  const life = lifeOf(plan.life, rules.life)
  return {
    n,
    lines,
    text: lines.map(line => sentences[keep[line - 1] ?? 0]).join(' '),
    start: milliseconds(from / rules.fps),
    end: milliseconds(to / rules.fps),
    frames: to - from,
    place,
    figures: figures.map(figure => readFigure(figure, rules)),
    life: rules.moreLife ? moreLife(life, place, rules.moreLife) : life,
    camera: isOneOf(CAMERAS, plan.camera) ? plan.camera : 'locked',
    why: firstCharacters(typedText(plan.why), MOST.why),
    plate: `${plateName(n)}.png`,
    ...(rules.plates.cast && { painted_in: figures.length > 0 }),
  }
}

function lifeOf(value: unknown, kinds: readonly string[]): readonly ShotLife[] {
  const known = recordsIn(value).flatMap(({ kind, where }) =>
    isOneOf(kinds, kind) ? [{ kind, where: firstCharacters(typedText(where), MOST.where) }] : [],
  )
  return known.length > 0 ? known.slice(0, MOST.life) : [{ kind: 'dust', where: 'in the light' }]
}

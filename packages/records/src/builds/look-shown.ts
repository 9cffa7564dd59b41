/** The Look is the AI judge of a Build's try: this is what it is shown, and the form of its answer. */
import type { MeasuredBlueprint, MeasuredPart, Span } from '../blueprint/measured-blueprint.ts'
import { MUST_FIX_POINTS, NO_MUST_FIX_POINT } from '../checks/must-fix.ts'
import type { ReadingStyle } from '../checks/reference/reading-hold.ts'
import { isText } from '../core/parsed.ts'
import { roundTo2 } from '../core/rounding.ts'
import type { StoryboardStill } from '../drawing/storyboard.ts'
import { choiceField, closedObject } from '../recipes/answer-fields.ts'
import type { FreeStepsFinding } from './free-steps.ts'
import type { EarlierLook } from './look-judgement.ts'
import { MADE_OF_CHANGES } from './made-by-itself.ts'

export const THE_LOOK_MODEL = 'sonnet'

/** Self-check rules about how the drawing was made, which the Look is never told. */
const ABOUT_THE_MAKING: readonly string[] = ['drawing', 'unmarked', 'mark']
const STEP_LABEL = /^Step "[^"]*": /

/** All times are seconds. */
export type LookShown = {
  readonly request: string
  readonly size: MeasuredBlueprint['size']
  readonly seconds: number
  /** How many pictures it is, when it is no video. */
  readonly pictures?: number
  /** From the back of the picture to the front. */
  readonly parts: readonly ShownPart[]
  readonly words: readonly (Span & { readonly part: string; readonly text: string })[]
  readonly stills: readonly Omit<StoryboardStill, 'frame'>[]
  readonly measured: readonly Pick<FreeStepsFinding, 'kind' | 'part' | 'seconds' | 'sentence'>[]
  readonly earlier: readonly EarlierLook[]
  readonly style?: ReadingStyle
}

export type ShownPart = Span &
  Pick<MeasuredPart, 'id' | 'kind'> & {
    readonly role?: string
    readonly items: readonly (Span & { readonly shows?: string })[]
  }

export type LookedAt = Pick<LookShown, 'request' | 'earlier' | 'style'> & {
  readonly blueprint: MeasuredBlueprint
  readonly stills: readonly StoryboardStill[]
  readonly freeSteps?: { readonly findings: readonly FreeStepsFinding[] }
}

export function theLookShown({ request, blueprint, stills, freeSteps, earlier, style }: LookedAt): LookShown {
  const { size, fps, frames, parts, stillPages } = blueprint
  const secondsOf = (frame: number) => roundTo2(frame / fps)
  const timed = ({ from, to }: Span): Span => ({ from: secondsOf(from), to: secondsOf(Math.min(to, frames)) })
  return {
    request: request.trim(),
    size,
    seconds: secondsOf(frames),
    ...(stillPages !== undefined && { pictures: stillPages }),
    parts: parts.map(part => shownPart(part, timed)),
    words: parts.flatMap(part =>
      part.kind === 'words'
        ? part.items.map(line => ({ part: part.id, text: line.text, ...timed(line) }))
        : [],
    ),
    stills: stills.map(({ part, at, second, file }) => ({ part, at, second: roundTo2(second), file })),
    measured: (freeSteps?.findings ?? [])
      .filter(({ from, rule }) => from !== 'self_check' || !ABOUT_THE_MAKING.includes(rule))
      .map(({ kind, part, seconds, sentence }) => ({
        kind,
        ...(part !== undefined && { part }),
        ...(seconds !== undefined && { seconds }),
        sentence: sentence.replace(STEP_LABEL, ''),
      })),
    earlier,
    ...(style && { style }),
  }
}

export function theLookSchema(parts: readonly string[]): Readonly<Record<string, unknown>> {
  const text = { type: 'string' }
  const he = {
    ...closedObject({ problem: text }),
    description:
      'The same problem in plain Hebrew, for a Member who reads Vellora in Hebrew. It says no more and no less than the English.',
  }
  const finding = {
    point: choiceField([...MUST_FIX_POINTS, NO_MUST_FIX_POINT]),
    ...(parts.length > 0 && { part: choiceField(parts) }),
    seconds: { type: 'number' },
    problem: text,
    fix: text,
    madeOf: choiceField(MADE_OF_CHANGES),
    he,
  }
  const items = closedObject(finding, ['part', 'seconds', 'fix', 'madeOf', 'he'])
  return closedObject({ findings: { type: 'array', items }, summary: text }, ['summary'])
}

function shownPart(part: MeasuredPart, timed: (span: Span) => Span): ShownPart {
  const items = part.items.map(item => {
    const shows = 'data' in item ? item.data.shows : undefined
    return { ...timed(item), ...(isText(shows) && { shows }) }
  })
  return {
    id: part.id,
    kind: part.kind,
    ...(part.kind === 'sound' && { role: part.role }),
    ...timed(part),
    items,
  }
}

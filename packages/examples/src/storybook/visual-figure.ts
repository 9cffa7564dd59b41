import { firstCharacters } from '@vellora/records/core/cut-text.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { isOneOf, isRecord, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import { isTextColour } from '@vellora/records/text-style/text-look.ts'
import { clampedNumber } from './answer-values.ts'

/** Somebody in a shot. Places and heights are shares of the frame. */
export type VisualFigure = {
  readonly role: string
  /** The pose in which it starts, the one it changes to, and at which share of the shot. */
  readonly pose: string
  readonly to: string
  readonly at: number
  readonly x: number
  readonly height: number
  /** 1 to the right, -1 to the left. */
  readonly facing: number
  readonly child: boolean
  readonly accents: readonly { readonly kind: string; readonly color?: string }[]
  readonly walk_to?: { readonly x: number; readonly height: number }
}

/** The poses and accents that figures may have. */
export type FigureNames = {
  readonly poses: readonly string[]
  readonly accents: readonly string[]
  /** What a still figure changes to when the plan does not say. */
  readonly stillNext: Readonly<Record<string, string>>
}

const ROLE_MOST = 60
const ACCENTS_MOST = 4

/** Holds a figure of an AI's plan to what can be drawn. */
export function readFigure(figure: Readonly<Record<string, unknown>>, names: FigureNames): VisualFigure {
  const { poses, accents, stillNext } = names
  const pose = isOneOf(poses, figure.pose) ? figure.pose : 'stand'
  const to = isOneOf(poses, figure.to) ? figure.to : pose
  const x = clampedNumber(figure.x, 0.08, 0.92, 0.5)
  const height = clampedNumber(figure.height, 0.06, 0.5, 0.2)
  const walk = isRecord(figure.walk_to) ? figure.walk_to : undefined
  const next = !walk && to === pose ? ownValue(stillNext, pose) : undefined
  return {
    role: firstCharacters(typedText(figure.role), ROLE_MOST),
    pose,
    to: next ?? to,
    at: clampedNumber(figure.at, 0, 0.9, 0.3),
    x,
    height,
    facing: figure.facing === -1 ? -1 : 1,
    child: Boolean(figure.child),
    accents: recordsIn(figure.accents)
      .flatMap(({ kind, color }) =>
        isOneOf(accents, kind) ? [{ kind, ...(isTextColour(color) && { color }) }] : [],
      )
      .slice(0, ACCENTS_MOST),
    ...(walk && {
      walk_to: {
        x: clampedNumber(walk.x, 0.05, 0.95, x),
        height: clampedNumber(walk.height, 0.04, 0.5, height),
      },
    }),
  }
}

import type { Blueprint } from '../blueprint/blueprint.ts'

export const STEP_KINDS = ['ai', 'tool', 'built_in', 'check'] as const
export type StepKind = (typeof STEP_KINDS)[number]

/** One step of a Recipe. It writes only inside the folder that its id names, and reads only from earlier steps'. */
export type Step = {
  readonly id: string
  readonly name: string
  readonly kind: StepKind
  readonly does?: string
  readonly tool?: string
  readonly settings: Readonly<Record<string, unknown>>
  readonly prompt?: string
  readonly model?: string
  readonly effort?: string
  readonly reads: readonly string[]
  readonly writes: string
}

/** The ordered steps that make one Post, and the plan of its video. */
export type Recipe = { readonly steps: readonly Step[]; readonly blueprint?: Blueprint }

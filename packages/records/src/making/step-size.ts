import { DAY_MS } from '../core/calendar-days.ts'
import { needs, oneOf, type Read, resultReaderOf, wholeBetween } from '../core/shape.ts'
import { isUploadAction } from '../steps/upload-step.ts'

/** The longest time of a step that is kept. */
export const MOST_SAVED_ACTIVE_MS = 30 * DAY_MS

export const STEP_SIZE_UNITS = ['frames', 'plates', 'bytes', 'characters'] as const
export type StepSizeUnit = (typeof STEP_SIZE_UNITS)[number]

/** How big the thing is that a step made. */
export const readStepSize = resultReaderOf(
  {
    unit: needs(oneOf(STEP_SIZE_UNITS), `The size's unit is not one of ${STEP_SIZE_UNITS.join(', ')}.`),
    count: needs(wholeBetween(0), "The size's count is not a whole number of 0 or more."),
  },
  'The size is not an object.',
)
export type StepSize = Read<typeof readStepSize>

/** What a step is measured by when it says no size itself. */
export type StepSizeBasis = { readonly unit: 'bytes' | 'characters'; readonly of: 'output' | 'inputs' }

type SizedStep = { readonly kind: string; readonly settings: Readonly<Record<string, unknown>> }

export function stepSizeBasis(step: SizedStep): StepSizeBasis {
  if (step.kind === 'ai') return { unit: 'characters', of: 'output' }
  return { unit: 'bytes', of: step.kind === 'check' || !stepResultIsSaved(step) ? 'inputs' : 'output' }
}

/** Whether what a step made is kept online, for whoever carries the Post on. */
export function stepResultIsSaved({ kind, settings }: SizedStep): boolean {
  return kind !== 'built_in' || !isUploadAction(settings.action)
}

import { t } from '@vellora/records/core/words.ts'
import { stepWithAutopilot } from '@vellora/records/help/guides/guide-steps.ts'
import type { Guide } from '@vellora/records/help/guides/guides.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'

/** A step in the window's language, as one person gets it. */
export type ShownStep = {
  readonly target: string
  readonly note: string
  readonly parts?: readonly { readonly note: string; readonly target?: string }[]
}

export function guideSteps(
  guide: Guide,
  access: MemberAccess | undefined,
  autopilotOpen: boolean,
): readonly ShownStep[] {
  return guide.steps
    .filter(step => !step.access || (access !== undefined && step.access.includes(access)))
    .map(step => {
      const { note, parts } = stepWithAutopilot(step, autopilotOpen)
      return {
        target: step.target,
        note: t((access && step.noteByAccess?.[access]) ?? note),
        ...(step.parts && { parts: parts.map(({ note, target }) => ({ note: t(note), target })) }),
      }
    })
}

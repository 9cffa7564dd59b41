import { t } from '../core/words.ts'
import { type PipelineFormat, testPostName } from './pipeline-format.ts'
import { type PostState, WAITING_STATES } from './post-states.ts'

/** The Slot that a Pipeline's test Post has, since it is on no Calendar. */
export const TRIAL_POST_SLOT = '2999-12-31T00:00:00.000Z'

/** The states in which a Post expires when its time comes. */
export const EXPIRING_POST_STATES: readonly PostState[] = ['unclaimed', 'creating', ...WAITING_STATES]

export function postHasSlot(slotAt: string): boolean {
  return Date.parse(slotAt) !== Date.parse(TRIAL_POST_SLOT)
}

export function isExpiringPostState(state: PostState): boolean {
  return EXPIRING_POST_STATES.includes(state)
}

/** Whether the time by which an approval must have come is over. */
export function approvalLinkExpired(endsAt: string, now: number): boolean {
  return !(now < Date.parse(endsAt))
}

/** When a Post that is being made comes back to the Member; `when` is a word such as "made". */
export function comesBackLine(hasSlot: boolean, when: string, format?: PipelineFormat | null): string {
  return hasSlot
    ? t("It comes back for approval when it's {when}.", { when: t(when) })
    : t("It comes back to the {testPostName} when it's {when}.", {
        testPostName: testPostName(format),
        when: t(when),
      })
}

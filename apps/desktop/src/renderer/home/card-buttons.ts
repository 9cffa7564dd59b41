import { t } from '@vellora/records/core/words.ts'
import { homeStuck } from '@vellora/records/home/home-fix-facts.ts'
import { HELD_BACK_APPROVE } from '@vellora/records/making/autopilot-words.ts'
import { TAKE_OVER_BUTTON } from '@vellora/records/making/take-over.ts'
import type { HomeCardRecord } from '../logic/home.ts'
import { isTakeOver } from './home-job-words.ts'

export type CardAction = 'open' | 'pickUp' | 'continue' | 'schedule' | 'retry' | 'fix'

export type CardButton = {
  readonly name: string
  readonly primary?: true
  /** Without one the button is disabled, and `waits` says why. */
  readonly action?: CardAction
  readonly waits?: string
}

/** The card whose main button stands out: of those that have one, the card of the Post that goes out next. */
export function dueNext(cards: readonly HomeCardRecord[], now: number): HomeCardRecord | undefined {
  const acting = cards.filter(card => cardButtons(card).some(({ primary }) => primary))
  const [next] = acting
    .filter(({ goesOutAt }) => Date.parse(goesOutAt) > now)
    .toSorted((a, b) => Date.parse(a.goesOutAt) - Date.parse(b.goesOutAt))
  return next ?? acting[0]
}

export function cardButtons(card: HomeCardRecord): readonly CardButton[] {
  const { job, post, missed } = card
  const open: CardButton = { name: t('Open'), action: 'open' }
  if (missed && job !== 'making') return [{ name: t('Schedule'), action: 'schedule', primary: true }, open]
  switch (job) {
    case 'approve':
      return post.heldBack
        ? [{ name: t(HELD_BACK_APPROVE), waits: t('Open the Post to approve it anyway') }, open]
        : [{ name: t('Approve'), action: 'open', primary: true }]
    case 'needs_fix': {
      const action = homeStuck(post.state, post.fixFacts)?.action
      return action?.kind === 'fix' ? [{ name: action.label, action: 'fix', primary: true }, open] : [open]
    }
    case 'pick_up':
      return [
        { name: isTakeOver(card) ? t(TAKE_OVER_BUTTON) : t('Pick up'), action: 'pickUp', primary: true },
      ]
    case 'fix':
      // A making that stopped is retried from its sheet, which says what that costs.
      return post.failure ? [open] : [{ name: t('Retry'), action: 'retry' }, open]
    case 'continue':
      if (post.state === 'creating') return [{ name: t('Continue'), action: 'continue', primary: true }, open]
      // A paused Post is carried on from its sheet, which says what it waits for.
      return post.state === 'waiting_for_cost_approval' || post.asksOk
        ? [{ name: t('Review'), action: 'open', primary: true }]
        : [open]
    case 'making':
    case 'on_hold':
      return []
  }
}

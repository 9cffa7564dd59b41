import type { ShownChange } from '@vellora/records/agent/changes/agent-change-frame.ts'
import type { ChangeLive, ChangePhase } from '@vellora/records/agent/changes/change-live.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { t } from '@vellora/records/core/words.ts'
import { useSyncExternalStore } from 'react'
import { followPushed } from '../../kit/state/follow-pushed.ts'
import { createStore } from '../../kit/state/store.ts'
import { useCall } from '../../shared/use-call.ts'

/** `ended`: done, and too long ago for Undo. */
export type ChangeCardPhase = ChangePhase | 'ended'
export type ChangeButton = 'press' | 'leave' | 'cancel' | 'undo'

// One subscription serves every card of a long chat, and a push redraws only the card that moved.
const store = createStore<{ readonly cards?: ReadonlyMap<string, ChangeLive> }>({})
let isFollowing = false

/** `null` when the keeper holds no such card; `undefined` until that is known. */
export function useChangeLive(id: string): ChangeLive | null | undefined {
  return useSyncExternalStore(subscribe, () => {
    const { cards } = store.get()
    return cards && (cards.get(id) ?? null)
  })
}

export function changeCardPhase(
  live: ChangeLive | null | undefined,
  outcome: ShownChange['outcome'],
): ChangeCardPhase {
  if (live) return live.phase
  const isUnread = live === undefined
  if (outcome === 'done') return isUnread ? 'done' : 'ended'
  if (outcome === undefined) return isUnread ? 'asking' : 'left'
  return outcome === 'stopped' ? 'left' : outcome
}

/** Sends a card's buttons, one at a time. The card moves only when its live state does. */
export function useChangeButtons(id: string, drawnAt?: number) {
  const { run, isBusy, problem } = useCall(() =>
    t('Vellora could not do that just now. Try again in a moment.'),
  )
  const send = (button: ChangeButton) =>
    run(async () => {
      const answer = await window.vellora.agentChanges[button](id, drawnAt)
      return answer.ok ? answer : { ok: false, message: t(answer.problem), retryable: false }
    })
  return { send, isBusy, problem }
}

function subscribe(listener: () => void) {
  if (!isFollowing) {
    isFollowing = true
    const { state, onChange } = window.vellora.agentChanges
    followPushed({ read: state, onChange, ifUnread: [] }, storeStates)
  }
  return store.subscribe(listener)
}

function storeStates(states: readonly ChangeLive[]): void {
  const before = store.get().cards
  const unchangedOr = (live: ChangeLive) => {
    const known = before?.get(live.id)
    return known && sameJson(known, live) ? known : live
  }
  store.set({ cards: new Map(states.map(live => [live.id, unchangedOr(live)])) })
}

import type { AgentPick } from '@vellora/records/planning/agent-picks.ts'
import { useEffect, useEffectEvent, useMemo, useSyncExternalStore } from 'react'
import { createStore } from '../kit/state/store.ts'

/** One for each screen that offers picks, in the order that they are listed. */
const PICK_SLOTS = ['post', 'library'] as const
export type PickSlot = (typeof PICK_SLOTS)[number]

const slots = createStore<Partial<Record<PickSlot, AgentPick>>>({})

/** What is picked on the screens, which "this" and "these" mean in a message. */
export function usePicks() {
  const picksBySlot = useSyncExternalStore(slots.subscribe, slots.get)
  const picks = useMemo(() => PICK_SLOTS.flatMap(slot => picksBySlot[slot] ?? []), [picksBySlot])
  return { picks, tell }
}

/** Offers a screen's pick to the agent for as long as the screen shows. */
export function useOfferedPick(slot: PickSlot, pick: AgentPick | null): void {
  useEffect(() => tell(slot, pick))
  const withdraw = useEffectEvent(() => tell(slot, null))
  useEffect(() => () => withdraw(), [])
}

export function pickKey(pick: AgentPick): string {
  return pick.kind === 'post' ? `post ${pick.postId}` : `library ${pick.pageId}`
}

/** Sets a screen's pick; `null` takes it out. */
function tell(slot: PickSlot, pick: AgentPick | null): void {
  if (JSON.stringify(slots.get()[slot] ?? null) !== JSON.stringify(pick))
    slots.set({ [slot]: pick ?? undefined })
}

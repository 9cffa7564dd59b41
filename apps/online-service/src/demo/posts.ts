import { randomUUID } from 'node:crypto'
import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { nextChannelSlots } from '@vellora/records/pipelines/cadence/slots.ts'
import type { Service } from '../frame/service-context.ts'
import { FRESH_MAKING } from '../store/makers.ts'
import { slotPlanOf } from '../store/pipelines.ts'
import { movePost } from '../store/post-moves.ts'
import { addPost } from '../store/post-slots.ts'
import { type Post, postVersions } from '../store/posts.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoCast } from './people.ts'
import type { DemoPipelines } from './pipelines.ts'

const STEP = { id: 'render', name: 'Render' }

/** A Post in every state that making and approval know. */
export function addDemoPosts(
  service: Service,
  { noa }: DemoCast,
  { reels, pictures, stories }: DemoPipelines,
  { pickUp, make, approve }: DemoMaker,
): void {
  const { store, now } = service
  const wait = { back: 'creating' } as const
  const STAGES: readonly ((post: Post) => unknown)[] = [
    make,
    post => movePost(service, pickUp(post), 'waiting_for_ai_usage', { wait }),
    approve,
    redo,
    post => make(post, noa),
    pickUp,
    post =>
      movePost(service, pickUp(post), 'failed', {
        failure: {
          kind: 'step_failed',
          step: STEP,
          why: 'The video came out without sound.',
          tool: null,
          cap: null,
          at: new Date(now()).toISOString(),
        },
      }),
    post => {
      const pause = { kind: 'credits', tool: 'higgsfield', step: STEP } as const
      movePost(service, pickUp(post, noa), 'waiting_for_tool_credits', { wait: { ...wait, pause } })
    },
    post => {
      const pause = { kind: 'sign_in', tool: 'elevenlabs', step: STEP } as const
      movePost(service, pickUp(post), 'waiting_for_tool_sign_in', { wait: { ...wait, pause } })
    },
    post => {
      const cost = {
        tool: 'higgsfield',
        step: STEP.name,
        what: 'One more shot',
        why: 'The first one had six fingers.',
        ...{ extra: 4, spent: 12, approved: 12, newTotal: 16, balance: 200 },
      } as const
      movePost(service, pickUp(post, noa), 'waiting_for_cost_approval', { wait: { ...wait, cost } })
    },
  ]

  function redo(post: Post): void {
    const redone = {
      id: randomUUID(),
      by: noa.id,
      note: 'Make the words larger.',
      at: new Date(service.now()).toISOString(),
      waits: null,
      ok: true,
    }
    const work = { kind: 'redo', redoId: redone.id, note: redone.note, approved: true } as const
    const made = make(post)
    store.change(postVersions, { postId: post.id }, { redo: redone })
    movePost(service, made, 'changes_requested', { making: { ...FRESH_MAKING, work } }, noa.id)
  }

  const ahead = nextChannelSlots(slotPlanOf(store, reels), now() + 1, STAGES.length)
  for (const [place, slot] of ahead.entries()) {
    STAGES[place]?.(addPost(service, reels, { slotAt: slot.at }, slot))
  }

  // Whatever the hour, Home opens on a full row. No Cadence has a Slot at a quarter to.
  const hour = now() - (now() % HOUR_MS)
  for (const [pipeline, hours] of [
    [pictures, 2],
    [reels, 3],
  ] as const) {
    const at = new Date(hour + hours * HOUR_MS + 45 * MINUTE_MS).toISOString()

    make(addPost(service, pipeline, { slotAt: at }))
  }

  for (const [pipeline, count] of [
    [pictures, 3],
    [stories, 1],
  ] as const) {
    for (const slot of nextChannelSlots(slotPlanOf(store, pipeline), now() + 1, count)) {
      make(addPost(service, pipeline, { slotAt: slot.at }, slot))
    }
  }
}

import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { nextChannelSlots } from '@vellora/records/pipelines/cadence/slots.ts'
import type { Service } from '../base/service-context.ts'
import { type Pipeline, slotPlanOf } from '../domain/pipelines.ts'
import { FRESH_MAKING } from '../domain/posts/makers.ts'
import { changePost, movePost } from '../domain/posts/post-moves.ts'
import { addPost } from '../domain/posts/post-slots.ts'
import type { Post } from '../domain/posts/posts.ts'
import { NOTED_FACTS } from './history.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoCast } from './people.ts'
import type { DemoPipelines } from './pipelines.ts'

type Stage = (post: Post) => unknown

/** A good week: most of what comes up is made, and a few Posts ask for a person. */
export function addDemoPosts(
  service: Service,
  { noa }: DemoCast,
  { reels, pictures, stories, films, byHand }: DemoPipelines,
  { pickUp, make, approve }: DemoMaker,
): void {
  const { store, now } = service

  function inMaking(post: Post): void {
    const progress = {
      step: { id: 'render', name: 'Render' },
      position: 3,
      of: 5,
      phase: 'started',
      at: new Date(now()).toISOString(),
      expectedMs: 4 * MINUTE_MS,
      ring: {
        stepsMs: [MINUTE_MS, MINUTE_MS, 2 * MINUTE_MS, 5 * MINUTE_MS, MINUTE_MS],
        workedMs: 4 * MINUTE_MS,
        guessMs: 2 * MINUTE_MS,
      },
    } as const
    changePost(service, pickUp(post), { making: { ...FRESH_MAKING, progress } })
  }
  const outOfUsage: Stage = post =>
    movePost(service, pickUp(post), 'waiting_for_ai_usage', { wait: { back: 'creating' } })
  const oneMoreShot: Stage = post => {
    const cost = {
      tool: 'higgsfield',
      step: 'Render',
      what: '1 more plate',
      why: 'The first one had six fingers.',
      ...{ extra: 4, spent: 12, approved: 12, newTotal: 16, balance: 200 },
    } as const
    movePost(service, pickUp(post, noa), 'waiting_for_cost_approval', { wait: { back: 'creating', cost } })
  }
  // On no Computer that is there, so that somebody else may take it over.
  const leftBehind: Stage = post => changePost(service, pickUp(post), { computerId: null })
  const unclaimed: Stage = () => undefined

  function fillNext(pipeline: Pipeline, ...stages: readonly Stage[]): void {
    const slots = nextChannelSlots(slotPlanOf(store, pipeline), now() + 1, stages.length)
    for (const [place, slot] of slots.entries()) {
      stages[place]?.(addPost(service, pipeline, { slotAt: slot.at }, slot))
    }
  }

  // Whatever the hour, Home opens on a full row. No Cadence has a Slot at a quarter to.
  const hour = now() - (now() % HOUR_MS)
  for (const [pipeline, hours, stage] of [
    [pictures, 2, make],
    [reels, 3, make],
    [reels, 5, inMaking],
  ] as const) {
    stage(
      addPost(service, pipeline, { slotAt: new Date(hour + hours * HOUR_MS + 45 * MINUTE_MS).toISOString() }),
    )
  }
  const byPerson: Stage = post => approve(changePost(service, post, { autonomy: 'approve_first' }))
  const noted: Stage = post => approve(post, NOTED_FACTS)
  fillNext(reels, approve, noted, leftBehind, noted, approve, noted, outOfUsage, noted, oneMoreShot)
  fillNext(pictures, approve, unclaimed, approve, approve)
  fillNext(stories, make, approve, approve)
  fillNext(films, approve, approve, unclaimed)
  fillNext(byHand, unclaimed, byPerson, byPerson)
}

import { randomUUID } from 'node:crypto'
import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { type FailureKind, makingFailureOf } from '@vellora/records/making/making-failure.ts'
import { creditCapReached } from '@vellora/records/making/paid/cost-approval.ts'
import { nextChannelSlots } from '@vellora/records/pipelines/cadence/slots.ts'
import type { Service } from '../base/service-context.ts'
import { addChannel } from '../domain/channels.ts'
import { slotPlanOf } from '../domain/pipelines.ts'
import { FRESH_MAKING } from '../domain/posts/makers.ts'
import { changePost, movePost } from '../domain/posts/post-moves.ts'
import { addPost } from '../domain/posts/post-slots.ts'
import { addTrialVersion } from '../domain/posts/post-versions.ts'
import { type AskedRedo, type Post, postVersions } from '../domain/posts/posts.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoCast } from './people.ts'
import { addWithRecipe, daily } from './pipelines.ts'
import { addTrial } from './trials.ts'

const STEP = { id: 'render', name: 'Render' }
const VOICE = { id: 'voice', name: 'Voice' }

/** The Page where things go wrong, so that the bakery can have a good week. All of it is Noa's to mend. */
export function addDemoGarden(
  service: Service,
  { noa, garden: { id: pageId } }: DemoCast,
  { pickUp, make, approve }: DemoMaker,
): void {
  const { store, now } = service
  const at = (ms: number) => new Date(now() + ms).toISOString()
  const instagram = addChannel(service, { pageId, platform: 'instagram', name: 'slow.garden' })
  const gone = addChannel(service, {
    pageId,
    platform: 'facebook',
    name: 'Old garden',
    state: 'disconnected',
  })
  const base = { pageId, channelIds: [instagram.id] }
  const cafe = addWithRecipe(service, 'kinetic', {
    ...base,
    name: 'Under the apple tree',
    goal: 'What the garden café bakes today.',
    state: 'live',
    cadence: daily('09:30'),
  })
  addWithRecipe(service, 'kinetic', {
    ...base,
    name: 'For the old guests',
    goal: 'What the garden was like in its first year.',
    state: 'paused',
    cadence: daily('15:00'),
    channelIds: [gone.id],
    pausedNoChannel: true,
  })
  addWithRecipe(service, 'kinetic', {
    ...base,
    name: 'Weekend tables',
    goal: 'What to book for Saturday.',
    state: 'paused',
    cadence: daily('13:30'),
    autopilotStop: { reason: 'maker_left', at: at(-3 * DAY_MS), maker: null, posts: [] },
  })

  const wait = { back: 'creating' } as const
  const fail = (post: Post, kind: FailureKind, why: string, paid: { readonly cap: number | null } | null) => {
    const failure = makingFailureOf({ kind, step: STEP, why, ...(paid && { tool: 'higgsfield', ...paid }) })
    return movePost(service, pickUp(post, noa), 'failed', { failure: { ...failure, at: at(0) } })
  }

  function redo(post: Post, note: string, waits: AskedRedo['waits']): void {
    const asked = { id: randomUUID(), by: noa.id, note, at: at(0), waits, ok: waits === null }
    const work = { kind: 'redo', redoId: asked.id, note, approved: asked.ok } as const
    const made = make(post, noa)
    store.change(postVersions, { postId: post.id }, { redo: asked })
    movePost(service, made, 'changes_requested', { making: { ...FRESH_MAKING, work } }, noa.id)
  }

  const stages: readonly ((post: Post) => unknown)[] = [
    post => fail(post, 'step_failed', 'The rendered video has no sound.', null),
    post => {
      const pause = { kind: 'credits', tool: 'higgsfield', step: STEP } as const
      movePost(service, pickUp(post, noa), 'waiting_for_tool_credits', { wait: { ...wait, pause } })
    },
    post => {
      const pause = { kind: 'sign_in', tool: 'elevenlabs', step: VOICE } as const
      movePost(service, pickUp(post, noa), 'waiting_for_tool_sign_in', { wait: { ...wait, pause } })
    },
    post => redo(post, 'Make the words larger.', null),
    post =>
      redo(post, 'Say it more calmly.', {
        step: VOICE.name,
        paid: [{ step: VOICE.name, amount: '300 credits' }],
      }),
    post => {
      make(post, noa)
      const recipeChange = { note: 'Show two loaves.', why: 'The Recipe draws one picture.', at: at(0) }
      store.change(postVersions, { postId: post.id }, { recipeChange })
    },
    post => changePost(service, make(post, noa), { heldBack: { note: 'A caption covers the loaf' } }),
    post =>
      fail(post, 'credit_cap', creditCapReached({ spent: 78, cap: 80, price: 4, call: 'plate' }), {
        cap: 80,
      }),
    post =>
      fail(
        post,
        'may_have_charged',
        'Higgsfield may have made and charged for the plate. Nothing was ordered again.',
        { cap: null },
      ),
    post => {
      const deleted = { by: noa.id, at: at(0) }
      movePost(service, approve(post), 'expired', { deleted }, noa.id)
    },
  ]
  const slots = nextChannelSlots(slotPlanOf(store, cafe), now() + 1, stages.length)
  for (const [place, slot] of slots.entries()) {
    stages[place]?.(addPost(service, cafe, { slotAt: slot.at }, slot))
  }
  make(addPost(service, cafe, { slotAt: at(-2 * HOUR_MS) }), noa)
  movePost(service, addPost(service, cafe, { slotAt: at(-DAY_MS) }), 'expired')

  const draft = (name: string) =>
    addWithRecipe(service, 'kinetic', {
      ...base,
      name,
      goal: 'What grows, and what it becomes.',
      cadence: daily('07:00'),
    })
  const files = [
    { step: VOICE, kind: 'voice', path: 'voice/voice.mp3' },
    { step: STEP, kind: 'page', path: 'render/page.html' },
  ] as const
  addTrialVersion(service, pickUp(addTrial(service, draft('Recipe cards'))), files, { elevenlabs: 212 })
  fail(addTrial(service, draft('Rain diary')), 'step_failed', 'The rendered video has no sound.', null)
}

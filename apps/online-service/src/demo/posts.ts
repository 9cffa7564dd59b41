import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { momentsBetween, nextChannelSlots } from '@vellora/records/pipelines/slots.ts'
import type { Service } from '../frame/service-parts.ts'
import { FRESH_MAKING } from '../store/makers.ts'
import { notifications } from '../store/notifications.ts'
import { slotPlanOf } from '../store/pipelines.ts'
import { setVersionFile } from '../store/post-files.ts'
import { movePost } from '../store/post-moves.ts'
import { addPost, keepSlots } from '../store/post-slots.ts'
import { addVersion } from '../store/post-versions.ts'
import { type Post, postChannels, posts, postVersions } from '../store/posts.ts'
import { computers } from '../store/sessions.ts'
import type { DemoCast } from './people.ts'
import type { DemoPipelines } from './pipelines.ts'

const HISTORY_MS = 14 * DAY_MS
const STEP = { id: 'render', name: 'Video' }
const COVERS = ['cover-1.jpg', 'cover-2.jpg', 'cover-3.jpg']
const LINES = [
  'Good bread takes a night',
  'Flour, water, salt and patience',
  'Listen to the crust',
  'The first loaf is for the baker',
  'Rye keeps its promises',
  'Steam makes it sing',
]

/** A Post in every state that making and approval know, and two weeks that went out. */
export function addDemoPosts(online: Service, { noa, amir }: DemoCast, pipelines: DemoPipelines): void {
  // Nobody wants mail from two weeks that never were.
  const service: Service = { ...online, mail: () => undefined }
  const { store, now } = service
  const covers = COVERS.map(name => service.files.add(mediaFile(name), 'image/jpeg'))
  const video = service.files.add(mediaFile('video.mp4'), 'video/mp4')
  let made = 0

  function pickUp(post: Post, maker = amir): Post {
    const computerId = store.find(computers, { personId: maker.id })?.id ?? null
    const pickedUpAt = new Date(now()).toISOString()
    return movePost(service, post, 'creating', {
      makerId: maker.id,
      computerId,
      pickedUpAt,
      making: FRESH_MAKING,
    })
  }

  function make(post: Post, maker = amir): Post {
    const line = LINES[made % LINES.length] ?? ''
    const cover = covers[made % covers.length]
    made += 1
    const place = { postId: post.id, version: 1, number: 1 }
    if (cover) setVersionFile(service, { ...place, kind: 'cover' }, cover.id)
    setVersionFile(service, { ...place, kind: 'video' }, video.id)
    const check = { passed: true, reason: null }
    const facts = {
      lengthSeconds: 6,
      creditsSpent: made % 3,
      checks: [check, check, check, check, check],
      words: { title: line, caption: `${line}.`, description: '', hashtags: ['bread', 'bakery'] },
      fix: null,
      redoNote: null,
    }
    const shown = cover ? { ms: 900, source: 'agent' as const, frames: [], bytes: cover.size } : null
    return addVersion(service, pickUp(post, maker), facts, { cover: shown, reel: null })
  }

  function approve(post: Post): Post {
    const approved = { by: noa.id, at: new Date(now()).toISOString() }
    return movePost(service, make(post), 'scheduled', { approved }, noa.id)
  }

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
    const redone = { id: randomUUID(), by: noa.id, note: 'Make the words larger.', waits: null, ok: true }
    const work = { kind: 'redo', redoId: redone.id, note: redone.note, approved: true } as const
    const made = make(post)
    store.change(postVersions, { postId: post.id }, { redo: redone })
    movePost(service, made, 'changes_requested', { making: { ...FRESH_MAKING, work } }, noa.id)
  }

  const { reels } = pipelines
  const ahead = nextChannelSlots(slotPlanOf(store, reels), now() + 1, STAGES.length)
  for (const [place, slot] of ahead.entries()) {
    STAGES[place]?.(addPost(service, reels, { slotAt: slot.at }, slot))
  }
  for (const { at } of momentsBetween(slotPlanOf(store, reels), now() - HISTORY_MS, now())) {
    const post = approve(addPost(service, reels, { slotAt: at }))
    store.change(postChannels, { postId: post.id }, { state: 'published', publishedAt: at })
    store.change(postVersions, { postId: post.id }, { createdAt: at })
    store.change(posts, { id: post.id }, { state: 'published', since: at })
    store.remove(notifications, { about: post.id })
  }
  for (const { id } of Object.values(pipelines)) keepSlots(service, id)
}

function mediaFile(name: string): Buffer {
  return readFileSync(join(import.meta.dirname, 'media', name))
}

/**
 * The local online service in a process of its own, which may be killed at any moment, and the people around it: they
 * plan Posts, answer what a making asks them, and look at what was handed in. `start-tortured-service.ts` starts it.
 */
import { existsSync, readFileSync } from 'node:fs'
import { addDemoPeople } from '@vellora/online-service/demo/people.ts'
import { addChannel } from '@vellora/online-service/domain/channels.ts'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { type Person, people } from '@vellora/online-service/domain/people/people.ts'
import { computers, startSession } from '@vellora/online-service/domain/people/sessions.ts'
import { addPipeline, addRecipeVersion, pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addPost } from '@vellora/online-service/domain/posts/post-slots.ts'
import { type Post, posts, postVersions, versionFiles } from '@vellora/online-service/domain/posts/posts.ts'
import { savedSteps, stepFilesOf } from '@vellora/online-service/domain/posts/step-results.ts'
import { startOnlineService } from '@vellora/online-service/service.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import type { MakingFailure } from '@vellora/records/making/making-failure.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import { coverOf, md5Of } from './made-files.ts'
import { TORTURED_STEPS } from './tortured-recipe.ts'

export type ServicePlace = { readonly dataFolder: string; readonly port: number }

export type ServiceOrder =
  | { readonly do: 'plan a Post' }
  | { readonly do: 'look'; readonly postId: string }
  /** Does what a Post that failed or waits asks its Maker for. */
  | { readonly do: 'help'; readonly postId: string; readonly orderAgain?: string | undefined }

/** Who makes the Posts, and where. */
export type ServiceStarted = { readonly address: string; readonly token: string; readonly pageId: string }

/** A Post as the online service has it. */
export type PostLook = {
  readonly postId: string
  readonly state: PostState | 'gone'
  readonly failure: MakingFailure | null
  readonly versions: number
  /** How many Notifications its Maker got that it waits for approval. */
  readonly announced: number
  readonly title: string | undefined
  /** The MD5 of each file that was handed in. */
  readonly files: Readonly<Record<string, string>>
  /** What its steps left online would not make one Post on another Computer. */
  readonly isMixedUp: boolean
}

const place: ServicePlace = JSON.parse(process.argv[2] ?? '{}')
const { address, service, stop } = await startOnlineService(place)
const { store } = service
const maker = store.list(people, {})[0] ?? firstMaker()
const computerId = store.find(computers, { personId: maker.id })?.id ?? ''

// On a full disk the log fails as an event, which would end the service.
process.stderr.on('error', () => {})
process.on('message', (order: ServiceOrder) => process.send?.(follow(order)))
process.on('disconnect', () => process.exit())
process.once('SIGTERM', () => void stop().then(() => process.exit()))
const started: ServiceStarted = {
  address,
  token: startSession(service, maker, { computerId }),
  pageId: store.list(pipelines, {})[0]?.pageId ?? '',
}
process.send?.(started)

function follow(order: ServiceOrder): PostLook {
  if (order.do === 'plan a Post') return lookAt(planPost().id)
  if (order.do === 'help') help(order.postId, order.orderAgain)
  return lookAt(order.postId)
}

function planPost(): Post {
  const [pipeline] = store.list(pipelines, {})
  if (!pipeline) throw new Error('There is no Pipeline to plan a Post for.')
  return addPost(service, pipeline, { slotAt: new Date(service.now() + 7 * DAY_MS).toISOString() })
}

function help(postId: string, orderAgain: string | undefined): void {
  const post = store.find(posts, { id: postId })
  if (!post?.making) return
  const { orderAgain: _, ...making } = post.making
  if (post.state === 'failed') {
    const retried = { ...making, stepRetries: making.stepRetries + 1, ...(orderAgain && { orderAgain }) }
    movePost(service, post, 'creating', { making: retried })
  } else if (post.wait?.cost) {
    const { tool, extra } = post.wait.cost
    const costExtras = { ...making.costExtras, [tool]: (making.costExtras[tool] ?? 0) + extra }
    movePost(service, post, post.wait.back, {
      making: { ...post.making, costExtras, costOks: making.costOks + 1 },
    })
  } else if (post.wait?.pause) {
    movePost(service, post, post.wait.back)
  }
}

function lookAt(postId: string): PostLook {
  const post = store.find(posts, { id: postId })
  const versions = store.list(postVersions, { postId })
  const files = store.list(versionFiles, { postId }).flatMap(({ kind, fileId }) => {
    const path = service.files.pathOf(fileId)
    return existsSync(path) ? [[kind, md5Of(readFileSync(path))]] : []
  })
  return {
    postId,
    state: post?.state ?? 'gone',
    failure: post?.failure ?? null,
    versions: versions.length,
    announced: store.count(notifications, {
      about: postId,
      event: 'post_needs_approval',
      personId: maker.id,
    }),
    title: versions[0]?.words?.title,
    files: Object.fromEntries(files),
    isMixedUp: isMixedUp(postId),
  }
}

/** A video names the layout that it was made by, and a cover names its video. */
function isMixedUp(postId: string): boolean {
  const results = savedSteps(store, postId, 1)
  const layout = results.find(({ step, state }) => step === 'layout' && state === 'done')
  const isVideoDone = results.some(({ step, state }) => step === 'video' && state === 'done')
  if (!layout || !isVideoDone) return false
  const kept = stepFilesOf(store, postId, 1).filter(({ stepId }) => stepId === 'video')
  const [cover, video] = kept.map(({ fileId }) => readFileSync(service.files.pathOf(fileId)))
  return !cover || !video?.includes(String(layout.text?.title)) || !coverOf(video).equals(cover)
}

/** Noa, on a Page with a Pipeline to make Posts by. */
function firstMaker(): Person {
  return store.transaction(() => {
    const { noa, bakery } = addDemoPeople(service, '')
    const pageId = bakery.id
    const { id: channelId } = addChannel(service, { pageId, platform: 'instagram', name: 'hollow.bakery' })
    const pipeline = addPipeline(service, { pageId, name: 'Daily bread', channelIds: [channelId] })
    addRecipeVersion(service, { pipelineId: pipeline.id, example: 'storybook', steps: TORTURED_STEPS })
    return noa
  })
}

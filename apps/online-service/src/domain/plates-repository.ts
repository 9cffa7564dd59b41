import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { dayInZone, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { isPostFolderPath } from '@vellora/records/recipes/post-folder-paths.ts'
import { GROK_DONE_FILE } from '@vellora/records/steps/tools/grok-plates.ts'
import { writeWhole } from '../base/data-folder.ts'
import { eachAlone } from '../base/each-alone.ts'
import type { Service } from '../base/service-context.ts'
import { pages } from './pages.ts'
import { movePost } from './posts/post-moves.ts'
import { goesOutAt } from './posts/post-times.ts'
import { type Post, posts } from './posts/posts.ts'

const REQUEST_FILE = 'request.json'
/** How long a Post waits for Grok when it asks on the day that it goes out. */
const LATE_WAIT_MS = HOUR_MS
/** What the steps after the plates are given before the Post goes out. */
const REST_MADE_IN_MS = 2 * HOUR_MS

export type WrittenRequest = {
  readonly commit: string
  readonly outcome: 'created' | 'updated' | 'unchanged'
}

/** Leaves a request where whoever plays Grok finds it. */
export function writePlatesRequest(
  { plates }: Service,
  via: string,
  request: string,
  content: string,
): WrittenRequest {
  const file = join(plates, ...via.split('/'), request, REQUEST_FILE)
  const before = existsSync(file) ? readFileSync(file, 'utf8') : undefined
  if (before !== content) {
    mkdirSync(dirname(file), { recursive: true })
    writeWhole(file, content)
  }
  const commit = createHash('sha1').update(`${via} ${request} ${content}`).digest('hex')
  if (before === undefined) return { commit, outcome: 'created' }
  return { commit, outcome: before === content ? 'unchanged' : 'updated' }
}

/** A file of the repository; `undefined` when it is not there. */
export function platesFile({ plates }: Service, via: string, path: string): Buffer | undefined {
  if (!isPostFolderPath(path)) return undefined
  const file = join(plates, ...via.split('/'), ...path.split('/'))
  return existsSync(file) ? readFileSync(file) : undefined
}

/** Until when a request that is sent now waits: early on the day that its Post goes out, else for a while. */
export function platesWait({ store, now }: Service, { pageId, slotAt, trial }: Post) {
  const timeZone = store.find(pages, { id: pageId })?.timeZone ?? 'UTC'
  const early = trial ? 0 : Date.parse(`${dayInZone(slotAt, timeZone)}T04:00:00.000Z`)
  const isLate = early <= now()
  return { until: new Date(isLate ? now() + LATE_WAIT_MS : early).toISOString(), isLate }
}

/** When a Post stops waiting for Grok, if it waits. It may go out before that morning, or have been moved since. */
export function platesDueAt({ store }: Pick<Service, 'store'>, post: Post): string | undefined {
  const { state, plates } = post
  if (state !== 'waiting_for_grok_plates' || !plates) return undefined
  const latest = Math.max(
    Date.parse(goesOutAt(store, post)) - REST_MADE_IN_MS,
    Date.parse(plates.sentAt) + LATE_WAIT_MS,
  )
  return new Date(Math.min(Date.parse(plates.until), latest)).toISOString()
}

/** Wakes the Posts whose plates are there, and those that have waited long enough. */
export function passPlates(service: Service): void {
  eachAlone(service.store.list(posts, { state: 'waiting_for_grok_plates' }), post => {
    const { plates, wait } = post
    const dueAt = platesDueAt(service, post)
    if (!plates || !wait || dueAt === undefined) return
    const isDone = platesFile(service, plates.via, `${plates.request}/${GROK_DONE_FILE}`) !== undefined
    if (isDone || Date.parse(dueAt) <= service.now()) movePost(service, post, wait.back)
  })
}

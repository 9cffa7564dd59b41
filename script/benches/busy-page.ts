import { DAY_MS, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import type { Service } from '../../apps/online-service/src/base/service-context.ts'
import { createDemoMaker } from '../../apps/online-service/src/demo/maker.ts'
import { people } from '../../apps/online-service/src/domain/people/people.ts'
import { type Pipeline, pipelines } from '../../apps/online-service/src/domain/pipelines.ts'
import { addPost } from '../../apps/online-service/src/domain/posts/post-slots.ts'

const PUBLISHED_FOR_EACH = 15

/** Hollow Bakery after a long time: Posts with covers that wait for approval this week, and many more that Noa made before. */
export function addBusyPage(service: Service, waiting: number): void {
  const { store, now } = service
  const pipeline = store.find(pipelines, { name: 'Bread in one line' })
  const noa = store.find(people, { username: 'noa' })
  const amir = store.find(people, { username: 'amir' })
  if (!pipeline || !noa || !amir) throw new Error('The demo has changed.')
  const { make } = createDemoMaker(service, { noa, amir })
  const step = (6 * DAY_MS) / waiting
  for (let number = 0; number < waiting; number++) {
    make(
      addPost(service, pipeline, {
        slotAt: time(now() + HOUR_MS + number * step),
        autonomy: 'approve_first',
      }),
    )
  }
  addPublished(service, pipeline, waiting * PUBLISHED_FOR_EACH, noa.id)
}

function addPublished(service: Service, pipeline: Pipeline, count: number, makerId: string) {
  const from = service.now() - 700 * DAY_MS
  for (let number = 0; number < count; number++) {
    const slotAt = time(from + (number * 600 * DAY_MS) / count)
    addPost(service, pipeline, { slotAt, makerId, state: 'published' })
  }
}

const time = (ms: number) => new Date(ms).toISOString()

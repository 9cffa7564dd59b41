import { clockInZone, DAY_MS, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import { expect, test } from 'vitest'
import { livePipeline } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { addChannel } from '../channels.ts'
import { passExpiry } from './post-expiry.ts'
import { postChannels, posts } from './posts.ts'

const ZONE = 'Europe/London'
const timeOf = (at: string) => clockInZone(at, ZONE).time
const own = (channelId: string, time: string) => [{ channelId, time, timeZone: ZONE }]

test("after a Channel's own time, today's Post goes there with the others, also under a new Cadence and its Undo", async () => {
  const { service, ask, join, makePage, passTime } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const at = instantOnClock(ZONE, dayInZone(service.now() + DAY_MS, ZONE), '13:00')
  passTime(Date.parse(at) - service.now())
  const { id: tiktok } = addChannel(service, { pageId, platform: 'tiktok', name: 'hollow' })
  const cadence = [{ period: 'day', time: '18:00', channelTimes: own(tiktok, '12:00') }] as const
  const { pipeline } = livePipeline(service, pageId, { channelIds: [tiktok], cadence })
  const planned = () => {
    passExpiry(service)
    return service.store.list(posts, { pipelineId: pipeline.id }, 'slotAt').map(({ id, state, slotAt }) => {
      const [place] = service.store.list(postChannels, { postId: id })
      return [state, timeOf(slotAt), place?.publishAt ? timeOf(place.publishAt) : null]
    })
  }
  const before = planned()
  expect(before).toEqual([
    ['unclaimed', '18:00', null],
    ['unclaimed', '18:00', '12:00'],
    ['unclaimed', '18:00', '12:00'],
  ])

  const path = `/pages/${pageId}/pipelines/${pipeline.id}/cadence`
  const later = [{ period: 'day', time: '19:00', channelTimes: own(tiktok, '11:00') }]
  const save = (json: object) => ask('POST', path, { token: noa.token, json })
  const { body } = await save({ basedOn: cadence, cadence: later })
  expect(planned()[0]).toEqual(['unclaimed', '19:00', null])
  const undoes = Reflect.get(Object(body), 'savedAt')
  expect(await save({ basedOn: later, cadence, undoes })).toMatchObject({ status: 200 })
  expect(planned()).toEqual(before)
})

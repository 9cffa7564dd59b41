import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { BEST_TIME_POSTS } from '@vellora/records/pipelines/best-time.ts'
import type { BestTimeChannel } from '@vellora/records/pipelines/pipeline-settings.ts'
import type { Service } from '../frame/service-context.ts'
import { channelsOf, type Pipeline, slotPlanOf } from './pipelines.ts'
import { numbersOf } from './post-numbers.ts'
import { engagementCell, publishedOn } from './stats.ts'

/** What Best time has learned about each of a Pipeline's Channels, from all that went out on it. */
export function bestTimeChannels({ store, now }: Service, pipeline: Pipeline): readonly BestTimeChannel[] {
  const { pageTimeZone } = slotPlanOf(store, pipeline)
  return channelsOf(store, pipeline).map(channel => {
    const counted = publishedOn(store, channel).flatMap(publishing => {
      const { publishedAt, isStory } = publishing
      const numbers = numbersOf(publishing, now())
      if (!numbers || !publishedAt || isStory) return []
      return { publishing, numbers, hour: Math.floor(clockInZone(publishedAt, pageTimeZone).minutes / 60) }
    })
    const [best] = [...Map.groupBy(counted, ({ hour }) => hour)]
      .map(([hour, reached]) => ({ hour, rate: engagementCell(reached).value ?? 0 }))
      .toSorted((one, other) => other.rate - one.rate)
    const bestHour = best && counted.length >= BEST_TIME_POSTS ? best.hour : null
    return { channelId: channel.id, posts: counted.length, bestHour }
  })
}

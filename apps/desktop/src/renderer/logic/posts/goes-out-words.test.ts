import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { expect, test } from 'vitest'
import { goesOutTimes, otherDayWords } from './goes-out-words.ts'

const ZONE = 'Asia/Jerusalem'
const POST_TIME = '2026-03-10T14:00:00.000Z'
const NOW = Date.parse('2026-03-10T08:20:00Z')
const EVENING = '2026-03-10T18:00:00.000Z'

function channel(platform: PostChannel['platform'], publishAt: string | null, included = true): PostChannel {
  const where = { channelId: platform, platform, name: 'bakery', included, publishAt }
  return { ...where, state: 'scheduled', publishedAt: null, lastError: null }
}
const onTiktok = channel('tiktok', null)
const onFacebook = channel('facebook', EVENING)
const asStory = { ...onFacebook, placement: 'story' } as const

test.each([
  ['all at its time', { channels: [onTiktok] }, [POST_TIME, 1, '']],
  [
    'a Channel and its Story later, another not at all',
    { channels: [onTiktok, onFacebook, channel('x', null, false)], stories: [asStory] },
    [POST_TIME, 3, 'Facebook and Facebook Story at 20:00'],
  ],
  [
    'a Channel, while another is disconnected',
    { channels: [onTiktok, { ...onFacebook, login: 'disconnected' } as const] },
    [POST_TIME, 1, ''],
  ],
  [
    'a Channel whose login ended after that',
    { channels: [{ ...onTiktok, state: 'published', login: 'login_expired' } as const, onFacebook] },
    [POST_TIME, 2, 'Facebook at 20:00'],
  ],
  ['none at its time', { channels: [onFacebook] }, [EVENING, 1, '']],
  [
    'one on another day',
    { channels: [onTiktok, channel('x', '2026-03-11T07:00:00.000Z')] },
    [POST_TIME, 2, 'X tomorrow 09:00'],
  ],
])('a Post that goes out with %s', (_, post, [at, reached, others]) => {
  expect(goesOutTimes(post, POST_TIME, NOW, ZONE)).toEqual({ at, reached, others })
})

test.each([
  ['a Channel of its own', POST_TIME, '2026-03-11T07:00:00.000Z', 'X tomorrow 09:00'],
  ['the whole Post', '2026-03-11T14:00:00.000Z', EVENING, 'TikTok tomorrow 16:00'],
  ['nothing but the hour', EVENING, null, ''],
])('what was moved off the day of its Slot is named: %s', (_, publishAt, own, moved) => {
  const post = { slotAt: POST_TIME, publishAt, channels: [onTiktok, channel('x', own)] }
  expect(otherDayWords(post, NOW, ZONE)).toBe(moved)
})

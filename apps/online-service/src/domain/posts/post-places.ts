import type { ChannelRef } from '@vellora/records/channels/channel-login.ts'
import { narrowed, type RowOf, type Store, table } from '../../base/database.ts'
import { type Channel, channels } from '../channels.ts'
import { type PostChannelRow, postChannels } from './posts.ts'

/** A Post's row on a Channel, with that Channel. */
export type Place = PostChannelRow & { readonly channel: Channel }

/** The few columns of a place that lists need, with how its Channel is now. */
const placeNow = table('postChannels', {
  ...narrowed(postChannels, 'channelId', 'included', 'story', 'state', 'publishAt', 'facts').columns,
  platform: channels.columns.platform,
  login: channels.columns.state,
})
export type PlaceNow = RowOf<typeof placeNow>

/** A cross join begins with the Post's few rows, whatever SQLite thinks of the index of what each Channel published. */
const PLACES_OF_POST = `
  SELECT channelId, included, story, postChannels.state, publishAt, facts, platform, channels.state AS login
  FROM postChannels CROSS JOIN channels ON channels.id = channelId WHERE postId = ? ORDER BY channelId, story`

export function placesNow(store: Store, postId: string): readonly PlaceNow[] {
  return store.select(placeNow, PLACES_OF_POST, postId)
}

export function placesOf(store: Store, postId: string): readonly Place[] {
  return store.list(postChannels, { postId }, 'rowid').flatMap(row => {
    const channel = store.find(channels, { id: row.channelId })
    return channel ? [{ ...row, channel }] : []
  })
}

export function tickedPlaces(store: Store, postId: string): readonly Place[] {
  return placesOf(store, postId).filter(({ included }) => included)
}

export function changePlace(
  store: Store,
  { postId, channelId, story }: Place,
  change: Partial<PostChannelRow>,
): void {
  store.change(postChannels, { postId, channelId, story }, change)
}

/** Whether nothing was tried there yet. */
export function isUntried({ state }: Pick<PostChannelRow, 'state'>): boolean {
  return state === 'waiting' || state === 'scheduled'
}

/** Whether the platform has it, or is being given it. */
export function isOut({ state }: Place): boolean {
  return state === 'publishing' || state === 'processing_on_tiktok' || state === 'published'
}

/** Whether it stood ready at its time, and the service was away. */
export function wasMissed(rows: readonly Pick<PostChannelRow, 'facts'>[]): boolean {
  return rows.some(({ facts }) => facts.missedAt !== undefined)
}

/** On how many Channels a Post is out. One that was disconnected takes no part any more. */
export function outcomeOn(rows: readonly Pick<PostChannelRow, 'included' | 'state' | 'facts'>[]) {
  const takingPart = rows.filter(
    ({ included, state, facts }) => included && (state !== 'skipped' || facts.skipReason !== undefined),
  )
  return {
    published: takingPart.filter(({ state }) => state === 'published').length,
    of: takingPart.length,
  }
}

/** Each Channel once, also where a Story goes out beside the Post. */
export function channelRefs(places: readonly Place[]): readonly ChannelRef[] {
  const platforms = new Map(places.map(({ channel }) => [channel.id, channel.platform]))
  return [...platforms].map(([channelId, platform]) => ({ channelId, platform }))
}

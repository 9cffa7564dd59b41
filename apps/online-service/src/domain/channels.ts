import { randomUUID } from 'node:crypto'
import { CHANNEL_STATES, PLATFORMS } from '@vellora/records/channels/channel.ts'
import { oneOf, type RowOf, table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'

/** What an account on its platform does with a Post that Vellora sends it. */
export const ACCOUNT_WAYS = ['posts', 'refuses', 'login_ends'] as const

/** One that was disconnected stays, since past Posts name it; the same account connected again takes its row. */
export const channels = table('channels', {
  id: 'text',
  pageId: 'text',
  platform: oneOf(PLATFORMS),
  name: 'text',
  state: oneOf(CHANNEL_STATES),
  loginExpiredAt: 'text?',
  coverNote: 'text?',
  account: oneOf(ACCOUNT_WAYS),
  connectedAt: 'text',
})
export type Channel = RowOf<typeof channels>

/** How many Posts a month may go to X; a Page without a row has no limit. */
export const xAllowances = table('xAllowances', { pageId: 'text', ofAMonth: 'number' })

export const CHANNEL_TABLES = `
  CREATE TABLE channels (
    id TEXT PRIMARY KEY,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    platform TEXT NOT NULL,
    name TEXT NOT NULL,
    state TEXT NOT NULL,
    loginExpiredAt TEXT,
    coverNote TEXT,
    account TEXT NOT NULL,
    connectedAt TEXT NOT NULL
  ) STRICT;
  CREATE INDEX channelsOfPage ON channels (pageId);
  CREATE TABLE xAllowances (
    pageId TEXT PRIMARY KEY REFERENCES pages (id) ON DELETE CASCADE,
    ofAMonth INTEGER NOT NULL
  ) STRICT;
`

/** A Channel that was just connected; what is not said takes its usual value. */
export function addChannel(
  { store, now }: Pick<Service, 'store' | 'now'>,
  given: Pick<Channel, 'pageId' | 'platform' | 'name'> & Partial<Channel>,
): Channel {
  const channel: Channel = {
    id: randomUUID(),
    state: 'connected',
    loginExpiredAt: null,
    coverNote: null,
    account: 'posts',
    connectedAt: new Date(now()).toISOString(),
    ...given,
  }
  store.insert(channels, channel)
  return channel
}

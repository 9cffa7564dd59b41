import { CHANNEL_STATES, PLATFORMS } from '@vellora/records/channels/channel.ts'
import { oneOf, type RowOf, table } from './database.ts'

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
`

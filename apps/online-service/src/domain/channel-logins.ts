import { PLATFORMS, type Platform } from '@vellora/records/channels/channel.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS } from '@vellora/records/people/page.ts'
import { oneOf, type RowOf, table } from '../base/database.ts'
import { hashToken, newToken } from '../base/secrets.ts'
import type { Service } from '../base/service-context.ts'
import { addChannel, type Channel, channels } from './channels.ts'
import { settle } from './notifications.ts'
import { memberAccess } from './pages.ts'

const LOGIN_LASTS_MS = HOUR_MS

/** A platform's log-in that a Manager began and has not finished. */
const channelLogins = table('channelLogins', {
  tokenHash: 'text',
  pageId: 'text',
  personId: 'text',
  platform: oneOf(PLATFORMS),
  expiresAt: 'text',
})
export type ChannelLogin = RowOf<typeof channelLogins>

export const CHANNEL_LOGIN_TABLES = `
  CREATE TABLE channelLogins (
    tokenHash TEXT PRIMARY KEY,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    platform TEXT NOT NULL,
    expiresAt TEXT NOT NULL
  ) STRICT;
`

/** Returns the token of the log-in page. */
export function beginLogin(
  { store, now }: Service,
  login: { readonly pageId: string; readonly personId: string; readonly platform: Platform },
): string {
  const token = newToken()
  const expiresAt = new Date(now() + LOGIN_LASTS_MS).toISOString()
  store.run('DELETE FROM channelLogins WHERE expiresAt <= ?', new Date(now()).toISOString())
  store.insert(channelLogins, { ...login, tokenHash: hashToken(token), expiresAt })
  return token
}

/** A log-in stays open for an hour, and only while the person who began it is still a Manager. */
export function openLogin(service: Service, token: string): ChannelLogin | undefined {
  const login = service.store.find(channelLogins, { tokenHash: hashToken(token) })
  if (!login || Date.parse(login.expiresAt) <= service.now()) return undefined
  const access = memberAccess(service, login.pageId, login.personId)
  return accessAtLeast(access, CONNECT_CHANNELS_ACCESS) ? login : undefined
}

/** Connects the account; one that the Page has had before gets its Channel back. */
export function finishLogin(
  service: Service,
  { tokenHash, pageId, personId, platform }: ChannelLogin,
  { name, account }: Pick<Channel, 'name' | 'account'>,
): void {
  const { store, live, now } = service
  const known = store
    .list(channels, { pageId, platform })
    .find(channel => channel.name.toLowerCase() === name.toLowerCase())
  store.transaction(() => {
    store.remove(channelLogins, { tokenHash })
    if (!known) return addChannel(service, { pageId, platform, name, account })
    const connectedAt = new Date(now()).toISOString()
    store.change(
      channels,
      { id: known.id },
      { state: 'connected', loginExpiredAt: null, account, connectedAt },
    )
    return settle(service, { pageId, event: 'channel_login_expired', about: known.id }, personId)
  })
  for (const change of ['channels', 'posts'] as const) live.changed(pageId, change)
}

import { onlineChannelsScreen } from '../../page-settings/channels-screen-source.ts'
import { onlinePageSettings } from '../../page-settings/page-settings-source.ts'
import { onlinePageLogo, onlineUserPhoto } from '../../page-settings/stored-pictures-source.ts'
import { serveChannelsScreen } from '../handlers/channels-screen.ts'
import { servePageLogo, serveUserPhoto } from '../handlers/logos-and-photos.ts'
import { servePageSettings } from '../handlers/page-settings.ts'
import type { WiringContext } from './context.ts'

export function wirePageSettings({ link, fromOnline, session }: WiringContext): void {
  serveChannelsScreen(link, fromOnline(onlineChannelsScreen))
  servePageSettings(link, fromOnline(onlinePageSettings))
  servePageLogo(link, fromOnline(onlinePageLogo))
  serveUserPhoto(link, { source: fromOnline(onlineUserPhoto), onChanged: session.retry })
}

import { callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { ChannelsScreenSource } from './channels-screen-source.ts'
import type { PageSettingsSource } from './page-settings-source.ts'

/** The window's calls about a Page's own settings. */
export const PAGE_SETTINGS_CHANNELS = {
  ...callsTo<Omit<PageSettingsSource, 'delete'>>({
    read: 'page-settings:read',
    change: 'page-settings:change',
  }),
  delete: tryCall<[pageId: string, typedName: string], { readonly deleted: true }>('page-settings:delete'),
}

/** The calls of the Channels screen. Connecting a Channel is `connectChannel` of the first run. */
export const CHANNELS_SCREEN_CHANNELS = callsTo<ChannelsScreenSource>({
  read: 'channels-screen:read',
  disconnect: 'channels-screen:disconnect',
})

/** The window's calls about a Page's logo. */
export const PAGE_LOGO_CHANNELS = {
  /** Answers the logo as a `data:` address. */
  read: tryCall<[pageId: string, logoId: string], string>('page-logo:read'),
  /** Answers the new logo's id. */
  set: tryCall<[pageId: string, png: Uint8Array | ArrayBuffer], string>('page-logo:set'),
  remove: tryCall<[pageId: string], null>('page-logo:remove'),
}

import type { PageChannels } from '@vellora/records/channels/channels-screen.ts'
import type { PageEdit, PageSettings, SavedPage } from '@vellora/records/people/page-settings.ts'
import { tryCall } from '@vellora/records/window/window-call.ts'

/** The window's calls about a Page's own settings. */
export const PAGE_SETTINGS_CHANNELS = {
  read: tryCall<[pageId: string], PageSettings>('page-settings:read'),
  change: tryCall<[pageId: string, edit: PageEdit], SavedPage>('page-settings:change'),
  delete: tryCall<[pageId: string, typedName: string], { readonly deleted: true }>('page-settings:delete'),
}

/** The calls of the Channels screen. Connecting a Channel is `connectChannel` of the first run. */
export const CHANNELS_SCREEN_CHANNELS = {
  read: tryCall<[pageId: string], PageChannels>('channels-screen:read'),
  /** Answers the names of the Pipelines that paused with the Channel. */
  disconnect: tryCall<[pageId: string, channelId: string], readonly string[]>('channels-screen:disconnect'),
}

/** The window's calls about a Page's logo. */
export const PAGE_LOGO_CHANNELS = {
  /** Answers the logo as a `data:` address. */
  read: tryCall<[pageId: string, logoId: string], string>('page-logo:read'),
  /** Answers the new logo's id. */
  set: tryCall<[pageId: string, png: Uint8Array | ArrayBuffer], string>('page-logo:set'),
  remove: tryCall<[pageId: string], null>('page-logo:remove'),
}

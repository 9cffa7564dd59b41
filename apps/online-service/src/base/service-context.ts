import type { PageCounts } from '@vellora/records/people/page-settings.ts'
import type { Migrations, Store } from './database.ts'
import type { Files } from './files.ts'
import type { Limits } from './limits.ts'
import type { Live } from './live.ts'
import type { Letter } from './mail.ts'
import type { Settings } from './settings.ts'
import type { SignedLinks } from './signed-links.ts'
import type { Turns } from './turns.ts'
import type { Uploads } from './uploads.ts'

/** All that a handler may use. */
export type Service = {
  /** The service's own origin. */
  readonly address: string
  /** Another one after each start, for what ends with the service. */
  readonly run: string
  readonly now: () => number
  readonly settings: () => Settings
  readonly store: Store
  readonly files: Files
  readonly uploads: Uploads
  readonly links: SignedLinks
  /** The folder that plays the plates repository. */
  readonly plates: string
  /** Outside the data folder: a backup of the data doesn't take it along. Without one, older data goes unnoticed. */
  readonly stateFolder: string | undefined
  readonly limits: Limits
  readonly turns: Turns
  readonly live: Live
  readonly mail: (letter: Letter) => void
  readonly areas: readonly AreaWork[]
}

/** What one part of the service does besides answering. */
export type AreaWork = {
  readonly migrations?: Migrations
  /** Runs at the start and then every few seconds: what changes by time alone. */
  readonly timePasses?: (service: Service) => void
  /** This area's part of the counts in a Page's settings. */
  readonly pageCounts?: (service: Service, pageId: string) => Partial<PageCounts>
  /** A Page is about to go, and all rows that refer to it: the files behind them go here. */
  readonly pageDeleted?: (service: Service, pageId: string) => void
  /** Somebody left a Page, or only looks at it now. Returns how many Posts that they were making went back. */
  readonly makesNoLonger?: (service: Service, pageId: string, personId: string) => number
}

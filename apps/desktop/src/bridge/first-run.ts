import type { FirstRun } from '@vellora/records/people/first-run.ts'
import type { GuideRecord } from '@vellora/records/people/guide-record.ts'
import type { PageScope } from '@vellora/records/people/page-choices.ts'
import { FIRST_RUN_CHANNELS, GUIDES_CHANNELS, PAGE_CHOICE_CHANNELS } from '../home/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { operation } from './frame.ts'

/** How far the signed-in person got in the first run. */
export const firstRunApi = (host: BridgeHost) => ({
  read: operation<[], FirstRun | undefined>(host, FIRST_RUN_CHANNELS.read),
  keep: operation<[run: FirstRun], void>(host, FIRST_RUN_CHANNELS.keep),
})

/** The Page, or all Pages, that the person last chose to see on this Computer. */
export const pageChoiceApi = (host: BridgeHost) => ({
  /** The Page may be gone by now. */
  read: operation<[], PageScope | undefined>(host, PAGE_CHOICE_CHANNELS.read),
  remember: operation<[scope: PageScope], void>(host, PAGE_CHOICE_CHANNELS.remember),
})

/** The guides that have opened for the person, and whether guides open by themselves. */
export const guidesApi = (host: BridgeHost) => ({
  read: operation<[], GuideRecord | undefined>(host, GUIDES_CHANNELS.read),
  keep: operation<[record: GuideRecord], void>(host, GUIDES_CHANNELS.keep),
})

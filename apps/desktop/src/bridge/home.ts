import type { HomeState } from '@vellora/records/posts/home/home-rows.ts'
import { HOME_CHANNELS } from '../home/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { listener, operation } from './frame.ts'

/** The person's Pages, and the Posts that ask something of them. */
export const homeApi = (host: BridgeHost) => ({
  state: operation<[], HomeState>(host, HOME_CHANNELS.state),
  /** For after a read that failed. What it brings arrives as a change. */
  refresh: operation<[], void>(host, HOME_CHANNELS.refresh),
  onChange: listener<HomeState>(host, HOME_CHANNELS.changed),
})

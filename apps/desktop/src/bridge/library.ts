import type { WindowCallAnswer } from '@vellora/records/core/window-call.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { LIBRARY_CHANNELS } from '../library/channels.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { operation } from './frame.ts'

export const libraryApi = (host: BridgeHost) => ({
  /** The signed-in person's Pages. */
  pages: operation<[], WindowCallAnswer<readonly MyPage[]>>(host, LIBRARY_CHANNELS.pages),
})

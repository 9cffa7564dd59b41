import { tryCall } from '@vellora/records/core/window-call.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'

export const LIBRARY_CHANNELS = {
  /** The signed-in person's Pages. */
  pages: tryCall<[], readonly MyPage[]>('library:pages'),
}

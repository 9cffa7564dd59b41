import { LIBRARY_CHANNELS } from '../../library/channels.ts'
import type { MyPagesSource } from '../../library/my-pages-source.ts'
import { answeringOnlyTo } from '../window-calls/app-page.ts'
import { notSetUp, reading } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const READ = 'read the Library'

/** There are no sources in a build without an online service. */
export function serveLibrary(link: WindowLink, myPages: MyPagesSource | undefined): void {
  link.handleWindowCalls({
    [LIBRARY_CHANNELS.pages]: answeringOnlyTo(link.pageUrl)(() =>
      reading(READ, () => {
        if (!myPages) throw notSetUp(READ)
        return myPages.pages()
      }),
    ),
  })
}

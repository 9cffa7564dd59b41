import { LIBRARY_CHANNELS } from '../../library/channels.ts'
import type { MyPagesSource } from '../../library/my-pages-source.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveLibrary(link: WindowLink, myPages: MyPagesSource | undefined): void {
  link.handleWindowCalls(libraryHandlers(myPages))
}

export function libraryHandlers(myPages: MyPagesSource | undefined): WindowHandlers {
  const online = answeringFrom(myPages)
  return handlersOf(LIBRARY_CHANNELS, {
    pages: online('read the Library', source => source.pages()),
  })
}

import { type LibraryView, libraryNow } from '@vellora/records/library/library-view.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { rememberedAnswer } from '../kit/state/reader.ts'

/** More than fit into a large window, and all that most Libraries hold. */
const FIRST_ASSETS = 200

/** The whole Library. Of one that was read before, only what has changed is asked for. */
export async function readLibrary(pageId: string): Promise<WindowCallAnswer<LibraryView>> {
  const known = rememberedAnswer(libraryBeginning(pageId))
  if (!known || known.counts) return window.vellora.library.view(pageId)
  const answer = await window.vellora.library.view(pageId, undefined, known.asOf)
  return answer.ok ? { ...answer, value: libraryNow(known, answer.value) } : answer
}

/** What a Library shows first. */
export function libraryBeginning(pageId: string) {
  return {
    ask: () => window.vellora.library.view(pageId, FIRST_ASSETS),
    key: pageId,
    remember: 'library.view',
  }
}

/** The settings that say how the Library is laid out. */
export function libraryLayoutSettings() {
  return { ask: window.vellora.settings.computer, key: 'computer', remember: 'settings.computer' }
}

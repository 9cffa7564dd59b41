/** More than fit into a large window, and all that most Libraries hold. */
const FIRST_ASSETS = 200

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

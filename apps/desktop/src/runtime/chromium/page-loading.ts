import type { OpenPage } from './browser.ts'

export type PageLoading = {
  /** To be called with each address that the page is sent to. */
  readonly begin: (address: string) => void
  readonly follow: (opened: OpenPage) => void
}

type PageLoadingDeps = {
  readonly load: (address: string) => void
  readonly onDocument: () => void
  /** Called once, whatever the window loads later. */
  readonly onFirstPaint: () => void
}

/** Follows a window's page from document to document, and loads one again that was stopped on its way. */
export function createPageLoading({ load, onDocument, onFirstPaint }: PageLoadingDeps): PageLoading {
  /** The requested address, until its page has finished loading. */
  let coming: string | undefined
  let hasPainted = false

  /** Escape stops a page on its way, and would leave an empty window. One that has crashed does not answer. */
  async function loadAgain({ session }: OpenPage) {
    await session.ask('Runtime.evaluate', { expression: '0' })
    if (coming !== undefined) load(coming)
  }

  return {
    begin(address) {
      coming = address
    },
    follow(opened) {
      const { targetId, session } = opened
      let hasDocument = false
      let isLoading = false
      session.on('Page.frameStartedLoading', ({ frameId }) => {
        if (frameId === targetId) isLoading = true
      })
      session.on('Page.frameNavigated', ({ frame: { id, url } }) => {
        // A window's initial blank page has no http(s) address.
        if (id !== targetId || !url.startsWith('https:')) return
        hasDocument = true
        onDocument()
      })
      session.on('Page.loadEventFired', () => {
        isLoading = false
        if (hasDocument) coming = undefined
        // Going back would lead to the page that the window opened with.
        session.send('Page.resetNavigationHistory', {})
      })
      session.on('Page.frameStoppedLoading', ({ frameId }) => {
        // On a busy computer, the page that the window opened with ends only now. That stops nothing.
        if (frameId === targetId && isLoading && coming !== undefined) void loadAgain(opened).catch(() => {})
      })
      session.on('Page.lifecycleEvent', ({ frameId, name }) => {
        if (hasPainted || !hasDocument || frameId !== targetId || name !== 'firstPaint') return
        hasPainted = true
        onFirstPaint()
      })
    },
  }
}

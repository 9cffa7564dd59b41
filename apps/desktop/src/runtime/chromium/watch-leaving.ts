import type { DevToolsSession } from './devtools.ts'

/**
 * After this time, an announced navigation that was refused or raised no prompt is forgotten. Long, since a page that is
 * busy asks late, and the window would close in place of being reloaded.
 */
const MOVE_ASKS_WITHIN_MS = 10_000

/**
 * A page of ours asks before it goes. The browser puts that question the same way whether the window closes or another
 * document comes; it is answered here, at once, or the browser's own box would show. Calls `onCloseRequest` for a closing.
 * Returns a function to call before we navigate the page ourselves.
 */
export function watchLeaving(
  session: DevToolsSession,
  targetId: string,
  onCloseRequest: () => void,
): () => void {
  let movesSince: number | undefined

  function announceMove() {
    movesSince = performance.now()
  }

  function arrived() {
    movesSince = undefined
  }

  session.on('Page.frameRequestedNavigation', ({ frameId, disposition }) => {
    if (frameId === targetId && disposition === 'currentTab') announceMove()
  })
  session.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id === targetId) arrived()
  })
  session.on('Page.javascriptDialogOpening', ({ type }) => {
    const asksToLeave = type === 'beforeunload'
    const isMove = movesSince !== undefined && performance.now() - movesSince < MOVE_ASKS_WITHIN_MS
    arrived()
    session.send('Page.handleJavaScriptDialog', { accept: asksToLeave && isMove })
    if (asksToLeave && !isMove) onCloseRequest()
  })
  // `beforeunload` prompts need a prior user gesture; this simulates one.
  session.on('Page.loadEventFired', () =>
    session.send('Runtime.evaluate', { expression: '0', userGesture: true }),
  )
  return announceMove
}

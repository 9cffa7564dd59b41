import type { DevToolsSession } from './devtools.ts'

/** A move that was refused, or asked nothing, is over by then. */
const MOVE_ASKS_WITHIN_MS = 1_000

/**
 * A page of ours asks before it goes. The browser puts that question the same way whether the window closes or another
 * document comes; it is answered here, at once, or the browser's own box would show. Calls `closeAsked` for a closing.
 * Gives back what announces a move that we make ourselves.
 */
export function watchLeaving(session: DevToolsSession, targetId: string, closeAsked: () => void): () => void {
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
    session.tell('Page.handleJavaScriptDialog', { accept: asksToLeave && isMove })
    if (asksToLeave && !isMove) closeAsked()
  })
  // A browser lets a document ask only once a person has used it. This counts as such a use.
  session.on('Page.loadEventFired', () =>
    session.tell('Runtime.evaluate', { expression: '0', userGesture: true }),
  )
  return announceMove
}

import type { DevToolsSession } from './devtools.ts'

/** The question of a navigation follows it at once. */
const MOVE_ASKS_WITHIN_MS = 1_000

/**
 * A page of ours asks before it goes. The browser puts that question the same way whether the window closes or another
 * document comes; it is answered here, at once, or the browser's own box would show. Calls `closeAsked` for a closing.
 * Gives back what tells of a move that we make ourselves.
 */
export function watchLeaving(session: DevToolsSession, targetId: string, closeAsked: () => void): () => void {
  let movesSince = Number.NEGATIVE_INFINITY
  const moves = () => {
    movesSince = performance.now()
  }

  session.on('Page.frameRequestedNavigation', ({ frameId, disposition }) => {
    if (frameId === targetId && disposition === 'currentTab') moves()
  })
  session.on('Page.javascriptDialogOpening', ({ type }) => {
    const isMove = type === 'beforeunload' && performance.now() - movesSince < MOVE_ASKS_WITHIN_MS
    movesSince = Number.NEGATIVE_INFINITY
    session.tell('Page.handleJavaScriptDialog', { accept: isMove })
    if (type === 'beforeunload' && !isMove) closeAsked()
  })
  // Without a person's hand on it, a document may not ask at all.
  session.on('Page.loadEventFired', () =>
    session.tell('Runtime.evaluate', { expression: '0', userGesture: true }),
  )
  return moves
}

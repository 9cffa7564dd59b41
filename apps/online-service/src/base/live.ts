import type { PageChanged } from '@vellora/records/people/live-updates.ts'
import type { WebSocket } from 'ws'

type Listener = { readonly pageId: string; readonly personId: string; readonly sessionId: string }

/** Tells the applications that follow a Page what changed on it. */
export type Live = {
  add(socket: WebSocket, listener: Listener): void
  /** To be called with every stored write. It goes out once the work at hand is done, and once for many writes. */
  changed(pageId: string, change: PageChanged['change']): void
  /** Ends the connections of a session, or of a person to a Page. */
  end(whose: Partial<Listener>): void
  stop(): void
}

export function createLive(): Live {
  const sockets = new Map<WebSocket, Listener>()
  const waiting = new Map<string, PageChanged>()

  function sendWaiting() {
    for (const [text, { pageId }] of waiting) {
      for (const [socket, listener] of sockets) if (listener.pageId === pageId) socket.send(text)
    }
    waiting.clear()
  }

  return {
    add(socket, listener) {
      sockets.set(socket, listener)
      socket.on('close', () => sockets.delete(socket))
      socket.on('error', () => socket.terminate())
    },
    changed(pageId, change) {
      if (waiting.size === 0) setImmediate(sendWaiting)
      const message: PageChanged = { type: 'page_changed', pageId, change }
      waiting.set(JSON.stringify(message), message)
    },
    end(whose) {
      sendWaiting()
      for (const [socket, listener] of sockets) {
        const isMeant = (['pageId', 'personId', 'sessionId'] as const).every(
          name => whose[name] === undefined || whose[name] === listener[name],
        )
        if (isMeant) socket.close(4000, 'ended')
      }
    },
    stop() {
      for (const socket of sockets.keys()) socket.terminate()
    },
  }
}

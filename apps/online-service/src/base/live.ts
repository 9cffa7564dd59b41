import type { ServerResponse } from 'node:http'
import type { PageChanged } from '@vellora/records/people/live-updates.ts'
import type { WebSocket } from 'ws'
import type { LinkHolder } from './signed-links.ts'

type Listener = { readonly pageId: string; readonly personId: string; readonly sessionId: string }

/** Tells the applications that follow a Page what changed on it. */
export type Live = {
  add(socket: WebSocket, listener: Listener): void
  /** The answer to a signed link: what is still on its way ends with the person's connections, too. */
  addTransfer(response: ServerResponse, holder: LinkHolder): void
  /** To be called with every stored write. It goes out once the work at hand is done, and once for many writes. */
  changed(pageId: string, change: PageChanged['change']): void
  /** Ends the connections of a session, or of a person to a Page. */
  end(whose: Partial<Listener>): void
  stop(): void
}

/** Of one session. An application has two, and after a sleep its old ones may seem open for long. */
const MOST_TO_A_PAGE = 10

export function createLive(): Live {
  const sockets = new Map<WebSocket, Listener>()
  const transfers = new Map<ServerResponse, LinkHolder>()
  const waiting = new Map<string, PageChanged>()

  function sendWaiting() {
    for (const [text, { pageId }] of waiting) {
      for (const [socket, listener] of sockets) if (listener.pageId === pageId) socket.send(text)
    }
    waiting.clear()
  }

  return {
    add(socket, listener) {
      const { pageId, sessionId } = listener
      const isOwn = (other: Listener) => other.pageId === pageId && other.sessionId === sessionId
      const own = [...sockets].filter(([, other]) => isOwn(other))
      for (const [older] of own.toReversed().slice(MOST_TO_A_PAGE - 1)) {
        sockets.delete(older)
        older.terminate()
      }
      sockets.set(socket, listener)
      socket.on('close', () => sockets.delete(socket))
      socket.on('error', () => socket.terminate())
    },
    addTransfer(response, holder) {
      transfers.set(response, holder)
      response.on('close', () => transfers.delete(response))
    },
    changed(pageId, change) {
      if (waiting.size === 0) setImmediate(sendWaiting)
      const message: PageChanged = { type: 'page_changed', pageId, change }
      waiting.set(JSON.stringify(message), message)
    },
    end(whose) {
      sendWaiting()
      const isMeant = (listener: Partial<Listener>) =>
        (['pageId', 'personId', 'sessionId'] as const).every(
          name => whose[name] === undefined || whose[name] === listener[name],
        )
      for (const [socket, listener] of sockets) if (isMeant(listener)) socket.close(4000, 'ended')
      for (const [response, holder] of transfers) if (isMeant(holder)) response.destroy()
    },
    stop() {
      for (const socket of sockets.keys()) socket.terminate()
    },
  }
}

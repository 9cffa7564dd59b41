/*
 * Serves a small website with a sign-in on a local port, and hands its caller the address, the
 * account and a way to stop it. A correct sign-in adds a session and sets its cookie, and the
 * start page sends anyone without a known session back to the form. The caller shares the live
 * list of requests and the map of extra pages with the server, so a page put into the map later is
 * served at once.
 */
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import { text } from 'node:stream/consumers'
import type { Language } from '@vellora/records/core/words.ts'
import { orderBookPage, signInPage } from './product-pages.ts'

export type Product = Awaited<ReturnType<typeof startProduct>>

/** Starts a bakery's order book on this computer, with one account, for a launch film to be captured from. */
export async function startProduct(language: Language = 'en') {
  // The quote, spaces and ampersand have to survive being typed and form-encoded. The random part
  // makes the password different at each start.
  const signIn = { user: 'baker@loaflist.example', password: `"rye & ${randomUUID()}` }
  // Holds whole cookie strings, "session=" included, which are compared with the request's entire
  // cookie header.
  const sessions = new Set<string>()
  /** Each request's method and path, without the icon: not every browser asks for it. */
  const asked: string[] = []
  /** More pages, by their paths, open to all. */
  const pages = new Map<string, RequestListener>()

  const server = createServer(async (request, response) => {
    const { method, url: path = '' } = request
    const show = (html: string) => response.writeHead(200, { 'content-type': 'text/html' }).end(html)
    // Status 303 makes the browser follow with a GET, even after the posted form.
    const goTo = (location: string) => response.writeHead(303, { location }).end()
    if (path !== '/favicon.ico') asked.push(`${method} ${path}`)
    // Added pages come first and so can replace a built-in one. The path includes any query
    // string, here and in the switch below.
    const added = pages.get(path)
    if (added) return added(request, response)
    switch (`${method} ${path}`) {
      case 'GET /':
        return sessions.has(request.headers.cookie ?? '') ? show(orderBookPage(language)) : goTo('/sign-in')
      case 'GET /sign-in':
        return show(signInPage(language, false))
      case 'POST /sign-in': {
        const form = new URLSearchParams(await text(request))
        if (form.get('user') !== signIn.user || form.get('password') !== signIn.password) {
          return show(signInPage(language, true))
        }
        const cookie = `session=${randomUUID()}`
        sessions.add(cookie)
        response.setHeader('set-cookie', `${cookie}; HttpOnly`)
        return goTo('/')
      }
      case 'GET /sign-out':
        sessions.clear()
        return goTo('/sign-in')
      default:
        return response.writeHead(404, { 'content-type': 'text/plain' }).end('There is no such page.')
    }
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const host = `127.0.0.1:${Object(server.address()).port}`

  return {
    address: `http://${host}/`,
    /** As Vellora keeps it. */
    signIn: { ...signIn, host },
    asked,
    pages,
    async stop() {
      // A second stop returns at once. Open connections are cut because close would otherwise wait
      // for them.
      if (!server.listening) return
      server.closeAllConnections()
      await once(server.close(), 'close')
    },
  }
}

import { setTimeout as sleep } from 'node:timers/promises'
import { HEYGEN_SCOPES } from '@vellora/records/accounts/heygen-key.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { heygenCost, heygenSecondsOf } from '@vellora/records/costs/heygen-price.ts'
import express, { type Request, type RequestHandler, type Router } from 'express'
import { presenter, sizeOf } from './goods.ts'
import { type Fault, LATE_MS, type Shop } from './shop.ts'

export type HeygenKeyGrant = { readonly scopes: readonly string[]; readonly expiresAt: string | null }

type Answer = { readonly data: unknown } | { readonly status: number; readonly code: string }

const NOT_FOUND = { status: 404, code: 'not_found' }
const UNKNOWN_KEY = { status: 401, code: 'unauthorized' }
const UNPAID = { status: 402, code: 'insufficient_credit' }
const REFUSALS: Readonly<Partial<Record<Fault, Answer>>> = {
  refused: { status: 400, code: 'invalid_parameter' },
  unoffered: { status: 403, code: 'plan_upgrade_required' },
  unpaid: UNPAID,
  busy: { status: 429, code: 'rate_limit_exceeded' },
  closed: NOT_FOUND,
  signed_out: UNKNOWN_KEY,
}

/** HeyGen's REST API. A call's name, for its faults, is its method and route: "POST /v3/videos". */
export function heygenApi(shop: Shop, keys: ReadonlyMap<string, HeygenKeyGrant>): Router {
  const { books, offer, addressOf, arrives } = shop
  const videosByOrderKey = new Map<string, string>()

  function served(
    scope: string | undefined,
    work: (request: Request, key: HeygenKeyGrant) => Answer,
  ): RequestHandler {
    function answerTo(request: Request): Answer {
      const key = keys.get(request.get('x-api-key') ?? '')
      if (!key) return UNKNOWN_KEY
      const isAllowed = scope === undefined || key.scopes.includes(scope)
      return isAllowed ? work(request, key) : { status: 403, code: 'insufficient_api_key_scope' }
    }
    return async (request, response) => {
      const fault = arrives(`${request.method} ${request.route.path}`)
      const answer = (fault && REFUSALS[fault]) ?? answerTo(request)
      if (fault === 'late') await sleep(LATE_MS)
      if (fault === 'lost') response.destroy()
      else if (fault === 'broken') response.sendStatus(500)
      else if ('data' in answer) response.json(answer)
      else response.status(answer.status).json({ error: { code: answer.code } })
    }
  }

  function createVideo(request: Request): Answer {
    const orderKey = request.get('idempotency-key')
    const known = orderKey && videosByOrderKey.get(orderKey)
    if (known) return { data: { video_id: known } }
    const { script, aspect_ratio: ratio } = fieldsOf(request.body)
    const prompt = String(script)
    const credits = heygenCost(heygenSecondsOf(prompt))
    if (!books.canPay('heygen', credits)) return UNPAID
    const { id } = books.sell({ tool: 'heygen', prompt, credits })
    offer(id, presenter(prompt, sizeOf(ratio, 720)))
    if (orderKey) videosByOrderKey.set(orderKey, id)
    return { data: { video_id: id, status: 'pending' } }
  }

  function video({ params: { id } }: Request): Answer {
    const sale = books.find(id)
    if (!sale) return NOT_FOUND
    if (!books.hasEnded(sale)) return { data: { id, status: 'processing' } }
    return sale.outcome === 'completed'
      ? { data: { id, status: 'completed', video_url: addressOf(sale.id) } }
      : { data: { id, status: 'failed', failure_message: 'The avatar could not be rendered.' } }
  }

  const keyFacts = (_: Request, { scopes, expiresAt }: HeygenKeyGrant) => ({
    data: { scope_mode: 'custom', scopes, expires_at: expiresAt },
  })
  const account = () => ({
    data: { billing_type: 'wallet', wallet: { currency: 'usd', remaining_balance: books.balances.heygen } },
  })
  const router = express.Router()
  router.get('/v3/api_keys/self', served(undefined, keyFacts))
  router.get('/v3/users/me', served('account:read', account))
  for (const scope of HEYGEN_SCOPES.filter(scope => scope !== 'account:read')) {
    router.get(
      `/v3/${scope.replace(/:.*/, '')}`,
      served(scope, () => ({ data: [] })),
    )
  }
  router.post('/v3/videos', express.json(), served('videos:write', createVideo))
  router.get('/v3/videos/:id', served('videos:write', video))
  return router
}

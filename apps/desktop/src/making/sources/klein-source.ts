import { fieldsOf, isNumber, isText } from '@vellora/records/core/parsed.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls, type Refusals } from '../../session/online-calls.ts'
import type { OnlineAnswered } from '../../session/online-service.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { fileOfType, notAccepted, platesAnswered } from './plates-answers.ts'
import { readNotForThisPage } from './plates-page.ts'

const PAINT_TIMEOUT_MS = 3 * 60_000
const WHAT = 'have klein paint a plate'

export type KleinRequest = {
  readonly post: string
  readonly prompt: string
  readonly seed: number
  /** Paints beyond the day's free painting. */
  readonly over?: true
  /** The hero's picture, by its path in the plates repository. */
  readonly reference?: string
}

export type KleinAnswer =
  | {
      readonly kind: 'painted'
      readonly bytes: Uint8Array<ArrayBuffer>
      readonly seed: number
      /** How many plates beyond the free ones the Post has used, if any. */
      readonly over: number | null
    }
  /** klein has painted all that it may today; `over` tells of the Post's extra plates, when those are used up. */
  | { readonly kind: 'stopped'; readonly over: { readonly used: number; readonly of: number } | null }
  | { readonly kind: 'refused'; readonly seeds: readonly number[] }

const NO_HERO = "klein cannot be given the hero's picture, so it is not asked to paint him."

const noHero = (body: unknown) => {
  const { message } = fieldsOf(body)
  return isText(message) ? message : NO_HERO
}

const REFUSALS: Refusals = {
  400: (_, answer) =>
    notAccepted('The online service did not accept the plate Vellora asked klein to paint.', answer, WHAT),
  403: readNotForThisPage,
  '403 not_maker': 'This Post is not one this computer is making, so klein is not asked to paint its plates.',
  '404 not_found': 'The Post is not there any more, so klein is not asked to paint its plates.',
  '409 no_computer': 'klein is asked for only by a computer that makes Posts, and this is not one.',
  '409 not_making': 'This Post is not being made any more, so klein is not asked to paint its plates.',
  '409 no_maker':
    "This Post's Maker is not on this Page any more, so klein is not asked to paint its plates.",
  '409 no_grok_request': noHero,
  '422 reference_missing': noHero,
  '422 reference_unreadable': noHero,
}

/** Has klein paint one plate. */
export function onlineKlein(
  dependencies: SourceDependencies,
): (request: KleinRequest) => Promise<KleinAnswer> {
  const online = onlineCalls(dependencies)

  return async request => {
    const answer = await online.send({
      method: 'POST',
      path: '/plates/klein',
      json: request,
      readsFile: true,
      timeoutMs: PAINT_TIMEOUT_MS,
      what: WHAT,
      forbidden: MAKES_ITS_POSTS,
      reads: ['409 klein_stopped', '422 klein_refused'],
      refusals: REFUSALS,
      otherwise: (_, other) => platesAnswered(other, WHAT),
    })
    const { over, seeds } = fieldsOf(answer.body)
    if (answer.status === 200) return paintedOf(answer, request.seed)
    if (answer.status === 422)
      return { kind: 'refused', seeds: Array.isArray(seeds) ? seeds.filter(isNumber) : [] }
    const { used, of } = fieldsOf(over)
    return { kind: 'stopped', over: isNumber(used) && isNumber(of) ? { used, of } : null }
  }
}

function paintedOf(answer: OnlineAnswered, seed: number): KleinAnswer {
  const useless = 'The online service sent something that is not the picture klein painted.'
  const { bytes, headers } = fileOfType(answer, 'image/', WHAT, useless)
  return {
    kind: 'painted',
    bytes,
    seed: digits(headers['x-klein-seed']) ?? seed,
    over: digits(headers['x-klein-over']) || null,
  }
}

function digits(text: string | undefined): number | undefined {
  return text !== undefined && /^\d+$/.test(text) ? Number(text) : undefined
}

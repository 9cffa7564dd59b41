/** The moments of a real making at which a process is killed, and how each is noticed. */
import { subscribe, unsubscribe } from 'node:diagnostics_channel'
import { IncomingMessage } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { Vellora } from '../journeys/launcher/launch.ts'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { descendantsOf, type ListedProcess, listProcesses } from './process-list.ts'

/** Calls `strike` when the moment has come, perhaps more than once. Returns what ends the watch. */
type Watch = (vellora: Vellora, strike: () => void) => () => void

const BETWEEN_LOOKS_MS = 100
const REQUESTS = 'http.server.request.start'
const FILE_PART = /^PUT \/storage\/parts\//

/**
 * `satisfies` checks each entry as a Watch yet keeps the literal names, which Moment is made from.
 * For "a step's upload", a POST for upload links only arms the watch, and the first PUT of a part
 * after it strikes.
 */
export const MOMENTS = {
  'an AI step': whenAiThinks,
  "FFmpeg's render": whenRunning(/^Vellora making/, /^\S*ffmpeg .*libx264/),
  'our renderer': whenRunning(/ VELLORA_RENDER_FFMPEG=/, /^\S*ffmpeg .*libx264/),
  "the start of HyperFrames' browser": whenRunning(
    /hyperframes\.mjs render /,
    /^(\/bin\/sh (-e )?)?\S*chrom/,
  ),
  "HyperFrames' render": whenRunning(/hyperframes\.mjs render /, /^\S*ffmpeg .*libx264/),
  "a step's upload": whenAsked(/^POST .*\/files\/upload-links/, FILE_PART),
  "the Post's upload": whenAsked(/^POST .*\/versions\/\d+\/upload-links/, FILE_PART),
  'the hand-in': whenAsked(/^POST .*\/versions\/\d+\/finish/),
} as const satisfies Record<string, Watch>

export type Moment = keyof typeof MOMENTS

function whenAiThinks({ aiFolder }: Vellora, strike: () => void): () => void {
  // Counted before the hang is set, so that only a call made from here on raises the number.
  const before = aiCalls(aiFolder).length
  setAiBehaviour(aiFolder, { fault: { is: 'hang', times: 1 } })
  return look(async () => aiCalls(aiFolder).length > before, strike)
}

function whenRunning(owner: RegExp, program: RegExp): Watch {
  // The program has to be a direct child of the owner: `ffmpeg` started by some other descendant
  // does not count.
  const runsProgram = ({ pid }: ListedProcess, all: readonly ListedProcess[]) =>
    all.some(({ parent, line }) => parent === pid && program.test(line))
  return (vellora, strike) =>
    look(async () => {
      const own = descendantsOf(vellora.pid, await listProcesses())
      return own.some(process => owner.test(process.line) && runsProgram(process, own))
    }, strike)
}

/** The online service runs in this process, so the strike comes before the last of these requests is answered. */
function whenAsked(...requests: readonly RegExp[]): Watch {
  return ({ service }, strike) => {
    // A copy for each watch, since `shift` empties it and MOMENTS keeps the same patterns for
    // later rounds.
    const awaited = [...requests]
    function onRequest(message: unknown) {
      const { request } = fieldsOf(message)
      // The channel reports requests to every HTTP server in this process, so the host tells this
      // service's apart.
      if (!(request instanceof IncomingMessage) || `http://${request.headers.host}` !== service.address)
        return
      // One request meets at most one pattern, in order. Once none is left, each further request
      // to this service strikes again.
      if (awaited[0]?.test(`${request.method} ${request.url}`)) awaited.shift()
      if (awaited.length === 0) strike()
    }
    subscribe(REQUESTS, onRequest)
    return () => unsubscribe(REQUESTS, onRequest)
  }
}

/**
 * Looks at once, then again 100 ms after each look has ended, so looks never overlap. It goes on
 * striking while the state lasts, until the returned function is called.
 */
function look(hasCome: () => Promise<boolean>, strike: () => void): () => void {
  let isWatching = true
  async function watch() {
    while (isWatching) {
      // Asked again after the await, because the watch may have been ended during the look.
      if ((await hasCome()) && isWatching) strike()
      await wait(BETWEEN_LOOKS_MS)
    }
  }
  void watch()
  return () => {
    isWatching = false
  }
}

import type { IncomingMessage } from 'node:http'
import { tooMany } from './refusal.ts'

/** How tries follow one another: some at once, then ever further apart. */
export type Pace = {
  readonly error: string
  /** How many within this time hold up nobody. */
  readonly free: number
  readonly withinMs: number
  /** How much longer each further one holds up the next, and the longest that one does. */
  readonly growsMs: number
  readonly mostMs: number
  /** How many may wait at once. */
  readonly places: number
}

type Caller = {
  readonly request: Pick<IncomingMessage, 'socket'>
  /** The account of this computer that calls, which may pass on the calls of many senders. */
  readonly account: string
  readonly sender: string
}
type TakeBack = () => void

/** Lets tries at the same thing begin one after another. The lines live as long as the service runs. */
export type Turns = {
  /** Waits for its turn and counts it, until the returned function takes it back. Refuses whoever gave way. */
  take(pace: Pace, what: string, caller: Caller): Promise<TakeBack>
}

type Place = Pick<Caller, 'account' | 'sender'> & { readonly begin: () => void; readonly giveWay: () => void }
type Line = {
  tries: readonly { readonly until: number }[]
  /** By the clock of `performance`. */
  readyAt: number
  waiting: readonly Place[]
  timer: NodeJS.Timeout | undefined
}

/** Whoever gave way hears of it late, or would be back at once. There may be only so many of them. */
const MOST_HELD_BACK = 200

export function createTurns(now: () => number): Turns {
  const lines = new Map<string, Line>()
  let heldBack = 0

  function lineFor(what: string): Line {
    for (const [key, line] of lines) {
      line.tries = line.tries.filter(({ until }) => until > now())
      if (line.tries.length === 0 && line.waiting.length === 0) lines.delete(key)
    }
    const line = lines.get(what) ?? { tries: [], readyAt: 0, waiting: [], timer: undefined }
    lines.set(what, line)
    return line
  }

  function begin({ free, withinMs, growsMs, mostMs }: Pace, line: Line): TakeBack {
    const tried = { until: now() + withinMs }
    line.tries = [...line.tries, tried]
    const pauseMs = Math.min(mostMs, Math.max(0, line.tries.length - free) * growsMs)
    line.readyAt = performance.now() + pauseMs
    return () => {
      line.tries = line.tries.filter(other => other !== tried)
    }
  }

  async function wait(pace: Pace, line: Line, { request: { socket }, account, sender }: Caller) {
    const { promise, resolve } = Promise.withResolvers<TakeBack | undefined>()
    const leave = () => {
      line.waiting = line.waiting.filter(other => other !== place)
      resolve(undefined)
    }
    const place: Place = {
      account,
      sender,
      begin: () => resolve(begin(pace, line)),
      giveWay() {
        line.waiting = line.waiting.filter(other => other !== place)
        if (heldBack >= MOST_HELD_BACK) return leave()
        heldBack++
        void promise.then(() => heldBack--)
      },
    }
    if (line.waiting.length >= pace.places) whoGivesWay(line.waiting)?.giveWay()
    line.waiting = [...line.waiting, place]
    beginNextInTime(line)
    socket.once('close', leave)
    const longest = setTimeout(leave, (pace.places + 1) * pace.mostMs).unref()
    return promise.finally(() => {
      clearTimeout(longest)
      socket.off('close', leave)
    })
  }

  return {
    async take(pace, what, caller) {
      const line = lineFor(what)
      if (line.waiting.length === 0 && performance.now() >= line.readyAt) return begin(pace, line)
      return (await wait(pace, line, caller)) ?? tooMany(pace.error, pace.mostMs)
    },
  }
}

function beginNextInTime(line: Line): void {
  line.timer ??= setTimeout(() => {
    const [next, ...others] = line.waiting
    line.timer = undefined
    line.waiting = others
    next?.begin()
    if (others.length > 0) beginNextInTime(line)
  }, line.readyAt - performance.now())
  // Whoever waits has a connection, which keeps the service up.
  line.timer.unref()
}

/** One of whoever fills the line most, by lot: so nobody can hold all of it against others, nor by made-up senders. */
function whoGivesWay(waiting: readonly Place[]): Place | undefined {
  const busiest = busiestBy(busiestBy(waiting, 'account'), 'sender')
  return busiest[Math.floor(Math.random() * busiest.length)]
}

function busiestBy(places: readonly Place[], key: 'account' | 'sender'): readonly Place[] {
  const groups = [...Map.groupBy(places, place => place[key]).values()]
  const most = Math.max(...groups.map(({ length }) => length))
  return groups.filter(({ length }) => length === most).flat()
}

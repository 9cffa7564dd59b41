import { type HomeState, readHome } from '@vellora/records/home/home-rows.ts'
import type { PageChanged } from '@vellora/records/people/live-updates.ts'
import type { Remove } from '../base/listeners.ts'
import { createObservable } from '../base/observable.ts'
import { createWarnings } from '../base/warnings.ts'
import { createReadLoop, type ReadLoop } from '../keepers/read-loop.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { followPages, type LiveReadDeps } from '../session/live-socket.ts'
import { personAsker } from '../session/person-asker.ts'

const REQUEST_TIMEOUT_MS = 20_000
const POLL_EVERY_MS = 5 * 60_000
const RETRY_AFTER_MS = 30_000

/** Keeps what Home shows for the signed-in person, and follows the changes on their Pages. */
export type HomeKeeper = Pick<ReadLoop, 'refresh' | 'stop'> & {
  readonly state: () => HomeState
  readonly onChange: (listener: (state: HomeState) => void) => Remove
  /** Called at each change of a Page, and as if its Posts had changed each time its live connection opens. */
  readonly onPageChanged: (listener: (change: PageChanged) => void) => Remove
}

export function createHomeKeeper(deps: LiveReadDeps): HomeKeeper {
  const { session, fetch, logger, pollEveryMs = POLL_EVERY_MS, retryAfterMs = RETRY_AFTER_MS } = deps
  const { baseUrl, requestTimeoutMs: timeoutMs = REQUEST_TIMEOUT_MS } = deps
  const ask = personAsker({ baseUrl, session, fetch, timeoutMs })
  const published = createObservable<HomeState>({ phase: 'idle' })
  const pageNews = createObservable<PageChanged | undefined>(undefined)
  const warnings = createWarnings(logger)
  const live = followPages({
    ...deps,
    opened(pageId) {
      void loop.refresh()
      for (const change of ['posts', 'library'] as const) {
        pageNews.set({ type: 'page_changed', pageId, change })
      }
    },
    changed(change) {
      if (change.change === 'posts' || change.change === 'page') void loop.refresh()
      pageNews.set(change)
    },
    failed(pageId, why) {
      warnings.warn(
        `Could not open a live connection to Page ${pageId}: ${why}. Trying again with longer waits; Home is still read now and then.`,
      )
      // It tells whether the service is away altogether.
      void loop.refresh()
    },
  })

  async function read(hasSignedOut: () => boolean): Promise<number | undefined> {
    const answer = await ask('GET', '/home', hasSignedOut)
    if (!answer) return undefined
    const home = answer.kind === 'answer' && answer.status === 200 ? readHome(answer.body) : undefined
    if (!home) {
      const { kind } = answer
      notRead(kind === 'answer' ? `the online service answered ${answer.status}, not Home` : answer.reason)
      return retryAfterMs
    }
    warnings.forget()
    published.change({ phase: 'ready', ...home })
    live.follow(home.pages.map(({ id }) => id))
    return pollEveryMs
  }

  function notRead(reason: string) {
    warnings.warnIfChanged(`Could not read Home: ${reason}`)
    const state = published.state()
    published.change(state.phase === 'ready' ? { ...state, isOld: true } : { phase: 'unreachable' })
  }

  const loop = createReadLoop({
    session,
    read,
    failed: failure => notRead(describeFailure(failure)),
    retryAfterMs,
    signedIn: () => published.change({ phase: 'loading' }),
    release() {
      warnings.forget()
      live.stop()
    },
    signedOut: () => published.change({ phase: 'idle' }),
  })

  return {
    state: published.state,
    onChange: published.onChange,
    onPageChanged: listener => pageNews.onChange(change => change && listener(change)),
    refresh: loop.refresh,
    stop: loop.stop,
  }
}

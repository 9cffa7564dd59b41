import type { BuildTurnRequest, BuildWait } from '@vellora/records/builds/build-turn.ts'
import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import type { MakingProgress } from '@vellora/records/making/making-progress.ts'
import type { ParentPort } from '../../runtime/runtime.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import type { ReplacedSecret } from '../../session/memory-fallback.ts'
import {
  type BuildEventMessage,
  type MakingJob,
  type MakingOutcome,
  notMade,
  readBuildTurnAnswer,
  type TurnAnswer,
  type WorkerProtocol,
} from './worker-protocol.ts'

/** A job's side of the connection to its host. */
export type JobLink = {
  readonly signal: AbortSignal
  readonly log: (line: string) => void
  /** Null clears the line. */
  readonly status: (line: string | null) => void
  readonly progress: (event: MakingProgress) => void
  /** Settles when the host lets a Build go on, or when the signal aborts. */
  readonly turn: (
    asked: BuildTurnRequest,
    waiting: (wait: BuildWait) => void,
    signal: AbortSignal,
  ) => Promise<void>
  readonly buildEvent: (event: BuildEventMessage) => void
  /** Hands back a secret that came with the job and was renewed: its old refresh token may be spent. */
  readonly secretReplaced: (secret: ReplacedSecret) => void
}

export type JobFunction = (job: MakingJob, link: JobLink) => Promise<MakingOutcome>

/** Serves the one job of a making process, and answers with exactly one outcome. */
export function serveWorker(port: ParentPort, run: JobFunction): void {
  const send: (message: WorkerProtocol['toHost']) => void = port.post
  const stop = new AbortController()
  let started = false
  let openAsk: ((answer: TurnAnswer) => void) | undefined

  const link: JobLink = {
    signal: stop.signal,
    log: message => send({ type: 'log', message }),
    status: line => send({ type: 'status', line }),
    progress: progress => send({ type: 'progress', progress }),
    buildEvent: event => send({ type: 'build_event', event }),
    secretReplaced: secret => send({ type: 'secret', ...secret }),
    turn: (asked, waiting, signal) =>
      new Promise(resolve => {
        if (signal.aborted) return resolve()
        const end = () => {
          openAsk = undefined
          signal.removeEventListener('abort', end)
          resolve()
        }
        openAsk = answer => (answer.kind === 'given' ? end() : waiting(answer.wait))
        signal.addEventListener('abort', end)
        send({ type: 'build_turn', asked })
      }),
  }

  async function serve(job: MakingJob) {
    const outcome = await run(job, link).catch((error: unknown) => notMade(describeFailure(error)))
    send({ type: 'outcome', outcome })
  }

  port.onMessage(message => {
    const answer = readBuildTurnAnswer(message)
    if (answer) return openAsk?.(answer)
    const { type } = fieldsOf(message)
    if (type === 'stop') return stop.abort()
    if (type !== 'make' || started) return
    started = true
    if (isJob(message)) void serve(message)
  })
}

/** The main process has read the job already; here it only has to be whole. */
function isJob(message: unknown): message is MakingJob {
  const { post, account, config } = fieldsOf(message)
  return isRecord(post) && account !== undefined && isRecord(config)
}

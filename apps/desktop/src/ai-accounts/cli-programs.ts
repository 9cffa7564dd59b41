/*
 * Works out which file to start for an AI account and which environment to give it. `locate`
 * prefers a launch named in `launches` and otherwise searches the tool's places within a time
 * limit. A search that is late, finds only a script or finds nothing ends in a status that callers
 * can hand on unchanged. `environment` is independent of that and derives its result from the same
 * `env`.
 */
import type { AiAccountStatus } from '@vellora/records/accounts/ai-account-status.ts'
import { AI_APP_NAMES, type AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { asSentence, sentence, sentenceBy, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import type { Environment, GivenEnvironment } from '@vellora/records/making/ai/ai-cli.ts'
import { claudeEnvironment } from '@vellora/records/making/ai/claude-cli.ts'
import { codexEnvironment } from '@vellora/records/making/ai/codex-cli.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { howLong } from '../base/how-long.ts'
import { AI_CLI_PLACES, type CliLaunches, searchOptionsOf } from '../programs/ai-cli-places.ts'
import { findProgram } from '../programs/find-program.ts'

export type LocatedCli =
  | { readonly ok: true; readonly file: string; readonly args: readonly string[] }
  | { readonly ok: false; readonly status: AiAccountStatus }

/** Finds the AI Accounts' programs for the main process. */
export type CliPrograms = {
  /** Searches afresh every time, so a tool installed meanwhile is found. */
  readonly locate: (account: AiAccount) => Promise<LocatedCli>
  /** Without the variables that would bill something other than the Member's subscription. */
  readonly environment: (account: AiAccount) => Environment
}

export type CliProgramsDeps = {
  readonly env: GivenEnvironment
  readonly launches: CliLaunches
  readonly platform?: NodeJS.Platform
  readonly search?: typeof findProgram
  readonly searchTimeoutMs?: number
}

const SEARCH_TIMEOUT_MS = 20_000

export function cliPrograms({
  env,
  launches,
  platform = process.platform,
  search = findProgram,
  searchTimeoutMs = SEARCH_TIMEOUT_MS,
}: CliProgramsDeps): CliPrograms {
  async function locate(account: AiAccount): Promise<LocatedCli> {
    const launch = launches[account]
    // A named launch wins without a search. Its file is not checked here, so a wrong path shows up
    // only when it is started.
    if (launch) return { ok: true, file: launch.command, args: launch.args }
    const places = AI_CLI_PLACES[account]
    const found = await within(
      searchTimeoutMs,
      search(places.command, searchOptionsOf(places, env, platform)),
    )
    // No result at all means the search ran late; a search that ended without a program gives a
    // result with `ok` false.
    if (!found) {
      return couldNotCheck(
        sentence(
          'Vellora was still looking for {app} on this computer after {time}, so it stopped looking.',
          { app: AI_APP_NAMES[account], time: asSentence(sentenceBy(() => howLong(searchTimeoutMs))) },
        ),
      )
    }
    if (found.ok) return { ok: true, file: found.file, args: [] }
    // The tool is present, but only as a script that cannot be started directly, so
    // `not_installed` would mislead. The reason adds how to install the native program.
    if (found.shim) return couldNotCheck(sentences(found.problem, places.installNative(places.command)))
    return { ok: false, status: { state: 'not_installed' } }
  }

  return {
    locate,
    environment: account => (account === 'claude' ? claudeEnvironment : codexEnvironment)(env),
  }
}

function couldNotCheck(wording: Wording): LocatedCli {
  return {
    ok: false,
    status: {
      state: 'could_not_check',
      // Worded on each read, so the stored status holds the wording and not a finished text.
      get reason() {
        return translated(wording)
      },
    },
  }
}

/** Resolves to `undefined` when the work is late. The work itself goes on. */
function within<Result>(ms: number, work: Promise<Result>): Promise<Result | undefined> {
  return new Promise((resolve, reject) => {
    // Whichever settles the promise first wins, and the later call has no effect. With a limit of
    // 1 ms and a search that never ends, the timer resolves it to `undefined`.
    const timer = setTimeout(resolve, ms, undefined)
    // Passing `reject` along also handles a rejection that comes after the limit. Clearing the
    // timer keeps a quick search from leaving a 20 second timer behind.
    work.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

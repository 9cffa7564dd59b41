/** The messages between the main process and a making process, and the readers of each side. */
import type { AiAccount, ModelAndEffort } from '@vellora/records/accounts/ai-accounts.ts'
import type { LackingTools } from '@vellora/records/addons/routing/stand-in-making.ts'
import { BUILD_WAIT_WHYS, type BuildTurnRequest, type BuildWait } from '@vellora/records/builds/build-turn.ts'
import {
  type Fields,
  fieldsOf,
  isNumber,
  isOneOf,
  isString,
  isTime,
  valueRead,
} from '@vellora/records/core/parsed.ts'
import { readLimitNotice } from '@vellora/records/making/ai/ai-use.ts'
import { type MakingFailure, parseMakingFailureReport } from '@vellora/records/making/making-failure.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { type MakingProgress, readMakingProgress } from '@vellora/records/making/making-progress.ts'
import type { ApprovedTotals } from '@vellora/records/making/paid/cost-approval.ts'
import { type CostWait, readCostWait } from '@vellora/records/making/paid/cost-wait.ts'
import { parseToolPauseReport, type ToolPause } from '@vellora/records/making/paid/tool-pause.ts'
import { isGrokRequestName } from '@vellora/records/steps/tools/grok-plates.ts'
import type { AddonFolders } from '../../addons/run/addon-python.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import type { ReplacedSecret } from '../../session/memory-fallback.ts'

/** Where things are on this Computer, and how to reach the online service. */
export type MakingConfig = {
  readonly isPackaged: boolean
  readonly address?: string
  readonly credentialService: string
  readonly postsFolder: string
  /** Its parent is the data folder. */
  readonly libraryFolder: string
  readonly clipsFolder: string
  readonly transcriberFolder: string
  readonly transcriberHome: string
  readonly shippedFonts: string
  readonly presetsFolder: string
  readonly installerTools: string
  /** Installed copies only. */
  readonly storybookRender?: string
  /** Installed copies on macOS only. */
  readonly bundledFfmpeg?: FfmpegPrograms
  readonly firstUseFolder: string
  readonly vulkanAnswerFile: string
}

/** One step that the Maker makes by hand. */
export type ManualJob = {
  readonly stopAfter: string
  readonly choice: ModelAndEffort
  readonly change?: { readonly id: string; readonly note: string }
  readonly paid?: { readonly approved: ApprovedTotals }
  readonly checks?: true
  readonly finish?: true
  /** A video that the Maker chose on this Computer, and its steps in place of the Pipeline's Recipe. */
  readonly uploaded?: { readonly source: string; readonly steps: readonly unknown[] }
}

export type MakingJob = {
  readonly post: MakingPost
  readonly account: AiAccount
  readonly config: MakingConfig
  readonly manual?: ManualJob
  readonly lacking?: LackingTools
  readonly addons?: AddonFolders
  readonly build?: Fields
  /** The sign-ins, on a computer that has no credential store for the process to read them from. */
  readonly secrets?: Readonly<Record<string, string>>
}

const BARE_OUTCOMES = ['handed_in', 'asked', 'step_made', 'stopped', 'taken_over'] as const

export type MakingOutcome =
  | { readonly kind: (typeof BARE_OUTCOMES)[number] }
  | { readonly kind: 'paused'; readonly resumesAt: string }
  | { readonly kind: 'tool_paused'; readonly pause: ToolPause }
  | { readonly kind: 'grok_waiting'; readonly request: string }
  | { readonly kind: 'failed'; readonly failure: MakingFailure }
  | { readonly kind: 'cost_wait'; readonly wait: CostWait }
  | { readonly kind: 'not_made'; readonly reason: string }

export type TurnAnswer = { readonly kind: 'given' } | { readonly kind: 'waiting'; readonly wait: BuildWait }

/** Carried unchanged; only the Build knows its other fields. */
export type BuildEventMessage = Fields & { readonly kind: string }

export type WorkerProtocol = {
  readonly toProcess:
    | ({ readonly type: 'make' } & MakingJob)
    | { readonly type: 'stop' }
    | { readonly type: 'build_waiting'; readonly wait: BuildWait }
    | { readonly type: 'build_turn_given' }
  readonly toHost:
    | { readonly type: 'log'; readonly message: string }
    | { readonly type: 'status'; readonly line: string | null }
    | { readonly type: 'progress'; readonly progress: MakingProgress }
    | { readonly type: 'build_turn'; readonly asked: BuildTurnRequest }
    | { readonly type: 'build_event'; readonly event: BuildEventMessage }
    | ({ readonly type: 'secret' } & ReplacedSecret)
    | { readonly type: 'outcome'; readonly outcome: MakingOutcome }
}

export const STOPPED: MakingOutcome = { kind: 'stopped' }

export const NO_RECIPE =
  'The Pipeline has no Recipe yet, so there is nothing to make the Post with. Start it from an Example in the builder.'

export function notMade(reason: string): MakingOutcome {
  return { kind: 'not_made', reason }
}

export function readLog(message: unknown): string | undefined {
  const line = fieldsOfType('log', message).message
  return isString(line) ? line : undefined
}

/** Null clears the status line. */
export function readStatus(message: unknown): string | null | undefined {
  const { line } = fieldsOfType('status', message)
  return line === null || isString(line) ? line : undefined
}

export function readProgress(message: unknown): MakingProgress | undefined {
  return readMakingProgress(fieldsOfType('progress', message).progress)
}

export function readSecret(message: unknown): ReplacedSecret | undefined {
  const { name, before, value } = fieldsOfType('secret', message)
  return isString(name) && isString(before) && isString(value) ? { name, before, value } : undefined
}

export function readBuildEvent(message: unknown): BuildEventMessage | undefined {
  const event = fieldsOf(fieldsOfType('build_event', message).event)
  return isString(event.kind) ? { ...event, kind: event.kind } : undefined
}

export function readBuildTurn(message: unknown): BuildTurnRequest | undefined {
  const asked = fieldsOf(fieldsOfType('build_turn', message).asked)
  const { leftMs, planOut } = asked
  if (!isNumber(leftMs)) return undefined
  const plan = readLimitNotice(asked.plan)
  return { leftMs: Math.max(leftMs, 0), ...(plan && { plan }), ...(isTime(planOut) && { planOut }) }
}

export function readOutcome(message: unknown): MakingOutcome | undefined {
  const outcome = fieldsOf(fieldsOfType('outcome', message).outcome)
  const { kind, resumesAt, request, reason } = outcome
  switch (kind) {
    case 'paused':
      return isTime(resumesAt) ? { kind, resumesAt } : undefined
    case 'tool_paused': {
      const pause = valueRead(parseToolPauseReport(outcome.pause))
      return pause && { kind, pause }
    }
    case 'grok_waiting':
      return isGrokRequestName(request) ? { kind, request } : undefined
    case 'failed': {
      const failure = valueRead(parseMakingFailureReport(outcome.failure))
      return failure && { kind, failure }
    }
    case 'cost_wait': {
      const wait = valueRead(readCostWait(outcome.wait))
      return wait && { kind, wait }
    }
    case 'not_made':
      return isString(reason) ? { kind, reason } : undefined
    default:
      return isOneOf(BARE_OUTCOMES, kind) ? { kind } : undefined
  }
}

export function readBuildTurnAnswer(message: unknown): TurnAnswer | undefined {
  if (fieldsOf(message).type === 'build_turn_given') return { kind: 'given' }
  const { why, until } = fieldsOf(fieldsOfType('build_waiting', message).wait)
  if (!isOneOf(BUILD_WAIT_WHYS, why)) return undefined
  return { kind: 'waiting', wait: { why, ...(isTime(until) && { until }) } }
}

/** A message of another type has no fields. */
function fieldsOfType(type: WorkerProtocol[keyof WorkerProtocol]['type'], message: unknown): Fields {
  const fields = fieldsOf(message)
  return fields.type === type ? fields : {}
}

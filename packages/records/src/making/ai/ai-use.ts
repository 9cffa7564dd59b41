import { fieldsOf, isNumber, isRecord, isShare, isText, isTime, isWholeBetween } from '../../core/parsed.ts'
import { eventsOf } from './ai-cli.ts'

export type AiTokens = {
  /** Without those read from the cache. */
  readonly input: number
  readonly output: number
  readonly cacheRead: number
  readonly cacheWrite: number
}

/** What an AI Account last said of its usage limit. */
export type LimitNotice = {
  readonly status: string
  /** The limit's period, in the tool's words. */
  readonly window?: string
  readonly resetsAt?: string
  /** The part of the limit that is used, from 0 to 1. */
  readonly used?: number
}

/** What the AI used for a step, all its calls together. */
export type AiUse = {
  readonly calls: number
  readonly tokens: AiTokens
  readonly workedMs: number
  readonly limit?: LimitNotice
}

/** What one call used. */
export type CallUse = {
  readonly tokens: AiTokens
  /** How long the tool says it worked. */
  readonly workedMs?: number
  readonly limit?: LimitNotice
}

const NO_TOKENS: AiTokens = { input: 0, output: 0, cacheRead: 0, cacheWrite: 0 }

/** Reads what Claude Code reports of its usage limit. */
export function limitNotice(info: Readonly<Record<string, unknown>>): LimitNotice | undefined {
  const { status, rateLimitType: window, resetsAt, utilization: used } = info
  if (!isText(status)) return undefined
  const resets = new Date(isNumber(resetsAt) ? resetsAt * 1000 : Number.NaN)
  return {
    status,
    ...(isText(window) && { window }),
    ...(!Number.isNaN(resets.getTime()) && { resetsAt: resets.toISOString() }),
    ...(isShare(used) && { used }),
  }
}

export function readClaudeUse(output: string): CallUse {
  let use: CallUse = { tokens: NO_TOKENS }
  for (const { type, rate_limit_info: info, usage, duration_ms: duration } of eventsOf(output)) {
    if (type === 'rate_limit_event' && isRecord(info)) {
      const limit = limitNotice(info)
      use = { ...use, ...(limit && { limit }) }
    }
    if (type !== 'result') continue
    const workedMs = isNumber(duration) ? Math.round(duration) : undefined
    use = {
      ...use,
      ...(isRecord(usage) && { tokens: claudeTokens(usage) }),
      ...(isWholeBetween(workedMs, 0) && { workedMs }),
    }
  }
  return use
}

export function readCodexUse(output: string): CallUse {
  const turns = eventsOf(output).filter(({ type }) => type === 'turn.completed')
  const tokens = turns.map(({ usage }) => codexTokens(fieldsOf(usage)))
  return { tokens: tokens.reduce(addTokens, NO_TOKENS) }
}

/** Adds a call, which took `measuredMs` if the tool does not say how long it worked. */
export function addAiUse(before: AiUse | undefined, call: CallUse, measuredMs: number): AiUse {
  const limit = call.limit ?? before?.limit
  const worked = Math.max(0, Math.round(call.workedMs ?? measuredMs))
  return {
    calls: (before?.calls ?? 0) + 1,
    tokens: addTokens(before?.tokens ?? NO_TOKENS, call.tokens),
    workedMs: (before?.workedMs ?? 0) + worked,
    ...(limit && { limit }),
  }
}

export function readAiUse(value: unknown): AiUse | undefined {
  const { calls, workedMs, ...stored } = fieldsOf(value)
  const tokens = readTokens(stored.tokens)
  if (!tokens || !isWholeBetween(calls, 0) || !isWholeBetween(workedMs, 0)) return undefined
  const limit = readLimitNotice(stored.limit)
  return { calls, tokens, workedMs, ...(limit && { limit }) }
}

function readTokens(value: unknown): AiTokens | undefined {
  const { input, output, cacheRead, cacheWrite } = fieldsOf(value)
  return isWholeBetween(input, 0) &&
    isWholeBetween(output, 0) &&
    isWholeBetween(cacheRead, 0) &&
    isWholeBetween(cacheWrite, 0)
    ? { input, output, cacheRead, cacheWrite }
    : undefined
}

export function readLimitNotice(value: unknown): LimitNotice | undefined {
  if (!isRecord(value) || typeof value.status !== 'string') return undefined
  const { status, window, resetsAt, used } = value
  return {
    status,
    ...(typeof window === 'string' && { window }),
    ...(isTime(resetsAt) && { resetsAt }),
    ...(isShare(used) && { used }),
  }
}

function claudeTokens(usage: Readonly<Record<string, unknown>>): AiTokens {
  return {
    input: countOf(usage.input_tokens),
    output: countOf(usage.output_tokens),
    cacheRead: countOf(usage.cache_read_input_tokens),
    cacheWrite: countOf(usage.cache_creation_input_tokens),
  }
}

/** Codex counts what it read from the cache among its input. */
function codexTokens(usage: Readonly<Record<string, unknown>>): AiTokens {
  const cacheRead = countOf(usage.cached_input_tokens)
  const input = Math.max(0, countOf(usage.input_tokens) - cacheRead)
  return { input, output: countOf(usage.output_tokens), cacheRead, cacheWrite: 0 }
}

function addTokens(one: AiTokens, other: AiTokens): AiTokens {
  return {
    input: one.input + other.input,
    output: one.output + other.output,
    cacheRead: one.cacheRead + other.cacheRead,
    cacheWrite: one.cacheWrite + other.cacheWrite,
  }
}

function countOf(value: unknown): number {
  return isWholeBetween(value, 0) ? value : 0
}

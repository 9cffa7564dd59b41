import { fieldsOf, isNumber, isRecord, isShare, isString, isText, isTime } from '../../core/parsed.ts'
import { by, optional, type Read, readerOf, wholeBetween } from '../../core/shape.ts'
import { eventsOf } from './ai-cli.ts'

const isTally = wholeBetween(0)

const readTokens = readerOf({
  /** Without those read from the cache. */
  input: isTally,
  output: isTally,
  cacheRead: isTally,
  cacheWrite: isTally,
})
export type AiTokens = Read<typeof readTokens>

/** What an AI Account last said of its usage limit. */
export const readLimitNotice = readerOf({
  status: isString,
  /** The limit's period, in the tool's words. */
  window: optional(isString),
  resetsAt: optional(isTime),
  /** The part of the limit that is used, from 0 to 1. */
  used: optional(isShare),
})
export type LimitNotice = Read<typeof readLimitNotice>

/** What the AI used for a step, all its calls together. */
export const readAiUse = readerOf({
  calls: isTally,
  tokens: by(readTokens),
  workedMs: isTally,
  limit: optional(by(readLimitNotice)),
})
export type AiUse = Read<typeof readAiUse>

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
      ...(isTally(workedMs) && { workedMs }),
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
  return isTally(value) ? value : 0
}

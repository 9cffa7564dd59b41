import { fieldsOf, isNumber, isRecord, isTime, isWholeBetween } from '../core/parsed.ts'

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

export function readAiUse(value: unknown): AiUse | undefined {
  const { calls, workedMs, ...stored } = fieldsOf(value)
  const tokens = readTokens(stored.tokens)
  if (!tokens || !isWholeBetween(calls, 0) || !isWholeBetween(workedMs, 0)) return undefined
  const limit = readStoredLimit(stored.limit)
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

function readStoredLimit(value: unknown): LimitNotice | undefined {
  if (!isRecord(value) || typeof value.status !== 'string') return undefined
  const { status, window, resetsAt, used } = value
  return {
    status,
    ...(typeof window === 'string' && { window }),
    ...(isTime(resetsAt) && { resetsAt }),
    ...(isNumber(used) && used >= 0 && used <= 1 && { used }),
  }
}

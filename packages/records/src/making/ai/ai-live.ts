import type { AiAccount } from '../../accounts/ai-accounts.ts'
import { fieldsOf, isText, isWholeBetween } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import type { StepProgress } from '../making-progress.ts'
import { type AiEvent, eventIn } from './ai-cli.ts'

/** A longer event line is passed over, so that a tool can't fill the memory with one. */
const MOST_LINE_LENGTH = 1_000_000
/** From here on a wait is said in minutes. */
const MINUTES_FROM_MS = 90_000
const ITEM_EVENTS: readonly unknown[] = ['item.started', 'item.updated', 'item.completed']
const CODEX_RETRY = /reconnecting[^A-Za-z0-9_]*(\d+)\s*\/\s*(\d+)/i

/** A call that is busy and is tried again. */
export type AiRetry = {
  readonly attempt: number
  /** How many tries the tool allows. */
  readonly of: number
  /** How long until the next try. */
  readonly inMs?: number
}

/** A coding agent works, unless it is busy and tries again. */
export type AiLiveState = { readonly retry?: AiRetry }

export type AiLiveReader = {
  /** Takes the next piece of output. The state is the same record as before when nothing changed. */
  readonly push: (text: string) => AiLiveState
}

/** Follows the events of one call as they come. */
export function createAiLiveReader(account: AiAccount): AiLiveReader {
  const newsIn = account === 'claude' ? claudeNews : codexNews
  let state: AiLiveState = {}
  let unended = ''

  function push(text: string): AiLiveState {
    const lines = (unended + text).split('\n')
    const rest = lines.pop() ?? ''
    unended = rest.length > MOST_LINE_LENGTH ? '' : rest
    for (const line of lines) if (line.length <= MOST_LINE_LENGTH) follow(line)
    return state
  }

  function follow(line: string) {
    const event = eventIn(line)
    const news = event && newsIn(event)
    if (news === 'went on') state = state.retry ? {} : state
    else if (news) state = { retry: news }
  }

  return { push }
}

/** What a step says of its progress while a tool works for it. */
export function aiLiveProgress(
  name: string,
  { retry }: AiLiveState,
): Pick<StepProgress, 'note' | 'slowNote'> {
  if (!retry) {
    return {
      note: t('{name} is working', { name }),
      slowNote: t('{name} is still working, longer than usual', { name }),
    }
  }
  const { inMs = 0 } = retry
  const value = inMs > 0 ? t(' in {wait}', { wait: waitWords(inMs) }) : ''
  return { note: t('{name} is busy, trying again{wait}', { name, wait: value }) }
}

type News = AiRetry | 'went on' | undefined

function claudeNews(event: AiEvent): News {
  // What a helper of the main agent says does not show that the main agent went on.
  if (event.type === 'assistant') return isText(event.parent_tool_use_id) ? undefined : 'went on'
  return event.type === 'system' && event.subtype === 'api_retry' ? claudeRetry(event) : undefined
}

function codexNews(event: AiEvent): News {
  if (event.type === 'error') return codexRetry(event.message)
  const { id, type, message } = fieldsOf(event.item)
  if (!ITEM_EVENTS.includes(event.type) || !isText(id)) return undefined
  return type === 'error' ? codexRetry(message) : 'went on'
}

function claudeRetry({ attempt, max_retries: of, retry_delay_ms: inMs }: AiEvent): AiRetry | undefined {
  return isWholeBetween(attempt, 1) && isWholeBetween(of, 0) && isWholeBetween(inMs, 0)
    ? { attempt, of, inMs }
    : undefined
}

function codexRetry(message: unknown): AiRetry | undefined {
  const found = typeof message === 'string' ? CODEX_RETRY.exec(message) : null
  return found ? { attempt: Number(found[1]), of: Number(found[2]) } : undefined
}

function waitWords(ms: number): string {
  return ms < MINUTES_FROM_MS
    ? t('{seconds} s', { seconds: Math.ceil(ms / 1000) })
    : t('{minutes} min', { minutes: Math.ceil(ms / 60_000) })
}

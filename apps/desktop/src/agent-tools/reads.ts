import { CHANGE_NOT_IN_MEMBERS_TURN } from '@vellora/records/agent/changes/agent-change-frame.ts'
import type { OpenManualPost } from '@vellora/records/agent/changes/agent-open-manual-post.ts'
import type { ScreenToOpen } from '@vellora/records/agent/chat/agent-chat-state.ts'
import type { PageAccess } from '@vellora/records/agent/chat/agent-prompt.ts'
import { refusalOpensScreen } from '@vellora/records/agent/chat/agent-shown.ts'
import { agentReadAnswer } from '@vellora/records/agent/tools/agent-read-answer.ts'
import {
  type AgentToolCall,
  agentCallNamesPage,
  decideAgentToolCall,
  onChatPage,
  type ReadRun,
  readAgentToolCall,
  type ToolDecision,
} from '@vellora/records/agent/tools/agent-tool-calls.ts'
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'
import { QUOTED_NOTE, quoted } from '@vellora/records/core/agent-quoted.ts'
import type { Language } from '@vellora/records/core/words.ts'
import { normalizeTimeZone } from '@vellora/records/people/page.ts'
import type { AnyCall, WindowCall } from '@vellora/records/window/window-call.ts'
import { localTimeZone } from '../base/time-zone.ts'
import { LIBRARY_CHANNELS } from '../library/window-calls.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { answerHelp } from './help-answer.ts'
import type { ToolAnswerer } from './mcp-requests.ts'
import type { ToolCallContext } from './tool-run.ts'

/** A change that the Member may ask for. */
export type DecidedChange = Extract<ToolDecision, { change: unknown }>['change']

/** One window call of a read. `key` is the name under which `agentReadAnswer` looks for its answer. */
export type ReadCall = {
  readonly key: string
  readonly channel: AnyCall
  /** `earlier` are the answers of the calls before it, by their keys. Without arguments, the call is left out. */
  readonly args: (run: ReadRun, earlier: Readonly<Record<string, unknown>>) => readonly unknown[] | undefined
}

export type ToolAnswerDeps = {
  /** Everything is read through the window's own handlers, so the agent sees no more than its Member. */
  readonly call: WindowCall
  /** The window calls of each read, in order. */
  readonly reads: ReadonlyMap<string, readonly ReadCall[]>
  readonly language: Language
  readonly openScreen?: (screen: ScreenToOpen['screen'], pageId?: string) => void
  /** Shows a change's card and waits for the Member's press. Without it, the agent can change nothing. */
  readonly answerChange?: (change: DecidedChange, context: ToolCallContext) => Promise<ToolAnswer>
  /** The Post that the agent has open for making by hand, which need not be the one on that screen. */
  readonly manualPost?: () => OpenManualPost | null
}

/** Answers every tool call of the agent's. It never rejects. */
export function agentToolAnswers(deps: ToolAnswerDeps): ToolAnswerer {
  return async (tool, args, context) => {
    const read = readAgentToolCall(tool, args)
    if (!read.ok) return failure(read.problems.join(' '))
    return answerCall(deps, onChatPage(read.value, context.pageId), context).catch((error: unknown) =>
      failure(`Vellora could not read that just now: ${describeFailure(error)}.`),
    )
  }
}

/** Reads the Member's access on a Page; `undefined` when it is not one of theirs. */
export function memberPageAccess(call: WindowCall) {
  return async (pageId: string): Promise<PageAccess | undefined> => {
    const pages = await call(LIBRARY_CHANNELS.pages)
    if (!pages.ok) throw new Error(pages.message)
    const page = pages.value.find(({ id }) => id === pageId)
    return page && { access: page.access, pageName: page.name, timeZone: normalizeTimeZone(page.timeZone) }
  }
}

async function answerCall(
  deps: ToolAnswerDeps,
  asked: AgentToolCall,
  context: ToolCallContext,
): Promise<ToolAnswer> {
  const { call, language, openScreen } = deps
  if (asked.kind === 'help') return answerHelp(asked, call, language, context)
  const pages = agentCallNamesPage(asked) ? await call(LIBRARY_CHANNELS.pages) : undefined
  if (pages?.ok === false) {
    return failure(
      `Vellora could not read the Member's Pages just now: ${quoted(pages.message)} ${QUOTED_NOTE}`,
    )
  }
  const decision = decideAgentToolCall(asked, pages?.value ?? [], language)
  if ('run' in decision) return makeRead(deps, decision.run, context)
  if ('change' in decision) return askChange(deps, decision.change, context)

  const { answer, planning, refused } = decision
  if (planning) context.planOn(planning)
  if (refused) context.show(refused)
  if (refused?.screen && refusalOpensScreen(refused)) openScreen?.(refused.screen, refused.page)
  return answer
}

async function askChange({ answerChange }: ToolAnswerDeps, change: DecidedChange, context: ToolCallContext) {
  if (!answerChange) return failure('Vellora cannot do that for the agent yet.')
  if (context.memberMessage === undefined || context.signal.aborted) {
    return { text: CHANGE_NOT_IN_MEMBERS_TURN, isError: false }
  }
  return answerChange(change, context)
}

async function makeRead({ call, reads, manualPost }: ToolAnswerDeps, run: ReadRun, context: ToolCallContext) {
  const calls = reads.get(run.action.name)
  if (!calls) return failure('Vellora cannot make that read for the agent yet.')
  const answers: Record<string, unknown> = {}
  for (const { key, channel, args } of calls) {
    const given = args(run, answers)
    if (!given) continue
    const answer = await call(channel, ...given)
    answers[key] = key === 'manualMaking.state' ? (manualPost?.() ?? null) : answer
  }
  const { shown, ...answer } = agentReadAnswer({ run, answers, now: Date.now(), timeZone: localTimeZone() })
  if (shown) context.show(shown)
  return answer
}

function failure(text: string): ToolAnswer {
  return { text, isError: true }
}

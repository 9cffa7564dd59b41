import { checkModelAndEffortChange } from '@vellora/records/accounts/ai-accounts.ts'
import { parsePlanningScope } from '@vellora/records/agent/chat/agent-chat.ts'
import { withChoice } from '@vellora/records/agent/chat/agent-chat-choice.ts'
import type { AgentChatState, ChatAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { jsonText } from '@vellora/records/core/parsed.ts'
import { sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import type { PageChange } from '@vellora/records/people/live-updates.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { createObservable } from '../base/observable.ts'
import { decideCard } from './chat-decisions.ts'
import type { AgentChatDeps } from './chat-deps.ts'
import { answerRound, retryMessage, sendMessage } from './chat-messages.ts'
import { buildAgain, tellTeam } from './chat-offers.ts'
import {
  type Chats,
  chatState,
  choiceOf,
  createChatShared,
  DEFAULT_NOTIFY_MS,
  refused,
  unavailable,
} from './chat-state.ts'
import { holdVideo, letGoOfVideos } from './dropped-videos.ts'
import { CANNOT_PLAN, factsOf, forgetFacts } from './page-facts.ts'
import { loadChats, openChat, readDefaults, removeChat, showAndSave } from './stored-chats.ts'
import { untilAborted } from './turn-clock.ts'

/** How long a quit waits for a stopped turn's last save. */
const CLOSE_WAIT_MS = 5000

/** What the planning agent is told of a Page. */
const PLANNED_WITH: readonly PageChange[] = ['channels', 'pipelines', 'library']

/** Every operation takes the window's raw values, and none throws. */
export type AgentChatKeeper = ReturnType<typeof createAgentChatKeeper>

/** Keeps the signed-in person's chats with the agent, and runs its turns. */
export function createAgentChatKeeper(deps: AgentChatDeps) {
  const { session, aiDefaults, notifyEveryMs = DEFAULT_NOTIFY_MS } = deps
  const shared = createChatShared(deps)
  let soon: NodeJS.Timeout | undefined
  let chats = chatsOf(undefined)
  const published = createObservable(chatState(chats))

  function chatsOf(userId: string | undefined): Chats {
    const theirs: Chats = {
      shared,
      userId,
      hasEnded: false,
      phase: 'idle',
      summaries: [],
      accountState: 'unknown',
      publish() {
        if (theirs.hasEnded) return
        cancelSoon()
        published.set(chatState(theirs))
      },
      publishSoon() {
        if (notifyEveryMs <= 0) theirs.publish()
        else if (!theirs.hasEnded) soon ??= setTimeout(theirs.publish, notifyEveryMs)
      },
    }
    return theirs
  }

  function cancelSoon() {
    clearTimeout(soon)
    soon = undefined
  }

  function endChats() {
    chats.hasEnded = true
    chats.running?.stopper.abort()
    cancelSoon()
  }

  function follow(state: SessionState) {
    const userId = state.phase === 'signed_in' ? state.user.id : undefined
    if (state.phase === 'unreachable' || userId === chats.userId) return
    endChats()
    chats = chatsOf(userId)
    chats.publish()
    if (userId !== undefined) void loadChats(chats, userId)
  }

  const stopFollowing = [
    session.onChange(follow),
    aiDefaults.onChange(state => {
      if (state.phase !== 'ready' || jsonText(state.defaults) === jsonText(shared.defaults)) return
      shared.defaults = state.defaults
      chats.publish()
    }),
    deps.home?.onPageChanged(({ pageId, change }) => {
      if (PLANNED_WITH.includes(change)) forgetFacts(chats, pageId)
    }),
  ]
  follow(session.state())

  /** Binds an operation to whoever is signed in when it is called. */
  const onChats =
    <Args extends readonly unknown[], Answer>(operation: (chats: Chats, ...args: Args) => Answer) =>
    (...args: Args) =>
      operation(chats, ...args)

  return {
    state: (): AgentChatState => chatState(chats),
    onChange: published.onChange,
    send: onChats(sendMessage),
    retry: onChats(retryMessage),
    answer: onChats(answerRound),
    stop: (): void => chats.running?.stopper.abort(),
    newChat: onChats(newChat),
    beginPlanning: onChats(beginPlanning),
    pick: onChats(pick),
    open: onChats(openChat),
    remove: onChats(removeChat),
    decide: onChats(decideCard),
    buildAgain: onChats(buildAgain),
    tellTeam: onChats(tellTeam),
    holdVideo: (path: unknown) => holdVideo(shared, path),
    letGoOfVideos: (ids: unknown) => letGoOfVideos(shared, ids),
    /** Resolves once a running turn has stopped and its chat is saved. */
    async close(): Promise<void> {
      shared.isClosed = true
      for (const stop of stopFollowing) stop?.()
      endChats()
      await untilAborted(Promise.allSettled(shared.unfinished), AbortSignal.timeout(CLOSE_WAIT_MS))
    },
  }
}

function newChat(chats: Chats): void {
  if (unavailable(chats) || (!chats.current && !chats.pending)) return
  closeChat(chats)
}

async function beginPlanning(chats: Chats, pageId: unknown, pageName: unknown): Promise<ChatAnswer> {
  // Whoever plans something new has left the card that waits for a press.
  if (chats.running && chats.shared.deps.changeAsking?.()) {
    chats.running.stopper.abort()
    await Promise.allSettled(chats.shared.unfinished)
  }
  const refusal = unavailable(chats)
  if (refusal) return refusal
  if (!chats.shared.deps.planning) return refused(CANNOT_PLAN)
  const scope = parsePlanningScope({ pageId, pageName })
  if (!scope) return refused("That is not a Page of Vellora's.")
  closeChat(chats, scope)
  // Read ahead; the first message reads again and reports a failure.
  factsOf(chats, scope.pageId).catch(() => {})
  return { ok: true }
}

function closeChat(chats: Chats, pending?: Chats['pending']): void {
  chats.current = undefined
  chats.opening = undefined
  chats.drafted = undefined
  chats.pending = pending
  chats.publish()
}

async function pick(chats: Chats, typed: unknown, forNewChats?: unknown): Promise<ChatAnswer> {
  const refusal = unavailable(chats)
  if (refusal) return refusal
  const choice = choiceOf(chats)
  const change = checkModelAndEffortChange(choice.account, typed)
  if (!change.ok) return refused(sentences(...change.problems))
  if (chats.current) {
    await showAndSave(chats, withChoice(chats.current, { ...choice, ...change.value }))
  } else {
    chats.drafted = { ...chats.drafted, ...change.value }
    chats.publish()
  }
  if (forNewChats !== true) return { ok: true }

  const kept = await chats.shared.deps.aiDefaults.setModelAndEffort(choice.account, change.value)
  if (!kept.ok)
    return refused(
      sentences(
        'This chat uses it, but it was not kept for new chats.',
        sentenceBy(() => kept.message),
      ),
    )
  await readDefaults(chats.shared)
  chats.publish()
  return { ok: true }
}

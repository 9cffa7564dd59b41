import type { ModelAndEffort } from '@vellora/records/accounts/ai-accounts.ts'
import type { AgentContext } from '@vellora/records/agent/chat/agent-chat.ts'
import type {
  AgentChatState,
  CardAnswer,
  CardPlace,
  CardVerdict,
  ChatAnswer,
} from '@vellora/records/agent/chat/agent-chat-state.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { PipelineMadeFrom } from '@vellora/records/pipelines/new-pipeline.ts'
import type { AgentPick } from '@vellora/records/planning/agent-picks.ts'
import type { RoundPicks } from '@vellora/records/planning/agent-plan.ts'
import type { LookPick } from '@vellora/records/planning/card-look.ts'
import { useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { VelloraApi } from '../../bridge/api.ts'
import { answerTip } from '../home/tip-answers.ts'
import { usePicks } from '../shared/use-picks.ts'
import {
  type ChatDraft,
  type ChatOpening,
  chatDraft,
  filesAreIn,
  leaveChat,
  removeVideos,
  unanswered,
} from './composer/chat-draft.ts'
import { chooseFiles, dropFiles, takeBackFiles } from './composer/chat-drops.ts'
import { useChatState } from './use-chat-state.ts'

/** The control's operations. They never change, so finished messages can be memoised over them. */
export type ChatActions = ReturnType<typeof createActions>

export type AgentChatControl = ChatDraft &
  ChatActions & {
    readonly state: AgentChatState | undefined
    readonly picks: readonly AgentPick[]
    readonly actions: ChatActions
  }

export type PipelineFix = Extract<ChatOpening, { readonly kind: 'fix' }>['fix']

type Situation = {
  readonly context: AgentContext
  readonly pages: readonly MyPage[]
  readonly onPipelineMade: () => void
}

type WithMessage = Parameters<VelloraApi['agentChat']['send']> extends [string, ...infer Rest] ? Rest : never

type ChatCall = Promise<ChatAnswer> | Promise<void>

export const BUILD_AGAIN_INDEX = -1

export function useAgentChatControl(situation: Situation): AgentChatControl {
  const state = useChatState()
  const draft = useSyncExternalStore(chatDraft.subscribe, chatDraft.get)
  const offered = usePicks().picks
  const picks = state?.planning ? [] : offered.filter(pick => !draft.leftOut.includes(pick))

  const now = { ...situation, context: { ...situation.context, picked: picks } }
  const latest = useRef(now)
  useLayoutEffect(() => {
    latest.current = now
  })
  const [actions] = useState(() => createActions(() => latest.current))
  return { ...draft, ...actions, actions, state, picks }
}

function createActions(situation: () => Situation) {
  const { agentChat } = window.vellora
  const { get, set } = chatDraft
  let isSending = false

  async function isAccepted(call: ChatCall): Promise<boolean> {
    set({ problem: undefined })
    const answer = await call.catch(unanswered)
    if (answer && !answer.ok) set({ problem: answer.problem })
    return answer?.ok ?? true
  }

  /** Sends one message at a time. Its attachments are cleared only once the keeper has accepted it. */
  async function deliver(
    send: (...along: WithMessage) => Promise<ChatAnswer>,
    about?: Partial<AgentContext>,
  ) {
    if (isSending) return false
    isSending = true
    if (!(await filesAreIn())) {
      isSending = false
      return false
    }
    const { files, videos } = get()
    const videoIds = videos.map(({ id }) => id)
    const accepted = await isAccepted(send({ ...situation().context, ...about }, files, videoIds))
    isSending = false
    if (!accepted) return false
    const sent = new Set(files.map(({ assetId }) => assetId))
    set({
      files: get().files.filter(file => !files.includes(file)),
      added: get().added.filter(({ assetIds }) => !assetIds.some(id => sent.has(id))),
      videos: get().videos.filter(video => !videos.includes(video)),
    })
    return true
  }

  function sendWords(words: string, about?: Partial<AgentContext>) {
    return deliver((...along) => agentChat.send(words, ...along), about)
  }

  async function switchChat(call: ChatCall): Promise<boolean> {
    const accepted = await isAccepted(call)
    if (accepted) leaveChat()
    return accepted
  }

  async function pressCard(place: CardPlace, call: () => Promise<CardAnswer>) {
    if (isSending) return
    isSending = true
    set({ cardProblem: undefined })
    const answer = await call().catch(unanswered)
    isSending = false
    if (!answer.ok) return set({ cardProblem: { ...place, problem: answer.problem } })
    if (answer.kind === 'accepted' || answer.kind === 'building') situation().onPipelineMade()
    if (answer.unlinked) set({ toast: { text: answer.unlinked } })
  }

  /** An offer starts a chat of its own: at the top of a long one, nobody would see it. */
  async function openOn(opening: ChatOpening) {
    await switchChat(agentChat.newChat())
    set({ opening })
    // From now on it stands in the chat, and is not offered again.
    if (opening.kind === 'tip') answerTip(opening.tip)
  }

  function answerOpening() {
    const { opening } = get()
    if (opening?.kind !== 'tip' || opening.isAnswered) return
    set({ opening: { ...opening, isAnswered: true } })
  }

  return {
    setDraft: (draft: string) => set({ draft, problem: undefined }),
    setForNewChats: (forNewChats: boolean) => set({ forNewChats }),
    removeFiles: takeBackFiles,
    removeVideos,
    leaveOut: (pick: AgentPick) => set({ leftOut: [...get().leftOut, pick] }),
    /** Shows a text in the chat's toast; without one it closes the toast. */
    say: (text: string | undefined) => set({ toast: text === undefined ? undefined : { text } }),
    dropFiles,
    chooseFiles,

    async send() {
      // The words can still be changed while they wait.
      if (!(await filesAreIn())) return false
      const { draft: sent, build, tapped } = get()
      if (sent.trim() === '' || !(await sendWords([...tapped, sent].join('\n'), { build }))) return false
      set({ build: undefined })
      // What was typed while the message was on its way stays.
      const { draft } = get()
      if (draft.startsWith(sent)) set({ draft: draft.slice(sent.length) })
      return true
    },
    discardDraft: () => set({ draft: '', build: undefined }),
    sendWords: (words: string) => sendWords(words),
    answer: (picks: RoundPicks) => deliver((...along) => agentChat.answer(picks, ...along)),
    retry: () => isAccepted(agentChat.retry(situation().context)),
    stop: () => isAccepted(agentChat.stop()),
    pick: (change: Partial<ModelAndEffort>) => isAccepted(agentChat.pick(change, get().forNewChats)),

    newChat: () => switchChat(agentChat.newChat()),
    open: (chatId: string) => switchChat(agentChat.open(chatId)),
    remove: (chatId: string, isOpen: boolean) => (isOpen ? switchChat : isAccepted)(agentChat.remove(chatId)),
    beginPlanning: ({ id, name }: Pick<MyPage, 'id' | 'name'>) =>
      switchChat(agentChat.beginPlanning(id, name)),

    decide: (place: CardPlace, what: CardVerdict, madeFrom?: PipelineMadeFrom, look?: LookPick) =>
      pressCard(place, () => agentChat.decide(place.messageId, place.index, what, madeFrom, look)),
    buildAgain: (messageId: string) =>
      pressCard({ messageId, index: BUILD_AGAIN_INDEX }, () => agentChat.buildAgain(messageId)),

    openOn,
    answerOpening,
    leaveOpening() {
      answerOpening()
      set({ opening: undefined })
    },
    async fixWithAgent(fix: PipelineFix) {
      await openOn({ kind: 'fix', fix })
      const { pageId, pipelineId } = fix
      const scope = situation().pages.find(({ id }) => id === pageId)?.name ?? ''
      await sendWords(t('Fix it with the agent'), { pageId, scope, fix: pipelineId, picked: [] })
    },
    /** Adds words to whatever is typed already, for the Member to go on from. */
    startWith(words: string, build?: string) {
      const { draft } = get()
      set({ build, draft: draft.includes(words) ? draft : [draft.trim(), words].filter(Boolean).join('\n') })
    },
  }
}

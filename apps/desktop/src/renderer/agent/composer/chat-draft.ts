import type { CardPlace } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { t } from '@vellora/records/core/words.ts'
import type { UndoFiling } from '@vellora/records/library/filing-outcome.ts'
import type { AgentPick } from '@vellora/records/planning/agent-picks.ts'
import type { ChatFile } from '@vellora/records/planning/chat-files.ts'
import type { DroppedVideo } from '@vellora/records/planning/reference/reference-video.ts'
import { tipInChat } from '../../home/tip-in-chat.ts'
import { createStore } from '../../kit/state/store.ts'
import type { PendingUpload } from '../../library/filing/filing-store.ts'
import type { ChatSubject } from '../../shared/frame/frame-context.ts'
import { forgetWithPerson } from '../../shared/person-stores.ts'

/** The offer that stands at the top of the chat. */
export type ChatOpening = Extract<ChatSubject, { readonly kind: 'tip' | 'fix' }> & {
  /** A tip that was kept as a Lesson stands there until the chat is left. */
  readonly isAnswered?: boolean
}

/** The window's own side of the chat. It outlives the panel, so that closing it loses nothing typed. */
export type ChatDraft = {
  readonly draft: string
  /** The answers that are tapped in the open question and not sent yet. They go along with typed words. */
  readonly tapped: readonly string[]
  readonly files: readonly ChatFile[]
  /** What the drops of `files` added to a Library. */
  readonly added: readonly (UndoFiling & { readonly pageId: string })[]
  readonly videos: readonly DroppedVideo[]
  /** Picks that stay on the screen but do not go with the message. */
  readonly leftOut: readonly AgentPick[]
  /** The Pipeline whose Build the typed words ask to change. */
  readonly build: string | undefined
  readonly filing: boolean
  readonly takingVideo: boolean
  /** A message that was sent waits for the files that are still on their way into it. */
  readonly waitsForFiles: boolean
  /** A large drop that waits for the Member's yes. */
  readonly upload: PendingUpload | undefined
  readonly problem: string | undefined
  /** The index is -1 for a Build again card. */
  readonly cardProblem: (CardPlace & { readonly problem: string }) | undefined
  readonly forNewChats: boolean
  readonly opening: ChatOpening | undefined
  readonly toast: { readonly text: string } | undefined
  /** Replaced when the chat is left, so that what was begun for it does not land in the next. */
  readonly visit: symbol
}

export const chatDraft = createStore(emptyDraft())
forgetWithPerson(() => chatDraft.set(emptyDraft()))
chatDraft.subscribe(() => {
  const { opening } = chatDraft.get()
  const isWaiting = opening?.kind === 'tip' && !opening.isAnswered
  if (isWaiting !== tipInChat.get().isWaiting) tipInChat.set({ isWaiting })
})

export function removeVideos(): void {
  discardVideos(chatDraft.get().videos)
  chatDraft.set({ videos: [] })
}

export function discardVideos(videos: readonly DroppedVideo[]): void {
  if (videos.length > 0) window.vellora.agentChat.letGoOfVideos(videos.map(({ id }) => id)).catch(() => {})
}

/** Drops what belonged to the open chat. The typed words stay, with the Build that they are about. */
export function leaveChat(): void {
  removeVideos()
  const { draft, build, forNewChats, leftOut } = chatDraft.get()
  chatDraft.set({ ...emptyDraft(), draft, build, forNewChats, leftOut })
}

/** False when a file did not get in, which the chat's problem says, or when the chat was left meanwhile. */
export async function filesAreIn(): Promise<boolean> {
  const { visit } = chatDraft.get()
  const isStillBusy = () => {
    const now = chatDraft.get()
    return now.visit === visit && (now.filing || now.takingVideo)
  }
  if (!isStillBusy()) return true
  chatDraft.set({ waitsForFiles: true })
  while (isStillBusy()) await changedDraft()
  chatDraft.set({ waitsForFiles: false })
  const { visit: now, problem, upload } = chatDraft.get()
  return now === visit && problem === undefined && upload === undefined
}

/** Resolves after whatever is done in the same moment: one part of a drop may end and the next begin. */
function changedDraft(): Promise<void> {
  return new Promise(resolve => {
    const stop = chatDraft.subscribe(() => {
      stop()
      setTimeout(resolve)
    })
  })
}

/** For a bridge call that threw. */
export function unanswered() {
  return { ok: false, problem: t('Vellora could not do that just now. Try again in a moment.') } as const
}

function emptyDraft(): ChatDraft {
  return {
    draft: '',
    tapped: [],
    files: [],
    added: [],
    videos: [],
    leftOut: [],
    build: undefined,
    filing: false,
    takingVideo: false,
    waitsForFiles: false,
    upload: undefined,
    problem: undefined,
    cardProblem: undefined,
    forNewChats: false,
    opening: undefined,
    toast: undefined,
    visit: Symbol(),
  }
}

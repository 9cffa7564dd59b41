import type { NotNowRecord } from '@vellora/records/addons/not-now.ts'
import { accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import { useSyncExternalStore } from 'react'
import { answered } from '../kit/state/reader.ts'
import { createStore } from '../kit/state/store.ts'
import { useRead } from '../kit/state/use-read.ts'
import { type HomeTip, TIPS_ACCESS } from '../logic/home-tips.ts'
import { forgetWithPerson } from '../shared/pictures/person-stores.ts'
import { pickHomeTip } from './home-picks.ts'
import { tipInChat } from './tip-in-chat.ts'

/** Shared by Home and the agent's toggle, which offer the same tip. */
const answersStore = createStore<{ readonly answers: NotNowRecord }>({ answers: {} })
forgetWithPerson(() => answersStore.set({ answers: {} }))

/** The one tip to offer on these Pages. A tip that was answered never comes back on this Computer. */
export function useHomeTip(pages: readonly { readonly id: string; readonly access: MemberAccess }[]) {
  const asked = pages.filter(page => accessAtLeast(page.access, TIPS_ACCESS)).map(page => page.id)
  const read = useRead(() => readTips(asked), asked.join(' '), {
    refreshOnFocus: true,
    remember: 'home.tips',
  })
  const answeredHere = useSyncExternalStore(answersStore.subscribe, answersStore.get).answers
  const { isWaiting } = useSyncExternalStore(tipInChat.subscribe, tipInChat.get)
  return {
    isLoading: read.phase === 'loading',
    tip:
      read.phase === 'ready' && !isWaiting
        ? pickHomeTip(read.value.lists, read.value.answers, answeredHere)
        : null,
    answer({ pageId, key }: HomeTip) {
      answersStore.set({ answers: { ...answeredHere, [pageId]: [...(answeredHere[pageId] ?? []), key] } })
      window.vellora.tips.answer(pageId, key).catch(() => {})
    },
  }
}

/** Never fails: what can't be read gives no tips. */
async function readTips(pageIds: readonly string[]) {
  const { tips, pipelines } = window.vellora
  const [answers, lists] = await Promise.all([
    pageIds.length > 0 ? tips.answered().catch(() => ({})) : {},
    Promise.all(pageIds.map(id => answered(() => pipelines.list(id)))),
  ])
  return {
    ok: true,
    value: { answers, lists: lists.flatMap(list => (list.ok ? [list.value] : [])) },
  } as const
}

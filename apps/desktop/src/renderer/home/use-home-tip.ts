import { accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import { useSyncExternalStore } from 'react'
import { answered } from '../kit/state/reader.ts'
import { useRead } from '../kit/state/use-read.ts'
import { TIPS_ACCESS } from '../logic/home-tips.ts'
import { pickHomeTip } from './home-picks.ts'
import { tipAnswers } from './tip-answers.ts'
import { tipInChat } from './tip-in-chat.ts'

type TippedPages = readonly { readonly id: string; readonly access: MemberAccess }[]

export function homeTips(pages: TippedPages) {
  const asked = pages.filter(page => accessAtLeast(page.access, TIPS_ACCESS)).map(page => page.id)
  return { ask: () => readTips(asked), key: asked.join(' '), remember: 'home.tips' }
}

/** The one tip that Home and the agent's toggle offer on these Pages. */
export function useHomeTip(pages: TippedPages) {
  const { ask, key, remember } = homeTips(pages)
  const read = useRead(ask, key, { refreshOnFocus: true, remember })
  const answeredHere = useSyncExternalStore(tipAnswers.subscribe, tipAnswers.get).answers
  const { isWaiting } = useSyncExternalStore(tipInChat.subscribe, tipInChat.get)
  return {
    isLoading: read.phase === 'loading',
    tip:
      read.phase === 'ready' && !isWaiting
        ? pickHomeTip(read.value.lists, read.value.answers, answeredHere)
        : null,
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

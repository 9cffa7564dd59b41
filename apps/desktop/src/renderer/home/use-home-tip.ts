import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { useRead } from '../kit/state/use-read.ts'
import { tipFacts } from '../shared/frame/first-reads.ts'
import { pickHomeTip } from './home-picks.ts'
import { tipAnswers } from './tip-answers.ts'
import { tipInChat } from './tip-in-chat.ts'

/** Changes come in numbers, as while Posts are made, and each read asks for every Page's Pipelines. */
const READ_AFTER_MS = 5000

/** The one tip that Home and the agent's toggle offer on these Pages. */
export function useHomeTip(pages: Parameters<typeof tipFacts>[0]) {
  const { ask, key, remember } = tipFacts(pages)
  const read = useRead(ask, key, { refreshOnFocus: true, remember })
  useChangesOn(pages, () => read.phase === 'ready' && read.reload())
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

function useChangesOn(pages: readonly { readonly id: string }[], onChanges: () => void) {
  const changed = useEffectEvent(onChanges)
  const isOnOne = useEffectEvent((pageId: string) => pages.some(({ id }) => id === pageId))
  useEffect(() => {
    let due: ReturnType<typeof setTimeout> | undefined
    const stop = window.vellora.calendar.onChanged(({ pageId, change }) => {
      if (due || !(change === 'posts' || change === 'pipelines') || !isOnOne(pageId)) return
      due = setTimeout(() => {
        due = undefined
        changed()
      }, READ_AFTER_MS)
    })
    return () => {
      stop()
      clearTimeout(due)
    }
  }, [])
}

import { useSyncExternalStore } from 'react'
import { useRead } from '../kit/state/use-read.ts'
import { homeTips } from '../shared/frame/first-reads.ts'
import { pickHomeTip } from './home-picks.ts'
import { tipAnswers } from './tip-answers.ts'
import { isTipInSight, tipInChat } from './tip-in-chat.ts'

/** The one tip that Home and the agent's toggle offer on these Pages. */
export function useHomeTip(pages: Parameters<typeof homeTips>[0]) {
  const { ask, key, remember } = homeTips(pages)
  const read = useRead(ask, key, { refreshOnFocus: true, remember })
  const answeredHere = useSyncExternalStore(tipAnswers.subscribe, tipAnswers.get).answers
  const isInSight = useSyncExternalStore(tipInChat.subscribe, isTipInSight)
  return {
    isLoading: read.phase === 'loading',
    tip:
      read.phase === 'ready' && !isInSight
        ? pickHomeTip(read.value.lists, read.value.answers, answeredHere)
        : null,
  }
}

/*
 * Holds two short-lived memories beside the list of Pipelines: which ones were just resumed and
 * await Posts, and which suggestions were put off. Both are maps by Pipeline id that `keeping`
 * thins out. A fresh list or a timer ends the waiting; a suggestion's entry moves from folding to
 * gone, and a failed call takes it out again.
 */
import { RESUME_FILL_WAIT_MS } from '@vellora/records/pipelines/pipeline-settings.ts'
import type { PipelineSuggestion } from '@vellora/records/pipelines/pipeline-suggestion.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { type Dispatch, type SetStateAction, useEffect, useMemo, useRef, useState } from 'react'
import { answered } from '../../kit/state/reader.ts'
import { useSteady } from '../../kit/state/use-steady.ts'
import { cardStillFilling, type JustResumed, pipelineCards } from './pipelines-list.ts'

/** Forgets the Pipelines whose Posts have come, or have been awaited for too long. */
export function useJustResumed(
  list: PipelinesList | undefined,
  justResumed: JustResumed,
  setJustResumed: Dispatch<SetStateAction<JustResumed>>,
): void {
  useEffect(() => {
    if (!list) return
    // Reads the map through the updater, so a change to the map alone does not run this effect
    // again. An id stays while its Pipeline is listed and is either not live or still filling; a
    // deleted one goes.
    setJustResumed(last => {
      const cards = last.size === 0 ? [] : pipelineCards(list, Date.now(), last)
      return keeping(last, id =>
        cards.some(card => card.id === id && (card.state !== 'live' || cardStillFilling(card))),
      )
    })
  }, [list, setJustResumed])

  useEffect(() => {
    if (justResumed.size === 0) return
    // One timer serves the oldest. With since times 1000 and 4000 it drops the first at 1000 plus
    // the wait, and the changed map then starts a timer for 4000. A wait already over gives a
    // negative delay, which counts as none.
    const oldest = Math.min(...justResumed.values())
    const drop = () => setJustResumed(last => keeping(last, (_, since) => since > oldest))
    const timer = setTimeout(drop, oldest + RESUME_FILL_WAIT_MS - Date.now())
    return () => clearTimeout(timer)
  }, [justResumed, setJustResumed])
}

export type PipelineSuggestions = {
  readonly shown: (
    pipelineId: string,
    listed: PipelineSuggestion | undefined,
  ) => PipelineSuggestion | undefined
  /** Whether its card is folding away. */
  readonly going: (pipelineId: string) => boolean
  readonly notNow: (pipelineId: string, suggestion: PipelineSuggestion) => void
  readonly foldedAway: (pipelineId: string) => void
}

/** Not now folds a suggestion away at once; the list is read again when both the fold and the call are done. */
export function usePipelineSuggestions(
  pageId: string,
  reload: () => void,
  onToast: (text: string) => void,
): PipelineSuggestions {
  // The suggestion itself while its card folds, 'gone' after.
  const [away, setAway] = useState<ReadonlyMap<string, PipelineSuggestion | 'gone'>>(new Map())
  const halfDone = useRef(new Set<string>())

  // The fold and the call can end in either order: the first leaves the id here, the second finds
  // it and reloads.
  function finishHalf(pipelineId: string) {
    if (halfDone.current.delete(pipelineId)) reload()
    else halfDone.current.add(pipelineId)
  }

  const notNow = useSteady(async (pipelineId: string, suggestion: PipelineSuggestion) => {
    setAway(last => new Map(last).set(pipelineId, suggestion))
    const answer = await answered(() => window.vellora.pipelines.suggestionNotNow(pageId, pipelineId))
    if (answer.ok) return finishHalf(pipelineId)
    // Drops the half that the fold may have left, so that it cannot count towards a later try.
    halfDone.current.delete(pipelineId)
    setAway(last => keeping(last, id => id !== pipelineId))
    onToast(answer.message)
  })

  const foldedAway = useSteady((pipelineId: string) => {
    setAway(last => new Map(last).set(pipelineId, 'gone'))
    finishHalf(pipelineId)
  })

  return useMemo(
    () => ({
      shown(pipelineId, listed) {
        const last = away.get(pipelineId)
        // While folding, the remembered suggestion fills in if a new list has already lost it.
        if (last !== 'gone') return listed ?? last
        // After the fold a listed autopilot suggestion stays hidden, and one of another kind
        // shows.
        return listed?.kind === 'autopilot' ? undefined : listed
      },
      going: pipelineId => typeof away.get(pipelineId) === 'object',
      notNow: (pipelineId, suggestion) => void notNow(pipelineId, suggestion),
      foldedAway,
    }),
    [away, notNow, foldedAway],
  )
}

/** The same map when nothing goes, so that nothing is drawn again. */
function keeping<Value>(
  map: ReadonlyMap<string, Value>,
  stays: (id: string, value: Value) => boolean,
): ReadonlyMap<string, Value> {
  const kept = [...map].filter(([id, value]) => stays(id, value))
  return kept.length === map.size ? map : new Map(kept)
}

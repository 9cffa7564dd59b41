import type { HelpSourceBlock } from '@vellora/records/help/help-source.ts'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useGuides } from './GuideProvider.tsx'
import { findGuideTargets, targetsSnapshot } from './guide-targets.ts'
import { type ShowMeSituation, type ShowMeWay, showMeWay } from './help-ways.ts'

const LOOK_EVERY_MS = 150
const MOST_LOOKS = 40

/** Moves the window: false when it could not go, or another way that serves better. */
export type GoToWay = (way: ShowMeWay) => Promise<boolean | ShowMeWay>

type Show =
  | { readonly key: string; readonly phase: 'going' | 'shown' | 'missed' }
  | { readonly key: string; readonly phase: 'waiting'; readonly way: ShowMeWay }

export type ShowMe = ReturnType<typeof useShowMeWhere>

/** Takes the person to where a thing is, waits until it is drawn, and opens its guide on it. */
export function useShowMeWhere(situation: ShowMeSituation, go: GoToWay, beforeGo?: () => void) {
  const guides = useGuides()
  const [state, setState] = useState<Show>()
  const latest = useRef(0)
  const open = useEffectEvent((way: ShowMeWay) => guides.open(way.guide, way.target))

  useEffect(() => {
    if (state?.phase !== 'waiting') return
    const { key, way } = state
    let looks = 0
    let before: string | undefined
    const timer = setInterval(() => {
      // Only once it stands still: the loop would be drawn round where it was on its way in.
      const now = targetsSnapshot(findGuideTargets(way.target))
      const isLastLook = ++looks >= MOST_LOOKS
      if (((now !== undefined && now === before) || isLastLook) && open(way))
        setState({ key, phase: 'shown' })
      else if (isLastLook) setState({ key, phase: 'missed' })
      before = now
    }, LOOK_EVERY_MS)
    return () => clearInterval(timer)
  }, [state])

  if (state?.phase === 'shown' && !guides.showing) setState(undefined)

  async function show(key: string, way: ShowMeWay) {
    const request = ++latest.current
    setState({ key, phase: 'going' })
    beforeGo?.()
    const isHere = findGuideTargets(way.target).length > 0 && !way.orPipeline
    const went = isHere || (await go(way))
    if (request === latest.current)
      setState(went ? { key, phase: 'waiting', way: went === true ? way : went } : undefined)
  }

  return {
    way: (source: HelpSourceBlock) => showMeWay(source, situation),
    show,
    showing: state?.phase === 'missed' ? undefined : state?.key,
    missed: state?.phase === 'missed' ? state.key : undefined,
  }
}

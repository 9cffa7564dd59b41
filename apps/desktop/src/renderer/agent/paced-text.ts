import { clamp } from '@vellora/records/core/clamp.ts'
import { textStart } from '@vellora/records/core/cut-text.ts'
import { useEffect, useRef, useState } from 'react'
import { durationToken, tokenText } from '../kit/motion/motion-timing.ts'
import { useReducedMotion } from '../kit/motion/use-reduced-motion.ts'

export type Pacing = {
  /** Letters written out, not rounded. */
  readonly shown: number
  readonly length: number
  readonly grewAt?: number
  /** The smoothed time between two arrivals of words. */
  readonly gapMs: number
  readonly at?: number
}

export type PaceSettings = {
  readonly lagMs: number
  /** Letters a second. */
  readonly leastPace: number
  /** With more letters than this left, a complete text shows at once. */
  readonly jump: number
  readonly fadeMs: number
}

export type PacedText = { readonly text: string; readonly writing: boolean }

export const PACING_START: Pacing = { shown: 0, length: 0, gapMs: 0 }

const FRAME_MAX_MS = 50
const LAG_STRETCH = 4
const ARRIVING_SHARE = 0.25

let tokens: PaceSettings | undefined

export function paceStep(
  last: Pacing,
  { length }: string,
  now: number,
  complete: boolean,
  { lagMs, leastPace, jump }: PaceSettings,
): Pacing {
  const grew = length > last.length
  const gapMs = grew && last.grewAt !== undefined ? smoothed(last.gapMs, now - last.grewAt) : last.gapMs
  const next = { length, grewAt: grew ? now : last.grewAt, gapMs, at: now }
  const behind = length - last.shown
  if (behind <= 0 || (complete && behind > jump)) return { ...next, shown: length }

  const elapsedMs = clamp(now - (last.at ?? now), 0, FRAME_MAX_MS)
  const lag = complete ? lagMs : clamp(1.25 * gapMs, lagMs, lagMs * LAG_STRETCH)
  const pace = Math.max((behind * 1000) / lag, complete ? leastPace : leastPace * ARRIVING_SHARE)
  return { ...next, shown: Math.min(length, last.shown + (pace * elapsedMs) / 1000) }
}

/** Writes words out a little behind their arrival. It starts over after no words, and when a new reply begins. */
export function usePacedText(words: string | undefined, complete: boolean): PacedText | undefined {
  const isReduced = useReducedMotion()
  const phase = words === undefined ? 'none' : complete ? 'complete' : 'arriving'
  const [view, setView] = useState({ phase, letters: 0, faded: false })
  const run = useRef<{ pacing: Pacing; drawnAt?: number }>({ pacing: PACING_START })
  if (view.phase !== phase) setView({ phase, letters: phase === 'complete' ? view.letters : 0, faded: false })

  useEffect(() => {
    if (phase !== 'complete') run.current = { pacing: PACING_START }
  }, [phase])

  useEffect(() => {
    if (words === undefined || isReduced || view.faded) return
    tokens ??= readSettings()
    const settings = tokens
    let frame = requestAnimationFrame(function step(now) {
      const { current } = run
      const before = Math.floor(current.pacing.shown)
      current.pacing = paceStep(current.pacing, words, now, complete, settings)
      const letters = Math.floor(current.pacing.shown)
      if (complete && letters === words.length) current.drawnAt ??= now
      const faded = now - (current.drawnAt ?? now) >= settings.fadeMs
      if (letters !== before || faded) setView(last => ({ ...last, letters, faded }))
      if (!faded) frame = requestAnimationFrame(step)
    })
    return () => cancelAnimationFrame(frame)
  }, [words, complete, isReduced, view.faded])

  if (words === undefined) return undefined
  if (isReduced || view.faded) return { text: words, writing: false }
  return { text: textStart(words, view.letters), writing: true }
}

function smoothed(gapMs: number, latest: number): number {
  return gapMs === 0 ? latest : gapMs * 0.7 + latest * 0.3
}

function readSettings(): PaceSettings {
  const root = document.documentElement
  return {
    lagMs: durationToken(root, '--duration-write', 300),
    leastPace: Number(tokenText(root, '--motion-write-pace', '90')),
    jump: Number(tokenText(root, '--motion-write-jump', '600')),
    fadeMs: durationToken(root, '--duration-slow', 150),
  }
}

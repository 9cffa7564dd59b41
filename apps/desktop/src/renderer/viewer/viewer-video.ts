import { useEffect, useEffectEvent, useState } from 'react'
import { releaseMedia } from '../shared/media-source.ts'

const SHOWN_STEP_S = 0.04
const VIDEO_EVENTS = [
  'play',
  'playing',
  'pause',
  'ended',
  'seeked',
  'timeupdate',
  'durationchange',
  'loadedmetadata',
  'error',
]
const ARROW_STEPS: Readonly<Record<string, -1 | 1>> = { ArrowLeft: -1, ArrowRight: 1 }
const TEXT_FIELDS = 'input, textarea, [contenteditable]'
const PRESSABLES = 'button, a[href], [role="button"]'

export type PlayerState = {
  readonly paused: boolean
  readonly time: number
  readonly duration: number
  readonly failed: boolean
}

const EMPTY: PlayerState = { paused: true, time: 0, duration: 0, failed: false }

/** Plays `address` in the element: with sound where the system allows it, else muted. */
export function useViewerVideo(
  video: HTMLVideoElement | null,
  address: string,
  muted: boolean,
  onSilenced: () => void,
) {
  const [state, setState] = useState(EMPTY)
  const silenced = useEffectEvent(onSilenced)

  useEffect(() => {
    if (video) video.muted = muted
  }, [video, muted])

  useEffect(() => {
    if (!video) return
    const ended = new AbortController()
    let frame = 0
    const update = () => {
      cancelAnimationFrame(frame)
      const next = stateOf(video)
      setState(last => (looksSame(last, next) ? last : next))
      if (!next.paused && !next.failed) frame = requestAnimationFrame(update)
    }
    for (const name of VIDEO_EVENTS) video.addEventListener(name, update, { signal: ended.signal })
    setState(EMPTY)
    video.src = address
    video.play().catch((error: unknown) => {
      if (!(error instanceof DOMException) || error.name !== 'NotAllowedError') return
      silenced()
      video.muted = true
      play(video)
    })
    return () => {
      ended.abort()
      cancelAnimationFrame(frame)
      releaseMedia(video)
    }
  }, [video, address])

  return {
    state,
    toggle: () => (video?.paused ? play(video) : video?.pause()),
    seek(time: number) {
      if (video) video.currentTime = time
      setState(last => ({ ...last, time }))
    },
  }
}

export function useViewerKeys(leaving: boolean, toggle: () => void, step?: (by: -1 | 1) => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return
    const isIn = (selector: string) =>
      event.target instanceof Element && event.target.closest(selector) !== null
    const by = ARROW_STEPS[event.key]
    if (by && step && !event.repeat && !isIn(TEXT_FIELDS)) {
      event.preventDefault()
      step(by)
    } else if (event.key === ' ' && !isIn(PRESSABLES)) {
      event.preventDefault()
      toggle()
    }
  })
  useEffect(() => {
    if (leaving) return
    const ended = new AbortController()
    document.addEventListener('keydown', event => onKeyDown(event), { signal: ended.signal })
    return () => ended.abort()
  }, [leaving])
}

function play(video: HTMLVideoElement): void {
  // A video that cannot play says so with its error event.
  video.play().catch(() => {})
}

function stateOf({ paused, currentTime, duration, error }: HTMLVideoElement): PlayerState {
  return {
    paused,
    time: currentTime,
    duration: Number.isFinite(duration) ? duration : 0,
    failed: error !== null,
  }
}

function looksSame(a: PlayerState, b: PlayerState): boolean {
  return (
    a.paused === b.paused &&
    a.duration === b.duration &&
    a.failed === b.failed &&
    Math.abs(a.time - b.time) < SHOWN_STEP_S
  )
}

import { type RefObject, type SyntheticEvent, useEffect, useRef, useState } from 'react'
import { releaseMedia } from '../../shared/media-source.ts'

type MediaEvent = SyntheticEvent<HTMLMediaElement>

/** Plays `address` in a media element, onto which `events` must be spread. `length` is 0 until it is known. */
export function usePlayback(media: RefObject<HTMLMediaElement | null>, address: string) {
  const [isPlaying, setPlaying] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  const [time, setTime] = useState(0)
  const [length, setLength] = useState(0)
  /** While the seek bar is dragged: the place to go to when it is let go. */
  const drag = useRef<{ to?: number }>(undefined)

  useEffect(() => {
    const element = media.current
    if (!element) return
    element.src = address
    const endDrag = () => {
      if (drag.current?.to !== undefined) element.currentTime = drag.current.to
      drag.current = undefined
    }
    const ended = new AbortController()
    for (const name of ['pointerup', 'pointercancel'])
      addEventListener(name, endDrag, { signal: ended.signal })
    return () => {
      ended.abort()
      releaseMedia(element)
    }
  }, [media, address])

  useEffect(() => {
    if (!isPlaying) return
    let frame = requestAnimationFrame(function follow() {
      if (media.current && !drag.current) setTime(media.current.currentTime)
      frame = requestAnimationFrame(follow)
    })
    return () => cancelAnimationFrame(frame)
  }, [media, isPlaying])

  function fail() {
    setPlaying(false)
    setFailed(true)
  }

  return {
    isPlaying,
    hasFailed,
    length,
    time: Math.min(time, length),

    toggle() {
      const element = media.current
      if (isPlaying) return element?.pause()
      if (hasFailed) element?.load()
      setFailed(false)
      element?.play().catch((error: unknown) => {
        if (!(error instanceof DOMException && error.name === 'AbortError')) fail()
      })
    },

    beginDrag() {
      if (length > 0) drag.current = {}
    },

    seek(to: number) {
      if (length === 0 || !media.current) return
      setTime(to)
      if (drag.current) drag.current = { to }
      else media.current.currentTime = to
    },

    events: {
      onPlay: () => setPlaying(true),
      onPause: () => setPlaying(false),
      onEnded: () => setPlaying(false),
      onError: fail,
      onTimeUpdate: ({ currentTarget }: MediaEvent) => drag.current || setTime(currentTarget.currentTime),
      onDurationChange: ({ currentTarget: { duration } }: MediaEvent) =>
        setLength(Number.isFinite(duration) ? duration : 0),
    },
  }
}

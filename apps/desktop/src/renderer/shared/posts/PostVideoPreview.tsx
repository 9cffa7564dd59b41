/*
 * Plays a Version's video over its cover, and only while it is in view, has not failed and is not
 * behind the full-screen viewer. `PostVideoPreview` derives `playing` on each render from the
 * view, the pointer, the reduced-motion setting and the last press; `PreviewVideo` carries it out
 * on the element. The video element is put in at the first play and taken out when its place
 * leaves the view.
 */
import { t } from '@vellora/records/core/words.ts'
import { useEffect, useRef, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { useReducedMotion } from '../../kit/motion/use-reduced-motion.ts'
import { lacksPicture } from '../lacks-picture.ts'
import { useMediaSource } from '../media-source.ts'
import { useFullScreen } from './full-screen-context.ts'
import { postVideoAddress, type VersionRef } from './media-addresses.ts'

/** 'small' is 32 by 40 and plays under the pointer; 'big' fills its place and plays while it is seen. */
export type ThumbnailSize = 'small' | 'big'

/**
 * A big one starts once this share of it is in view.
 */
const SEEN_RATIO = 0.6

type PostVideoPreviewProps = {
  /** The Version whose video it plays. */
  readonly ask: VersionRef
  readonly size: ThumbnailSize
  /** The Post's name, where others stand beside it. */
  readonly label?: string
  readonly hovered: boolean
}

/** A Version's video without sound, over its cover. */
export function PostVideoPreview({ ask, size, label, hovered }: PostVideoPreviewProps) {
  const src = postVideoAddress(ask)
  const box = useRef<HTMLSpanElement>(null)
  const [view, setView] = useState<'out' | 'partly' | 'seen'>('out')
  // Holds the address that failed, not a flag, so another Version's video gets its own try.
  const [failed, setFailed] = useState<string>()
  /** What the toggle was last pressed for. */
  const [asked, setAsked] = useState<'play' | 'pause'>()
  const [started, setStarted] = useState(false)
  const isStill = useReducedMotion()
  const isCovered = useFullScreen()?.isShowing ?? false

  const isThere = view !== 'out' && failed !== src
  const playsByItself = !isStill && asked !== 'pause' && (size === 'small' ? hovered : view === 'seen')
  // With reduced motion just a press plays it. Otherwise a press on play merely lifts an earlier
  // pause: a big one half in view is 'partly' and stays still.
  const playing = isThere && !isCovered && (playsByItself || (isStill && asked === 'play'))
  // Set during the render, so React renders again with the video before it draws; the check on
  // `started` keeps that from looping.
  if (playing && !started) setStarted(true)

  useEffect(() => {
    const observer = new IntersectionObserver(
      entries => {
        // The last entry is the newest when several come at once.
        const entry = entries.at(-1)
        if (entry?.isIntersecting) return setView(entry.intersectionRatio >= SEEN_RATIO ? 'seen' : 'partly')
        setView('out')
        setStarted(false)
        // A pause outlasts scrolling away, a press on play does not.
        setAsked(last => (last === 'pause' ? last : undefined))
      },
      { threshold: [0, SEEN_RATIO] },
    )
    if (box.current) observer.observe(box.current)
    return () => observer.disconnect()
  }, [])

  return (
    <span ref={box} className="pv-preview">
      {isThere && started && (
        <PreviewVideo
          key={src}
          src={src}
          playing={playing}
          rewinds={size === 'small'}
          onFailed={() => setFailed(src)}
        />
      )}
      {size === 'big' && failed !== src && (
        <button
          type="button"
          className={classNames('pv-control', isStill ? 'pv-toggle' : 'pv-pause')}
          aria-label={playing ? t('Pause the preview') : t('Play the preview')}
          aria-description={label}
          data-playing={playing ? '' : undefined}
          onKeyDown={event => ['Enter', ' '].includes(event.key) && event.stopPropagation()}
          onClick={event => {
            event.stopPropagation()
            // Goes by what plays now, not by the last press.
            setAsked(playing ? 'pause' : 'play')
          }}
        >
          <PlayPauseGlyph playing={playing} />
        </button>
      )}
    </span>
  )
}

type PreviewVideoProps = {
  readonly src: string
  readonly playing: boolean
  /** Goes back to its start when it stops. */
  readonly rewinds?: boolean
  readonly onFailed: () => void
}

export function PreviewVideo({ src, playing, rewinds, onFailed }: PreviewVideoProps) {
  const video = useRef<HTMLVideoElement>(null)
  // True from the playing event to the pause event, so a video that is still loading does not
  // count as shown.
  const [isShown, setShown] = useState(false)

  useMediaSource(video, src)

  useEffect(() => {
    const element = video.current
    if (!element) return
    // The browser rejects `play` when a pause interrupts it or it may not start; the catch keeps
    // that from becoming an unhandled rejection.
    if (playing) return void element.play().catch(() => {})
    element.pause()
    if (rewinds) element.currentTime = 0
  }, [src, playing, rewinds])

  return (
    <video
      ref={video}
      className="pv-video"
      muted
      loop
      playsInline
      preload="auto"
      disablePictureInPicture
      disableRemotePlayback
      tabIndex={-1}
      aria-hidden="true"
      draggable={false}
      data-shown={isShown ? '' : undefined}
      onPlaying={() => setShown(true)}
      onPause={() => setShown(false)}
      onLoadedMetadata={({ currentTarget }) => lacksPicture(currentTarget) && onFailed()}
      onError={onFailed}
    />
  )
}

export function PlayPauseGlyph({ playing }: { readonly playing: boolean }) {
  return (
    <svg viewBox="0 0 14 14" width={14} height={14} fill="currentColor" aria-hidden="true">
      <path d={playing ? 'M3 2h3v10H3zM8 2h3v10H8z' : 'M4 2l8 5-8 5z'} />
    </svg>
  )
}

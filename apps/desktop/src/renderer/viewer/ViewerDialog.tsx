import { t } from '@vellora/records/core/words.ts'
import { type ComponentProps, type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { seekWithArrows } from '../kit/controls/seek-keys.ts'
import { Icon } from '../kit/display/Icon.tsx'
import type { IconName } from '../kit/display/icons.ts'
import { useEscape } from '../kit/focus/presses.ts'
import { trapTab } from '../kit/focus/trap-tab.ts'
import { Layer } from '../kit/layers/Layer.tsx'
import { useLeaving } from '../kit/motion/Presence.tsx'
import { useGrowFrom } from '../kit/motion/use-grow-from.ts'
import { lacksPicture, NO_PICTURE_WORDS } from '../shared/lacks-picture.ts'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { PHONE_FRAME } from '../shared/phone/phone-measures.ts'
import type { PhoneReelLook } from '../shared/phone/phone-pieces.ts'
import { ViewerPlatformLook } from './ViewerPlatformLook.tsx'
import { type PlayerState, useViewerKeys, useViewerVideo } from './viewer-video.ts'
import './ViewerDialog.css'

export const PHONE_UNIT = `calc(min(78vh, 820px, 100vh - 140px) / ${PHONE_FRAME.height})`

type ViewerDialogProps = {
  readonly label: string
  readonly address: string
  readonly poster: string | undefined
  readonly wide: boolean
  readonly look?: PhoneReelLook
  /** Shown in place of the video. */
  readonly pictures?: ReactNode
  /** Gets the focus back. */
  readonly origin: HTMLElement | null | undefined
  /** What the stage grows out of and shrinks back into. */
  readonly grownFrom: Element | null | undefined
  readonly onStep?: (by: -1 | 1) => void
  readonly onSize?: (width: number, height: number) => void
  readonly onClose: () => void
  /** Above the stage. */
  readonly children?: ReactNode
}

export function ViewerDialog(props: ViewerDialogProps) {
  const { label, address, poster, wide, look, origin, grownFrom, onStep, onSize, onClose, children } = props
  const dialog = useRef<HTMLDivElement>(null)
  const stage = useRef<HTMLDivElement>(null)
  const [video, setVideo] = useState<HTMLVideoElement | null>(null)
  const [muted, setMuted] = useState(false)
  const [isUnseen, setUnseen] = useState(false)
  const { state, toggle, seek } = useViewerVideo(video, address, muted, () => setMuted(true))
  const leaving = useLeaving()
  useViewerKeys(leaving, toggle, onStep)
  useEscape(onClose)
  useGrowFrom(stage, grownFrom)

  const leave = useEffectEvent(() => {
    video?.pause()
    // A thumbnail's corner may stand inside the button that takes the focus.
    origin?.closest<HTMLElement>('button, [tabindex]')?.focus({ preventScroll: true })
  })
  useEffect(() => (leaving ? leave() : dialog.current?.focus({ preventScroll: true })), [leaving])

  const picture = (
    <>
      <video
        ref={setVideo}
        className="viewer-video"
        poster={poster}
        muted={muted}
        loop
        playsInline
        preload="auto"
        disablePictureInPicture
        disableRemotePlayback
        onClick={toggle}
        onLoadedMetadata={({ currentTarget }) => {
          setUnseen(lacksPicture(currentTarget))
          onSize?.(currentTarget.videoWidth, currentTarget.videoHeight)
        }}
      />
      {isUnseen && !state.failed && (
        <p className="viewer-problem" role="alert" dir="auto">
          {t(NO_PICTURE_WORDS)}
        </p>
      )}
      {state.failed && (
        <p className="viewer-problem" role="alert" dir="auto">
          {t('This video could not be played.')}
        </p>
      )}
    </>
  )
  const controls = (
    <ViewerControls
      state={state}
      muted={muted}
      onPlayPause={toggle}
      onSeek={seek}
      onSound={() => setMuted(!muted)}
    />
  )

  return (
    <Layer kind="dialog">
      <div
        ref={dialog}
        className="viewer"
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        onKeyDown={trapTab}
      >
        <div className="viewer-scrim" aria-hidden="true" onClick={onClose} />
        <ViewerButton className="viewer-close" icon="x" name={t('Close')} onClick={onClose} />
        {onStep && (
          <div className="viewer-steps" dir="ltr">
            <ViewerButton icon="chevronLeft" name={t('Previous Post')} onClick={() => onStep(-1)} />
            <ViewerButton icon="chevronRight" name={t('Next Post')} onClick={() => onStep(1)} />
          </div>
        )}
        {children}
        <div ref={stage} className="viewer-stage">
          {props.pictures ? (
            props.pictures
          ) : wide ? (
            <>
              <div className="viewer-screen">{picture}</div>
              {controls}
              {look && (
                <p className="viewer-words" dir="auto">
                  <b>{look.name}</b> {look.text}
                </p>
              )}
            </>
          ) : (
            <PhoneFrame unit={PHONE_UNIT}>
              {picture}
              {look && <ViewerPlatformLook key={`${look.platform} ${look.name} ${look.text}`} look={look} />}
              {controls}
            </PhoneFrame>
          )}
        </div>
      </div>
    </Layer>
  )
}

type ViewerButtonProps = ComponentProps<'button'> & { readonly icon: IconName; readonly name: string }

export function ViewerButton({ icon, name, className = '', ...rest }: ViewerButtonProps) {
  return (
    <button {...rest} type="button" className={`viewer-button ${className}`} aria-label={name} title={name}>
      <Icon name={icon} size={20} />
    </button>
  )
}

type ViewerControlsProps = {
  readonly state: PlayerState
  readonly muted: boolean
  readonly onPlayPause: () => void
  readonly onSeek: (seconds: number) => void
  readonly onSound: () => void
}

function ViewerControls({
  state: { paused, time, duration },
  muted,
  onPlayPause,
  onSeek,
  onSound,
}: ViewerControlsProps) {
  const [clock, clock2] = [clockOf(time), clockOf(duration)]
  return (
    <div className="viewer-controls" dir="ltr">
      <ViewerButton
        icon={paused ? 'play' : 'pause'}
        name={paused ? t('Play') : t('Pause')}
        onClick={onPlayPause}
      />
      <input
        type="range"
        aria-label={t('Position')}
        aria-valuetext={t('{at} of {length}', { at: clock, length: clock2 })}
        min={0}
        max={duration}
        step={0.05}
        value={Math.min(time, duration)}
        onChange={event => onSeek(event.currentTarget.valueAsNumber)}
        onKeyDown={event => seekWithArrows(event, onSeek)}
        // After a press the arrow keys step through the Posts again. Reached by Tab, they move the position.
        onPointerUp={({ currentTarget }) =>
          currentTarget.closest<HTMLElement>('[role="dialog"]')?.focus({ preventScroll: true })
        }
      />
      <span className="vl-small vl-tabular" aria-hidden="true">{`${clock} / ${clock2}`}</span>
      <ViewerButton
        icon={muted ? 'mute' : 'sound'}
        name={muted ? t('Turn sound on') : t('Turn sound off')}
        onClick={onSound}
      />
    </div>
  )
}

function clockOf(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`
}

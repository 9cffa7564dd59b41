import { t } from '@vellora/records/core/words.ts'
import { type ClipFact, clockLength } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import type { ManualVideo } from '@vellora/records/making/manual/manual-making-state.ts'
import { useRef, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { seekWithArrows } from '../../kit/controls/seek-keys.ts'
import { isolated } from '../../logic/members.ts'
import { lacksPicture, NO_PICTURE_WORDS } from '../../shared/lacks-picture.ts'
import { PlayPauseGlyph } from '../../shared/posts/PostVideoPreview.tsx'

/** Drawn videos begin on an empty frame, so that one without a poster shows this moment until it is played. */
const SHOWN_SECOND = 1

type PlayerProps = {
  /** Its length may be left out: the file has it too. */
  readonly video: Omit<ManualVideo, 'seconds'> & { readonly seconds?: number }
  readonly name?: string
}

export function ManualVideoPlayer({
  video: { src, poster, seconds: known },
  name = t('Your video'),
}: PlayerProps) {
  const element = useRef<HTMLVideoElement>(null)
  const [isPlaying, setPlaying] = useState(false)
  const [time, setTime] = useState(0)
  const [hasBegun, setBegun] = useState(poster !== null)
  const [metadata, setMetadata] = useState({ seconds: 0, isWide: false, isUnseen: false })
  const [isBroken, setBroken] = useState(false)
  const seconds = known ?? metadata.seconds
  const played = clockLength(Math.floor(time))
  const length = clockLength(seconds)

  function playOrPause() {
    if (!hasBegun) seek(0)
    if (element.current?.paused) element.current.play().catch(() => {})
    else element.current?.pause()
  }

  function seek(to: number) {
    if (element.current) element.current.currentTime = to
    setTime(to)
    setBegun(true)
  }

  return (
    <div className="mk-vid" data-wide={metadata.isWide || undefined}>
      {/* biome-ignore lint/a11y/useMediaCaption: the Member's own video, or one that was just made */}
      <video
        ref={element}
        src={poster === null ? `${src}#t=${SHOWN_SECOND}` : src}
        poster={poster ?? undefined}
        preload="metadata"
        playsInline
        disablePictureInPicture
        aria-label={name}
        onClick={playOrPause}
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onEnded={() => setPlaying(false)}
        onLoadedMetadata={({ currentTarget }) => {
          const { duration, videoWidth, videoHeight } = currentTarget
          const isWide = videoWidth > videoHeight
          setMetadata({ seconds: duration, isWide, isUnseen: lacksPicture(currentTarget) })
        }}
        onTimeUpdate={({ currentTarget }) => hasBegun && setTime(currentTarget.currentTime)}
        onError={() => setBroken(true)}
      />
      {metadata.isUnseen && (
        <p className="mk-vid-broken mk-vid-unseen" role="status">
          {t(NO_PICTURE_WORDS)}
        </p>
      )}
      {isBroken ? (
        <p className="mk-vid-broken" role="alert">
          {t('Vellora cannot play this video.')}
        </p>
      ) : (
        <>
          <button
            type="button"
            className={classNames('mk-vid-play pv-mark', isPlaying && 'mk-vid-playing')}
            aria-label={isPlaying ? t('Pause') : t('Play')}
            onClick={playOrPause}
          >
            <PlayPauseGlyph playing={isPlaying} />
          </button>
          <div className="mk-vid-bar" dir="ltr">
            <input
              className="mk-vid-seek"
              type="range"
              min={0}
              max={seconds}
              step={0.1}
              value={Math.min(time, seconds)}
              aria-label={t('Place in the video')}
              aria-valuetext={t('{played} of {length}', {
                played,
                length,
              })}
              onChange={({ target }) => seek(target.valueAsNumber)}
              onKeyDown={event => seekWithArrows(event, seek)}
            />
            <span className="mk-vid-time" aria-hidden="true">{`${played} / ${length}`}</span>
          </div>
        </>
      )}
    </div>
  )
}

function factValue(english: string): string {
  const picture = /^(\d+ × \d+), upright$/.exec(english)?.[1]
  return picture ? t('{picture}, upright', { picture: isolated(picture) }) : t(english)
}

export function VideoFactsList({ facts }: { readonly facts: readonly ClipFact[] }) {
  return (
    <dl className="mk-facts">
      {facts.map(({ label, value, note }) => (
        <div key={label} className="mk-fact">
          <dt className="mk-fact-label">{t(label)}</dt>
          <dd>
            <bdi>{factValue(value)}</bdi>
            {note && <span className="mk-fact-note">{t(note)}</span>}
          </dd>
        </div>
      ))}
    </dl>
  )
}

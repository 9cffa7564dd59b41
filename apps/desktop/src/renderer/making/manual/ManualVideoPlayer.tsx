import { t } from '@vellora/records/core/words.ts'
import { type ClipFact, clockLength } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import type { ManualVideo } from '@vellora/records/making/manual/manual-making-state.ts'
import { useRef, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { isolated } from '../../logic/members.ts'
import { PlayPauseGlyph } from '../../shared/PostVideoPreview.tsx'

export function ManualVideoPlayer({ video: { src, poster, seconds } }: { readonly video: ManualVideo }) {
  const element = useRef<HTMLVideoElement>(null)
  const [isPlaying, setPlaying] = useState(false)
  const [time, setTime] = useState(0)
  const [isBroken, setBroken] = useState(false)
  const played = clockLength(Math.floor(time))
  const length = clockLength(seconds)

  function playOrPause() {
    if (element.current?.paused) element.current.play().catch(() => {})
    else element.current?.pause()
  }

  function seek(to: number) {
    if (element.current) element.current.currentTime = to
    setTime(to)
  }

  return (
    <div className="mk-vid">
      {/* biome-ignore lint/a11y/useMediaCaption: the Member's own video; what is said in it is the next card */}
      <video
        ref={element}
        src={src}
        poster={poster ?? undefined}
        preload="metadata"
        playsInline
        disablePictureInPicture
        aria-label={t('Your video')}
        onClick={playOrPause}
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onEnded={() => setPlaying(false)}
        onTimeUpdate={({ currentTarget }) => setTime(currentTarget.currentTime)}
        onError={() => setBroken(true)}
      />
      {isBroken ? (
        <p className="mk-vid-broken" role="alert">
          {t('Vellora cannot play this video.')}
        </p>
      ) : (
        <>
          <button
            type="button"
            className={classNames('mk-vid-play', isPlaying && 'mk-vid-playing')}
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
              aria-valuetext={t('{clockLength} of {clockLength2}', {
                clockLength: played,
                clockLength2: length,
              })}
              onChange={({ target }) => seek(target.valueAsNumber)}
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

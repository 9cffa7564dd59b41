import { useRef, useState } from 'react'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { PlayPauseGlyph } from '../shared/posts/PostVideoPreview.tsx'
import { reelCover } from './reel-cover.ts'

type ResultPhoneProps = { readonly reel: string | undefined; readonly label: string }

export function ResultPhone({ reel, label }: ResultPhoneProps) {
  const video = useRef<HTMLVideoElement>(null)
  const [playing, setPlaying] = useState(false)

  function toggle() {
    // A pause rejects the play that it interrupts.
    if (video.current?.paused) video.current.play().catch(() => {})
    else video.current?.pause()
  }

  return (
    <PhoneFrame scale="mid" className="build-phone">
      <span className="build-ground ph-fill" />
      {reel && (
        <>
          {/* biome-ignore lint/a11y/useMediaCaption: a Post's words are drawn into its picture */}
          <video
            ref={video}
            className="ph-fill"
            src={reel}
            poster={reelCover(reel)}
            preload="metadata"
            playsInline
            onPlay={() => setPlaying(true)}
            onPause={() => setPlaying(false)}
            onEmptied={() => setPlaying(false)}
          />
          <button
            type="button"
            className="build-play"
            aria-label={label}
            aria-pressed={playing}
            onClick={toggle}
          >
            <span>
              <PlayPauseGlyph playing={playing} />
            </span>
          </button>
        </>
      )}
    </PhoneFrame>
  )
}

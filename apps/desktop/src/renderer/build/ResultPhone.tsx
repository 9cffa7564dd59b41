import type { BuildResult } from '@vellora/records/builds/build-result.ts'
import { t } from '@vellora/records/core/words.ts'
import { useRef, useState } from 'react'
import { useMediaSource } from '../shared/media-source.ts'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { PictureSwipe } from '../shared/phone/PicturePhone.tsx'
import { PlayPauseGlyph } from '../shared/posts/PostVideoPreview.tsx'
import { reelCover } from './reel-cover.ts'

type ResultPhoneProps = Pick<BuildResult, 'reel' | 'pictures'> & { readonly label: string }

export function ResultPhone({ reel, pictures, label }: ResultPhoneProps) {
  return (
    <PhoneFrame scale="mid" className="build-phone">
      <span className="build-ground ph-fill" />
      {pictures ? <Pictures made={pictures} /> : reel && <Video reel={reel} label={label} />}
    </PhoneFrame>
  )
}

function Pictures({ made }: { readonly made: NonNullable<BuildResult['pictures']> }) {
  const [place, setPlace] = useState(0)
  const pictures = made.map(({ address, says }, index) => ({
    address,
    label: t('Picture {number}', { number: index + 1 }),
    says,
  }))
  return <PictureSwipe pictures={pictures} place={place} onPlace={setPlace} />
}

function Video({ reel, label }: { readonly reel: string; readonly label: string }) {
  const video = useRef<HTMLVideoElement>(null)
  const [playing, setPlaying] = useState(false)
  useMediaSource(video, reel)

  function toggle() {
    // A pause rejects the play that it interrupts.
    if (video.current?.paused) video.current.play().catch(() => {})
    else video.current?.pause()
  }

  return (
    <>
      {/* biome-ignore lint/a11y/useMediaCaption: a Post's words are drawn into its picture */}
      <video
        ref={video}
        className="ph-fill"
        poster={reelCover(reel)}
        preload="metadata"
        playsInline
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onEmptied={() => setPlaying(false)}
      />
      <button type="button" className="build-play" aria-label={label} aria-pressed={playing} onClick={toggle}>
        <span className="pv-mark">
          <PlayPauseGlyph playing={playing} />
        </span>
      </button>
    </>
  )
}

import type { BuildResult } from '@vellora/records/builds/build-result.ts'
import { t } from '@vellora/records/core/words.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { type MouseEvent, useRef, useState } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { PictureSwipe } from '../shared/phone/PicturePhone.tsx'
import { useFullScreen } from '../shared/posts/full-screen-context.ts'
import { PlayPauseGlyph } from '../shared/posts/PostVideoPreview.tsx'
import { reelCover } from './reel-cover.ts'

type ResultPhoneProps = Pick<BuildResult, 'reel' | 'pictures'> & {
  readonly format: PipelineFormat
  readonly label: string
}

export function ResultPhone({ reel, pictures, format, label }: ResultPhoneProps) {
  return (
    <PhoneFrame scale="mid" className="build-phone">
      <span className="build-ground ph-fill" />
      {pictures ? <Pictures made={pictures} /> : reel && <Video reel={reel} format={format} label={label} />}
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

type VideoProps = Pick<ResultPhoneProps, 'format' | 'label'> & { readonly reel: string }

function Video({ reel, format, label }: VideoProps) {
  const video = useRef<HTMLVideoElement>(null)
  const [playing, setPlaying] = useState(false)
  const viewer = useFullScreen()
  const name = testPostName(format)
  const fullScreenLabel = t('Open {name} full screen', { name })

  function toggle() {
    // A pause rejects the play that it interrupts.
    if (video.current?.paused) video.current.play().catch(() => {})
    else video.current?.pause()
  }

  function openFullScreen({ currentTarget: from }: MouseEvent<HTMLElement>) {
    video.current?.pause()
    viewer?.openFile({ file: { address: reel, name, poster: reelCover(reel) }, from })
  }

  return (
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
      <button type="button" className="build-play" aria-label={label} aria-pressed={playing} onClick={toggle}>
        <span className="pv-mark">
          <PlayPauseGlyph playing={playing} />
        </span>
      </button>
      {/* A wide film is too small in the phone for its words to be read. */}
      {viewer && format === 'film' && (
        <button
          type="button"
          className="pv-control pv-full"
          aria-label={fullScreenLabel}
          title={fullScreenLabel}
          onClick={openFullScreen}
        >
          <Icon name="fullScreen" size={12} />
        </button>
      )}
    </>
  )
}

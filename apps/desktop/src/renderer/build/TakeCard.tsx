import type { TakePlan } from '@vellora/records/builds/build-takes.ts'
import { useEffect, useId, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { buildTakesWords, takeWords } from '../logic/agent/build-takes.ts'
import { useMediaSource } from '../shared/media-source.ts'
import { PhoneFrame } from '../shared/phone/PhoneFrame.tsx'
import { PHONE_FRAME, PREVIEW_SCALES } from '../shared/phone/phone-measures.ts'
import { PlayPauseGlyph } from '../shared/posts/PostVideoPreview.tsx'
import { DraftPicture, isPicture } from './DraftPicture.tsx'
import { reelCover } from './reel-cover.ts'

/** As wide as its take, so that all three stand side by side beside the agent panel too. */
const PHONE_UNIT = `min(${PREVIEW_SCALES.mid}px, 100cqi / ${PHONE_FRAME.width})`

type TakePhoneProps = {
  readonly take: Pick<TakePlan, 'id' | 'levers'> & { readonly reel?: string }
  readonly chosen: boolean
  readonly sound: boolean
  readonly onChoose: () => void
}

type TakeCardProps = TakePhoneProps & { readonly busy: boolean; readonly onPick: (() => void) | undefined }

export function TakeCard({ busy, onPick, ...phone }: TakeCardProps) {
  const nameId = useId()
  const { name, line } = takeWords(phone.take)
  return (
    <article className="take" aria-labelledby={nameId} data-chosen={phone.chosen ? '' : undefined}>
      <TakePhone {...phone} />
      <div className="build-head">
        <h3 id={nameId} className="vl-title-3">
          {name}
        </h3>
        <p className="vl-small vl-muted">{line}</p>
      </div>
      {onPick && (
        <Button
          variant={phone.chosen ? 'primary' : 'secondary'}
          disabled={busy}
          aria-busy={busy}
          aria-describedby={nameId}
          onClick={onPick}
        >
          {buildTakesWords().pick}
        </Button>
      )}
    </article>
  )
}

export function TakePhone({ take, chosen, sound, onChoose }: TakePhoneProps) {
  const video = useRef<HTMLVideoElement>(null)
  const [isPaused, setPaused] = useState(false)
  const playing = chosen && !isPaused
  const isStill = isPicture(take.reel)
  useMediaSource(video, take.reel)
  useEffect(() => {
    // A pause rejects the play that it interrupts.
    if (playing) video.current?.play().catch(() => {})
    else video.current?.pause()
  }, [playing])

  function press() {
    setPaused(playing)
    if (!chosen) onChoose()
  }

  return (
    <PhoneFrame unit={PHONE_UNIT} className="build-phone">
      <span className="build-ground ph-fill" />
      {isStill ? (
        <DraftPicture address={take.reel} />
      ) : (
        <video
          ref={video}
          className="ph-fill"
          poster={reelCover(take.reel)}
          preload="metadata"
          muted={!sound}
          loop
          playsInline
        />
      )}
      <button
        type="button"
        className="build-play"
        aria-label={buildTakesWords().playTake(takeWords(take).name)}
        aria-pressed={playing}
        onClick={press}
      >
        {!playing && !isStill && (
          <span className="pv-mark">
            <PlayPauseGlyph playing={false} />
          </span>
        )}
      </button>
    </PhoneFrame>
  )
}

import { t } from '@vellora/records/core/words.ts'
import type { FilmContents } from '@vellora/records/launch-film/film-contents.ts'
import { useEffect, useRef, useState } from 'react'
import { centreCrop } from '../logic/posts/post-pictures.ts'
import { lengthLabel } from '../logic/posts/post-sheet.ts'
import { filmLineWords } from '../logic/posts/post-sheet-words.ts'
import { postVideoAddress, type VersionRef } from '../shared/posts/media-addresses.ts'

const FRAME = { width: 256, height: 144 }
const SEEK_MOST_MS = 3000

export function FilmContentsSection({
  film: { lines, frames },
  ask,
}: {
  readonly film: FilmContents
  readonly ask: VersionRef | undefined
}) {
  const address = ask && postVideoAddress(ask)
  return (
    <section className="ps-section" aria-label={t('What is in the film')}>
      <h3 className="vl-title-3">{t('What is in the film')}</h3>
      <dl className="ps-film">
        {lines.map(line => (
          <div key={`${line.label} ${line.text}`}>
            <dt className="vl-muted">{t(line.label)}</dt>
            <dd>
              <bdi>{filmLineWords(line)}</bdi>
            </dd>
          </div>
        ))}
      </dl>
      {address && frames.length > 0 && (
        <FilmFrames key={`${address} ${frames.join()}`} address={address} moments={frames} />
      )}
    </section>
  )
}

/** Drawn from one hidden video, one seek after another. */
function FilmFrames({ address, moments }: { readonly address: string; readonly moments: readonly number[] }) {
  const [video, setVideo] = useState<HTMLVideoElement>()
  const [failed, setFailed] = useState(false)
  const strip = useRef<HTMLOListElement>(null)
  const [wanted] = useState(moments)

  useEffect(() => {
    if (!video || !strip.current) return
    const gone = new AbortController()
    void drawFrames(video, wanted, [...strip.current.querySelectorAll('canvas')], gone.signal)
    return () => gone.abort()
  }, [video, wanted])

  if (failed) return null
  return (
    <>
      <video
        hidden
        muted
        src={address}
        preload="auto"
        disablePictureInPicture
        disableRemotePlayback
        tabIndex={-1}
        onLoadedMetadata={event => setVideo(event.currentTarget)}
        onError={() => setFailed(true)}
      />
      <ol ref={strip} className="ps-film-frames ps-list" aria-label={t('Frames of the film')}>
        {wanted.map(moment => (
          <li key={moment} className="vl-small vl-muted vl-tabular">
            <canvas
              {...FRAME}
              role="img"
              aria-label={t('The film at {time}', { time: lengthLabel(moment) })}
            />
            {lengthLabel(moment)}
          </li>
        ))}
      </ol>
    </>
  )
}

async function drawFrames(
  video: HTMLVideoElement,
  moments: readonly number[],
  canvases: readonly HTMLCanvasElement[],
  signal: AbortSignal,
): Promise<void> {
  for (const [place, canvas] of canvases.entries()) {
    await seek(video, moments[place] ?? 0)
    if (signal.aborted) return
    const { x, y, width, height } = centreCrop({ width: video.videoWidth, height: video.videoHeight }, FRAME)
    canvas.getContext('2d')?.drawImage(video, x, y, width, height, 0, 0, FRAME.width, FRAME.height)
    canvas.dataset.drawn = ''
  }
}

function seek(video: HTMLVideoElement, moment: number): Promise<void> {
  return new Promise(resolve => {
    const done = () => {
      clearTimeout(timer)
      video.removeEventListener('seeked', done)
      resolve()
    }
    const timer = setTimeout(done, SEEK_MOST_MS)
    video.addEventListener('seeked', done)
    video.currentTime = moment
  })
}

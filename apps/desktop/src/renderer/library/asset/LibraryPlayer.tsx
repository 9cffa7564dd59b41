import { t } from '@vellora/records/core/words.ts'
import { clockLength } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import type { LibraryMediaKind } from '@vellora/records/window/library-media.ts'
import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { lacksPicture, NO_PICTURE_WORDS } from '../../shared/lacks-picture.ts'
import { useFullScreen } from '../../shared/posts/full-screen-context.ts'
import { libraryFileAddress } from '../../shared/posts/media-addresses.ts'
import { PlayPauseGlyph } from '../../shared/posts/PostVideoPreview.tsx'
import { type ShownAsset, useAssetThumbnail } from '../AssetTile.tsx'
import { usePlayback } from './use-playback.ts'
import './LibraryPlayer.css'

type LibraryPlayerProps = {
  readonly asset: ShownAsset
  readonly kind: LibraryMediaKind
  /** For a file that is not in a Library. */
  readonly address?: string
}

export function LibraryPlayer({
  asset,
  kind,
  address = libraryFileAddress(asset.pageId, asset.id, kind),
}: LibraryPlayerProps) {
  const { name } = asset
  const isVideo = asset.type === 'video'
  const media = useRef<HTMLVideoElement>(null)
  const [isUnseen, setUnseen] = useState(false)
  const playback = usePlayback(media, address)
  const thumbnail = useAssetThumbnail(asset, true)
  const poster = thumbnail.phase === 'ready' ? thumbnail.picture : undefined
  const viewer = useFullScreen()

  useEffect(() => {
    if (viewer?.isShowing) media.current?.pause()
  }, [viewer?.isShowing])

  function openFullScreen({ currentTarget: from }: MouseEvent<HTMLElement>) {
    const { videoWidth: width = 0, videoHeight: height = 0 } = media.current ?? {}
    viewer?.openFile({
      file: { address, name, poster, ...(width > 0 && height > 0 && { width, height }) },
      from,
    })
  }

  const fullScreenLabel = t('Open {name} full screen', { name })
  return (
    <div className="lib-player" data-media={asset.type} data-playing={playback.isPlaying ? '' : undefined}>
      {isVideo ? (
        <div className="lib-player-stage">
          <video
            ref={media}
            {...playback.events}
            onLoadedMetadata={({ currentTarget }) => setUnseen(lacksPicture(currentTarget))}
            poster={poster}
            preload="metadata"
            playsInline
            disablePictureInPicture
            onClick={playback.toggle}
          />
          <span className="lib-player-mark pv-mark">
            <PlayPauseGlyph playing={false} />
          </span>
          {viewer && (
            <button
              type="button"
              className="pv-control pv-full lib-player-full"
              aria-label={fullScreenLabel}
              title={fullScreenLabel}
              onClick={openFullScreen}
            >
              <Icon name="fullScreen" size={12} />
            </button>
          )}
        </div>
      ) : (
        <div className="lib-player-stage">
          <Icon name="wave" size={44} />
          <audio ref={media} {...playback.events} preload="metadata" />
        </div>
      )}
      <PlayerControls playback={playback} name={name} isVideo={isVideo} />
      {isUnseen && !playback.hasFailed && (
        <p role="status" className="lib-player-note">
          {t(NO_PICTURE_WORDS)}
        </p>
      )}
      {playback.hasFailed && (
        <p role="status" className="lib-player-note lib-player-note-bad">
          {isVideo
            ? t("This video can't be played right now. Press play to try again.")
            : t("This track can't be played right now. Press play to try again.")}
        </p>
      )}
    </div>
  )
}

type PlayerControlsProps = {
  readonly playback: ReturnType<typeof usePlayback>
  readonly name: string
  readonly isVideo: boolean
}

function PlayerControls({ playback, name, isVideo }: PlayerControlsProps) {
  const { isPlaying, time, length } = playback
  const played = clockLength(Math.floor(time))
  const whole = length > 0 ? clockLength(length) : undefined
  return (
    <div className="lib-player-controls vl-small vl-muted vl-tabular" dir="ltr">
      <Button
        className="lib-player-play vl-btn-icon"
        size="sm"
        aria-label={isPlaying ? t('Pause {name}', { name }) : t('Play {name}', { name })}
        onClick={playback.toggle}
      >
        <PlayPauseGlyph playing={isPlaying} />
      </Button>
      <span aria-hidden="true">{played}</span>
      <input
        className="lib-player-seek"
        type="range"
        min={0}
        max={length || 1}
        step="any"
        value={time}
        style={{ '--played': `${length > 0 ? (time / length) * 100 : 0}%` }}
        aria-label={isVideo ? t('Place in the video') : t('Place in the track')}
        aria-valuetext={t('{played} of {length}', {
          played,
          length: whole ?? t('unknown length'),
        })}
        onPointerDown={playback.beginDrag}
        onChange={event => playback.seek(event.currentTarget.valueAsNumber)}
      />
      <span aria-hidden="true">{whole ?? '–:––'}</span>
    </div>
  )
}

import { t } from '@vellora/records/core/words.ts'
import { trackTitle } from '@vellora/records/making/music-change-note.ts'
import type { MusicAnswer, PostMusic } from '@vellora/records/posts/picture-post.ts'
import { useEffect, useId, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { TickBox } from '../kit/controls/ChoiceRow.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { useEscape } from '../kit/focus/presses.ts'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { useRead } from '../kit/state/use-read.ts'
import { postVideoAddress } from '../shared/posts/media-addresses.ts'
import { PlayPauseGlyph } from '../shared/posts/PostVideoPreview.tsx'
import type { PostRef } from '../shared/posts/post-sheet-opener.ts'
import { focusSheetIfLost } from './SheetDialog.tsx'

type Track = MusicAnswer['choices'][number]

type MusicProps = {
  readonly music: PostMusic
  readonly ask: PostRef
  readonly busy: boolean
  /** The track that is to take its place. */
  readonly picked: Track | undefined
  /** What a new Version may be without. */
  readonly losses: readonly string[]
  readonly onRemove: () => void
  readonly onAdd: () => void
  readonly onPick: (track: Track | undefined) => void
  /** Has the Post made again with the picked track; false when that failed. */
  readonly onUse: () => Promise<boolean>
}

export function MusicSection({ music, ask, busy, onRemove, onAdd, ...picker }: MusicProps) {
  const { on, track, previewVersion, canRemove, canChange } = music
  const [isOpen, setPicking] = useState(false)
  const isPicking = isOpen || picker.picked !== undefined
  const mayPick = canChange && !isPicking
  const pick = () => setPicking(true)
  const atEnd = { className: 'ps-end', size: 'sm', disabled: busy } as const
  const address = previewVersion === null ? undefined : postVideoAddress({ ...ask, version: previewVersion })

  function closePicker(): void {
    setPicking(false)
    requestAnimationFrame(focusSheetIfLost)
  }

  return (
    <section className="ps-section" aria-label={t('Music')}>
      <div className="ps-line">
        <h3 className="vl-title-3">{t('Music')}</h3>
        {canRemove && (on || track || !canChange) && (
          <Button {...atEnd} onClick={on ? onRemove : onAdd}>
            {on ? t('Remove music') : t('Add music back')}
          </Button>
        )}
        {!on && !track && mayPick && (
          <Button {...atEnd} onClick={pick}>
            {t('Add music')}
          </Button>
        )}
      </div>
      {track && (
        <div className="ps-line ps-wraps">
          {address && <TrackPlayButton key={address} track={trackTitle(track)} address={address} />}
          <bdi className={on ? 'vl-strong' : 'vl-muted'}>{trackTitle(track)}</bdi>
          {on && mayPick && (
            <Button {...atEnd} variant="ghost" onClick={pick}>
              {t('Change')}
            </Button>
          )}
        </div>
      )}
      {!track && on && mayPick && (
        <div>
          <Button variant="ghost" size="sm" disabled={busy} onClick={pick}>
            {t('Choose a track')}
          </Button>
        </div>
      )}
      {isPicking && canChange && (
        <MusicTrackPicker
          ask={ask}
          busy={busy}
          current={track}
          {...picker}
          onCancel={() => {
            picker.onPick(undefined)
            closePicker()
          }}
          onUse={async () => {
            const isSent = await picker.onUse()
            if (isSent) closePicker()
            return isSent
          }}
        />
      )}
      {music.channels.map(({ platform, text }) => (
        <p key={platform} className="ps-line vl-small vl-muted">
          <PlatformMark platform={platform} size="sm" />
          {t(text)}
        </p>
      ))}
    </section>
  )
}

type PickerProps = Pick<MusicProps, 'ask' | 'busy' | 'picked' | 'losses' | 'onPick' | 'onUse'> & {
  readonly current: string | null
  readonly onCancel: () => void
}

function MusicTrackPicker({
  ask: { pageId, postId },
  busy,
  picked,
  losses,
  current,
  onPick,
  onUse,
  onCancel,
}: PickerProps) {
  const read = useRead(
    () => window.vellora.postSheet.readMusic(pageId, postId),
    `${pageId}/${postId}/music-choices`,
  )
  const group = useId()
  const picker = useRef<HTMLFieldSetElement>(null)
  useEffect(() => takeLostFocus(picker.current), [])
  useEscape(() => busy || onCancel())
  const choices = read.phase === 'ready' ? read.value.choices : undefined
  const isThere = choices?.some(({ assetId }) => assetId === picked?.assetId) ?? false
  return (
    <fieldset
      ref={picker}
      tabIndex={-1}
      className="ps-picker ps-stack vl-well"
      aria-label={t("Choose a track from the Pipeline's Music Folder")}
    >
      {read.phase === 'loading' && (
        <p role="status" className="vl-muted">
          {t('Opening the Music Folder…')}
        </p>
      )}
      {read.phase === 'failed' && (
        <Notice
          tone="failed"
          action={
            read.retryable && (
              <Button variant="ghost" size="sm" onClick={read.reload}>
                {t('Try again')}
              </Button>
            )
          }
        >
          {read.message}
        </Notice>
      )}
      {choices?.length === 0 && (
        <p className="vl-muted">
          {t(
            "The Pipeline's Music Folder has no track to choose from. Link a Library Folder named Music with a few tracks.",
          )}
        </p>
      )}
      {choices?.map(({ assetId, name }) => (
        <TickBox
          key={assetId}
          type="radio"
          name={group}
          checked={assetId === picked?.assetId}
          disabled={busy}
          onChange={() => onPick({ assetId, name })}
        >
          <bdi>{name}</bdi>{' '}
          {current !== null && name === trackTitle(current) && (
            <span className="vl-small vl-muted">{t('now')}</span>
          )}
        </TickBox>
      ))}
      <div className="ps-box-row">
        <Button size="sm" disabled={busy} onClick={onCancel}>
          {t('Cancel')}
        </Button>
        <Button variant="primary" size="sm" disabled={busy || !isThere} onClick={onUse}>
          {t('Use this track')}
        </Button>
      </div>
      <p className="vl-small vl-muted">
        {[
          t('The Post is sent back and made again with the track. It needs approval again when it is ready.'),
          ...losses,
        ].join(' ')}
      </p>
    </fieldset>
  )
}

function TrackPlayButton({ track, address }: { readonly track: string; readonly address: string }) {
  const audio = useRef<HTMLAudioElement>(null)
  const [state, setState] = useState<'still' | 'playing' | 'failed'>('still')
  const playing = state === 'playing'

  function press(): void {
    if (playing) {
      audio.current?.pause()
      return
    }
    if (state === 'failed') audio.current?.load()
    setState('still')
    audio.current?.play().catch(() => setState('failed'))
  }

  return (
    <>
      {/* biome-ignore lint/a11y/useMediaCaption: music, without words to read */}
      <audio
        ref={audio}
        src={address}
        preload="none"
        onPlay={() => setState('playing')}
        onPause={() => setState(before => (before === 'failed' ? before : 'still'))}
        onError={() => setState('failed')}
      />
      <Button
        className="vl-btn-icon"
        size="sm"
        aria-label={playing ? t('Pause {track}', { track }) : t('Play {track}', { track })}
        aria-pressed={playing}
        onClick={press}
      >
        <PlayPauseGlyph playing={playing} />
      </Button>
      {state === 'failed' && (
        <p role="status" className="ps-under ps-over vl-small">
          {t("The track can't be played right now.")}
        </p>
      )}
    </>
  )
}

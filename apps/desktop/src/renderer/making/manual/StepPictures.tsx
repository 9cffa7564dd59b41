import { t } from '@vellora/records/core/words.ts'
import type { ManualPicture } from '@vellora/records/making/manual/manual-making-state.ts'
import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { useEscape } from '../../kit/focus/presses.ts'
import { trapTab } from '../../kit/focus/trap-tab.ts'
import { showInLayer } from '../../kit/layers/Layer.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'

export function StepPictures({ pictures }: { readonly pictures: readonly ManualPicture[] }) {
  const list = useRef<HTMLUListElement>(null)
  const [zoom, setZoom] = useState<{ readonly place: number; readonly root: Element }>()
  const [failed, setFailed] = useState<ReadonlySet<string>>(new Set())
  const noteFailed = (src: string) => setFailed(before => new Set(before).add(src))
  const { length } = pictures

  function close() {
    if (zoom) list.current?.querySelectorAll('button')[zoom.place]?.focus({ preventScroll: true })
    setZoom(undefined)
  }

  return (
    <>
      <ul ref={list} className="mk-pics" aria-label={t('The pictures this step made')}>
        {pictures.map(({ src, ratio, says }, place) => (
          <li key={src}>
            <button
              type="button"
              className="mk-pic"
              data-ratio={ratio}
              aria-label={t('Picture {number} of {count}, see it larger', {
                number: place + 1,
                count: length,
              })}
              aria-description={says}
              onClick={({ currentTarget }) =>
                setZoom({ place, root: currentTarget.closest('.mk') ?? document.body })
              }
            >
              {failed.has(src) ? (
                <span className="mk-pic-none">{t('Could not be read')}</span>
              ) : (
                <img src={src} alt="" draggable={false} onError={() => noteFailed(src)} />
              )}
              <span className="mk-pic-n" aria-hidden="true">
                {place + 1}
              </span>
            </button>
          </li>
        ))}
      </ul>
      <Presence>
        {zoom && (
          <PictureZoom
            {...zoom}
            pictures={pictures}
            failed={failed}
            onFailed={noteFailed}
            onPlace={place => setZoom({ ...zoom, place })}
            onClose={close}
          />
        )}
      </Presence>
    </>
  )
}

type ZoomProps = {
  readonly root: Element
  readonly pictures: readonly ManualPicture[]
  readonly place: number
  /** The addresses that did not load. */
  readonly failed: ReadonlySet<string>
  readonly onFailed: (src: string) => void
  readonly onPlace: (place: number) => void
  readonly onClose: () => void
}

export function PictureZoom({ root, pictures, place, failed, onFailed, onPlace, onClose }: ZoomProps) {
  const id = useId()
  const closeButton = useRef<HTMLButtonElement>(null)
  const picture = pictures[place]
  const title = t('Picture {number} of {count}', { number: place + 1, count: pictures.length })
  useEscape(onClose)
  useEffect(() => closeButton.current?.focus({ preventScroll: true }), [])

  function move(by: number) {
    if (!pictures[place + by]) return
    // At an end the pressed button is turned off, and the keys would go with its focus.
    if (!pictures[place + 2 * by]) closeButton.current?.focus({ preventScroll: true })
    onPlace(place + by)
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'ArrowLeft') move(-1)
    if (event.key === 'ArrowRight') move(1)
    if (event.key === 'Tab') event.stopPropagation()
    trapTab(event)
  }

  if (!picture) return null
  const { src, ratio, says } = picture
  return showInLayer(
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same by keyboard
    <div
      className="mk-zoom"
      onMouseDown={event => {
        if (event.target !== event.currentTarget) return
        event.preventDefault()
        onClose()
      }}
    >
      <div
        className="mk-zoom-box vl-arrive"
        role="dialog"
        aria-modal="true"
        aria-labelledby={id}
        tabIndex={-1}
        onKeyDown={onKeyDown}
      >
        <h2 id={id} className="mk-zoom-title vl-title-3">
          {title}
        </h2>
        <Button
          ref={closeButton}
          className="mk-zoom-close"
          variant="ghost"
          size="sm"
          icon="x"
          aria-label={t('Close')}
          onClick={onClose}
        />
        <div className="mk-zoom-stage" dir="ltr">
          <Button
            className="mk-zoom-step"
            icon="chevronLeft"
            aria-label={t('Previous picture')}
            disabled={place === 0}
            onClick={() => move(-1)}
          />
          {failed.has(src) ? (
            <p className="mk-zoom-none" role="alert">
              {t('This picture could not be read.')}
            </p>
          ) : (
            <img
              className="mk-zoom-pic"
              data-ratio={ratio}
              src={src}
              alt={title}
              draggable={false}
              onError={() => onFailed(src)}
            />
          )}
          <Button
            className="mk-zoom-step"
            icon="chevronRight"
            aria-label={t('Next picture')}
            disabled={place === pictures.length - 1}
            onClick={() => move(1)}
          />
        </div>
        {says && (
          <p className="mk-zoom-says" dir="auto">
            {says}
          </p>
        )}
      </div>
    </div>,
    root,
    'dialog',
  )
}

/*
 * Lets a person place a picked picture in a circle and save it as their photo. The file is decoded
 * to a bitmap, and every drag, arrow key, press or zoom only changes the placement, from which the
 * preview is redrawn. Saving exports the bitmap with that same placement as PNG bytes, sends them,
 * and then tells the parent the new photo id. The frame reports shifts in pixels and leaves it to
 * the editor to turn them into a placement.
 */
import { t } from '@vellora/records/core/words.ts'
import { type PhotoProblem, userPhotoProblemText } from '@vellora/records/people/user-photo.ts'
import { useEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import { keepUserPhoto } from '../shared/pictures/Avatar.tsx'
import { pictureAddress } from '../shared/pictures/prepare-page-logo.ts'
import { useCall } from '../shared/use-call.ts'
import {
  CIRCLE,
  cropPhoto,
  FIRST_PLACEMENT,
  FRAME,
  movePhoto,
  type Placement,
  ZOOM_MAX,
} from './photo-crop.ts'
import { decodePhoto, drawPhotoPreview, exportPhoto } from './photo-drawing.ts'

const ARROW_STEP = 8
/**
 * Each pair is right, then down, so moving left or up is negative: ArrowUp gives [0, -8].
 */
const ARROW_SHIFTS: ReadonlyMap<string, readonly [right: number, down: number]> = new Map([
  ['ArrowLeft', [-ARROW_STEP, 0]],
  ['ArrowRight', [ARROW_STEP, 0]],
  ['ArrowUp', [0, -ARROW_STEP]],
  ['ArrowDown', [0, ARROW_STEP]],
])

type PhotoEditorProps = {
  readonly userId: string
  readonly file: File
  readonly onClose: () => void
  readonly onPickAnother: () => void
  readonly onSaved: (photoId: string) => void
}

export function PhotoEditor({ userId, file, onClose, onPickAnother, onSaved }: PhotoEditorProps) {
  // Undefined while decoding, then either the bitmap or the problem that stopped it. The two
  // constants below split this, so at most one of them is set.
  const [decoded, setDecoded] = useState<ImageBitmap | PhotoProblem>()
  const [placement, setPlacement] = useState(FIRST_PLACEMENT)
  const { run, isBusy, problem } = useCall()
  const photo = decoded instanceof ImageBitmap ? decoded : undefined
  const unusable = decoded instanceof ImageBitmap ? undefined : decoded

  useEffect(() => {
    let isWanted = true
    const decoding = decodePhoto(file)
    // A new file starts with no picture and the first placement, so the old picture isn't shown or
    // saved in its place.
    setDecoded(undefined)
    setPlacement(FIRST_PLACEMENT)
    void decoding.then(result => isWanted && setDecoded(result))
    return () => {
      // A decode that ends after the file has changed or the dialog has gone is no longer put into
      // state, so a slow old file can't replace a newer one.
      isWanted = false
      // A bitmap holds its pixels until it is closed. Waiting on the promise closes it even when
      // decoding ends after this cleanup has run.
      void decoding.then(result => result instanceof ImageBitmap && result.close())
    }
  }, [file])

  async function store(picture: ImageBitmap) {
    const png = await exportPhoto(picture, placement)
    // An export problem takes the shape of a failed answer, so useCall handles it just like a
    // failed save.
    if (!(png instanceof Uint8Array)) return { ok: false, message: userPhotoProblemText(png) } as const
    const answer = await window.vellora.userPhoto.set(png)
    if (answer.ok) {
      // Runs before onSaved, so the parent hears the new id only once the picture has been handed
      // over under it.
      keepUserPhoto(userId, answer.value, pictureAddress(png))
      onSaved(answer.value)
    }
    return answer
  }

  return (
    <Dialog
      title={t('Your photo')}
      text={unusable ? t('That picture could not be used.') : t('Drag to move it in the circle.')}
      problem={unusable ? userPhotoProblemText(unusable) : problem}
      busy={isBusy}
      onClose={onClose}
      foot={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={onPickAnother}>
            {t('Pick another')}
          </Button>
          <Button variant="ghost" disabled={isBusy} onClick={onClose}>
            {t('Cancel')}
          </Button>
          <Button
            variant="primary"
            disabled={!photo || isBusy}
            onClick={() => photo && void run(() => store(photo))}
          >
            {isBusy ? t('Saving…') : t('Use photo')}
          </Button>
        </>
      }
    >
      {!unusable && (
        <>
          <PhotoFrame
            photo={photo}
            placement={placement}
            onShift={(right, down) =>
              photo && !isBusy && setPlacement(now => movePhoto(photo, now, right, down))
            }
          />
          <div className="photo-zoom">
            <Icon name="circle" size={10} />
            <input
              type="range"
              aria-label={t('Zoom')}
              min={1}
              max={ZOOM_MAX}
              step={0.01}
              value={placement.zoom}
              disabled={!photo || isBusy}
              onChange={({ target }) =>
                photo &&
                setPlacement(cropPhoto(photo, { ...placement, zoom: target.valueAsNumber }).placement)
              }
            />
            <Icon name="circle" size={18} />
          </div>
        </>
      )}
    </Dialog>
  )
}

type PhotoFrameProps = {
  readonly photo: ImageBitmap | undefined
  readonly placement: Placement
  /**
   * Gives the shift since the last call, not a position. Positive numbers move the picture right
   * and down.
   */
  readonly onShift: (right: number, down: number) => void
}

function PhotoFrame({ photo, placement, onShift }: PhotoFrameProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const pointer = useRef({ x: 0, y: 0 })
  const hasMoved = useRef(false)
  useEffect(() => {
    // Does nothing until the photo is decoded, then redraws whenever the photo or its placement
    // changes.
    if (canvas.current && photo) drawPhotoPreview(canvas.current, photo, placement)
  }, [photo, placement])

  return (
    <fieldset
      className="photo-frame"
      aria-label={t('Your photo. Drag it, or use the arrow keys, to move it in the circle.')}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move the picture
      tabIndex={0}
      style={{ ...FRAME, '--circle': `${CIRCLE}px` }}
      onKeyDown={event => {
        const shift = ARROW_SHIFTS.get(event.key)
        if (!shift) return
        // Stops the arrow keys from scrolling as well. Other keys have already returned, so Tab
        // still leaves the frame.
        event.preventDefault()
        onShift(...shift)
      }}
      onPointerDown={({ currentTarget, pointerId, clientX: x, clientY: y }) => {
        // Keeps the moves coming when the pointer leaves the frame. Having the capture is also how
        // the move handler knows that a press is going on.
        currentTarget.setPointerCapture(pointerId)
        pointer.current = { x, y }
        hasMoved.current = false
      }}
      onPointerMove={({ currentTarget, pointerId, clientX: x, clientY: y }) => {
        if (!currentTarget.hasPointerCapture(pointerId)) return
        // A hand isn't quite still while it presses.
        if (!hasMoved.current && Math.hypot(x - pointer.current.x, y - pointer.current.y) < 3) return
        // A move of 2 right and 2 down is about 2.8 pixels and still counts as a press, while 3 to
        // one side starts a drag. Once it has started, smaller moves count too.
        hasMoved.current = true
        onShift(x - pointer.current.x, y - pointer.current.y)
        // Makes the next shift start from here. Pressing at x 100 and moving to 104, then 110,
        // shifts by 4 and then 6, not by 4 and 10.
        pointer.current = { x, y }
      }}
      title={t('Press a spot to bring it to the middle')}
      onClick={({ currentTarget, clientX, clientY }) => {
        // The browser also fires a click when a drag ends, which would make the picture jump after
        // being placed.
        if (hasMoved.current) return
        const { left, top } = currentTarget.getBoundingClientRect()
        // Shifts by the distance from the pressed spot to the middle. If a frame 300 wide starts
        // at x 100, a press at 200 gives 100 + 150 - 200, so the picture moves 50 to the right.
        onShift(left + FRAME.width / 2 - clientX, top + FRAME.height / 2 - clientY)
      }}
    >
      <canvas ref={canvas} style={FRAME} />
    </fieldset>
  )
}

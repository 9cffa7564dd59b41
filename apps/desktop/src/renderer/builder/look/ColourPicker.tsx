/*
 * Shows a swatch button that opens a card for picking any colour by shade, by hue or by typed
 * code. The card works in hue, saturation and value, and hands each change on at once as a colour
 * code, so there is no separate step to confirm. Pointer and arrow keys both end in `pick`, while
 * typing goes through `type`, which reports only codes that can be read.
 */
import { clamp } from '@vellora/records/core/clamp.ts'
import { t } from '@vellora/records/core/words.ts'
import { type KeyboardEvent, type PointerEvent, type RefObject, useRef, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Field } from '../../kit/controls/Field.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { useEscape, useOutsidePress } from '../../kit/focus/presses.ts'
import { colourOfHsv, type Hsv, hsvOf, readColourCode } from '../../logic/pipelines/colours.ts'
import { ARROW_STEPS } from './arrow-steps.ts'
import './ColourPicker.css'

type ColourPickerProps = {
  /**
   * Null means that no own colour is picked: the swatch then shows a plus and the code field
   * starts empty.
   */
  readonly colour: string | null
  readonly editable: boolean
  readonly onPick: (colour: string) => void
}

/**
 * Only where the handles start when there is no colour yet. It isn't handed to `onPick` until the
 * person changes something.
 */
const FIRST_COLOUR = '#ff6b57'
const SHADE_STEP = 0.04
const HUE_STEP = 6
/**
 * Keeps a hue dragged to the right end just short of a full turn, in the same range below 360 that
 * the arrow keys' remainder gives.
 */
const LAST_HUE = 359.9

export function ColourPicker({ colour, editable, onPick }: ColourPickerProps) {
  const [open, setOpen] = useState(false)
  // Wraps the button as well as the card, so a press on the button doesn't count as outside.
  // Otherwise that press would close the card and its click open it again.
  const picker = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  // Listens only while the card is open. Focus goes back to the button because the card that held
  // it disappears.
  useEscape(() => {
    setOpen(false)
    button.current?.focus()
  }, open)
  return (
    <div ref={picker}>
      <button
        ref={button}
        type="button"
        className={classNames('swatch', colour !== null && 'is-picked')}
        style={{ background: colour ?? undefined }}
        title={t('Your own colour')}
        aria-label={t('Your own colour')}
        aria-expanded={open}
        aria-pressed={colour !== null}
        disabled={!editable}
        onClick={() => setOpen(!open)}
      >
        {colour === null && <Icon name="plus" size={14} />}
      </button>
      {open && <ColourCard colour={colour} picker={picker} onPick={onPick} onClose={() => setOpen(false)} />}
    </div>
  )
}

type ColourCardProps = Omit<ColourPickerProps, 'editable'> & {
  readonly picker: RefObject<HTMLElement | null>
  readonly onClose: () => void
}

function ColourCard({ colour, picker, onPick, onClose }: ColourCardProps) {
  // Kept as state and not worked out from `colour` on each render, since a code can't hold
  // everything: black is the same code at every hue, and the hue handle would jump. A new `colour`
  // from outside doesn't move the handles while the card is open.
  const [hsv, setHsv] = useState(() => hsvOf(colour ?? FIRST_COLOUR))
  const [code, setCode] = useState(colour ?? '')
  useOutsidePress(picker, onClose)
  const { hue, saturation, value } = hsv
  const shown = colourOfHsv(hsv)
  const pure = colourOfHsv({ hue, saturation: 1, value: 1 })

  // `hsv` keeps its old value until the next render, so the new one is built once here and used
  // for the state, the code and the parent alike.
  function pick(change: Partial<Hsv>) {
    const next = { ...hsv, ...change }
    setHsv(next)
    setCode(colourOfHsv(next))
    onPick(colourOfHsv(next))
  }

  // The text is kept even when it is no colour yet, so that a half-typed code can be finished.
  // Handles and parent stay as they are until it can be read.
  function type(typed: string) {
    setCode(typed.trim().toLowerCase())
    const read = readColourCode(typed)
    if (!read) return
    setHsv(hsvOf(read))
    onPick(read)
  }

  // Shade steps stop at their ends, while hue goes round: 3 less a step of 6 gives (3 - 6 + 360) %
  // 360 = 357. The hue handle's place is hue / 3.6, so 180 lies at 50%.
  return (
    <div
      className="colour-card vl-arrive"
      role="dialog"
      aria-label={t('Your own colour')}
      style={{ '--pure': pure, '--shown': shown }}
    >
      <div
        className="colour-shade"
        role="slider"
        tabIndex={0}
        aria-label={t('Shade')}
        aria-valuenow={Math.round(saturation * 100)}
        aria-valuetext={shown}
        {...pickedByPointer((x, y) => pick({ saturation: x, value: 1 - y }))}
        onKeyDown={steppedByArrows((x, y) =>
          pick({
            saturation: clamp(saturation + x * SHADE_STEP, 0, 1),
            value: clamp(value - y * SHADE_STEP, 0, 1),
          }),
        )}
      >
        <i style={{ left: `${saturation * 100}%`, top: `${(1 - value) * 100}%` }} />
      </div>
      <div
        className="colour-hue"
        role="slider"
        tabIndex={0}
        aria-label={t('Hue')}
        aria-valuemin={0}
        aria-valuemax={360}
        aria-valuenow={Math.round(hue)}
        {...pickedByPointer(x => pick({ hue: Math.min(x * 360, LAST_HUE) }))}
        onKeyDown={steppedByArrows(x => x !== 0 && pick({ hue: (hue + x * HUE_STEP + 360) % 360 }))}
      >
        <i style={{ left: `${hue / 3.6}%` }} />
      </div>
      <Field
        small
        tabular
        icon={<span className="colour-shown" />}
        aria-label={t('Colour code')}
        placeholder={shown}
        maxLength={7}
        spellCheck={false}
        value={code}
        onChange={event => type(event.currentTarget.value)}
      />
    </div>
  )
}

/** Hands on the pointer's place, as shares of the element, from the press to the release. */
function pickedByPointer(pick: (x: number, y: number) => void) {
  function onPointerMove({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
    // Moves without a press are ignored. While captured, moves outside the element still arrive,
    // and clamping holds them at its edge: 250 pixels into a width of 200 gives 1.
    if (!currentTarget.hasPointerCapture(pointerId)) return
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    pick(clamp((clientX - left) / width, 0, 1), clamp((clientY - top) / height, 0, 1))
  }
  return {
    onPointerMove,
    onPointerDown(event: PointerEvent) {
      // Has to come before the call below, which returns early without capture; this way the press
      // alone already picks.
      event.currentTarget.setPointerCapture(event.pointerId)
      onPointerMove(event)
    },
  }
}

function steppedByArrows(step: (x: number, y: number) => void) {
  return (event: KeyboardEvent) => {
    const arrow = ARROW_STEPS.get(event.key)
    if (!arrow) return
    // Reached for arrow keys only, so they don't scroll the page while Tab and other keys keep
    // their usual effect.
    event.preventDefault()
    step(arrow.x, arrow.y)
  }
}

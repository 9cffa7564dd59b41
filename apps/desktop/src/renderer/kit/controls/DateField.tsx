/*
 * Shows a chosen day on a button and lets the person pick another from a month grid in a popover.
 * The button's click or an up or down arrow opens it, and the popover is drawn while `open` holds.
 * A picked day goes to the caller's `onChange` first, then the popover closes and the button takes
 * the focus. The chosen day stays with the caller; the popover itself keeps only the day the
 * keyboard stands on.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import { Layer } from '../layers/Layer.tsx'
import { usePopoverPlacement } from '../layers/popover-placement.ts'
import { Presence, useLeaving } from '../motion/Presence.tsx'
import { FieldNote, noteId } from './Field.tsx'
import { MonthPicker } from './MonthPicker.tsx'
import { openingDay, realDay, shortDayText } from './month-days.ts'
import './DateField.css'

type DateFieldProps = {
  readonly label: ReactNode
  /** A calendar day; anything else shows as nothing chosen. */
  readonly value: string | null | undefined
  readonly onChange: (day: string) => void
  readonly today: string
  /**
   * Days before this one can be reached by no pick; the day itself can be picked.
   */
  readonly earliest?: string
  readonly placeholder?: string
  readonly hint?: ReactNode
  readonly error?: ReactNode
  readonly disabled?: boolean
  readonly autoFocus?: boolean
  readonly id?: string
}

export function DateField({
  label,
  value,
  onChange,
  today,
  earliest,
  placeholder = 'Pick a day',
  hint,
  error,
  disabled,
  autoFocus,
  id: givenId,
}: DateFieldProps) {
  const ownId = useId()
  const id = givenId ?? ownId
  const field = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  // A value that is no real day becomes undefined here, so the placeholder shows and no cell is
  // marked as chosen.
  const chosen = realDay(value)

  // For a pick or Escape, where the focus was inside the popover that now goes. A press outside
  // skips this, so that the focus can stay with what was pressed.
  function closeToField() {
    setOpen(false)
    field.current?.focus()
  }

  function pick(day: string) {
    onChange(day)
    closeToField()
  }

  function onKeyDown(event: KeyboardEvent) {
    // Enter and Space need no case, since the browser turns them into a click on a button.
    if (open || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return
    event.preventDefault()
    setOpen(true)
  }

  return (
    <div className="vl-field">
      <span id={`${id}-label`} className="vl-field-label">
        {label}
      </span>
      <button
        ref={field}
        type="button"
        id={id}
        className={classNames('vl-input-wrap', 'vl-date-field', Boolean(error) && 'is-error')}
        aria-labelledby={`${id}-label ${id}-value`}
        aria-describedby={error || hint ? noteId(id) : undefined}
        aria-haspopup="dialog"
        aria-expanded={open}
        disabled={disabled}
        // biome-ignore lint/a11y/noAutofocus: the screen that shows the field asks for it
        autoFocus={autoFocus}
        onClick={() => setOpen(!open)}
        onKeyDown={onKeyDown}
      >
        <Icon name="calendar" />
        <span id={`${id}-value`} className={classNames('vl-date-value', !chosen && 'is-empty')}>
          {chosen ? shortDayText(chosen) : t(placeholder)}
        </span>
        <Icon name="chevronDown" />
      </button>
      <FieldNote id={noteId(id)} hint={hint} error={error} />
      <Presence>
        {open && (
          <Layer kind="menu">
            <DatePopover
              id={id}
              field={field}
              opensOn={openingDay(chosen, today, earliest)}
              chosen={chosen}
              today={today}
              earliest={earliest}
              onPick={pick}
              onClose={closeToField}
              onPressOutside={() => setOpen(false)}
            />
          </Layer>
        )}
      </Presence>
    </div>
  )
}

type DatePopoverProps = {
  readonly id: string
  readonly field: RefObject<HTMLElement | null>
  readonly opensOn: string
  readonly chosen: string | undefined
  readonly today: string
  readonly earliest: string | undefined
  readonly onPick: (day: string) => void
  readonly onClose: () => void
  readonly onPressOutside: () => void
}

function DatePopover({ id, field, opensOn, onClose, onPressOutside, ...picking }: DatePopoverProps) {
  const popover = useRef<HTMLDivElement>(null)
  // `opensOn` is read at mount only; from then on the keys and step buttons move the day.
  const [active, setActive] = useState(opensOn)
  // The last argument changes with the month but not with a day inside it: '2024-05-17' and
  // '2024-05-18' both give '2024-05'.
  const place = usePopoverPlacement(true, field, popover, active.slice(0, 7))
  const placed = place !== undefined
  // The field counts as inside. Otherwise its mousedown would close the popover, and the click
  // that follows would find `open` false and open it again.
  usePressOutside([popover, field], onPressOutside)

  useLayoutEffect(() => {
    // Until it is placed the popover is hidden, and a hidden element cannot take the focus.
    // Depending on `placed` alone keeps later moves from pulling the focus back to the grid.
    if (placed) popover.current?.querySelector<HTMLElement>('[data-day][tabindex="0"]')?.focus()
  }, [placed])

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Escape') onClose()
    else if (event.key === 'Tab') focusNext(popover.current, event.shiftKey ? -1 : 1)
    else return
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <div
      ref={popover}
      className="vl-date-pop"
      role="dialog"
      tabIndex={-1}
      aria-labelledby={`${id}-label`}
      style={place ?? { left: 0, top: 0, visibility: 'hidden' }}
      onKeyDown={onKeyDown}
    >
      <MonthPicker {...picking} titleId={`${id}-month`} active={active} onActive={setActive} />
    </div>
  )
}

function focusNext(popover: HTMLElement | null, step: 1 | -1) {
  const stops = [
    ...(popover?.querySelectorAll<HTMLElement>('button:enabled, [data-day][tabindex="0"]') ?? []),
  ]
  const at = stops.findIndex(stop => stop.matches(':focus'))
  // Past either end it wraps: with three stops, forward from 2 gives 3 % 3 = 0, and back from 0
  // gives -1, which `at` reads as the last.
  stops.at((at + step) % stops.length)?.focus()
}

function usePressOutside(inside: readonly RefObject<HTMLElement | null>[], onPress: () => void) {
  const leaving = useLeaving()
  // An effect event sees the newest `onPress` and `inside`, so the listener need not be added
  // again on each render.
  const onDown = useEffectEvent((event: MouseEvent) => {
    const { target } = event
    if (!(target instanceof Node) || !inside.some(element => element.current?.contains(target))) onPress()
  })

  useEffect(() => {
    // While the popover is leaving, a press must not report a second time.
    if (leaving) return
    const listener = (event: MouseEvent) => onDown(event)
    // Capturing on the window hears the press even where an element below stops it from bubbling.
    addEventListener('mousedown', listener, true)
    return () => removeEventListener('mousedown', listener, true)
  }, [leaving])
}

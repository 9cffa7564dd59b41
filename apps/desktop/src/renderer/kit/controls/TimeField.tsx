import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { classNames } from '../class-names.ts'
import { Field, type FieldProps } from './Field.tsx'
import { steppedTime, typedTime } from './typed-time.ts'
import './TimeField.css'

type TimeFieldProps = Omit<Exclude<FieldProps, { multiline: true }>, 'value' | 'onChange'> & {
  /** "HH:MM", or empty while there is no time. */
  readonly value: string
  readonly onChange: (time: string) => void
}

const STEPS: Readonly<Record<string, number>> = { ArrowUp: 1, ArrowDown: -1 }

/** Always on the 24-hour clock. The browser's own field shows AM and PM where it has only its American texts. */
export function TimeField({ value, onChange, className, ...field }: TimeFieldProps) {
  const [typed, setTyped] = useState<string>()
  const afterStep = useRef<() => void>(undefined)
  useLayoutEffect(() => {
    afterStep.current?.()
    afterStep.current = undefined
  })

  /** The arrows change the hour or the minute, whichever the caret is in. */
  function step(event: KeyboardEvent<HTMLInputElement>) {
    const way = STEPS[event.key]
    if (!way) return
    event.preventDefault()
    const input = event.currentTarget
    const isHour = (input.selectionStart ?? 0) <= 2
    afterStep.current = () => input.setSelectionRange(isHour ? 0 : 3, isHour ? 2 : 5)
    setTyped(undefined)
    onChange(steppedTime(value, isHour ? way * 60 : way))
  }

  return (
    <Field
      {...field}
      className={classNames('vl-time', className)}
      tabular
      inputMode="numeric"
      autoComplete="off"
      placeholder="--:--"
      value={typed ?? value}
      onChange={({ currentTarget }) => {
        setTyped(currentTarget.value)
        onChange(typedTime(currentTarget.value))
      }}
      onKeyDown={step}
      onBlur={() => setTyped(undefined)}
    />
  )
}

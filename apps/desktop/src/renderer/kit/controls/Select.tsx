/*
 * Wraps a native select in the shared label and note layout, passing the caller's other props on
 * to the select itself.
 */
import { type ComponentProps, type ReactNode, useId } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import { LabelledField, noteId } from './Field.tsx'

type SelectProps = ComponentProps<'select'> & {
  readonly label?: ReactNode
  readonly hint?: ReactNode
  readonly error?: ReactNode
  readonly small?: boolean
}

/** A native select that looks like a `Field`. Its children are the options. */
export function Select({ label, hint, error, small, ...native }: SelectProps) {
  const ownId = useId()
  // The label, the note and the select must share this id, so it is set after the spread props.
  // The ARIA attributes come before them, so a caller can replace those.
  const id = native.id ?? ownId
  return (
    <LabelledField id={id} label={label} hint={hint} error={error}>
      <div
        className={classNames(
          'vl-input-wrap vl-select',
          small && 'vl-input-sm',
          Boolean(error) && 'is-error',
        )}
      >
        <select
          aria-invalid={error ? true : undefined}
          aria-describedby={error || hint ? noteId(id) : undefined}
          {...native}
          id={id}
        />
        <Icon name="chevronDown" />
      </div>
    </LabelledField>
  )
}

import { t } from '@vellora/records/core/words.ts'
import {
  type ClipboardEvent,
  type ComponentProps,
  type InputEvent,
  type ReactNode,
  useId,
  useState,
} from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import { type IconName, isIconName } from '../display/icons.ts'
import { typedDirection } from './typed-direction.ts'
import './Field.css'

type OwnProps = {
  readonly label?: ReactNode
  readonly hint?: ReactNode
  readonly error?: ReactNode
  /** An icon's name, or any picture. A text area shows none. */
  readonly icon?: IconName | ReactNode
  /** Figures of equal width. */
  readonly tabular?: boolean
  /** As high as a small button, for a toolbar. */
  readonly small?: boolean
}

export type FieldProps =
  | (OwnProps & { readonly multiline?: false } & ComponentProps<'input'>)
  | (OwnProps & { readonly multiline: true } & ComponentProps<'textarea'>)

export function Field({ label, hint, error, icon, tabular, small, ...native }: FieldProps) {
  const ownId = useId()
  const id = native.id ?? ownId
  const cut = useCutPaste(native.maxLength)
  const shared = {
    id,
    className: classNames('vl-input', tabular && 'vl-input-tabular', native.className),
    'aria-invalid': error ? true : native['aria-invalid'],
    'aria-describedby':
      classNames(native['aria-describedby'], Boolean(error || hint || cut.words) && noteId(id)) || undefined,
  }
  return (
    <LabelledField id={id} label={label} hint={cut.words ?? hint} error={error}>
      <div
        className={classNames(
          'vl-input-wrap',
          native.multiline && 'vl-textarea',
          small && 'vl-input-sm',
          Boolean(error) && 'is-error',
        )}
        {...cut.handlers}
      >
        {!native.multiline && <FieldIcon icon={icon} />}
        <NativeInput {...native} {...shared} dir={typedDirection(native.value, native.dir)} />
      </div>
    </LabelledField>
  )
}

/** The browser cuts what is pasted at the field's `maxLength`, and says nothing. */
function useCutPaste(most: number | undefined) {
  const [isCut, setCut] = useState(false)
  return {
    words:
      isCut && most !== undefined
        ? t('Only {most} characters fit here, so the end of what you pasted is missing.', { most })
        : undefined,
    handlers: most !== undefined && {
      onPaste({ target, clipboardData }: ClipboardEvent) {
        if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return
        const { value, selectionStart, selectionEnd } = target
        const replaced = (selectionEnd ?? 0) - (selectionStart ?? 0)
        // What was copied often ends in a line break, such as a table's cell, and has two characters for each on Windows.
        const pasted = clipboardData.getData('text').replaceAll('\r\n', '\n').trimEnd()
        setCut(value.length - replaced + pasted.length > most)
      },
      onInput({ target, nativeEvent }: InputEvent) {
        // What unseen characters were taken out of comes as if it were typed.
        const isFull = 'value' in target && `${target.value}`.length === most
        const isPasted = 'inputType' in nativeEvent && nativeEvent.inputType === 'insertFromPaste'
        setCut(now => now && (isFull || isPasted))
      },
    },
  }
}

type LabelledFieldProps = Pick<OwnProps, 'label' | 'hint' | 'error'> & {
  readonly id: string
  readonly children: ReactNode
}

/** A control below its label, and above what is said about it. */
export function LabelledField({ id, label, hint, error, children }: LabelledFieldProps) {
  return (
    <div className="vl-field">
      {label && (
        <label className="vl-field-label" htmlFor={id}>
          {label}
        </label>
      )}
      {children}
      <FieldNote id={noteId(id)} hint={hint} error={error} />
    </div>
  )
}

/** The error of a field or, without one, its hint. */
export function FieldNote({ id, hint, error }: Pick<OwnProps, 'hint' | 'error'> & { readonly id: string }) {
  if (!error && !hint) return null
  return (
    <p id={id} className={error ? 'vl-field-error' : 'vl-field-hint'}>
      {error || hint}
    </p>
  )
}

export function noteId(fieldId: string): string {
  return `${fieldId}-note`
}

function NativeInput(props: FieldProps) {
  if (props.multiline) {
    const { multiline: _multiline, ...native } = props
    return <textarea rows={3} {...native} />
  }
  const { multiline: _multiline, ...native } = props
  return <input {...native} />
}

function FieldIcon({ icon }: Pick<OwnProps, 'icon'>) {
  return isIconName(icon) ? <Icon name={icon} /> : icon
}

/*
 * Gives the Library's dialogs one frame: a title, an optional lead, the content, a cancel button
 * and a main button. Busy state, error and closing come from the actions, so a dialog passes only
 * its words and what to do on confirm. The name dialog builds on that frame and lets the main
 * button work only for a name that is new.
 */
import { t } from '@vellora/records/core/words.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import type { UsedByWarning } from '../logic/library-used-by.ts'
import type { LibraryActions } from './library-actions.ts'

export type DialogBase = { readonly view: LibraryView; readonly actions: LibraryActions }

type LibraryDialogProps = {
  readonly actions: LibraryActions
  readonly title: ReactNode
  readonly lead?: string
  readonly confirm: string
  readonly cancel?: string
  readonly danger?: boolean
  /** Without it the main button is disabled. */
  readonly onConfirm: (() => unknown) | undefined
  readonly children: ReactNode
}

/** Puts a `Dialog` above the toasts of the frame's main area. */
export function overMainArea() {
  // Falls back to the body while the main area is not on the page, so there is a container either
  // way.
  return { container: document.querySelector('.frame-main') ?? document.body, scrimClassName: 'lib-layer' }
}

export function LibraryDialog({
  actions,
  title,
  lead,
  confirm,
  cancel = t('Cancel'),
  danger,
  onConfirm,
  children,
}: LibraryDialogProps) {
  const { busy, error, close } = actions
  // While busy both buttons are disabled, so that a second press cannot send the action again.
  // Submitting without `onConfirm` does nothing.
  return (
    <Dialog
      {...overMainArea()}
      wide={!danger}
      saysBody={danger}
      title={title}
      text={lead}
      problem={error}
      busy={busy}
      onClose={close}
      onSubmit={() => onConfirm?.()}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={close}>
            {cancel}
          </Button>
          <Button type="submit" variant={danger ? 'danger' : 'primary'} disabled={busy || !onConfirm}>
            {confirm}
          </Button>
        </>
      }
    >
      {children}
    </Dialog>
  )
}

type NameDialogProps = Pick<LibraryDialogProps, 'actions' | 'title' | 'lead' | 'confirm'> & {
  readonly label: string
  /** The name as it is; empty for something new. */
  readonly name: string
  readonly maxLength: number
  readonly onConfirm: (typed: string) => unknown
}

export function NameDialog({ label, name, maxLength, onConfirm, ...dialog }: NameDialogProps) {
  const field = useRef<HTMLInputElement>(null)
  // Takes the name only once, at mount. A dialog for another item needs another key, or it would
  // keep the old text.
  const [typed, setTyped] = useState(name)
  // A layout effect runs before the first paint, and the selected text lets the first key replace
  // the old name.
  useLayoutEffect(() => {
    field.current?.focus()
    field.current?.select()
  }, [])
  // Spaces at the ends do not count: for 'Logos', ' Logos ' leaves the button disabled and 'Logos
  // 2' enables it. The text is passed on as typed.
  const isNew = typed.trim() !== '' && typed.trim() !== name
  return (
    <LibraryDialog {...dialog} onConfirm={isNew ? () => onConfirm(typed) : undefined}>
      <Field
        ref={field}
        label={label}
        placeholder={label}
        value={typed}
        maxLength={maxLength}
        autoComplete="off"
        spellCheck={false}
        onChange={event => setTyped(event.currentTarget.value)}
      />
    </LibraryDialog>
  )
}

export function UsedByNote({ warn, text }: UsedByWarning) {
  return warn ? (
    <Notice tone="approval" icon="alert">
      {text}
    </Notice>
  ) : (
    <p className="vl-muted">{text}</p>
  )
}

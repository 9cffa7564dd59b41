import type { ReactNode } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { SheetDialog } from './SheetDialog.tsx'

type ConfirmProps = {
  readonly ask: Readonly<Record<'title' | 'text' | 'cancel' | 'confirm', string>>
  readonly variant?: 'danger' | 'primary'
  readonly onConfirm: () => void
  readonly onClose: () => void
  readonly children?: ReactNode
}

export function ConfirmDialog({ ask, variant = 'danger', onConfirm, onClose, children }: ConfirmProps) {
  return (
    <SheetDialog
      title={ask.title}
      text={ask.text}
      onClose={onClose}
      onSubmit={onConfirm}
      foot={
        <>
          <Button variant="ghost" onClick={onClose}>
            {ask.cancel}
          </Button>
          <Button variant={variant} type="submit">
            {ask.confirm}
          </Button>
        </>
      }
    >
      {children}
    </SheetDialog>
  )
}

import { Button } from '../../kit/controls/Button.tsx'
import { SheetDialog } from '../SheetDialog.tsx'

type ConfirmProps = {
  readonly ask: Readonly<Record<'title' | 'text' | 'cancel' | 'confirm', string>>
  readonly onConfirm: () => void
  readonly onClose: () => void
}

export function ConfirmDialog({ ask: { title, text, cancel, confirm }, onConfirm, onClose }: ConfirmProps) {
  return (
    <SheetDialog
      title={title}
      text={text}
      onClose={onClose}
      onSubmit={onConfirm}
      foot={
        <>
          <Button variant="ghost" onClick={onClose}>
            {cancel}
          </Button>
          <Button variant="danger" type="submit">
            {confirm}
          </Button>
        </>
      }
    />
  )
}

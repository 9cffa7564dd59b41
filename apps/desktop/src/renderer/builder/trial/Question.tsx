import { useRef } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'

type QuestionProps = {
  readonly title: string
  readonly paragraphs: readonly string[]
  readonly keep: string
  readonly confirm: string
  readonly variant: 'primary' | 'danger'
  readonly onKeep: () => void
  readonly onConfirm: () => void
}

/** A question whose keeping answer has the focus. */
export function Question({
  title,
  paragraphs: [first, ...rest],
  keep,
  confirm,
  variant,
  onKeep,
  onConfirm,
}: QuestionProps) {
  const keepButton = useRef<HTMLButtonElement>(null)
  return (
    <Dialog
      title={title}
      text={first}
      saysBody={rest.length > 0}
      initialFocus={keepButton}
      onClose={onKeep}
      foot={
        <>
          <Button ref={keepButton} variant="ghost" onClick={onKeep}>
            {keep}
          </Button>
          <Button variant={variant} onClick={onConfirm}>
            {confirm}
          </Button>
        </>
      }
    >
      {rest.length > 0 &&
        rest.map(text => (
          <p key={text} className="vl-muted">
            {text}
          </p>
        ))}
    </Dialog>
  )
}

import { useEffect, useId, useRef } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { useEscape } from '../kit/focus/presses.ts'
import type { RemoveAsk } from '../logic/addons.ts'

type RemoveConfirmProps = {
  readonly ask: RemoveAsk
  readonly onRemove: () => void
  readonly onKeep: () => void
}

export function RemoveConfirm({ ask, onRemove, onKeep }: RemoveConfirmProps) {
  const questionId = useId()
  const keepButton = useRef<HTMLButtonElement>(null)
  useEscape(onKeep)
  useEffect(() => keepButton.current?.focus(), [])
  return (
    <fieldset className="addon-remove" aria-labelledby={questionId}>
      <p>
        <b id={questionId}>{ask.question}</b> <span className="vl-muted">{ask.detail}</span>
      </p>
      <Button size="sm" variant="danger" tookPlace onClick={onRemove}>
        {ask.confirm}
      </Button>
      <Button ref={keepButton} size="sm" onClick={onKeep}>
        {ask.leave}
      </Button>
    </fieldset>
  )
}

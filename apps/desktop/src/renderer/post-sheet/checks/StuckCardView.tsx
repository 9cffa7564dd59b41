import type { StuckCard } from '@vellora/records/posts/sheet/stuck-card.ts'
import { Button } from '../../kit/Button.tsx'
import { Notice } from '../../kit/Notice.tsx'

type StuckProps = {
  readonly card: StuckCard
  readonly busy: boolean
  readonly onAction: (kind: 'caption' | 'fix') => void
}

export function StuckCardView({ card: { title, line, action, note }, busy, onAction }: StuckProps) {
  return (
    <Notice
      tone="approval"
      icon={action?.kind === 'caption' ? 'edit' : 'wrench'}
      action={
        action && (
          <Button variant="primary" disabled={busy} onClick={() => onAction(action.kind)}>
            {action.label}
          </Button>
        )
      }
    >
      <b>{title}</b>
      <p>{line}</p>
      {note && <p className="vl-small">{note}</p>}
    </Notice>
  )
}

import type { StuckCard } from '@vellora/records/post-sheet/stuck-card.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Notice } from '../../kit/display/Notice.tsx'

type StuckProps = {
  readonly card: StuckCard
  /** What its fix may lose. */
  readonly losses: readonly string[]
  readonly busy: boolean
  readonly working: boolean
  readonly onAction: (kind: 'caption' | 'fix') => void
}

export function StuckCardView({
  card: { title, line, action, note },
  losses,
  busy,
  working,
  onAction,
}: StuckProps) {
  return (
    <Notice
      role="region"
      aria-label={title}
      className="ps-banner ps-stuck"
      tone="approval"
      icon={action?.kind === 'caption' ? 'edit' : 'wrench'}
      action={
        action && (
          <Button
            variant="primary"
            size="sm"
            data-kind={action.kind}
            disabled={busy}
            aria-busy={working}
            onClick={() => onAction(action.kind)}
          >
            {action.label}
          </Button>
        )
      }
    >
      <b>{title}</b>
      <p>{line}</p>
      {note && <p className="vl-small">{note}</p>}
      {losses.length > 0 && <p className="vl-small">{losses.join(' ')}</p>}
    </Notice>
  )
}

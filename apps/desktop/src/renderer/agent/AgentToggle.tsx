import { t } from '@vellora/records/core/words.ts'
import { useLayoutEffect, useRef } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import './AgentToggle.css'

export const AGENT_PANEL_ID = 'agent-chat'

export function AgentToggle({
  open,
  tip,
  onPress,
}: {
  readonly open: boolean
  readonly tip?: string
  readonly onPress: () => void
}) {
  const button = useRef<HTMLButtonElement>(null)
  useLayoutEffect(() => {
    if (!open && document.activeElement?.closest(`#${AGENT_PANEL_ID}`)) button.current?.focus()
  }, [open])
  return (
    <Button
      ref={button}
      className="agent-toggle"
      variant="ghost"
      icon="sparkles"
      aria-pressed={open}
      aria-controls={open ? AGENT_PANEL_ID : undefined}
      aria-description={tip}
      onClick={onPress}
    >
      {t('Agent')}
      <span className="agent-toggle-dot" hidden={!tip} />
    </Button>
  )
}

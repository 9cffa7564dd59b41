import { useEffect } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { BellButton } from '../kit/controls/BellButton.tsx'
import { type Bell, countLabel } from './use-bell.ts'

export function NotificationsBell({ bell }: { readonly bell: Bell }) {
  const { button, pops } = bell
  useEffect(() => {
    const element = button.current
    if (!element || pops === 0) return
    element.classList.remove('bell-pop')
    // Reading a size ends the last jump, so that the next plays from its start.
    void element.offsetWidth
    element.classList.add('bell-pop')
  }, [button, pops])

  return (
    <BellButton
      ref={bell.button}
      unread={bell.fresh}
      countLabel={countLabel(bell.fresh)}
      aria-haspopup="dialog"
      aria-expanded={bell.open}
      aria-controls={bell.open ? bell.panelId : undefined}
      onClick={bell.toggle}
      {...guideTarget('bell.count')}
    />
  )
}

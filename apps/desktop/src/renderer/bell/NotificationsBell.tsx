import { guideTarget } from '../guides/guide-targets.ts'
import { BellButton } from '../kit/BellButton.tsx'
import { type Bell, countLabel } from './use-bell.ts'

export function NotificationsBell({ bell }: { readonly bell: Bell }) {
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

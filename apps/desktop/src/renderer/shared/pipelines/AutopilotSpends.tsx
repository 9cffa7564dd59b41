import type { AutopilotOn } from '@vellora/records/making/autopilot.ts'
import { Notice } from '../../kit/display/Notice.tsx'
import { autopilotSlotsWords } from '../../logic/pipelines/autopilot.ts'
import { useSignedInUser } from '../frame/frame-context.ts'

type AutopilotSpendsProps = { readonly autopilotOn: AutopilotOn; readonly className?: string }

/** Who makes the Posts of new Slots, who pays for them, and how much at most. */
export function AutopilotSpends({ autopilotOn: { ok, maker }, className }: AutopilotSpendsProps) {
  const isOwn = maker.username === useSignedInUser().username
  return (
    <Notice className={className} tone="cost" icon="bolt">
      {autopilotSlotsWords(ok, isOwn ? undefined : maker.username)}
    </Notice>
  )
}

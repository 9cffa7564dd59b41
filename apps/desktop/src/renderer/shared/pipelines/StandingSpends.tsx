import { Notice } from '../../kit/display/Notice.tsx'
import { newSlotsWords, type StandingOk } from '../../logic/pipelines/autopilot.ts'
import { useSignedInUser } from '../frame/frame-context.ts'

type StandingSpendsProps = { readonly standing: StandingOk; readonly className?: string }

/** Who makes the Posts of new Slots, who pays for them, and how much at most. */
export function StandingSpends({ standing: { ok, maker, by }, className }: StandingSpendsProps) {
  const isOwn = maker.username === useSignedInUser().username
  return (
    <Notice className={className} tone="cost" icon="bolt">
      {newSlotsWords(ok, { maker: isOwn ? undefined : maker.username, by })}
    </Notice>
  )
}

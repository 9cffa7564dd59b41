/*
 * Shows a tick box for a trial reel, with the explaining line beside its label; the tick's state
 * belongs to the caller.
 */
import { t } from '@vellora/records/core/words.ts'
import { TickBox } from '../../kit/controls/ChoiceRow.tsx'

export type TrialReelTick = {
  readonly label: string
  readonly on: boolean
  readonly disabled: boolean
  readonly onToggle: (on: boolean) => void
}

export function TrialReelToggle({ label, on, disabled, onToggle }: TrialReelTick) {
  return (
    <TickBox className="ps-trial" checked={on} disabled={disabled} onChange={onToggle}>
      <b>{label}</b> <span className="vl-small vl-muted">{trialReelLine()}</span>
    </TickBox>
  )
}

/**
 * A function and not a constant, so the words are looked up at each call.
 */
export function trialReelLine(): string {
  return t("A trial reel is shown first to people who don't follow the account.")
}

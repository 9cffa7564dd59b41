import { CostOkDialog } from '../../making/CostOkDialog.tsx'
import { useAccountsView } from '../../shared/tools/use-accounts-view.ts'
import type { PanelProps } from '../builder.ts'
import { autopilotForecast, forecastInputsOf } from './autopilot-forecast.ts'

type AutopilotCostDialogProps = PanelProps & {
  /** The Maker says OK to a higher cost; Autopilot is on already. */
  readonly again: boolean
  readonly onClose: () => void
  readonly onSwitchedOn: () => void
}

export function AutopilotCostDialog({ builder, again, onClose, onSwitchedOn }: AutopilotCostDialogProps) {
  const { page, head, settings, onSignIn } = builder
  const moves = settings.phase === 'ready' && settings.settings.autopilotOn?.elsewhere === true
  const { view } = useAccountsView(window.vellora.toolAccounts)
  const forecast = autopilotForecast(forecastInputsOf(builder), view.phase === 'ready' ? view.statuses : {})
  return (
    <CostOkDialog
      subject={{
        kind: 'autopilot',
        pageId: page.id,
        page,
        pipelineId: head.id,
        pipelineName: head.name,
        again: again && !moves,
        moves,
        forecast,
      }}
      onClose={onClose}
      onPickedUp={onSwitchedOn}
      onSignIn={onSignIn}
    />
  )
}

import { onlineAutopilot } from '../../autopilot/autopilot-source.ts'
import type { CostOkSource } from '../../cost-ok/cost-ok-source.ts'
import { serveAutopilot } from '../handlers/autopilot.ts'
import type { WiringContext } from './context.ts'

export function wireAutopilot(
  { link, fromOnline }: WiringContext,
  making: { readonly costOk: CostOkSource },
): void {
  serveAutopilot(link, fromOnline(onlineAutopilot), making.costOk.okShown)
}

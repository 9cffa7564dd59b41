import type { AutopilotOn, CostRiseRequest } from '@vellora/records/making/autopilot.ts'
import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

type OnPipeline = [pageId: string, pipelineId: string]

/** The window names the receipt that it showed, and never sends an amount. */
type WithReceipt = [...OnPipeline, receiptId: string]

/** The window's calls about Autopilot, and about the evening OK. */
export const AUTOPILOT_CHANNELS = {
  isOpen: tryCall<[], boolean>('autopilot:is-open'),
  switchOn: tryCall<WithReceipt, null>('autopilot:switch-on'),
  evening: tryCall<OnPipeline, AutopilotOn | null>('autopilot:evening'),
  sayEveningOk: tryCall<WithReceipt, AutopilotOn | null>('autopilot:say-evening-ok'),
  takeBackEveningOk: tryCall<OnPipeline, null>('autopilot:take-back-evening-ok'),
  asks: call<[], readonly CostRiseRequest[]>('autopilot:asks'),
  asksChanged: push<readonly CostRiseRequest[]>('autopilot:asks-changed'),
}

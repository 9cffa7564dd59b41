import { callsTo } from '@vellora/records/window/window-call.ts'
import type { CostOkSource } from './cost-ok-source.ts'

type Receipts = Pick<CostOkSource, 'forPost' | 'forTakeOver' | 'forTrial' | 'forAutopilot'>

/** The window's calls for receipts, which say what a Member agrees to pay. */
export const COST_OK_CHANNELS = callsTo<Receipts>({
  forPost: 'cost-ok:for-post',
  forTakeOver: 'cost-ok:for-take-over',
  forTrial: 'cost-ok:for-trial',
  forAutopilot: 'cost-ok:for-autopilot',
})

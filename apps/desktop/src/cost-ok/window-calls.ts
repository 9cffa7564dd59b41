import type { AutopilotReceipt, CostOkReceipt } from '@vellora/records/costs/cost-ok.ts'
import type { TakeOverOffer } from '@vellora/records/making/take-over.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { tryCall } from '@vellora/records/window/window-call.ts'

/** The window's calls for receipts, which say what a Member agrees to pay. */
export const COST_OK_CHANNELS = {
  forPost: tryCall<[postId: string], CostOkReceipt>('cost-ok:for-post'),
  forTakeOver: tryCall<[postId: string], TakeOverOffer>('cost-ok:for-take-over'),
  forTrial: tryCall<[pageId: string, pipelineId: string, format?: PipelineFormat], CostOkReceipt>(
    'cost-ok:for-trial',
  ),
  forAutopilot: tryCall<[pageId: string, pipelineId: string], AutopilotReceipt>('cost-ok:for-autopilot'),
}

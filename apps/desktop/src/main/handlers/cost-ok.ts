import type { CostOkSource } from '../../cost-ok/cost-ok-source.ts'
import { COST_OK_CHANNELS } from '../../cost-ok/window-calls.ts'
import { OF_PIPELINE, OF_TEST_POST, onTestPost } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { homePostIdOf } from './making.ts'

export function serveCostOk(link: WindowLink, source: CostOkSource): void {
  link.handleWindowCalls(costOkHandlers(source))
}

export function costOkHandlers(source: CostOkSource): WindowHandlers {
  return handlersOf(
    COST_OK_CHANNELS,
    passingOnTo(source)({
      forPost: ['work out what picking that Post up costs', homePostIdOf],
      forTakeOver: ['work out what taking that Post over costs', homePostIdOf],
      forTrial: [onTestPost('work out what making the {test} costs'), ...OF_TEST_POST],
      forAutopilot: ['work out what Autopilot costs', ...OF_PIPELINE],
    }),
  )
}

import type { AutopilotKeeper } from '../../autopilot/autopilot-keeper.ts'
import type { AutopilotSource } from '../../autopilot/autopilot-source.ts'
import { AUTOPILOT_CHANNELS } from '../../autopilot/window-calls.ts'
import type { CostOkSource } from '../../cost-ok/cost-ok-source.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { OF_PIPELINE, pageIdOf, pipelineIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

type OkShown = CostOkSource['okShown']

const NO_AUTOPILOT_COST =
  'Vellora has not worked out what Autopilot costs for this Pipeline yet. Look at the cost again, then say OK.'
const NO_POST_COST =
  'Vellora has not worked out what a Post of this Pipeline costs yet. Look at the cost again, then say OK.'

/** There is neither a source nor a keeper in a build without an online service. */
export function serveAutopilot(
  link: WindowLink,
  source: AutopilotSource | undefined,
  okShown: OkShown,
  keeper: AutopilotKeeper | undefined,
): void {
  link.handleWindowCalls(autopilotHandlers(source, okShown, keeper))
  keeper?.onAsksChange(asks => link.tellEveryWindow(AUTOPILOT_CHANNELS.asksChanged, asks))
}

export function autopilotHandlers(
  source: AutopilotSource | undefined,
  okShown: OkShown,
  keeper?: Pick<AutopilotKeeper, 'asks' | 'refresh'>,
): WindowHandlers {
  const online = answeringFrom(source)
  const evening = passingOnTo(source, 'see who picks Posts up in the evening')

  function okOf(pipeline: unknown, receipt: unknown, unknownReceipt: string) {
    const ok = typeof receipt === 'string' ? okShown(pipelineIdOf(pipeline), receipt) : undefined
    if (!ok) throw new LibraryCacheError(unknownReceipt, true)
    return ok
  }

  async function thenReadAgain<Value>(change: Promise<Value>) {
    const value = await change
    void keeper?.refresh()
    return value
  }

  return handlersOf(AUTOPILOT_CHANNELS, {
    ...passingOnTo(source)({ isOpen: ['see whether Autopilot is open'] }),
    ...evening({
      evening: ["read who picks this Pipeline's Posts up in the evening", ...OF_PIPELINE],
    }),
    switchOn: online('switch Autopilot on', async (autopilot, page, pipeline, receipt) => {
      await thenReadAgain(
        autopilot.switchOn(
          pageIdOf(page),
          pipelineIdOf(pipeline),
          okOf(pipeline, receipt, NO_AUTOPILOT_COST),
        ),
      )
      return null
    }),
    sayEveningOk: online('say OK to picking Posts up by themselves', (autopilot, page, pipeline, receipt) =>
      thenReadAgain(
        autopilot.sayEveningOk(pageIdOf(page), pipelineIdOf(pipeline), okOf(pipeline, receipt, NO_POST_COST)),
      ),
    ),
    takeBackEveningOk: answeringFrom(source, 'take the OK back')(
      'take the evening OK back',
      async (autopilot, page, pipeline) => {
        await thenReadAgain(autopilot.takeBackEveningOk(pageIdOf(page), pipelineIdOf(pipeline)))
        return null
      },
    ),
    asks: () => keeper?.asks() ?? [],
  })
}

import { type ComputersSource, READ_COMPUTERS, SET_MAKING } from '../../computers/computers-source.ts'
import type { GraphicsCardKeeper } from '../../computers/graphics-card-keeper.ts'
import { COMPUTERS_CHANNELS } from '../../computers/window-calls.ts'
import { onOrOffOf, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answering, NOT_SET_UP } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const { graphicsCard, ...PAGE_CHANNELS } = COMPUTERS_CHANNELS

export function serveComputers(
  link: WindowLink,
  source: ComputersSource | undefined,
  onMakingChanged: () => Promise<void>,
): void {
  link.handleWindowCalls(computersHandlers(source, onMakingChanged))
}

export function serveGraphicsCard(link: WindowLink, keeper: GraphicsCardKeeper): void {
  link.handleWindowCalls(graphicsCardHandlers(keeper))
}

export function computersHandlers(
  source: ComputersSource | undefined,
  onMakingChanged: () => Promise<void>,
): WindowHandlers {
  function computers(): ComputersSource {
    if (!source) throw NOT_SET_UP(READ_COMPUTERS)
    return source
  }

  return handlersOf(PAGE_CHANNELS, {
    read: answering(READ_COMPUTERS, page => computers().read(pageIdOf(page))),
    setMaking: answering(SET_MAKING, async (page, value) => {
      const making = onOrOffOf(value)
      const kept = await computers().setMaking(pageIdOf(page), making)
      await onMakingChanged().catch(() => {})
      return kept
    }),
  })
}

export function graphicsCardHandlers(keeper: Pick<GraphicsCardKeeper, 'card'>): WindowHandlers {
  return handlersOf({ graphicsCard }, { graphicsCard: keeper.card })
}

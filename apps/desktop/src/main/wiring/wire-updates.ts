import { serveUpdates } from '../handlers/updates.ts'
import { longWorkGoing } from '../shell/long-work.ts'
import { markOpenAfterUpdate } from '../updates/update-restart.ts'
import { startUpdates, type UpdateControl } from '../updates/updates.ts'
import type { WiringContext } from './context.ts'

export function wireUpdates(context: WiringContext, postsBeingMade: () => number): UpdateControl {
  const { runtime, shell, link, log, atQuit } = context
  const updates = startUpdates({
    updater: runtime.updates,
    shell,
    version: runtime.application.version,
    postsBeingMade,
    longWorkGoing,
    logger: log('update'),
    onAskedRestart: () => markOpenAfterUpdate(runtime.paths.folder('data')),
  })
  atQuit(updates.stop)
  serveUpdates(link, updates)
  return updates
}

import { serveLeave } from '../handlers/leave.ts'
import { createWiringContext, type EarlyContext } from './context.ts'
import { wireAgent } from './wire-agent.ts'
import { wireBell } from './wire-bell.ts'
import { wireHome } from './wire-home.ts'
import { wireLibrary } from './wire-library.ts'
import { wireSession } from './wire-session.ts'
import { wireSettings } from './wire-settings.ts'

/** Wires every area, without waiting in between: no request or timer runs before all of them exist. */
export function wireAreas(early: EarlyContext, pageUrl: string): void {
  const context = createWiringContext(early, pageUrl)

  wireSession(context)
  wireLibrary(context)
  wireSettings(context)
  wireHome(context)
  wireBell(context)
  wireAgent(context)
  serveLeave(context.link, context.shell.leaving)

  // Last, so that every keeper that follows the session hears its first state.
  void context.session.start()
}

import { FIRST_RUN_CHANNELS, GUIDES_CHANNELS, PAGE_CHOICE_CHANNELS } from '../../home/channels.ts'
import type {
  createFirstRunKeeper,
  createGuidesKeeper,
  createPageChoiceKeeper,
} from '../../home/person-records.ts'
import { answeringOnlyTo } from '../window-calls/app-page.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

// What this Computer remembers for the signed-in person. The keepers look at what they are sent.

export function serveFirstRun(link: WindowLink, keeper: ReturnType<typeof createFirstRunKeeper>): void {
  const fromAppPage = answeringOnlyTo(link.pageUrl)
  link.handleWindowCalls({
    [FIRST_RUN_CHANNELS.read]: fromAppPage(keeper.read),
    [FIRST_RUN_CHANNELS.keep]: fromAppPage(keeper.keep),
  })
}

export function servePageChoice(link: WindowLink, keeper: ReturnType<typeof createPageChoiceKeeper>): void {
  const fromAppPage = answeringOnlyTo(link.pageUrl)
  link.handleWindowCalls({
    [PAGE_CHOICE_CHANNELS.read]: fromAppPage(keeper.read),
    [PAGE_CHOICE_CHANNELS.remember]: fromAppPage(keeper.remember),
  })
}

export function serveGuides(link: WindowLink, keeper: ReturnType<typeof createGuidesKeeper>): void {
  const fromAppPage = answeringOnlyTo(link.pageUrl)
  link.handleWindowCalls({
    [GUIDES_CHANNELS.read]: fromAppPage(keeper.read),
    [GUIDES_CHANNELS.keep]: fromAppPage(keeper.keep),
  })
}

import type { OpenPage } from './browser.ts'

/** Opens a page's developer tools, or closes them when they are open. */
export function developerToolsToggle(): (page: OpenPage) => Promise<void> {
  let opened: string | undefined
  return async ({ browser, targetId }) => {
    const shown = opened
    opened = undefined
    const isClosed = shown && (await browser.ask('Target.closeTarget', { targetId: shown }).then(yes, no))
    if (!isClosed) opened = (await browser.ask('Target.openDevTools', { targetId })).targetId
  }
}

const yes = () => true
const no = () => false

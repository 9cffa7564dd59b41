import { createListeners } from '../../base/listeners.ts'
import type { ThemeCalls } from '../runtime.ts'
import type { DevToolsSession } from './devtools.ts'

type Look = Parameters<ThemeCalls['set']>[0]

export type Theme = {
  readonly calls: ThemeCalls
  readonly chosen: () => Look
  /** False until a page has told the system's look. */
  readonly isKnown: () => boolean
  /** Applies the chosen colour scheme to a page. */
  readonly dress: (session: DevToolsSession) => void
  readonly undress: (session: DevToolsSession) => void
  /** The colour scheme that a page sees: the system's, unless another is chosen. */
  readonly seen: (isDark: boolean) => void
}

/** Without a page yet, the system's look counts as light. */
export function createTheme(): Theme {
  const change = createListeners()
  const pages = new Set<DevToolsSession>()
  let look: Look = 'system'
  let isDark = false
  let isKnown = false

  function tell(isNowDark: boolean) {
    isKnown = true
    if (isNowDark === isDark) return
    isDark = isNowDark
    change.tell()
  }

  function dress(session: DevToolsSession) {
    pages.add(session)
    const value = look === 'system' ? '' : look
    session.tell('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
  }

  async function askSystem() {
    const [page] = pages
    const expression = "matchMedia('(prefers-color-scheme: dark)').matches"
    const answer = await page?.ask('Runtime.evaluate', { expression }).catch(() => undefined)
    if (look === 'system' && answer) tell(answer.result.value === true)
  }

  return {
    calls: {
      set(chosen) {
        look = chosen
        pages.forEach(dress)
        if (chosen === 'system') void askSystem()
        else tell(chosen === 'dark')
      },
      isDark: () => isDark,
      onChange: change.add,
    },
    chosen: () => look,
    isKnown: () => isKnown,
    dress,
    undress: session => pages.delete(session),
    seen(isNowDark) {
      if (look === 'system') tell(isNowDark)
    },
  }
}

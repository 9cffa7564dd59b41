import { createListeners } from '../../base/listeners.ts'
import type { ThemeCalls } from '../runtime.ts'
import type { DevToolsSession } from './devtools.ts'

type Look = Parameters<ThemeCalls['set']>[0]

export type Theme = {
  readonly calls: ThemeCalls
  readonly chosen: () => Look
  /** False until a page has reported the system's look. */
  readonly isKnown: () => boolean
  /** Applies the chosen colour scheme to a page. */
  readonly dress: (session: DevToolsSession) => void
  readonly undress: (session: DevToolsSession) => void
  /** The colour scheme that a page sees: the system's, unless another is chosen. */
  readonly seen: (isDark: boolean) => void
  /** To be called when a browser has been started in a desktop theme of the chosen look. */
  readonly browserStarted: () => void
}

/** Without a page yet, the system's look counts as light. */
export function createTheme(isDesktopDark: () => Promise<boolean>): Theme {
  const change = createListeners()
  const pages = new Set<DevToolsSession>()
  let look: Look = 'system'
  let isDark = false
  let isKnown = false
  let startedIn: Look = look
  /** The system's look, where the browser can't tell: it takes the look that it was started in for the system's. */
  let desktopLook: Look = 'system'

  function setDark(isNowDark: boolean) {
    isKnown = true
    if (isNowDark === isDark) return
    isDark = isNowDark
    change.emit()
  }

  function dress(session: DevToolsSession) {
    pages.add(session)
    const wanted = look === 'system' ? desktopLook : look
    const value = wanted === 'system' ? '' : wanted
    session.send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
  }

  async function followSystem() {
    if (startedIn !== 'system') desktopLook = (await isDesktopDark()) ? 'dark' : 'light'
    if (look !== 'system') return
    pages.forEach(dress)
    const [page] = pages
    const expression = "matchMedia('(prefers-color-scheme: dark)').matches"
    const answer = await page?.ask('Runtime.evaluate', { expression }).catch(() => undefined)
    if (look === 'system' && answer) setDark(answer.result.value === true)
  }

  return {
    calls: {
      set(chosen) {
        look = chosen
        if (chosen === 'system') return void followSystem()
        pages.forEach(dress)
        setDark(chosen === 'dark')
      },
      isDark: () => isDark,
      onChange: change.add,
    },
    chosen: () => look,
    isKnown: () => isKnown,
    dress,
    undress: session => pages.delete(session),
    seen(isNowDark) {
      if (look === 'system') setDark(isNowDark)
    },
    browserStarted() {
      startedIn = look
      desktopLook = 'system'
    },
  }
}

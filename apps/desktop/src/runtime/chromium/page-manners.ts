import type { PageReport } from './page-reports.ts'

/**
 * Makes a browser's page behave as a window of an application. It is serialised into the page, so it must rely
 * on nothing outside itself. With `send`, the window also asks before it closes and reports what happens to it.
 */
export function behaveAsApplication(isMac: boolean, send?: (text: string) => void) {
  // Not among these are the keys that enlarge a page: + - and 0.
  const alone = new Set(['F1', 'F3', 'F5', 'F6', 'F7', 'F11', 'F12'])
  const withCommand = new Set(`nptsfgrojhdulke123456789${isMac ? '' : 'w'}`)
  const withCommandAndShift = new Set([...`nptgrojicb${isMac ? '' : 'w'}`, 'Delete'])
  const withAlt = new Set(['ArrowLeft', 'ArrowRight', 'Home', 'd', 'e', 'f', 'p'])
  const isFullScreen = matchMedia('(display-mode: fullscreen)')
  const isDark = matchMedia('(prefers-color-scheme: dark)')
  let resized: ReturnType<typeof setTimeout> | undefined

  /** Browser shortcuts follow the physical key, also under a Hebrew keyboard layout. */
  function keyOf({ key, keyCode }: KeyboardEvent): string {
    return keyCode >= 65 && keyCode <= 90 ? String.fromCharCode(keyCode).toLowerCase() : key
  }

  /** Whether the browser itself would act on a key press. */
  function isBrowsers(event: KeyboardEvent): boolean {
    const key = keyOf(event)
    if (alone.has(key) || (key === 'Escape' && event.shiftKey)) return true
    if (isMac ? event.metaKey : event.ctrlKey) {
      return (event.shiftKey ? withCommandAndShift : withCommand).has(key)
    }
    return !isMac && event.altKey && withAlt.has(key)
  }

  /** A browser opens a link in a window of its own at a middle click, or at a click with a key held. */
  function blockNewWindow(event: MouseEvent) {
    const opensElsewhere =
      event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey || event.altKey
    if (opensElsewhere && event.target instanceof Element && event.target.closest('a[href]'))
      event.preventDefault()
  }

  function report(event: PageReport) {
    send?.(JSON.stringify(event))
  }

  addEventListener(
    'keydown',
    event => {
      if (!isBrowsers(event)) return
      event.preventDefault()
      const { repeat: isRepeat, ctrlKey: control, shiftKey: shift, altKey: alt, metaKey: meta } = event
      report({
        kind: 'key',
        press: { key: keyOf(event), isDown: true, isRepeat, control, shift, alt, meta },
      })
    },
    true,
  )
  addEventListener('click', blockNewWindow, true)
  addEventListener('auxclick', blockNewWindow, true)
  // Also in a field: the browser's menu there offers its developer tools and its password manager.
  addEventListener('contextmenu', event => event.preventDefault(), true)
  if (!send) return

  addEventListener('beforeunload', event => event.preventDefault())
  addEventListener('focus', () => report({ kind: 'focus', isOn: true }))
  addEventListener('blur', () => report({ kind: 'focus', isOn: false }))
  isDark.addEventListener('change', () => report({ kind: 'dark', isOn: isDark.matches }))
  isFullScreen.addEventListener('change', () => report({ kind: 'full screen', isOn: isFullScreen.matches }))
  addEventListener('resize', () => {
    clearTimeout(resized)
    resized = setTimeout(() => report({ kind: 'size', width: outerWidth, height: outerHeight }), 200)
  })
  report({ kind: 'focus', isOn: document.hasFocus() })
  report({ kind: 'dark', isOn: isDark.matches })
}

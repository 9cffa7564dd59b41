import type { PageReport } from './page-reports.ts'

/**
 * Makes a browser's page behave as a window of an application. It runs in the page, sent there as text, so it stands
 * on nothing outside itself. With `send`, the window also asks before it closes and reports what happens to it.
 */
export function keepManners(isMac: boolean, send?: (text: string) => void) {
  const alone = new Set(['F1', 'F3', 'F5', 'F6', 'F7', 'F11', 'F12'])
  const withCommand = new Set(`nptsfgrojhdulke+=-0123456789${isMac ? '' : 'w'}`)
  const withCommandAndShift = new Set([...`nptgrojicb+${isMac ? '' : 'w'}`, 'Delete'])
  const withAlt = new Set(['ArrowLeft', 'ArrowRight', 'Home', 'd', 'e', 'f', 'p'])
  const isFullScreen = matchMedia('(display-mode: fullscreen)')
  const isDark = matchMedia('(prefers-color-scheme: dark)')
  let resized: ReturnType<typeof setTimeout> | undefined

  /** A browser goes by the letter on the key, also where the person's layout types Hebrew with it. */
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

  function takesText(place: EventTarget | null): boolean {
    return place instanceof HTMLElement && (place.isContentEditable || place.matches('input, textarea'))
  }

  function report(said: PageReport) {
    send?.(JSON.stringify(said))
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
  addEventListener('contextmenu', event => {
    if (!takesText(event.target)) event.preventDefault()
  })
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

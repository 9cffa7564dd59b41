import type { PageReport } from './page-reports.ts'

/**
 * Makes a browser's page behave as a window of an application. It runs in the page, sent there as text, so it stands
 * on nothing outside itself. With `send`, the window also asks before it closes and reports what happens to it.
 */
export function keepManners(isMac: boolean, send?: (text: string) => void) {
  const alone = new Set(['F1', 'F3', 'F5', 'F6', 'F7', 'F11', 'F12'])
  const withCommand = new Set(`nptsfgrojhdulke+=-0123456789${isMac ? '' : 'w'}`)
  const withCommandAndShift = new Set(`nptgrojicb+${isMac ? '' : 'w'}`)
  const withAlt = new Set(['ArrowLeft', 'ArrowRight', 'Home', 'd', 'e', 'f'])
  const isFullScreen = matchMedia('(display-mode: fullscreen)')
  const isDark = matchMedia('(prefers-color-scheme: dark)')
  let resized: ReturnType<typeof setTimeout> | undefined

  /** Whether the browser itself would act on a key press. */
  function isBrowsers({ key, ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent): boolean {
    const letter = key.length === 1 ? key.toLowerCase() : key
    if (alone.has(key)) return true
    if (isMac ? metaKey : ctrlKey) return (shiftKey ? withCommandAndShift : withCommand).has(letter)
    return !isMac && altKey && withAlt.has(letter)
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
      const { key, repeat: isRepeat, ctrlKey: control, shiftKey: shift, altKey: alt, metaKey: meta } = event
      report({ kind: 'key', press: { key, isDown: true, isRepeat, control, shift, alt, meta } })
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

import koffi from 'koffi'
import type { SystemName } from '../chromium/browser.ts'
import type { SystemWindows } from '../chromium/system-windows.ts'

/** Only that: neither size, place nor order change, nor which window is active. Waits for no busy browser. */
const HIDE = 0x4097
const SHOW = 0x4057
const BROWSER_WINDOW = 'Chrome_WidgetWin_1'

const user = koffi.load('user32.dll')
const nextWindow = user.func(
  'void * __stdcall FindWindowExW(void *parent, void *after, str16 className, str16 title)',
)
const processOf = user.func(
  'uint32_t __stdcall GetWindowThreadProcessId(void *window, _Out_ uint32_t *process)',
)
const isVisible = user.func('int __stdcall IsWindowVisible(void *window)')
const isMinimised = user.func('int __stdcall IsIconic(void *window)')
// Not ShowWindow: called from here, it never returns under Wine.
const setWindow = user.func(
  'int __stdcall SetWindowPos(void *window, void *after, int x, int y, int width, int height, uint32_t flags)',
)

/** Takes a minimised window off the taskbar, and puts it back there. */
export function createWindowsHiding(hasTray: () => boolean, className = BROWSER_WINDOW): SystemWindows {
  const hidden = new Map<string, bigint>()
  return {
    async withdraw({ pid, mark }) {
      if (!hasTray()) return
      const window = minimisedWindow(pid, className)
      if (window === undefined) return
      hidden.set(mark, window)
      setWindow(window, null, 0, 0, 0, 0, HIDE)
    },
    async putBack({ mark }) {
      const window = hidden.get(mark)
      if (window !== undefined) setWindow(window, null, 0, 0, 0, 0, SHOW)
      hidden.delete(mark)
    },
  }
}

/** Windows has no name of ours for a browser's window. The one to hide was minimised just now. */
function minimisedWindow(pid: SystemName['pid'], className: string): bigint | undefined {
  let window: bigint | null = nextWindow(null, null, className, null)
  while (window) {
    const owner = [0]
    processOf(window, owner)
    if (owner[0] === pid && isVisible(window) && isMinimised(window)) return window
    window = nextWindow(null, window, className, null)
  }
  return undefined
}

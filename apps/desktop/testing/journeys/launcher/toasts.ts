import type { Page } from 'playwright-core'

type Kept = { readonly text: string | null; looks: number }
declare global {
  interface Window {
    keptToasts?: WeakMap<Element, Kept>
  }
}

/** Enough to find a toast and to press in it. In the end it has to go: it may cover what is pressed next. */
const LOOKS = 10

/**
 * On a busy machine a toast would be gone before its test looks. So each waits, as under a resting pointer, until the
 * test has looked at the page a few times.
 */
export async function keepToastsOn(page: Page): Promise<void> {
  const looks = () => page.evaluate(keepUntilSeen, LOOKS).catch(() => {})
  await looks()
  await page.addLocatorHandler(page.locator('html'), looks, { noWaitAfter: true })
}

/** Runs in the page. */
function keepUntilSeen(looks: number): void {
  const toasts = () => document.querySelectorAll('.vl-toast')
  // A pointer that presses nothing would end a drag.
  const point = (toast: Element, type: string) =>
    toast.dispatchEvent(new PointerEvent(type, { bubbles: true, buttons: 1 }))

  function watch() {
    const kept = new WeakMap<Element, Kept>()
    const keep = () => {
      for (const toast of toasts()) {
        const text = toast.textContent
        if (kept.get(toast)?.text === text) continue
        kept.set(toast, { text, looks })
        point(toast, 'pointermove')
      }
    }
    new MutationObserver(keep).observe(document, { childList: true, characterData: true, subtree: true })
    keep()
    return kept
  }

  window.keptToasts ??= watch()
  for (const toast of toasts()) {
    const kept = window.keptToasts.get(toast)
    if (!kept) continue
    kept.looks -= 1
    if (kept.looks === 0) point(toast, 'pointerout')
  }
}
